/*
 * Checks announcementGameBlocked with one situation per row: the row's changes are laid over a
 * live state, and its last value says whether announcements must wait. The rows with a game start
 * from the same one, made for three players with a fixed seed.
 */
import { expect, test } from 'vitest';
import { createGame, withdrawPlayer } from '../../../shared/game';
import type { Room } from '../../../shared/protocol/room';
import type { Situation } from '../../core/fixtures';
import { liveState, type State } from '../../core/state';
import { announcementGameBlocked } from './game-gate';

const game = createGame({ players: ['you', 'a', 'b'].map((id) => ({ id, name: id })), seed: 1 });
/**
 * `changes` is spread last, so a row can put another game in the room's place for it.
 */
const online = (changes: object, inLobby = false) => ({
  online: { room: { game, inLobby, ...changes } as unknown as Room },
});
const activeSession = { mode: 'online', code: 'ABC123', server: '' } as const;

test.each<[string, Situation, boolean]>([
  ['at home', {}, false],
  ['at the table', { page: { route: 'game' } }, true],
  ['during the first run', { screens: { onboardingPending: true } }, true],
  ['while a table is being found again', { online: { recoveringActive: true } }, true],
  ['away from an online table', { activeSession }, true],
  ['in the lobby of a room', { activeSession: { ...activeSession, lobby: true } }, false],
  ['with a game against robots to go on with', { offline: game }, true],
  ['with a game that was given up', { offline: withdrawPlayer(game, 'you') }, false],
  ['with a round that is won', { offline: { ...game, finishedIds: ['you'] } }, false],
  ['with a tournament that is over', { offline: { ...game, phase: 'tournamentOver' } }, false],
  ['in a room that plays', online({}), true],
  ['in a room that plays without the player', online({ game: { ...game, eliminatedIds: ['you'] } }), false],
  ['in the lobby of a room that plays', online({}, true), false],
])('announcements wait %s: %#', (_, changes, isBlocked) => {
  // The spread is shallow: a row that gives `online` or `screens` replaces that whole part. In the
  // room rows `recoveringActive` is therefore undefined, which counts as false.
  expect(announcementGameBlocked({ ...liveState(), ...changes } as State, 'you')).toBe(isBlocked);
});
