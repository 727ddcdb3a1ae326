import type { BotProfile } from '../../shared/bots';
import type { Difficulty, GameRules, GameState, TurnClockSnapshot } from '../../shared/game/types';
import type { InventoryScope } from '../../shared/inventory-policy';
import type { LibrarySnapshot, PublicationRow } from '../../shared/object-registry';
import type { SavedSections, SectionName, SyncSnapshot } from '../../shared/protocol/account';
import type { DirectoryRow, MatchmakingTicket, OwnRequests } from '../../shared/protocol/discovery';
import type { FriendList } from '../../shared/protocol/friends';
import type { AdmissionMode } from '../../shared/protocol/room';
import type { Profile, Session } from '../../shared/protocol/session';
import type { Settings } from '../../shared/protocol/settings';
import type { InspectedObject, InspectedPiece } from '../../shared/protocol/studio';
import type { Salon } from '../../shared/salon';
import type { HeldRoom } from './held-room';
import type { Invitation } from './invitations';
import type { FailureCode } from './server-errors';

export interface GameResult {
  won: boolean;
  date: number;
  players: number;
  mode: 'offline' | 'online';
}

export interface Stats {
  played: number;
  won: number;
  rounds: number;
  /** The last 30 results, newest first. */
  history: GameResult[];
  /** The last 250 keys of counted rounds and results. */
  seen: string[];
}

export interface Setup {
  players: number;
  difficulty: Difficulty;
  decks: number;
  botProfiles: (BotProfile | null)[];
}

export interface ActiveSession {
  mode: 'online';
  code: string;
  server: string;
  lobby?: boolean;
  watching?: boolean;
  route?: string;
  /** The player asked to leave a table that could not be reached. */
  pendingTableExit?: true;
}

/** A tournament that the player left while it went on. */
export interface DepartedRoom {
  code: string;
  server: string;
  /** The player may come back. */
  finished: boolean;
  /** The server could not be told yet that the player has left. */
  pending?: true;
}

export interface CatalogPublication {
  server: string;
  userId: string;
  items: PublicationRow[];
}

/** What this device knows of the choices that the account keeps on the server. */
export interface CloudRecord {
  /** The server and the account whose choices these are. */
  owner: string;
  /**
   * What this device and the server have last agreed on. What differs from it on this device waits to be sent; it only
   * changes together with the choices that were put together from it.
   */
  sections: SavedSections;
  /** What was sent and has no answer yet. It is sent again as it is, so that the server can tell whether it has it. */
  unanswered?: { id: string; changes: SavedSections };
  /**
   * `choose` and `conflict` wait for the player's answer; `offline` could not be sent, `expired` may not be any
   * more. Everything else takes care of itself.
   */
  status: 'choose' | 'conflict' | 'ready' | 'synced' | 'offline' | 'expired';
  /** The server's copy that the player may take, in `choose` and `conflict`. */
  remote?: SyncSnapshot;
  /** Sections whose copy on the server is older than what this device had sent. */
  rollbackConflicts?: SectionName[];
  conflictReason?: 'older-remote';
}

/** What all tabs of a device share: the player, and what they have chosen, achieved and begun. */
export interface SharedState {
  version: number;
  profile: Profile;
  rules: GameRules;
  /** As it was chosen. What may be used of it stands in `ownSalon`. */
  salon: Salon;
  settings: Settings;
  stats: Stats;
  salonPresets: unknown[];
  tutorial: number;
  tutorialDone: boolean;
  quickGuideDone: boolean;
  setup: Setup;
  auths: Record<string, Session>;
  entitlements: string[];
  catalogPublication?: CatalogPublication;
  inventoryAccess?: InventoryScope;
  ownedDecks: number;
  feedbackDrafts: unknown[];
  rulePresets: unknown[];
  matchmakingPreferences: Record<string, string>;
  publicRoomDraft?: Record<string, string>;
  privateRoomDraft?: { admissionMode?: AdmissionMode; name?: string; capacity?: number; deckCount?: number };
  cloud?: CloudRecord;
}

/** Where a tab is, and the local game, which runs in one tab at a time. */
export interface TabState {
  offline?: GameState;
  offlineId?: string;
  /** Origin of the game server, chosen again at every start. */
  server: string;
  lastRoom: string;
  departedRoom?: DepartedRoom;
  spectatorRoom?: { code: string; server?: string; userId?: string };
  activeSession?: ActiveSession;
}

/** What the local save holds. */
export interface SavedState extends SharedState, TabState {}

/** Where the player is and what the page is busy with. */
export interface PageState {
  /** Both are changed through `app/core/whereabouts.ts` alone. */
  readonly route: string;
  readonly mode: 'offline' | 'online';
  busy: boolean;
  busyMessage: string;
  appSuspended: boolean;
  recoveredSave: boolean;
  notificationUnreadCount?: number;
}

/** The table that is being played. */
export interface TableState {
  /** Ids of the selected hand cards, in the order in which they were chosen. */
  selected: string[];
  tablePreparing?: boolean;
  watchTarget?: string;
  offlineTurnClock?: TurnClockSnapshot | null;
  familyChoice?: unknown;
  familyChoiceVersion?: number;
  /** Cards scheduled or in the air, and the times until which the deal and all motion are planned. */
  cardMotionPending?: number;
  dealUntil?: number;
  motionUntil?: number;
  /** An announcement is shown or waits; the estimated end of the last one. */
  presentationPending?: boolean;
  presentationUntil?: number;
}

export interface SalonVisit {
  salon: Salon;
  owner: { id: string; name: string };
  /** One of the salons that this room's players have proposed. */
  source?: 'room';
  roomCode?: string;
  revision?: string;
}

export interface OnlineState extends HeldRoom {
  connection: 'disconnected' | 'connecting' | 'reconnecting' | 'connected';
  /** The room in which the player has a place in a running game, with whatever device, as long as this page is in none. */
  table?: string;
  recoveringActive?: boolean;
  /** Why the last attempt to find the table again failed; empty while one is under way. */
  recoveryError?: string;
  recoveryCode?: FailureCode;
  /** Waits for the player's answer. */
  pendingInvitation?: Invitation;
  friendsData?: FriendList;
  friendError?: string;
  salonSynced?: boolean;
  /** A friend's salon, or one that a room proposes to its players. */
  visitingSalon?: SalonVisit;
}

/** The ways to players and rooms that the player does not know yet. */
export interface DiscoveryState {
  communityTab?: 'search' | 'public' | 'private';
  searchTicket?: MatchmakingTicket;
  /** What is said under the form of the search, and under that of a public room. */
  searchError?: string;
  publicRoomNotice?: string;
  /** The player's search has been asked for since the account has come. */
  discoveryChecked?: boolean;
  publicFilters?: Record<string, string>;
  publicRooms?: DirectoryRow[];
  publicNextCursor?: string;
  publicLoaded?: boolean;
  publicLoading?: boolean;
  publicError?: string;
  /** What the player has asked of other hosts. */
  admissions?: OwnRequests;
}

/** Lessons, first run and history. */
export interface ScreensState {
  tutorialAnswer: string;
  onboardingPending?: boolean;
  onboardingNewPlayer?: boolean;
  /** Which results the history shows; all of them at first. */
  historyMode?: 'all' | GameResult['mode'];
}

export interface AccountState {
  /** The part of the profile page on show; the page opens on its overview. */
  profileView?: string;
  accountMode?: string;
  /** The player is on the way to confirm an address, maybe by way of the sign-in. */
  accountVerifyIntent?: boolean;
  /** The address to confirm is the new one. */
  accountVerifyPending?: boolean;
  /** A link of an old mail has led here. */
  accountLegacyLink?: boolean;
  /** What the server has said to the last request for a code. */
  accountNotice?: string;
  /** The legal text on show. */
  legalTab?: string;
}

export interface ShopState {
  storeCollection?: string;
  storeCategory?: string;
  storeStyle?: string;
  storeQuery?: string;
  storeSort?: 'recommended' | 'id-asc' | 'id-desc' | 'fantasy-asc' | 'fantasy-desc';
}

/** The tools of the page on which the player furnishes the salon. */
export interface UniverseUI {
  /** What the list of objects shows. */
  collection: string;
  category: string;
  style: string;
  query: string;
  panel: 'choose' | 'settings' | 'presets' | 'layout';
  open: boolean;
  /** The object that the page speaks of. */
  focusId: string;
  /** The object that is on its way into the salon. */
  loadingId?: string;
}

/** How the player's salon is looked at and furnished. */
export interface StudioState {
  /** The salon that is tried out; it is shown in place of the saved one. */
  preview?: Salon;
  universeUI?: UniverseUI;
  /** The prepared object that is looked at, alone or inside the salon. */
  libraryInspect?: InspectedObject;
  /** The same for the scene's own pieces; it counts only while `libraryInspect` is set. */
  modelInspect?: InspectedPiece;
  /** The salon stands around the object that is looked at. */
  modelContext?: boolean;
  studioRoomView?: boolean;
  /** Moving the salon's objects; `scope` names the server and the player for whom it was begun. */
  roomLayoutUI?: { editing: boolean; selected: string; scope: string };
  /** What the 3D view says of its own quality. */
  graphicsStatus?: string;
}

export interface LibraryState {
  objectLibrary?: LibrarySnapshot;
}

/** What lives only as long as the page: one part for each room that owns it, and every part is always there. */
export interface LiveState {
  page: PageState;
  table: TableState;
  online: OnlineState;
  discovery: DiscoveryState;
  screens: ScreensState;
  account: AccountState;
  shop: ShopState;
  studio: StudioState;
  library: LibraryState;
}

type Kept<Fields> = {
  readonly [Name in keyof Fields]: Fields[Name] extends unknown[] ? Fields[Name] : Readonly<Fields[Name]>;
};

/**
 * The one record of the application. Everybody reads its fields. What the tabs share changes through `change` alone
 * (`app/core/persist.ts`). The other fields are changed where they stand: whoever changes one of `TabState` calls `persist`,
 * and whoever wants a change shown asks for a render.
 */
export interface State extends Kept<SharedState>, TabState, LiveState {}

export const liveState = (): LiveState => ({
  page: {
    route: 'home',
    mode: 'offline',
    busy: false,
    busyMessage: '',
    appSuspended: false,
    recoveredSave: false,
  },
  table: { selected: [] },
  online: { connection: 'disconnected' },
  discovery: {},
  screens: { tutorialAnswer: '' },
  account: {},
  shop: {},
  studio: {},
  library: {},
});

/** The saved fields come with the start of the application. */
export const state = liveState() as State;
