import { nothing } from '../../../../shared/markup';

export const mockupsTab = nothing;
