/*
 * Ties each method and path of the game server to the type of its answer, so that one table is
 * also the list of requests that may be made. `Method` and `PathOf` are read off its keys: a line
 * added to `Replies` widens them by itself, and whoever has a method and a path finds the reply
 * type under both. All of it vanishes when compiled, so nothing here checks what really arrives.
 * Refusals have no line; `RefusalReply` gives their shape.
 */
import type {
  Availability,
  CodeReply,
  Registration,
  ResetReply,
  SecurityReply,
  SyncSnapshot,
  VerifyReply,
} from './account';
import type { DirectoryPage, MatchmakingTicket, OwnRequest, OwnRequests } from './discovery';
import type { Friend, FriendList, FriendSalon } from './friends';
import type { Inbox, NotificationDevice, ServiceDocument } from './notices';
import type { FoundPlayers, GameInvitation, SignedInDevices, SocialNotices } from './people';
import type { TestRelease } from './releases';
import type { ChatMessage, Room } from './room';
import type { AccountDetails, Health, Me, Profile, Rights, Session } from './session';
import type { Checkout, CommerceCatalog, Order, Quote } from './shop';
import type { Support } from './support';
import type { VoiceList } from './talk';

/**
 * What the server answers to each request of the page, by method and path. `${string}` stands for an id, a code or
 * a search; `unknown` says that nobody reads the answer. A request without a line here doesn't compile.
 */
export interface Replies {
  /**
   * A query belongs to the key: `/v1/me` and `/v1/me?sessionRecovery=1` are two lines, and
   * `/v1/me` with another query matches neither.
   */
  GET: {
    '/health': Health | null;
    '/v1/account': AccountDetails;
    '/v1/account/export': object;
    '/v1/commerce/catalog': CommerceCatalog;
    '/v1/commerce/orders': { orders: Order[] };
    '/v1/documents': { documents: ServiceDocument[] };
    '/v1/friends': FriendList;
    /**
     * The name before the colon is only a label for readers. The template decides what matches,
     * and its `${string}` takes slashes and even an empty text.
     */
    [salonOfFriend: `/v1/friends/${string}/salon`]: FriendSalon;
    '/v1/game-invitations': { invitations?: GameInvitation[] };
    '/v1/inbox': Inbox;
    [withOneMore: `/v1/inbox?announcement=${string}`]: Inbox;
    '/v1/matchmaking': MatchmakingTicket;
    '/v1/me': Me;
    '/v1/me?sessionRecovery=1': Me;
    '/v1/me/blocked': { players?: Friend[] };
    '/v1/me/diagnostic': { version?: string };
    '/v1/me/sessions': Partial<SignedInDevices>;
    '/v1/notifications/config': { webPush?: boolean; publicKey: string };
    /**
     * The bare path has no line, so a search keeps its question mark even when nothing follows it.
     */
    [search: `/v1/players/search?${string}`]: FoundPlayers;
    '/v1/profile': Partial<Profile>;
    '/v1/room-admissions': OwnRequests;
    [search: `/v1/room-directory?${string}`]: DirectoryPage;
    [room: `/v1/rooms/${string}/presence`]: Room;
    [room: `/v1/rooms/${string}/status`]: { canReturn?: boolean; isPlaying?: boolean };
    '/v1/social-notifications': SocialNotices;
    '/v1/support': Support;
    '/v1/sync': SyncSnapshot;
    '/v1/testing/releases': { releases?: TestRelease[] };
  };
  /**
   * A path may stand under both methods with different replies: `/v1/support` gives a `Support` to
   * GET, but only an `id` here.
   */
  POST: {
    '/v1/account/availability': Availability;
    '/v1/account/forgot': CodeReply;
    '/v1/account/login': Session;
    '/v1/account/logout': unknown;
    '/v1/account/register': Registration;
    '/v1/account/resend': CodeReply;
    '/v1/account/reset': ResetReply;
    '/v1/account/security': SecurityReply;
    '/v1/account/verify': VerifyReply;
    '/v1/commerce/checkout': Checkout;
    '/v1/commerce/claim': unknown;
    [order: `/v1/commerce/orders/${string}`]: Order;
    '/v1/commerce/quote': Quote;
    '/v1/documents/accept': unknown;
    '/v1/friends': FriendList;
    '/v1/game-invitations': unknown;
    [answer: `/v1/game-invitations/${string}/respond`]: { roomCode?: string };
    '/v1/inbox/read': unknown;
    '/v1/matchmaking': MatchmakingTicket;
    '/v1/matchmaking/cancel': MatchmakingTicket;
    '/v1/me/sessions': unknown;
    '/v1/notifications/register': NotificationDevice;
    [player: `/v1/players/${string}/block`]: unknown;
    '/v1/profile': { name?: string };
    '/v1/profile/delete': unknown;
    '/v1/profile/rotate': Session;
    '/v1/public-rooms': Room;
    '/v1/purchases/verify': Rights;
    '/v1/reports': unknown;
    /**
     * The last segment picks the reply: `cancel` returns the player's requests, `join` a `Room`,
     * and what `respond` returns goes unread.
     */
    [request: `/v1/room-admissions/${string}/cancel`]: OwnRequests;
    [request: `/v1/room-admissions/${string}/join`]: Room;
    [request: `/v1/room-admissions/${string}/respond`]: unknown;
    [room: `/v1/room-directory/${string}/join`]: Room;
    /**
     * Gives the request and not yet a `Room`, unlike the `join` above.
     */
    [room: `/v1/room-directory/${string}/requests`]: { request: OwnRequest; serverTime?: number };
    '/v1/rooms': Room;
    [room: `/v1/rooms/${string}/admission-policy`]: Room;
    [room: `/v1/rooms/${string}/chat`]: ChatMessage;
    [room: `/v1/rooms/${string}/join`]: Room;
    [room: `/v1/rooms/${string}/message`]: Room;
    [room: `/v1/rooms/${string}/reaction`]: unknown;
    [room: `/v1/rooms/${string}/voice/presence`]: VoiceList;
    [room: `/v1/rooms/${string}/voice/unreached`]: object;
    [room: `/v1/rooms/${string}/voice/signal`]: unknown;
    '/v1/salon': unknown;
    '/v1/session': Session;
    '/v1/session/renew': Session;
    '/v1/social-notifications': SocialNotices;
    '/v1/support': { id: string };
    '/v1/support/reply': unknown;
    '/v1/sync': SyncSnapshot;
    '/v1/testing/session': { url: string };
  };
}

/**
 * Follows the groups of `Replies`, so it is 'GET' or 'POST'. For 'GET', `PathOf` accepts
 * `/v1/friends/7/salon` through its template but not `/v1/friends/7`. Its `& string` is needed
 * because, while `M` is open, the compiler also reckons with number and symbol keys.
 */
export type Method = keyof Replies;
/** The paths that take this method. */
export type PathOf<M extends Method> = keyof Replies[M] & string;
