import type { Session } from '../../shared/protocol/session';
import { initialState } from './initial-state';
import { pageId } from './page-id';
import { restoreSave } from './restore-save';
import { type SharedState, state, type TabState } from './state';

export const SAVE_KEY = 'korvane.v1';

const SHARED = Object.keys({
  version: true,
  profile: true,
  rules: true,
  salon: true,
  settings: true,
  stats: true,
  salonPresets: true,
  tutorial: true,
  tutorialDone: true,
  quickGuideDone: true,
  setup: true,
  auths: true,
  entitlements: true,
  catalogPublication: true,
  inventoryAccess: true,
  ownedDecks: true,
  feedbackDrafts: true,
  rulePresets: true,
  matchmakingPreferences: true,
  publicRoomDraft: true,
  privateRoomDraft: true,
  cloud: true,
} satisfies Record<keyof SharedState, true>) as (keyof SharedState)[];

const place = ({ server, lastRoom, departedRoom, spectatorRoom, activeSession }: TabState) => ({
  server,
  lastRoom,
  departedRoom,
  spectatorRoom,
  activeSession,
});
type Place = ReturnType<typeof place>;
const game = ({ offline, offlineId }: TabState) => ({ offline, offlineId });
type Game = ReturnType<typeof game>;

const same = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);

/**
 * Tabs read each other's writes a moment late, and may write over one that they couldn't read yet. So each save ends with the
 * number of the last write of every tab that is in it.
 */
const NUMBERS = /,"tabs":(\{[^}]*\})\}$/;
const MOST_TABS = 20;
let writes = 0;
/** Nothing while the save is one of the former version, which has no numbers. */
let tabs: Record<string, number> | undefined;

/** The save as this page has last read or written it: whole, and what it says of where the player was, and of the game. */
let lastText: string | null = null;
let saved: Place & Game = { ...place(state), ...game(state) };
/** What this tab itself held then. */
let own = saved;

function readNumbers(text: string): void {
  const numbers = NUMBERS.exec(text)?.[1];
  tabs = numbers && JSON.parse(numbers);
}

function agree(text: string | null, written: Place & Game): void {
  lastText = text;
  saved = written;
  own = { ...place(state), ...game(state) };
}

/** The state has just been made from this save. */
export function rememberSave(text: string | null): void {
  readNumbers(text ?? '');
  agree(text, { ...place(state), ...game(state) });
}

function readSave(): string | null {
  try {
    return localStorage.getItem(SAVE_KEY);
  } catch {
    return null;
  }
}

/**
 * How many moves another tab is ahead with the local game; below nought when it has saved before the last ones made here
 * had reached it. A game dealt anew is ahead of any other.
 */
function movesAhead(): number {
  if (state.offlineId !== own.offlineId) return -1;
  if (saved.offlineId !== state.offlineId) return Number.POSITIVE_INFINITY;
  return (saved.offline?.version ?? 0) - (state.offline?.version ?? 0);
}

/** Goes on with the local game where another tab has left it. */
export function takeGame(): void {
  if (movesAhead() <= 0) return;
  Object.assign(state, game(saved));
  own = { ...own, ...game(saved) };
}

/** Whoever holds the record of a session goes on with it while the same player has it. */
function keepSessions(auths: Record<string, Session>): void {
  for (const [server, session] of Object.entries(auths)) {
    const held = state.auths[server];
    if (held?.id !== session.id || same(held, session)) continue;
    for (const name of Object.keys(held)) delete held[name as keyof Session];
    auths[server] = Object.assign(held, session);
  }
}

export interface Heard {
  /** The last write of this tab that is in it. */
  ownWrite: number;
  movesAhead: number;
  hasMore: boolean;
}

/** Takes over what other tabs have saved since this one last looked; nothing when there is nothing. */
export function hear(): Heard | undefined {
  const text = readSave();
  if (text === null || text === lastText) return undefined;
  lastText = text;
  const { data } = restoreSave(text);
  // What nobody can read is written anew.
  if (!('version' in data)) return undefined;
  const theirs = initialState({ data, recovered: false });
  readNumbers(text);
  keepSessions(theirs.auths);
  const news = SHARED.filter((field) => !same(theirs[field], state[field]));
  for (const field of news) Object.assign(state, { [field]: theirs[field] });
  saved = { ...place(theirs), ...game(theirs) };
  const ownWrite = tabs ? (tabs[pageId] ?? 0) : writes;
  return { ownWrite, movesAhead: movesAhead(), hasMore: news.length > 0 };
}

/** A tab in a room says where the player is. One that has left takes back what it has said itself, and nothing else. */
function placeToSave(): Place {
  const here = place(state);
  if (state.online.room) return here;
  const isSaid = (field: keyof Place) =>
    !same(here[field], own[field]) && (here[field] || same(saved[field], own[field]));
  const fields = Object.keys(here) as (keyof Place)[];
  return Object.fromEntries(
    fields.map((field) => [field, (isSaid(field) ? here : saved)[field]]),
  ) as unknown as Place;
}

/** The room in which the player was last, in whatever tab of this device. */
export const lastSeat = () => placeToSave().activeSession;

/** Somebody else plays from now on, and has been nowhere yet, whatever tab the one before was in. */
export function forgetPlaces(): void {
  saved = { ...saved, lastRoom: '', departedRoom: undefined, activeSession: undefined };
}

/** Fails where the device has no room for it. The answer is the number of the write; nothing when all of it is there already. */
export function writeSave(): number | undefined {
  const shared = Object.fromEntries(SHARED.map((field) => [field, state[field]]));
  const ofTab = { ...game(movesAhead() > 0 ? saved : state), ...placeToSave() };
  const content = JSON.stringify({ ...shared, ...ofTab });
  if (content === lastText?.replace(NUMBERS, '}')) return undefined;
  const others = Object.entries(tabs ?? {}).filter(([tab]) => tab !== pageId);
  const numbers = Object.fromEntries([...others.slice(1 - MOST_TABS), [pageId, writes + 1]]);
  const text = `${content.slice(0, -1)},"tabs":${JSON.stringify(numbers)}}`;
  localStorage.setItem(SAVE_KEY, text);
  tabs = numbers;
  agree(text, ofTab);
  return ++writes;
}
