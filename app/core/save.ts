import { asRecord, type UnknownRecord } from '../../shared/values';
import { merge } from './merge';
import { currentSession } from './server';
import { type SavedState, state } from './state';

export const SAVE_KEY = 'korvane.v1';

const SAVED_FIELDS = Object.keys({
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
  offline: true,
  offlineId: true,
  setup: true,
  server: true,
  auths: true,
  entitlements: true,
  catalogPublication: true,
  inventoryAccess: true,
  ownedDecks: true,
  lastRoom: true,
  departedRoom: true,
  feedbackDrafts: true,
  rulePresets: true,
  matchmakingPreferences: true,
  publicRoomDraft: true,
  privateRoomDraft: true,
  spectatorRoom: true,
  activeSession: true,
  cloud: true,
} satisfies Record<keyof SavedState, true>) as (keyof SavedState)[];

type Texts = Map<keyof SavedState, string | undefined>;

/** The save as this page has last read or written it: whole, by field, and what the page itself held then. */
let lastText: string | null = null;
let savedTexts: Texts = new Map();
let ownTexts: Texts = new Map();

const textsOf = (saved: UnknownRecord): Texts =>
  new Map(SAVED_FIELDS.map((field) => [field, JSON.stringify(saved[field])]));
const fieldTexts = (): Texts => textsOf(state as unknown as UnknownRecord);
const read = (text: string | undefined) => text && JSON.parse(text);

/** The state has just been made from this save. */
export function rememberSave(text: string | null): void {
  lastText = text;
  savedTexts = fieldTexts();
  ownTexts = new Map(savedTexts);
}

/** Another tab may have written since this page did. */
function hearOthers(): void {
  try {
    const text = localStorage.getItem(SAVE_KEY);
    if (text === null || text === lastText) return;
    lastText = text;
    const saved = asRecord(JSON.parse(text));
    if ('version' in saved) savedTexts = textsOf(saved);
  } catch {
    // What nobody can read is written anew.
  }
}

/** What another tab has saved in this field; nothing when the save holds what this one wrote. */
export function savedByAnother<Field extends keyof SavedState>(field: Field): SavedState[Field] | undefined {
  hearOthers();
  const text = savedTexts.get(field);
  return text === ownTexts.get(field) ? undefined : read(text);
}

/** Whoever has signed in or out did so in every tab but those in a room, where the player of before stays. */
function isOfSamePlayer(): boolean {
  const player = currentSession();
  const saved: SavedState['auths'] = read(savedTexts.get('auths')) ?? {};
  return !player || Object.values(saved).some(({ id }) => id === player.id);
}

/**
 * After a reload, the player must find the room again, and the room the player. A tab that was only told that its own
 * room is over must not take that from the tab in which the player is now.
 */
const WAY_BACK: readonly (keyof SavedState)[] = ['auths', 'activeSession', 'lastRoom'];

/**
 * The same player's session may have been renewed in the other tab, and this one's is worth nothing then. Nor is that of
 * an account which the other tab has signed out.
 */
const isWayBack = (field: keyof SavedState): boolean =>
  state.online.room !== undefined &&
  WAY_BACK.includes(field) &&
  !(field === 'auths' && (isOfSamePlayer() || currentSession()?.account));

const LOCAL_GAME: readonly (keyof SavedState)[] = ['offline', 'offlineId'];

/**
 * How far another window's save is ahead of the local game held here, in moves; below nought when it fell behind,
 * because that window wrote before this one's moves had reached it. A game dealt anew is ahead of any other.
 */
export function movesAhead(): number {
  const theirs = savedByAnother('offline');
  const hasDealt = JSON.stringify(state.offlineId) !== ownTexts.get('offlineId');
  if (!theirs || hasDealt) return 0;
  const theirId = savedByAnother('offlineId') ?? state.offlineId;
  return theirId === state.offlineId
    ? theirs.version - (state.offline?.version ?? 0)
    : Number.POSITIVE_INFINITY;
}

/** These hold many things, and two tabs may each have changed another one. */
const COLLECTIONS: readonly (keyof SavedState)[] = [
  'profile',
  'rules',
  'settings',
  'stats',
  'salonPresets',
  'feedbackDrafts',
  'rulePresets',
  'matchmakingPreferences',
];

/** What this tab holds and what others have saved, put together: no tab undoes what was done in another. */
function together(own: Texts): Texts {
  const ahead = movesAhead();
  const choose = (field: keyof SavedState): string | undefined => {
    const [text, before, theirs] = [own, ownTexts, savedTexts].map((texts) => texts.get(field));
    if (ahead && LOCAL_GAME.includes(field)) return ahead > 0 ? theirs : text;
    if (text === before) return isWayBack(field) ? text : theirs;
    if (theirs === before || !COLLECTIONS.includes(field)) return text;
    return JSON.stringify(merge(read(before), read(text), read(theirs)));
  };
  return new Map(SAVED_FIELDS.map((field) => [field, choose(field)]));
}

export function writeSave(): void {
  const own = fieldTexts();
  const texts = together(own);
  const entries = [...texts].filter(([, text]) => text !== undefined);
  const save = `{${entries.map(([field, text]) => `"${field}":${text}`).join()}}`;
  // Another tab may have written a moment ago what can't be read here yet: whoever has nothing new leaves it alone.
  if (save !== lastText) localStorage.setItem(SAVE_KEY, save);
  lastText = save;
  savedTexts = texts;
  ownTexts = own;
}

/** Where a tab is says nothing about the others. */
const OF_TAB: readonly (keyof SavedState)[] = [...WAY_BACK, 'server', 'departedRoom', 'spectatorRoom'];
const GAME: readonly (keyof SavedState)[] = [...LOCAL_GAME, 'stats'];

/**
 * Brings here what was saved in other tabs, with the game that was played there or without, and tells whether there was
 * anything new but the game.
 */
export function takeBack(withGame = true): boolean {
  const own = fieldTexts();
  const texts = together(own);
  const isOurs = isOfSamePlayer();
  const fields = SAVED_FIELDS.filter((field) =>
    GAME.includes(field) ? withGame : isOurs && !OF_TAB.includes(field),
  );
  const news = fields.filter((field) => texts.get(field) !== own.get(field));
  for (const field of news) Object.assign(state, { [field]: read(texts.get(field)) });
  // What could not be saved here still differs from this.
  for (const field of fields) ownTexts.set(field, savedTexts.get(field));
  return news.some((field) => !GAME.includes(field));
}
