import { parseAddress } from '../../../shared/address';
import type { GameState } from '../../../shared/game/types';
import { asRecord, isRecord } from '../../../shared/values';
import type { State } from '../../core/state';

export const SERVER_MIGRATION_STORAGE_KEY = 'korvane.server-migration.v1';

interface Marker {
  schema: 1;
  /** The servers on which the player has an account of the new kind, by origin. */
  completed: Record<string, unknown>;
}

type Store = Pick<Storage, 'getItem' | 'setItem'>;

/** A browser that forbids storage fails at the first use, not when this file is loaded. */
export const deviceStorage: Store = {
  getItem: (key) => localStorage.getItem(key),
  setItem: (key, text) => localStorage.setItem(key, text),
};

export function migrationServerOrigin(address: string): string | undefined {
  const url = parseAddress(address);
  return url && /^https?:$/.test(url.protocol) && !url.username && !url.password ? url.origin : undefined;
}

function readMarker(storage: Store): Marker {
  try {
    const { schema, completed } = asRecord(
      JSON.parse(storage.getItem(SERVER_MIGRATION_STORAGE_KEY) ?? 'null'),
    );
    if (schema === 1 && isRecord(completed)) return { schema, completed };
  } catch {
    // An unreadable marker is written anew.
  }
  return { schema: 1, completed: {} };
}

const isTime = (value: unknown) => Number.isFinite(value) && (value as number) >= 0;

export function readCompleteMigration(storage: Store, address: string): boolean {
  const { completed } = readMarker(storage);
  const origin = migrationServerOrigin(address);
  const entry = origin !== undefined && Object.hasOwn(completed, origin) && completed[origin];
  return entry === true || isTime(asRecord(entry).at);
}

/** Notes that the player has an account on the new server; true once that is written down. */
export function markCompleteMigration(storage: Store, address: string, at = Date.now()): boolean {
  const origin = migrationServerOrigin(address);
  if (!origin || !isTime(at)) return false;
  if (readCompleteMigration(storage, address)) return true;
  const marker = readMarker(storage);
  marker.completed[origin] = { at };
  try {
    storage.setItem(SERVER_MIGRATION_STORAGE_KEY, JSON.stringify(marker));
    return true;
  } catch {
    return false;
  }
}

const isPlaying = (game: Pick<GameState, 'phase'> | null | undefined) =>
  !!game && game.phase !== 'tournamentOver';

/** A game is under way, here or online; also told from a save alone. */
export const migrationGameBlocked = ({ activeSession, offline, page, online }: Partial<State>): boolean =>
  page?.route === 'game' ||
  !!online?.recoveringActive ||
  (activeSession !== undefined && !activeSession.lobby) ||
  isPlaying(offline) ||
  isPlaying(online?.room?.game);

export interface Surroundings {
  completed?: boolean;
  hidden?: boolean;
  blocked?: boolean;
  typing?: boolean;
}

/** Whether this is a quiet moment to tell the player about the new server. */
export const migrationNoticeEligible = (state: State, around: Surroundings = {}): boolean =>
  !Object.values(around).includes(true) &&
  !state.page.busy &&
  !state.page.appSuspended &&
  state.page.route !== 'account' &&
  !migrationGameBlocked(state);
