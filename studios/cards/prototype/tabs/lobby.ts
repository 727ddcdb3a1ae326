import { nothing } from '../../../../shared/markup';

export const lobbyTab = nothing;
