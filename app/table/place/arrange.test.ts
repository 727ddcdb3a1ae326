/*
 * Sweeps table sizes to check that the arrangement never gives up readable piles or lets things
 * cover each other. For each number of players it starts at the lowest height listed and grows the
 * table in steps of 12 px, carrying the last pile width along to compare with the next.
 */
import { expect, test } from 'vitest';
import { arrange, type Table } from './arrange';
import { overlaps } from './boxes';

/** A phone's table as its style sheet draws it. */
function table(players: number, width: number, height: number): Table {
  const isCrowd = players > 4;
  // Taken off the height and handed over as `roomTop`, so the room still ends at the full height:
  // 180 gives 13 on top and 167 below.
  const roomTop = isCrowd ? Math.min(24, Math.max(0, height - 167)) : 0;
  return {
    width,
    height: height - roomTop,
    roomTop,
    rim: { left: 0.1 * width, right: 0.9 * width, top: 0.19 * height - 18, bottom: 0.86 * height + 18 },
    pileNeeds: {
      width: 76,
      gap: 18,
      captions: { wide: { height: 39, bank: 76, top: 95 }, narrow: { height: 39, bank: 52, top: 52 } },
    },
    labels: Array.from({ length: players }, () =>
      isCrowd ? { width: 112, height: 26 } : { width: 104, height: 58 },
    ),
    isCrowd,
    portrait: isCrowd ? 26 : 40,
  };
}

/** The lowest table on which so many find their places beside a card that can be read. */
const LOWEST = { 2: 136, 3: 136, 4: 136, 5: 136, 8: 136, 10: 152, 14: 224, 20: 244 };

test.each(Object.entries(LOWEST))(
  '%s players: the card to be answered can be read on the lowest table, and grows with it',
  (players, lowest) => {
    for (const width of [320, 360, 375, 452]) {
      let before = 0;
      for (let height = lowest; height < 480; height += 12) {
        const place = `${width} × ${height}`;
        const { seats, piles } = arrange(table(Number(players), width, height));
        expect(piles.isFree, place).toBe(true);
        // 55 is 76 × 0.73 rounded down, the `READABLE` share. A taller table may cost the piles 4
        // px at most.
        expect(piles.width, `${place}, after ${before} px`).toBeGreaterThanOrEqual(Math.max(55, before - 4));
        const covered = seats.filter((seat, index) =>
          [...seats.slice(index + 1), ...piles.boxes].some((other) => overlaps(seat, other)),
        );
        expect(covered, place).toEqual([]);
        before = piles.width;
      }
    }
  },
);
