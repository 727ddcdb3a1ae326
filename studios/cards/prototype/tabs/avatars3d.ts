import { nothing } from '../../../../shared/markup';

export const avatars3dTab = nothing;
