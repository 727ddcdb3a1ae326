import type { Session } from '../../shared/protocol/session';
import { unchanged } from '../core/stale';
import type { SharedState, State } from '../core/state';

type Change = (shared: SharedState) => unknown;

/** What the core hands to the library, which is loaded before the core has its state. */
export interface LibraryDependencies {
  state: Pick<State, 'auths' | 'page' | 'library' | 'catalogPublication' | 'inventoryAccess'>;
  session(): Promise<unknown>;
  serverUrl(): string;
  change(alter: Change): unknown;
}

let host: LibraryDependencies | undefined;

export const libraryHost = () => host;
export const connectHost = (dependencies: LibraryDependencies) => {
  host = dependencies;
};

/** The current game server, or empty before the core has chosen one. */
export function currentOrigin(): string {
  try {
    return host?.serverUrl() ?? '';
  } catch {
    return '';
  }
}

export const currentSession = (): Session | undefined => host?.state.auths?.[currentOrigin()];

/** On whose behalf something is fetched. */
export interface Owner {
  origin: string;
  session: Session | undefined;
  token: string;
  isCurrent(): boolean;
}

export function currentOwner(): Owner {
  const session = currentSession();
  return {
    origin: currentOrigin(),
    session,
    token: session?.token ?? '',
    isCurrent: unchanged(() => [currentOrigin(), currentSession(), currentSession()?.token]),
  };
}

/** What was fetched for one account or server must never reach the next. */
export function assertCurrent(still: boolean): void {
  if (!still) throw new Error('La connexion a changé. Relancez votre demande.');
}

export const bearer = (token: string): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {};
