/*
 * Checks the view that viewFor cuts out for one participant, and whom canUseVoice lets speak. The
 * rows of the table start from a position built by the fixtures, name the viewer and list just the
 * fields that matter to them. They cover turn rights, ace blocks and the watching of other hands;
 * the last test covers players who have left.
 */
import { expect, it } from 'vitest';
import { canUseVoice, type GameView, viewFor } from '.';
import { type Position, position } from './fixtures';

/**
 * Shared by two rows: with three active players the view shows this block, with two it must come
 * out as null.
 */
const aceAttack = { count: 1, targetId: 'P1', sourceId: 'P3' };
/**
 * P4 has finished and P1 is eliminated, so only P2 and P3 can be watched, and P2 is on turn.
 */
const watching = {
  hands: ['', '4h', '4d 5d', ''],
  finishedIds: ['P4'],
  eliminatedIds: ['P1'],
  currentPlayerId: 'P2',
};

// Columns: label, position, viewer, expected fields and, optionally, the player the viewer asked
// to watch.
it.each<[string, Position, string, Partial<GameView>, string?]>([
  [
    'a turn',
    { hands: ['5h 4h', '3d', '4d'] },
    'P1',
    { legalIds: ['0-hearts-5'], canDraw: true, canPass: false },
  ],
  [
    'a card that suits, though it may not end the hand',
    { hands: ['7c', '3d', '4d'], rules: { finishSpecial: false } },
    'P1',
    { legalIds: ['0-clubs-7'] },
  ],
  [
    'a drawn card',
    { hands: ['5h 5d', '3d'], drawnCardId: '0-hearts-5' },
    'P1',
    { legalIds: ['0-hearts-5'], canDraw: false, canPass: true, drawnCardId: '0-hearts-5' },
  ],
  [
    'somebody else’s drawn card',
    { hands: ['5h 5d', '5s'], drawnCardId: '0-hearts-5' },
    'P2',
    { legalIds: [], canDraw: false, canPass: false, drawnCardId: null, observedHand: null },
  ],
  [
    'a block',
    { hands: ['Ah 5h', '3d', '4d'], aceAttack },
    'P1',
    { aceAttack, canDraw: false, canPass: true },
  ],
  ['no block in a duel', { hands: ['Ah 5h', '3d'], aceAttack }, 'P1', { aceAttack: null, canDraw: true }],
  [
    'whoever is on turn, to an eliminated player',
    watching,
    'P1',
    {
      canWatchHands: true,
      hand: [],
      observedHand: expect.objectContaining({ playerId: 'P2', followingTurn: true }),
    },
  ],
  [
    'a chosen hand',
    watching,
    'P1',
    { observedHand: expect.objectContaining({ playerId: 'P3', followingTurn: false }) },
    'P3',
  ],
  [
    'the turn instead of a finished player',
    watching,
    'P1',
    { observedHand: expect.objectContaining({ playerId: 'P2' }) },
    'P4',
  ],
  ['other hands to a finished player', watching, 'P4', { canWatchHands: true }],
])('shows %s', (_, from, viewer, shown, watched) => {
  // A partial match: fields that a row leaves out are not checked, but a listed array must match
  // in full.
  expect(viewFor(position(from), viewer, watched)).toMatchObject(shown);
});

it('lets whoever has left neither speak nor see the hand, and everybody speak before a game', () => {
  const game = position({ hands: ['5h', '4h'] });
  game.players[0].withdrawn = true;
  expect(viewFor(game, 'P1').hand).toEqual([]);
  expect(['P1', 'P2', 'P3'].map((id) => canUseVoice(game, id))).toEqual([false, true, false]);
  expect(canUseVoice(null, 'P3')).toBe(true);
});
