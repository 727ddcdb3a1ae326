/*
 * Checks when the card movements of a log start and how long they last. The first table gives
 * events, the jobs they should become and the total, which includes the pause after the last job;
 * the second covers the opening deal.
 */
import { expect, test } from 'vitest';
import { cardTimeline, distributionDuration } from './timeline';
import type { GameEvent } from './types';

/**
 * Called without cards it gives an empty list, which is timed as one card, just like a missing
 * list.
 */
const play = (...cards: string[]) => ({ kind: 'play', cards });

/** [start, length, cards that fly] of every job, then the length of the whole. */
test.each<[string, object[], (number | undefined)[][], number]>([
  ['nothing new', [], [], 0],
  [
    'a draw that needed the played cards',
    [
      { kind: 'recycle', amount: 30 },
      { kind: 'draw', amount: 1 },
    ],
    [
      [0, 1000],
      [1000, 520, 1],
    ],
    1570,
  ],
  ['three cards in one play', [play('a', 'b', 'c')], [[0, 1760]], 1795],
  [
    'a play without its cards',
    [{ kind: 'play' }, play()],
    [
      [0, 520],
      [555, 520],
    ],
    1110,
  ],
  ['a penalty', [{ kind: 'penalty', amount: 5 }], [[0, 1480, 5]], 1530],
  [
    'an empty bank',
    [
      { kind: 'draw', amount: 0 },
      { kind: 'penalty', amount: -2 },
    ],
    [],
    0,
  ],
  [
    'amounts of old games',
    [{ kind: 'draw' }, { kind: 'penalty', amount: Number.NaN }],
    [
      [0, 520, 1],
      [570, 520, 1],
    ],
    1140,
  ],
  ['part of a card', [{ kind: 'penalty', amount: 2.7 }], [[0, 760, 2]], 810],
  [
    'a call between two plays',
    [play('a'), { kind: 'tinka' }, { kind: 'skip', amount: 3 }, play('b')],
    [
      [0, 520],
      [555, 520],
    ],
    1110,
  ],
])('%s', (_, events, jobs, duration) => {
  const timeline = cardTimeline(events as GameEvent[]);
  expect(timeline.jobs.map((job) => [job.at, job.duration, job.count].slice(0, job.count ? 3 : 2))).toEqual(
    jobs,
  );
  expect(timeline.jobs.every(({ count, visualCount }) => count === visualCount)).toBe(true);
  // Three cards in one play take 520 + 2 × 620 = 1760, and the pause of 35 makes 1795.
  expect(timeline.duration).toBe(duration);
});

// Four players with 7 cards need 27 steps of 210 and two flights of 520, so 6710. Without players
// no steps remain, only the 1040.
test.each([
  [4, 7, 6710],
  [2, 5, 2930],
  [0, 7, 1040],
])('dealing %i players %i cards each takes %i ms', (players, cards, duration) => {
  expect(distributionDuration(players, cards)).toBe(duration);
});
