/*
 * Checks how a game carries on without one of its players, from a single timed-out turn to a seat
 * given up for good. Each test builds a position, passes it to one of the absence functions and,
 * where the result must still be playable, on to the rule engine. Results are new states with a
 * higher version, or the very same object when there was nothing to change.
 */
import { expect, it } from 'vitest';
import {
  applyAction,
  resolveAutomaticTurns,
  setTemporaryBot,
  timeoutAction,
  withDealTime,
  withdrawPlayer,
} from '.';
import { type Position, position } from './fixtures';

const aceAttack = { count: 1, targetId: 'P1', sourceId: 'P3' };
const attack = { amount: 4, hasJoker: true, lastRank: 'JOKER', sourceId: 'P2' } as const;

// The block row deals a third hand because a block makes the turn pass only with more than two
// active players. The other passes come from a pending duel finish or a card already drawn; a
// penalty is paid by drawing.
it.each<[string, Position, 'draw' | 'pass']>([
  ['draws a card', { hands: ['5h', '5d 4d'] }, 'draw'],
  ['pays a penalty', { hands: ['5h', '5d 4d'], attack }, 'draw'],
  ['serves a block', { hands: ['Ah 4h', '5d', '5s'], aceAttack }, 'pass'],
  [
    'gives up the answer to a duel finish',
    { hands: ['5h', ''], duelFinish: { playerId: 'P2', responderId: 'P1' } },
    'pass',
  ],
  ['keeps a drawn card', { hands: ['5h', '5d'], drawnCardId: '0-hearts-5' }, 'pass'],
])('a timed-out turn %s', (_, from, type) => {
  const game = position(from);
  const action = timeoutAction(game, 'P1');
  expect(action).toEqual({ type, version: 1 });
  // Applying the action proves that the engine accepts the choice in that position, not merely
  // that its type looks right.
  expect(applyAction(game, 'P1', action).version).toBe(2);
  expect(() => timeoutAction(game, 'P2')).toThrow('Ce n’est pas votre tour.');
});

it('lets a robot stand in and gives the seat back', () => {
  const game = position({ hands: ['5h', '5d'] });
  const away = setTemporaryBot(game, 'P1', true);
  const back = setTemporaryBot(away, 'P1', false);
  // Asking for the state that the seat already has returns the same object, so no version or event
  // is added. The two real changes take the version from 1 to 3.
  expect(setTemporaryBot(away, 'P1', true)).toBe(away);
  expect(back).toEqual({ ...game, version: 3, events: back.events });
  expect(back.events.map(({ text }) => text)).toEqual([
    'P1 est absent. Un robot joue temporairement à sa place.',
    'P1 reprend sa place et sa main actuelle.',
  ]);
  expect(() => setTemporaryBot(game, 'P9', true)).toThrow('Joueur introuvable.');
});

it('lets a player leave once, for good, while the tournament runs', () => {
  const game = withdrawPlayer(
    position({ hands: ['', '5d', ''], phase: 'roundOver', eliminatedIds: ['P3'] }),
    'P1',
  );
  expect(game).toMatchObject({ version: 2, players: [{ bot: true, withdrawn: true }, {}, {}] });
  // The withdrawn seat is still dealt four cards, since a robot plays it, whereas the eliminated
  // P3 gets none.
  expect(applyAction(game, 'P2', { type: 'nextRound' }).players.map(({ hand }) => hand.length)).toEqual([
    4, 4, 0,
  ]);
  expect(() => withdrawPlayer(game, 'P1')).toThrow('Vous avez déjà quitté ce tournoi.');
  expect(() => setTemporaryBot(game, 'P1', false)).toThrow('Ce joueur a abandonné le tournoi.');
  // P1 has already withdrawn here, so this message also shows that the end of the tournament is
  // tested first.
  expect(() => withdrawPlayer({ ...game, phase: 'tournamentOver' }, 'P1')).toThrow(
    'Le tournoi est déjà terminé.',
  );
});

// Without a deal time, a later round takes the current version, 900, as its start. A recorded 850
// is kept, and a first round is left without one.
it('counts the moves of a round that was dealt before they were counted from the time of the update', () => {
  const saved = position({ hands: ['5h', '5d', '5s'], round: 3, version: 900 });
  expect(withDealTime(saved).dealtAt).toBe(900);
  expect(withDealTime({ ...saved, dealtAt: 850 }).dealtAt).toBe(850);
  expect(withDealTime({ ...saved, round: 1 }).dealtAt).toBeUndefined();
});

it('carries out a skip that a saved game was waiting for', () => {
  const waiting = position({ hands: ['5h', '5d', '5s'], aceAttack });
  expect(resolveAutomaticTurns(waiting)).toMatchObject({
    version: 2,
    aceAttack: null,
    currentPlayerId: 'P2',
  });
  // With an ace in hand the target still has a decision to make, so nothing is resolved and the
  // same object comes back.
  const choosing = position({ hands: ['Ah', '5d', '5s'], aceAttack });
  expect(resolveAutomaticTurns(choosing)).toBe(choosing);
});
