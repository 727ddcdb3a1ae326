import { botThinkingDelay } from '../../shared/bots';
import { cardTimeline, distributionDuration } from '../../shared/game/timeline';
import type { GameEventKind, GameState } from '../../shared/game/types';
import { ANSWER_SECONDS } from '../../shared/limits';
import {
  isAttended,
  isAway,
  participantOf,
  type RoomRecord,
  seatOf,
  type Turn,
  updateParticipant,
  without,
} from './record';

const SECOND = 1000;

/** How long a player who lost the connection keeps the seat before a robot takes it. */
export const RECONNECT_GRACE = 30 * SECOND;
/** How long the others wait for an absent host before somebody else may lead the room, and for one who starts no round. */
export const HOST_GRACE = 120 * SECOND;
/** How long a waiting room of strangers keeps the place of a player who has not come, and of one whose page is gone. */
export const ARRIVAL_GRACE = 30 * SECOND;
export const STRANGER_GRACE = 120 * SECOND;
/** A move sent in the last second still travels when the countdown shows zero. */
const TRAVEL_TIME = 800;

/** How long the tables announce what moves no card. */
const ANNOUNCED: Partial<Record<GameEventKind, number>> = {
  skip: 700,
  command: 750,
  tinka: 750,
  zobra: 1200,
};
const LONGEST_SHOW = 20 * SECOND;

/** How long the tables need to show what happened between two states of a game. */
function showTime(before: Readonly<GameState> | null, game: Readonly<GameState>): number {
  if (before?.round !== game.round) {
    const dealt = game.players.reduce((sum, { hand }) => sum + hand.length, 0);
    return Math.min(LONGEST_SHOW, distributionDuration(1, dealt));
  }
  const seen = before.events.at(-1)?.id ?? 0;
  const events = game.events.filter(({ id }) => id > seen);
  const announced = events.reduce((sum, { kind }) => sum + (ANNOUNCED[kind] ?? 0), 0);
  return Math.min(LONGEST_SHOW, cardTimeline(events).duration + announced);
}

/** Between two rounds the host has a clock, too. */
function followHost(room: RoomRecord, now: number): void {
  if (room.game?.phase === 'roundOver') room.hostUntil ??= now + HOST_GRACE;
  else if (room.hostUntil !== undefined) room.hostUntil = null;
}

/** Gives whoever is on turn a clock; a turn that goes on keeps the one it has. */
export function followTurn(before: RoomRecord, room: RoomRecord, now: number): void {
  followHost(room, now);
  const { game, turn } = room;
  const player = game?.phase === 'playing' ? seatOf(game, game.currentPlayerId) : undefined;
  if (!game || !player) {
    room.turn = null;
    return;
  }
  const robot = player.bot;
  if (turn?.playerId === player.id && turn.robot === robot) return;
  const window = game.duelFinish ? 'doubleZobra' : 'turn';
  const patience = game.duelFinish ? ANSWER_SECONDS * SECOND : game.rules.turnSeconds * SECOND;
  const length = robot ? botThinkingDelay(player.hand.length, room.pace) : patience;
  const startedAt = now + showTime(before.tournamentId === room.tournamentId ? before.game : null, game);
  room.turn = { playerId: player.id, robot, window, startedAt, deadline: startedAt + length, givenBack: 0 };
}

const postponed = (turn: Turn, time: number): Turn => ({
  ...turn,
  startedAt: turn.startedAt + time,
  deadline: turn.deadline + time,
});

/** The last person has gone: the table stands still until somebody comes back. */
export function stopTime(room: RoomRecord, now: number): void {
  if (!isAttended(room)) room.stoppedAt ??= now;
}

/** Whatever counts down goes on with the time that it had left when everybody was gone. */
function resumeTime(room: RoomRecord, now: number): void {
  const { stoppedAt, turn } = room;
  if (stoppedAt === null) return;
  // Over a restart the computer's clock may have been set back: then everything moves back with it.
  const pauseSince = (time: number) =>
    now < stoppedAt ? now - stoppedAt : Math.max(0, now - Math.max(stoppedAt, time));
  if (turn) room.turn = postponed(turn, pauseSince(turn.startedAt));
  if (room.hostUntil) room.hostUntil += pauseSince(room.hostUntil - HOST_GRACE);
  room.away = Object.fromEntries(
    Object.entries(room.away).map(([id, time]) => [id, time + pauseSince(time)]),
  );
  room.stoppedAt = null;
}

/** A participant opened a stream. What a lost connection took from a turn comes back, up to the usual grace. */
export function arrive(room: RoomRecord, id: string, now: number): void {
  resumeTime(room, now);
  const since = room.away[id];
  if (since === undefined) return;
  room.away = without(room.away, id);
  if (participantOf(room, id)?.awaited) updateParticipant(room, id, { awaited: undefined });
  const { turn } = room;
  if (turn?.playerId !== id) return;
  const lost = Math.max(0, now - Math.max(since, turn.startedAt));
  const givenBack = Math.min(lost, RECONNECT_GRACE - turn.givenBack);
  room.turn = { ...postponed(turn, givenBack), givenBack: turn.givenBack + givenBack };
}

/** When the turn is over; a player who is away may still come back in time. */
export function turnEnd(room: RoomRecord, turn: Turn): number {
  if (turn.robot) return turn.deadline;
  const grace = isAway(room, turn.playerId) ? RECONNECT_GRACE - turn.givenBack : 0;
  return turn.deadline + TRAVEL_TIME + grace;
}
