import { nothing } from '../../../../shared/markup';

export const archTab = nothing;
