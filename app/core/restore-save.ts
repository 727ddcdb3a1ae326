import { asList, isFiniteNumber, isRecord, isText, type UnknownRecord } from '../../shared/values';
import { settingNamed } from './settings';

const RANKS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K', 'JOKER'];
const SUITS = ['hearts', 'diamonds', 'clubs', 'spades'];
const PHASES = ['playing', 'roundOver', 'tournamentOver'];

const RECORD_FIELDS = ['profile', 'salon', 'settings', 'stats', 'setup', 'auths'];

type Test = (value: unknown) => boolean;

const listOf =
  (test: Test): Test =>
  (value) =>
    Array.isArray(value) && value.every(test);

const isCard: Test = (card) =>
  isRecord(card) &&
  isText(card.id) &&
  RANKS.includes(card.rank as string) &&
  (card.rank === 'JOKER' || SUITS.includes(card.suit as string));

const isPlayer: Test = (player) =>
  isRecord(player) && isText(player.id) && isText(player.name) && listOf(isCard)(player.hand);

const isPile = listOf(isCard);
const isEventLog = listOf((event) => isRecord(event) && isText(event.text));

/** While a duel's last answer is awaited, one hand is empty and the other holds the one card that may answer. */
function isDuelFinish(game: UnknownRecord, finish: unknown): boolean {
  if (finish === undefined || finish === null) return true;
  if (!isRecord(finish) || game.phase !== 'playing' || finish.playerId === finish.responderId) return false;
  const out = [...(game.finishedIds as unknown[]), ...(game.eliminatedIds as unknown[])];
  const holds = (id: unknown, cards: number) =>
    !out.includes(id) &&
    (game.players as UnknownRecord[]).some(
      (player) => player.id === id && (player.hand as unknown[]).length === cards,
    );
  return (
    game.currentPlayerId === finish.responderId && holds(finish.playerId, 0) && holds(finish.responderId, 1)
  );
}

/** Enough of a game to be shown and played on. */
const isGame: Test = (game) =>
  isRecord(game) &&
  listOf(isPlayer)(game.players) &&
  (game.players as unknown[]).length >= 2 &&
  (game.players as unknown[]).length <= 20 &&
  isRecord(game.rules) &&
  isPile(game.discard) &&
  (game.discard as unknown[]).length > 0 &&
  isPile(game.drawPile) &&
  isEventLog(game.events) &&
  Array.isArray(game.finishedIds) &&
  Array.isArray(game.eliminatedIds) &&
  PHASES.includes(game.phase as string) &&
  isDuelFinish(game, game.duelFinish);

/** The turn clock's record inside a game; without one, the clock begins its own. */
const isClock: Test = (clock) =>
  isRecord(clock) &&
  isRecord(clock.inactivity) &&
  listOf(isText)(clock.temporaryBotIds) &&
  (clock.pausedAt === null || isFiniteNumber(clock.pausedAt));

export interface RestoredSave {
  data: UnknownRecord;
  /** Something that the player may miss was dropped. */
  recovered: boolean;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/**
 * Reads a save of any age and state of health. What cannot be relied on is dropped by itself, so that one
 * broken field never costs the player the others.
 */
export function restoreSave(text: string | null | undefined): RestoredSave {
  const saved = text === null || text === undefined ? {} : parse(text);
  if (!isRecord(saved)) return { data: {}, recovered: true };
  const data = { ...saved };
  let recovered = false;
  const drop = (record: UnknownRecord, field: string) => {
    delete record[field];
    recovered = true;
  };

  for (const field of RECORD_FIELDS) if (field in data && !isRecord(data[field])) drop(data, field);

  if (data.offline !== undefined && data.offline !== null && !isGame(data.offline)) {
    drop(data, 'offline');
    drop(data, 'offlineId');
  }

  if (isRecord(data.profile) && !isText(data.profile.name)) {
    data.profile = { ...data.profile };
    drop(data.profile as UnknownRecord, 'name');
  }

  if (isRecord(data.settings)) {
    const settings = { ...data.settings };
    for (const [name, value] of Object.entries(settings)) {
      const setting = settingNamed(name);
      if (!setting || setting.isValid(value)) continue;
      if (setting.isMinor) delete settings[name];
      else drop(settings, name);
    }
    data.settings = settings;
  }

  repairQuietly(data);
  return { data, recovered };
}

/** Fields whose loss the player would not notice. */
function repairQuietly(data: UnknownRecord): void {
  const records = (value: unknown) => asList(value).filter(isRecord);
  const { offline, stats, setup, salon, auths, catalogPublication } = data;
  if (isRecord(offline) && !isClock(offline.turnClockState))
    data.offline = { ...offline, turnClockState: undefined };
  if (isRecord(stats)) {
    // Nothing can be told of a game that nobody is known to have played.
    const history = records(stats.history).filter(({ players }) => Number.isInteger(players));
    data.stats = { ...stats, history, seen: asList(stats.seen) };
  }
  if (isRecord(setup)) data.setup = { ...setup, botProfiles: asList(setup.botProfiles) };
  if (isRecord(salon) && !Array.isArray(salon.objects)) {
    const { objects: _, ...rest } = salon;
    data.salon = rest;
  }
  if (isRecord(auths))
    data.auths = Object.fromEntries(
      Object.entries(auths).filter(([, session]) => isRecord(session) && isText(session.token)),
    );
  // The rights are read before the first page is drawn: a broken one would keep the game from starting.
  if (isRecord(catalogPublication))
    data.catalogPublication = { ...catalogPublication, items: records(catalogPublication.items) };
  data.entitlements = asList(data.entitlements).filter(isText);
  if (!isText(data.server)) delete data.server;
  if (!isRecord(data.activeSession)) delete data.activeSession;
}
