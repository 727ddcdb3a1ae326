import { nothing } from '../../../../shared/markup';

export const socialTab = nothing;
