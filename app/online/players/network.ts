import type { Friend } from '../../../shared/protocol/friends';
import type {
  FoundPlayer,
  GameInvitation,
  SignedInDevices,
  SocialNotices,
} from '../../../shared/protocol/people';
import type { PathOf, Replies } from '../../../shared/protocol/replies';
import type { Session } from '../../../shared/protocol/session';
import { api } from '../../core/api';
import { emit } from '../../core/events';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { currentSession, serverUrl } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import type { Diagnostic } from '../devices/measures';

/** A little less than the 15 seconds between two looks, or every second look would find everything still fresh. */
const FRESH_FOR = 14_000;

/**
 * At the table the room's stream tells of whoever asks for the player. What was missed while the line was broken may
 * come later: thousands play, and asking for it all the time would cost the server more than their moves.
 */
const FRESH_AT_TABLE = 2 * 60_000;
export const freshFor = (): number =>
  state.page.route === 'game' && state.online.connection === 'connected' ? FRESH_AT_TABLE : FRESH_FOR;

/** What is read from the server again and again while somebody looks at it. */
export type LoadKind = 'notices' | 'invitations' | 'devices' | 'blocked';
type WorkKind = LoadKind | 'search' | 'diagnostic';

export interface PlayerNetworkCache {
  base: string;
  auth: Session | undefined;
  /** When each kind was last asked for or read. */
  at: Partial<Record<LoadKind, number>>;
  loading: Partial<Record<WorkKind, boolean>>;
  /** Asked for again while it was being read. */
  pending: Partial<Record<LoadKind, boolean>>;
  /** Rises with every change sent to the server: what was read before it is old. */
  revision: number;
  errors: Partial<Record<WorkKind | 'action', string>>;
  q: string;
  sequence: number;
  players: FoundPlayer[];
  next?: string;
  searched: boolean;
  selected?: FoundPlayer;
  notices?: SocialNotices;
  invitations: GameInvitation[];
  blocked: Friend[];
  devices?: SignedInDevices['sessions'];
  selectedSessions: Set<string>;
  revokeConfirm: boolean;
  diagnostic?: Diagnostic;
  attachDiagnostic: boolean;
}

const blank = (base: string, auth: Session | undefined): PlayerNetworkCache => ({
  base,
  auth,
  at: {},
  loading: {},
  pending: {},
  revision: 0,
  errors: {},
  q: '',
  sequence: 0,
  players: [],
  searched: false,
  invitations: [],
  blocked: [],
  selectedSessions: new Set(),
  revokeConfirm: false,
  attachDiagnostic: false,
});

let playerNetworkCache = blank('', undefined);

/** What is known of the others, for the present server and player alone. */
export function current(): PlayerNetworkCache {
  const auth = currentSession();
  const base = serverUrl();
  if (playerNetworkCache.base !== base || playerNetworkCache.auth !== auth)
    playerNetworkCache = blank(base, auth);
  return playerNetworkCache;
}

export function forgetNetwork(): void {
  playerNetworkCache = blank(serverUrl(), currentSession());
}

const isUsable = (held: Session | undefined): held is Session => !!held && !held.expired && !held.revoked;

export const hasSession = (): boolean => isUsable(currentSession());

/** The cache of whoever asks; the answer counts as long as the same player is here. */
export interface Owner {
  cache: PlayerNetworkCache;
  isHere(): boolean;
}

export function owner(): Owner {
  const cache = current();
  return { cache, isHere: () => current() === cache && isUsable(cache.auth) };
}

const CHANGED = 'Le compte a changé. Relancez votre demande.';

/** Makes sure that there is somebody in whose name something can be asked. */
export async function access(needsAccount = false): Promise<Owner> {
  const held = currentSession();
  const base = serverUrl();
  if (held && !isUsable(held)) throw new Error('Reconnectez-vous pour continuer.');
  const opened = held ?? (await session());
  if (serverUrl() !== base || currentSession() !== opened) throw new Error(CHANGED);
  if (needsAccount && !opened.account)
    throw new Error('Connectez-vous à un compte pour rechercher ou inviter un joueur.');
  return owner();
}

const ROUTES = ['friends', 'notifications', 'devices', 'diagnostic'];

/** Draws the page anew where the news can be seen, but never under somebody who is typing. */
export const refreshNetwork = createScopedRefresh(() => ROUTES.includes(state.page.route));

const PATHS = {
  notices: '/v1/social-notifications',
  invitations: '/v1/game-invitations',
  blocked: '/v1/me/blocked',
  devices: '/v1/me/sessions',
} as const satisfies Record<LoadKind, PathOf<'GET'>>;
type Reply<Kind extends LoadKind> = Replies['GET'][(typeof PATHS)[Kind]];

const STORES: { [Kind in LoadKind]: (cache: PlayerNetworkCache, reply: Reply<Kind>) => void } = {
  notices: keepNotices,
  invitations(cache, { invitations = [] }) {
    cache.invitations = invitations;
  },
  blocked(cache, { players = [] }) {
    cache.blocked = players;
  },
  devices(cache, { sessions = [] }) {
    cache.devices = sessions;
    const others = sessions.filter((device) => !device.current);
    cache.selectedSessions = new Set(
      others.map(({ id }) => id).filter((id) => cache.selectedSessions.has(id)),
    );
  },
};

export function keepNotices(cache: PlayerNetworkCache, notices: SocialNotices): void {
  cache.notices = notices;
  emit('korvane-social-count', { count: Math.max(0, notices.unreadCount) });
}

/**
 * Reads one kind from the server, at most every 15 seconds unless `forced`. What is asked for while it is being
 * read, or was read before a change of the player's own, is read once more.
 */
export async function load<Kind extends LoadKind>(kind: Kind, forced = false): Promise<void> {
  const { cache, isHere } = owner();
  if (!isUsable(cache.auth)) return;
  if (cache.loading[kind]) {
    cache.pending[kind] ||= forced;
    return;
  }
  if (!forced && Date.now() - (cache.at[kind] ?? 0) < freshFor()) return;
  const { revision } = cache;
  const shown = () => JSON.stringify([cache[kind], cache.errors[kind]]);
  const before = shown();
  cache.loading[kind] = true;
  cache.at[kind] = Date.now();
  try {
    const reply = await api(PATHS[kind]);
    if (!isHere()) return;
    if (revision === cache.revision) {
      cache.errors[kind] = '';
      cache.at[kind] = Date.now();
      STORES[kind](cache, reply);
    } else cache.pending[kind] = true;
  } catch (error) {
    if (isHere() && revision === cache.revision) cache.errors[kind] = (error as Error).message;
  } finally {
    if (isHere()) {
      cache.loading[kind] = false;
      if (cache.pending[kind]) {
        cache.pending[kind] = false;
        void load(kind, true);
      }
      if (shown() !== before) refreshNetwork();
    }
  }
}
