import { nothing } from '../../../../shared/markup';

export const gameTab = nothing;
