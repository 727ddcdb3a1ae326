/*
 * Checks and applies what players settle before a tournament starts: robots, pace, difficulty,
 * rules, packs, places, and who is ready. Changes to rules, packs or capacity run through `agree`,
 * which raises `room.revision` and empties `room.readyIds`. Players then confirm with `ready`, and
 * `start` checks the revision and those confirmations before the tournament begins. Code that
 * changes one of these three settings by another way has to call `renewAgreement` itself, or old
 * confirmations go on counting.
 */
import { z } from 'zod';
import { BOT_PERSONAS, botPersona } from '../../shared/bots';
import { cleanLine } from '../../shared/clean-text';
import { normalizeRules } from '../../shared/game';
import { Refusal } from '../core/http';
import { type Call, command, waitingCommand } from './command';
import { startTournament } from './play';
import { humansOf, isFull, type RoomRecord, reservedPlaces } from './record';
import { namedRefusal } from './refusals';

export const rules = z.record(z.string(), z.unknown()).transform((input) => normalizeRules(input));
/**
 * One sentence serves for a fraction, a number too small and one too large.
 */
const wholeNumber = (least: number, most: number, sentence: string) =>
  z.int(sentence).min(least, sentence).max(most, sentence);
export const deckCount = wholeNumber(1, 8, 'Choisissez de 1 à 8 paquets.');
/** The packs of a table belong to whoever opens it or changes their number. */
export function requireDecks(wanted: number, owned: number): void {
  // Equal is enough: with 3 packs owned, 3 pass and 4 are refused.
  if (wanted > owned) throw new Refusal(403, 'Le paquet choisi doit être débloqué.');
}
export const capacity = wholeNumber(2, 20, 'Choisissez de 2 à 20 places.');
export const pace = z.enum(['relaxed', 'normal', 'quick']);
export const difficulty = z.enum(['easy', 'normal', 'hard']);
export const roomName = z.string().transform((name) => cleanLine(name));

const revision = z.union([z.string(), z.number()]).optional();

type Agreement = Pick<RoomRecord, 'capacity' | 'rules' | 'deckCount'>;

/** Everybody confirms again what the host has changed. */
export function renewAgreement(room: RoomRecord): void {
  // After a step from 4 to 5, a `ready` that still quotes 4 is refused.
  room.revision++;
  room.readyIds = [];
}

/**
 * Everything that can refuse comes before the first write, so a refused change leaves the room as
 * it was. `decks` is asked only when the number of packs really changes.
 */
function agree({ room, decks }: Call, changes: Partial<Agreement>): void {
  if (changes.deckCount !== undefined && changes.deckCount !== room.deckCount)
    requireDecks(changes.deckCount, decks());
  // Reserved places count too: with 3 participants and 1 reservation, a capacity of 3 is refused
  // and 4 is accepted.
  const taken = room.participants.length + reservedPlaces(room);
  if (changes.capacity !== undefined && changes.capacity < taken) {
    throw new Refusal(409, `${taken} places sont déjà prises dans ce salon.`);
  }
  // Settings left out arrive as undefined and must go, or `Object.assign` would wipe the room's
  // values.
  const given = Object.entries(changes).filter(([, value]) => value !== undefined);
  // Compared as JSON because `rules` is an object, and a freshly parsed one is never identical to
  // the room's.
  const isNew = ([key, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(room[key as keyof Agreement]);
  // Sending the same settings again costs nobody their confirmation.
  if (!given.some(isNew)) return;
  Object.assign(room, Object.fromEntries(given));
  renewAgreement(room);
}

/** Rooms that strangers share have a revision, and every answer must be about the current one. */
function checkRevision(room: RoomRecord, quoted: string | number | undefined): void {
  // Compared as text, so 5 and '5' both match revision 5. An answer without a revision passes only
  // in a room without `discovery`.
  if (quoted === undefined ? !room.discovery : String(quoted) === String(room.revision)) return;
  throw new Refusal(409, 'Les réglages du salon ont changé. Regardez-les avant de confirmer.');
}

function checkEverybodyReady(room: RoomRecord): void {
  if (!room.discovery) return;
  // Robots are participants as well, so they help to fill the table; below, only humans have to be
  // ready.
  if (room.discovery.kind === 'match' && room.participants.length < room.capacity) {
    throw new Refusal(409, 'La table attend encore des joueurs.');
  }
  if (humansOf(room).some(({ id }) => !room.readyIds.includes(id))) {
    throw new Refusal(409, 'Attendez que tout le monde soit prêt.');
  }
}

function addRobot(room: RoomRecord): void {
  if (isFull(room)) throw namedRefusal('room-full');
  // The number in the id also chooses the robot's face.
  const free = (number: number) => !room.participants.some(({ id }) => id === `bot-${number}`);
  // Takes the first free number, so one that a removed robot had is used again. The `!` relies on
  // a persona being left over.
  const number = [...BOT_PERSONAS.keys()].find(free)!;
  const persona = botPersona(undefined, number);
  const robot = { id: `bot-${number}`, name: persona.name, avatar: persona.id, bot: true as const };
  room.participants = [...room.participants, robot];
}

/** What is settled before a game begins. */
export const WAITING_COMMANDS = {
  addBot: waitingCommand({}, ({ room }) => addRobot(room)),
  difficulty: waitingCommand({ difficulty }, ({ room }, input) => {
    // Neither this nor the pace goes through `agree`, so confirmations stand.
    room.difficulty = input.difficulty;
  }),
  pace: waitingCommand({ pace }, ({ room }, input) => {
    room.pace = input.pace;
  }),
  rules: waitingCommand({ rules }, agree),
  decks: waitingCommand({ deckCount }, agree),
  configureRoom: waitingCommand(
    { rules: rules.optional(), capacity: capacity.optional(), deckCount: deckCount.optional() },
    agree,
  ),
  configurePrivate: waitingCommand({ name: roomName, capacity }, (call, { name, ...changes }) => {
    // Measures the name after `cleanLine` has run on it.
    if (name.length < 3 || name.length > 40) {
      throw new Refusal(400, 'Donnez au salon un nom de 3 à 40 caractères.');
    }
    // Comes before the name is set, so that a refused capacity does not leave a renamed room
    // behind.
    agree(call, changes);
    call.room.name = name;
  }),
  ready: command({ ready: z.boolean().default(true), revision }, ({ room, id }, input) => {
    if (room.game) throw new Refusal(409, 'La partie est déjà lancée.');
    checkRevision(room, input.revision);
    // Taking the player out first keeps the id from standing there twice when they confirm again.
    const others = room.readyIds.filter((readyId) => readyId !== id);
    room.readyIds = input.ready ? [...others, id] : others;
  }),
  start: waitingCommand({ revision }, ({ room }, input) => {
    checkRevision(room, input.revision);
    if (room.participants.length < 2) throw new Refusal(409, 'Il faut au moins deux joueurs.');
    checkEverybodyReady(room);
    startTournament(room);
  }),
};
