import { randomBytes } from 'node:crypto';
import {
  applyAction,
  chooseBotAction,
  createGame,
  type GameAction,
  type GameState,
  isSpectator,
  RuleError,
  setTemporaryBot,
  timeoutAction,
  withdrawPlayer,
} from '../../shared/game';
import { MISSED_TURNS } from '../../shared/limits';
import { Refusal } from '../core/http';
import { logError } from '../core/log';
import {
  humansOf,
  isAway,
  isQualified,
  isRunning,
  type Participant,
  participantOf,
  type RoomRecord,
  seatOf,
  updateParticipant,
  without,
} from './record';
import { namedRefusal } from './refusals';
import { dealAgain, reshuffleBank, secretSeed } from './secrecy';

/** A new tournament for everybody in the room. */
export function startTournament(room: RoomRecord): void {
  const players = room.participants.map(({ id, name, avatar, bot }) => ({ id, name, avatar, bot }));
  const { rules, deckCount } = room;
  room.game = dealAgain(createGame({ players, rules, deckCount, seed: secretSeed() }));
  room.tournamentId = randomBytes(8).toString('hex');
  room.entryRequests = [];
  room.turn = null;
  room.missedTurns = {};
  room.standInIds = [];
  room.participants = room.participants.map(({ watchId: _, ...person }) => ({ ...person, atTable: true }));
}

export function canStartNextRound(room: RoomRecord, id: string): boolean {
  if (room.game?.phase !== 'roundOver' || !participantOf(room, id)) return false;
  return room.hostId === id || isAway(room, room.hostId) || room.hostUntil === 0;
}

export function canJoinTable(room: RoomRecord, id: string): boolean {
  const { game } = room;
  const person = participantOf(room, id);
  if (!game || !person || person.atTable) return false;
  const seat = seatOf(game, id);
  return !isRunning(game) || (!!seat && !seat.withdrawn);
}

/** The member may take the running hand back from the robot. */
export function canReclaim(room: RoomRecord, id: string): boolean {
  const { game } = room;
  return (
    room.standInIds.includes(id) &&
    game?.phase === 'playing' &&
    isQualified(game, id) &&
    !isSpectator(game, id)
  );
}

export function playAction(room: RoomRecord, id: string, action: GameAction): void {
  if (!room.game) throw new Refusal(409, 'La partie n’a pas encore commencé.');
  if (action.type === 'nextRound') {
    if (!canStartNextRound(room, id)) throw new Refusal(403, 'Seul l’hôte peut lancer la manche suivante.');
    startNextRound(room, id, action);
    return;
  }
  if (seatOf(room.game, id)?.withdrawn) throw namedRefusal('tournament-left');
  if (room.standInIds.includes(id)) throw new Refusal(409, 'Reprenez votre main avant de jouer.');
  takeTurn(room, id, action);
  room.missedTurns = without(room.missedTurns, id);
}

function startNextRound(room: RoomRecord, id: string, action: GameAction): void {
  room.game = dealAgain(applyAction(withSecretSeed(room.game!), id, action));
  room.turn = null;
  // Whoever is still in the tournament is dealt in, also from the room's lobby. An eliminated host goes to watch.
  const comes = (person: Participant) =>
    isQualified(room.game, person.id) || (person.id === id && canJoinTable(room, id));
  room.participants = room.participants.map((person) =>
    comes(person) ? { ...person, atTable: true } : person,
  );
  if (canReclaim(room, id)) reclaimSeat(room, id);
}

const withSecretSeed = (game: Readonly<GameState>): GameState => ({ ...game, seed: secretSeed() });

function takeTurn(room: RoomRecord, id: string, action: GameAction): void {
  const before = room.game!;
  const game = applyAction(withSecretSeed(before), id, action);
  const seen = before.events.at(-1)?.id ?? 0;
  if (game.events.some((event) => event.kind === 'recycle' && event.id > seen)) reshuffleBank(game);
  room.game = game;
  // Whoever may still play the card just drawn is in the same turn.
  const goesOn = game.currentPlayerId === id && game.drawnCardId !== null && before.drawnCardId === null;
  if (!goesOn) room.turn = null;
}

/** The turn's time is up. */
export function missTurn(room: RoomRecord, id: string): void {
  takeTurn(room, id, timeoutAction(room.game!, id));
  // A timed-out player keeps the card drawn, so that the turn always ends.
  if (room.game!.phase === 'playing' && room.game!.currentPlayerId === id && room.game!.drawnCardId) {
    takeTurn(room, id, timeoutAction(room.game!, id));
  }
  const missed = (room.missedTurns[id] ?? 0) + 1;
  room.missedTurns = { ...room.missedTurns, [id]: missed };
  const { game } = room;
  if (missed >= MISSED_TURNS && game?.phase === 'playing' && !isSpectator(game, id)) replacePlayer(room, id);
}

export function playRobot(room: RoomRecord, id: string): void {
  try {
    takeTurn(room, id, chooseBotAction(room.game!, id, room.difficulty));
  } catch (error) {
    if (!(error instanceof RuleError)) throw error;
    // Whatever a robot got wrong, the others' game goes on.
    logError(`Robot refused in room ${room.code}: ${error.message}`);
    takeTurn(room, id, timeoutAction(room.game!, id));
  }
}

/** A robot plays on with this player's hand until the player takes it back. */
export function replacePlayer(room: RoomRecord, id: string): void {
  room.game = setTemporaryBot(room.game!, id, true);
  if (!room.standInIds.includes(id)) room.standInIds = [...room.standInIds, id];
}

export function reclaimSeat(room: RoomRecord, id: string): void {
  room.game = setTemporaryBot(room.game!, id, false);
  room.standInIds = room.standInIds.filter((standInId) => standInId !== id);
  room.missedTurns = without(room.missedTurns, id);
}

/** A player who comes back while there is nothing to play simply has the seat again. */
export function resumeSeat(room: RoomRecord, id: string): void {
  const held = room.standInIds.includes(id) && isQualified(room.game, id);
  if (held && !canReclaim(room, id)) reclaimSeat(room, id);
}

/** The player gives the tournament up; a robot plays the seat to its end. */
export function withdraw(room: RoomRecord, id: string): void {
  if (!isQualified(room.game, id)) return;
  room.game = withdrawPlayer(room.game!, id);
  room.standInIds = room.standInIds.filter((standInId) => standInId !== id);
}

/**
 * Between two rounds, or after the own hand, going to the lobby gives nothing up. Whoever meant to do that and was
 * overtaken by the next round stays in the tournament.
 */
export function leaveTable(room: RoomRecord, id: string, withdraws: boolean): void {
  const { game } = room;
  if (!game || !participantOf(room, id)?.atTable) return;
  if (game.phase === 'playing' && isQualified(game, id) && !isSpectator(game, id)) {
    if (!withdraws) throw new Refusal(409, 'La manche suivante vient de commencer, et vous en êtes !');
    withdraw(room, id);
  }
  updateParticipant(room, id, { atTable: false });
  clearDesertedTable(room);
}

/** The humans for whom a game goes on: those at the table, and those who only wait for the next round. */
export const guestsOf = (room: RoomRecord) =>
  humansOf(room).filter(({ id, atTable }) => atTable || isQualified(room.game, id));

export function clearDesertedTable(room: RoomRecord): void {
  if (room.game && guestsOf(room).length === 0) clearTable(room);
}

/** The game is over, and the room waits for the next one. */
export function clearTable(room: RoomRecord): void {
  room.game = null;
  room.tournamentId = null;
  room.turn = null;
  room.missedTurns = {};
  room.standInIds = [];
  room.readyIds = [];
  room.participants = room.participants.map(({ atTable: _, watchId: __, ...person }) => person);
}
