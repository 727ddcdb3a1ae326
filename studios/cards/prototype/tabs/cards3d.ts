import { nothing } from '../../../../shared/markup';

export const cards3dTab = nothing;
