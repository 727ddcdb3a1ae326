import type { GameAction } from '../../shared/game/types';

export type PlayAction = Extract<GameAction, { type: 'play' }>;

/** The play that waits while its suit or its target is chosen in a dialog. */
export const pendingPlay: { action?: PlayAction } = {};
