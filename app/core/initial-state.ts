import { botPersona } from '../../shared/bots';
import { STUDIO_TABLES } from '../../shared/catalog';
import {
  DEFAULT_RULES,
  type GameState,
  normalizeRules,
  resolveAutomaticTurns,
  withDealTime,
} from '../../shared/game';
import { preparedKind } from '../../shared/object-library-ids';
import { DEFAULT_SALON, type Salon } from '../../shared/salon-record';
import { asRecord, isRecord, isText, type UnknownRecord } from '../../shared/values';
import type { RestoredSave } from './restore-save';
import { DEFAULT_SETTINGS } from './settings';
import { type LiveState, liveState, type PageState, type SavedState, type State } from './state';

const MOST_FEEDBACK_DRAFTS = 30;

/** Somebody who hasn't told anything yet. */
export const newProfile = () => ({ name: 'Joueur', avatar: 'gold' });

const defaults = (): SavedState => ({
  version: 1,
  profile: newProfile(),
  rules: { ...DEFAULT_RULES },
  salon: structuredClone(DEFAULT_SALON) as Salon,
  settings: { ...DEFAULT_SETTINGS },
  stats: { played: 0, won: 0, rounds: 0, history: [], seen: [] },
  salonPresets: [],
  tutorial: 0,
  tutorialDone: false,
  quickGuideDone: false,
  setup: { players: 4, difficulty: 'normal', decks: 1, botProfiles: [] },
  server: '',
  auths: {},
  entitlements: [],
  ownedDecks: 1,
  lastRoom: '',
  feedbackDrafts: [],
  rulePresets: [],
  matchmakingPreferences: {},
});

const kind = (value: unknown) => (value === null ? 'null' : Array.isArray(value) ? 'list' : typeof value);

/** The saved values over the defaults; one of another kind than its default was never written by us. */
export function over<Defaults extends object>(fallback: Defaults, saved: unknown): Defaults {
  const known = fallback as UnknownRecord;
  const sound = Object.entries(asRecord(saved)).filter(
    ([field, value]) => !Object.hasOwn(known, field) || kind(value) === kind(known[field]),
  );
  return { ...fallback, ...Object.fromEntries(sound) };
}

/** Nobody can choose the plain felts of earlier versions any more, and no room is built around them. */
const isTable = (id: unknown) =>
  preparedKind(id) === 'table' || STUDIO_TABLES.some((table) => table.id === id);

/** A salon from a save or a preset of any age, with everything that it needs. */
export function restoredSalon(saved: unknown): Salon {
  const salon = over(structuredClone(DEFAULT_SALON) as Salon, saved);
  if (!isTable(salon.table)) salon.table = DEFAULT_SALON.table;
  salon.cardBack ||= String(asRecord(saved).cardTier || salon.back || 'back-classic');
  return salon;
}

/** Robots of older saves are named by number and have the looks of nobody in particular. */
function withPersonas(game: GameState): GameState {
  const players = game.players.map((player, seat) => {
    if (!player.bot) return player;
    const persona = botPersona(player.avatar, seat - 1);
    const name = /^Robot \d+$/.test(player.name) ? persona.name : player.name;
    return { ...player, name, avatar: persona.id };
  });
  return { ...game, players };
}

/** The saved game as it goes on, or nothing when the rules can't make sense of it. */
function restoredGame(saved: unknown): GameState | undefined {
  try {
    return withPersonas(resolveAutomaticTurns(withDealTime(saved as GameState)));
  } catch {
    return undefined;
  }
}

const isRoomCode = (code: unknown) => isText(code) && /^[0-9A-F]{6}$/.test(code);

/** What nobody has chosen yet when a page starts. */
const AT_START = { voiceMode: 'open', voice: false, autoVoice: false } as const;

/** The whole record as the page starts with it: defaults, what the save knows better, session-only fields. */
export function initialState({ data, recovered }: RestoredSave): State {
  const fallback = defaults();
  const saved = over(fallback, data);
  const hasGame = isRecord(data.offline) && Array.isArray(data.offline.players);
  const offline = hasGame ? restoredGame(data.offline) : undefined;
  const live = liveState();
  return {
    ...saved,
    profile: over(fallback.profile, data.profile),
    rules: normalizeRules(data.rules),
    salon: restoredSalon(data.salon),
    settings: { ...over(fallback.settings, data.settings), ...AT_START },
    stats: over(fallback.stats, data.stats),
    setup: over(fallback.setup, data.setup),
    offline,
    feedbackDrafts: saved.feedbackDrafts.slice(0, MOST_FEEDBACK_DRAFTS),
    spectatorRoom: isRoomCode(saved.spectatorRoom?.code) ? saved.spectatorRoom : undefined,

    ...live,
    page: { ...live.page, recoveredSave: recovered || (hasGame && !offline) },
  };
}

/**
 * Points the state at a game server. Nothing that belongs to one server may follow the player to another;
 * sessions stay, each under its own origin.
 */
export function migrateServerState(state: SavedState & LiveState, server: string): boolean {
  const moved = state.server.replace(/\/+$/, '') !== server;
  state.server = server;
  if (!moved) return false;
  state.activeSession = undefined;
  state.departedRoom = undefined;
  state.spectatorRoom = undefined;
  state.catalogPublication = undefined;
  state.cloud = undefined;
  state.lastRoom = '';
  state.entitlements = [];
  state.ownedDecks = 1;
  state.online.friendsData = undefined;
  state.online.salonSynced = false;
  delete state.library.objectLibrary;
  return true;
}

export interface FirstRoute {
  route: string;
  mode: PageState['mode'];
  /** The online table to return to. */
  recoverCode?: string;
}

/** Where the page opens: back at the table that was left in the middle, else where the address points. */
export function initialSessionRoute(
  state: Pick<State, 'activeSession' | 'server' | 'offline'>,
  requested = 'home',
): FirstRoute {
  const { activeSession: session, offline: game } = state;
  if (session?.mode === 'online' && session.code && session.server === state.server)
    return { route: session.lobby ? 'online' : 'game', mode: 'online', recoverCode: session.code };
  const left = game?.players.some((player) => player.id === 'you' && player.withdrawn);
  if (game && game.phase !== 'tournamentOver' && !left) return { route: 'game', mode: 'offline' };
  return { route: requested, mode: 'offline' };
}
