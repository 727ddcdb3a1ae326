import { on } from './events';
import { currentSession } from './server';
import { session } from './session';
import { state } from './state';

/** Whose data a page shows: one player on one server. A renewed session is still the same player. */
export interface Owner {
  server: string;
  playerId?: string;
}

export const currentOwner = (): Owner => ({
  server: state.server.replace(/\/$/, ''),
  playerId: currentSession()?.id,
});

/** Whether they still play here. A guest who has had no session yet stays the same with the first one. */
export function isCurrent({ server, playerId }: Owner): boolean {
  const now = currentOwner();
  return server === now.server && (playerId === undefined || playerId === now.playerId);
}

/** Tells later whether what is asked for now still belongs to whoever plays. */
export function sameOwner(): () => boolean {
  const owner = currentOwner();
  return () => isCurrent(owner);
}

/** Stands before every request of the service pages: opens a session where there is none. */
export async function access(): Promise<void> {
  const held = currentSession();
  if (held?.expired || held?.revoked) throw new Error('Reconnectez-vous pour accéder à ce service.');
  if (held) return;
  const { server } = currentOwner();
  const { id } = await session();
  const opened = currentOwner();
  if (opened.server !== server || opened.playerId !== id) {
    throw new Error('Le compte a changé. Relancez votre demande.');
  }
}

/** Runs when another player has come, or the one who was here has gone. */
export function onOwnerChange(forget: () => void): void {
  for (const event of [
    'korvane-account-changed',
    'korvane-session-ended',
    'korvane-account-expired',
  ] as const)
    on(event, forget);
}
