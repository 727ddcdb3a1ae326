import { expect, test } from 'vitest';
import { arrange, type Table } from './arrange';
import { overlaps } from './boxes';
import { boxesOf } from './flat-piles';

/** A phone's table as its style sheet draws it. */
function table(players: number, width: number, height: number): Table {
  const isCrowd = players > 4;
  const free = isCrowd ? 24 : 0;
  return {
    width,
    height: height - free,
    roomTop: free,
    rim: { left: 34, right: width - 34, top: 42, bottom: height - 22 },
    pileNeeds: { width: 76, gap: 18, caption: 39, bankCaption: 76, topCaption: 95 },
    labels: Array.from({ length: players }, () =>
      isCrowd ? { width: 96, height: 26 } : { width: 68, height: 58 },
    ),
    isCrowd,
    portrait: 26,
  };
}

const HEIGHTS = Array.from({ length: 75 }, (_, step) => 174 + 4 * step);

test.each([2, 3, 4, 5, 6, 7, 8])(
  '%i players: the card to be answered can be read on the lowest table, and grows with it',
  (players) => {
    for (const width of [360, 375, 390]) {
      let before = 0;
      for (const height of HEIGHTS) {
        const place = `${width} × ${height}`;
        const shown = table(players, width, height);
        const { seats, piles } = arrange(shown);
        expect(piles.isFree, place).toBe(true);
        expect(piles.width, place).toBeGreaterThanOrEqual(60);
        expect(piles.width, `${place}, after ${before} px`).toBeGreaterThanOrEqual(before - 4);
        const things = [...seats, ...boxesOf(piles, shown.pileNeeds).slice(0, 2)];
        const covered = things.filter((one, index) =>
          things.slice(index + 1).some((other) => overlaps(one, other)),
        );
        // The cards lie side by side, each with the ring of the bank around it.
        expect(covered, place).toEqual([]);
        before = piles.width;
      }
    }
  },
);
