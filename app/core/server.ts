import type { Session } from '../../shared/protocol/session';
import { state } from './state';

const currentOrigin = () => state.server.replace(/\/$/, '');

export function serverUrl(): string {
  const origin = currentOrigin();
  if (!origin) throw new Error('La connexion est momentanément indisponible.');
  return origin;
}

/** The session record of the current server, ended or not. */
export const currentSession = (): Session | undefined => state.auths[currentOrigin()];

/** The local player's id at the table; empty online as long as no session has been opened. */
export const currentIdentity = (): string =>
  state.page.mode === 'online' ? (currentSession()?.id ?? '') : 'you';
