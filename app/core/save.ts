import { asRecord, type UnknownRecord } from '../../shared/values';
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

const fieldTexts = (): Texts => new Map(SAVED_FIELDS.map((field) => [field, JSON.stringify(state[field])]));

/** The state has just been made from this save. */
export function rememberSave(text: string | null): void {
  lastText = text;
  savedTexts = fieldTexts();
  ownTexts = fieldTexts();
}

/** The whole save of another tab that has written since this page did; nothing when none has. */
function savedElsewhere(): UnknownRecord | undefined {
  try {
    const text = localStorage.getItem(SAVE_KEY);
    if (text === null || text === lastText) return undefined;
    const saved = asRecord(JSON.parse(text));
    return 'version' in saved ? saved : undefined;
  } catch {
    return undefined;
  }
}

/**
 * After a reload, the player must find the room again, and the room the player. A tab that was only told that its own
 * room is over must not take that from the tab in which the player is now.
 */
const WAY_BACK: readonly (keyof SavedState)[] = ['auths', 'activeSession', 'lastRoom'];

function isWayBack(field: keyof SavedState, theirs: string | undefined): boolean {
  if (!state.online.room || !WAY_BACK.includes(field)) return false;
  // The same player's session may have been renewed in the other tab, and this one's is worth nothing then.
  const players = field === 'auths' && theirs ? Object.values(JSON.parse(theirs) as SavedState['auths']) : [];
  return !players.some(({ id }) => id === currentSession()?.id);
}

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

/** Every tab holds the whole state, and an idle one must not undo what was played in another. */
export function writeSave(): void {
  const own = fieldTexts();
  const elsewhere = savedElsewhere();
  const texts: Texts = new Map();
  const ahead = movesAhead();
  for (const [field, text] of own) {
    const theirs = elsewhere ? JSON.stringify(elsewhere[field]) : savedTexts.get(field);
    const isGame = LOCAL_GAME.includes(field);
    const isLate = isGame && ahead > 0;
    const isNewer = isGame && ahead < 0;
    const isOwn = !isLate && (isNewer || text !== ownTexts.get(field) || isWayBack(field, theirs));
    texts.set(field, isOwn ? text : theirs);
  }
  const entries = [...texts].filter(([, text]) => text !== undefined);
  const save = `{${entries.map(([field, text]) => `"${field}":${text}`).join()}}`;
  localStorage.setItem(SAVE_KEY, save);
  lastText = save;
  savedTexts = texts;
  ownTexts = own;
}

/** What another tab has saved in this field; nothing when the save holds what this one wrote. */
export function savedByAnother<Field extends keyof SavedState>(field: Field): SavedState[Field] | undefined {
  const elsewhere = savedElsewhere();
  const text = elsewhere ? JSON.stringify(elsewhere[field]) : savedTexts.get(field);
  return text === undefined || text === ownTexts.get(field) ? undefined : JSON.parse(text);
}

const GAME = ['offline', 'offlineId', 'stats'] as const;

/** Brings back the game that was played on in another tab while this one was out of sight. */
export function takeGameBack(): void {
  const own = fieldTexts();
  // What could not be saved here is still newer than any save.
  if (movesAhead() <= 0 && GAME.some((field) => own.get(field) !== ownTexts.get(field))) return;
  const elsewhere = savedElsewhere();
  for (const field of GAME) {
    const text = elsewhere ? JSON.stringify(elsewhere[field]) : savedTexts.get(field);
    if (text === own.get(field)) continue;
    Object.assign(state, { [field]: text && JSON.parse(text) });
    ownTexts.set(field, text);
  }
}
