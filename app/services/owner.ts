import { currentSession } from '../core/server';
import { session } from '../core/session';
import { unchanged } from '../core/stale';
import { state } from '../core/state';

/** Whose data a page shows: one player on one server. A renewed session is still the same player. */
export interface Owner {
  server: string;
  playerId?: string;
}

export const currentOwner = (): Owner => ({
  server: state.server.replace(/\/$/, ''),
  playerId: currentSession()?.id,
});

/** Says whether the player and the server are still those of now. */
export const sameOwner = () => unchanged(() => Object.values(currentOwner()));

/**
 * Stands before every request of the service pages: opens a session where there is none. The returned test
 * tells whether an answer still concerns whoever plays.
 */
export async function access(): Promise<() => boolean> {
  const held = currentSession();
  if (held?.expired || held?.revoked) throw new Error('Reconnectez-vous pour accéder à ce service.');
  const isSame = sameOwner();
  if (held) return isSame;
  const { server } = currentOwner();
  const { id } = await session();
  const opened = currentOwner();
  if (opened.server !== server || opened.playerId !== id) {
    throw new Error('Le compte a changé. Relancez votre demande.');
  }
  return sameOwner();
}
