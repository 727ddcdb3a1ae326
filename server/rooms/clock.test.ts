/*
 * Checks the clock that followTurn gives to the player who has to answer a duel.
 */
import { expect, it } from 'vitest';
import { createGame } from '../../shared/game';
import { followTurn } from './clock';
import { newRoom, newRoomInput } from './new-room';

it('gives twenty seconds to answer a Zobra, whatever the turns of the table', () => {
  const players = ['ana', 'bo'].map((id) => ({ id, name: id }));
  const game = createGame({ players, rules: { turnSeconds: 120 }, seed: 1 });
  const before = {
    code: 'ABCDEF',
    inviteCode: 'ABCDEF',
    ...newRoom(players[0], newRoomInput.parse({}), 0),
    game,
  };
  // Round and events are the same in both states, so no time for showing is added: the clock runs
  // from 1000 to 21,000, not to 121,000.
  const room = { ...before, game: { ...game, duelFinish: { playerId: 'bo', responderId: 'ana' } } };
  followTurn(before, room, 1000);
  expect(room.turn).toMatchObject({
    playerId: 'ana',
    window: 'doubleZobra',
    startedAt: 1000,
    deadline: 21_000,
  });
});
