/*
 * Tests how large the two piles become and how far they leave the middle when seats or a round
 * felt limit them. The numbers follow from the 8 px steps and the margins in `flatPiles`.
 */
import { expect, test } from 'vitest';
import type { Rectangle } from './boxes';
import { flatPiles } from './flat-piles';

const NEEDS = { width: 80, gap: 20, captions: { whole: { height: 40, bank: 60, top: 60 } } };
const ROOM = { left: 0, right: 400, top: 0, bottom: 400 };

const box = (left: number, right: number, top: number, bottom: number): Rectangle => ({
  left,
  right,
  top,
  bottom,
});

// From above, the card's box would start at 115, under a seat that ends at 130; two steps down
// bring it to 131. Without any room the width is half of 80, unmoved.
test.each([
  ['an empty table', [], 80, 0, true],
  ['a seat that comes close to the captions', [box(0, 114, 265, 300)], 80, 0, true],
  ['a seat that reaches in from above', [box(150, 250, 0, 130)], 80, 16, true],
  ['seats on both sides', [box(0, 115, 0, 400), box(290, 400, 0, 400)], 66, 0, true],
  ['no room at all', [box(0, 400, 0, 400)], 40, 0, false],
])('piles on %s', (_, seats, width, down, isFree) => {
  const piles = flatPiles(NEEDS, { x: 200, y: 200 }, ROOM, seats);
  expect([piles.width, piles.isFree]).toEqual([width, isFree]);
  expect(piles.bank.y, 'side by side').toBe(piles.top.y);
  // Takes half the height of card and caption off the lower end, which leaves the shift from y
  // 200.
  expect(piles.bottom - (1.4 * width + 40) / 2 - 200).toBeCloseTo(down);
});

test('on a round table the piles are as big as the felt allows, and their captions reach over the rim', () => {
  const felt = { x: 200, y: 200, halfWidth: 80, halfHeight: 120 };
  const captions = { outward: { height: 40, bank: 100, top: 110, isOutward: true } };
  const { width, bank, top, isFree } = flatPiles(
    { ...NEEDS, gap: 8, captions },
    { x: 200, y: 200 },
    ROOM,
    [],
    felt,
  );
  // 76 is the width plus the gap of 8. Captions that didn't reach outwards would need 111 between
  // the middles.
  expect([width, isFree, top.x - bank.x]).toEqual([68, true, 76]);
});
