/*
 * Checks the widths of names, the places of labels round the table and the layout of the piles
 * between them. Most cases use a ring of seats and test what must hold for any layout, such as
 * distances and edges; the others fix exact coordinates that follow from the search steps.
 */
import { expect, test } from 'vitest';
import { gameLabelLayout, gameLabelMetrics, type PlacedLabel } from './layout';
import { clearPileLayout } from './piles';

// With 3 seats, (200 − 32) / 2 = 84 is below the limit of 150. The missing height in the last row
// counts as infinite, so the table is taken as upright.
test.each([
  [3, 200, 400, 84, 13],
  [4, 390, 400, 150, 13],
  [8, 300, 400, 124, 13],
  [10, 800, 400, 140, 12],
  [10, 390, 600, 108, 12],
  [10, 350, 600, 88, 12],
  [20, 300, 600, 118, 12],
  [20, 390, undefined, 140, 12],
])('%i seats in %i × %s: names of %i px', (count, width, height, labelWidth, fontSize) => {
  expect(gameLabelMetrics(count, width, height)).toEqual({ labelWidth, fontSize });
});

/** Seats on an ellipse, as fractions of the area. */
const ring = (count: number) =>
  Array.from({ length: count }, (_, seatIndex) => {
    // Seat 0 is at the bottom, and the others follow clockwise.
    const angle = (seatIndex / count) * 2 * Math.PI;
    return {
      playerId: `P${seatIndex}`,
      seatIndex,
      x: 0.5 - 0.42 * Math.sin(angle),
      y: 0.5 + 0.42 * Math.cos(angle),
    };
  });

/**
 * Compares middles with half the summed sizes; the 0.01 forgives rounding when labels are exactly
 * the gap apart.
 */
const near = (a: PlacedLabel, b: PlacedLabel, gap = 3) =>
  Math.abs(a.x + a.width / 2 - b.x - b.width / 2) < (a.width + b.width) / 2 + gap - 0.01 &&
  Math.abs(a.y + a.height / 2 - b.y - b.height / 2) < (a.height + b.height) / 2 + gap - 0.01;

test.each([
  [2, 390, 400],
  [4, 390, 400],
  [9, 390, 440],
  [20, 320, 420],
  [20, 1000, 560],
])('%i labels in %i × %i keep apart, inside the area and off the middle', (count, width, height) => {
  const labels = gameLabelLayout(ring(count), width, height);
  // Sorted on both sides, so the order is free but a lost or doubled player fails.
  expect(labels.map(({ playerId }) => playerId).sort()).toEqual(
    ring(count)
      .map(({ playerId }) => playerId)
      .sort(),
  );
  for (const [index, label] of labels.entries()) {
    expect(labels.slice(index + 1).filter((other) => near(label, other))).toEqual([]);
    expect(
      Math.min(label.x, label.y, width - label.x - label.width, height - label.y - label.height),
    ).toBeGreaterThan(4.99);
  }
});

test('a label lies as near to its seat as the steps allow, and never on the middle of the table', () => {
  const at = (x: number, y: number) => [{ playerId: 'P', seatIndex: 0, x, y }];
  const measured = [{ playerId: 'P', width: 80, height: 30 }];
  const place = (x: number, y: number, center?: { x: number; y: number }) => {
    const [label] = gameLabelLayout(at(x, y), 800, 600, measured, { center });
    return [label!.x, label!.y];
  };
  // Straight on its anchor (200, 150) the label's middle would be 15 px too high. A sideways step
  // of −16 moves it by (−9.6, 12.8), which leaves less than 10 px.
  expect(place(0.25, 0.25), 'one step aside its middle is nearer').toEqual([150.4, 132.8]);
  expect(place(0, 0), 'kept inside').toEqual([5, 5]);
  // The middle reaches from y 254 to 346: the label moves outwards until 3 px are free.
  const [, y] = place(0.5, 0.45);
  expect(y! + 30).toBeLessThanOrEqual(251);
  expect(place(0.5, 0.45, { x: 100, y: 500 }), 'with the table elsewhere').toEqual([360, 240]);
});

test('without room for all of them the labels overlap, but none is missing', () => {
  // A single column fits here, and its 110 px hold three labels of 28 px, so the labels end up on
  // their anchors.
  expect(gameLabelLayout(ring(20), 200, 120)).toHaveLength(20);
});

// The last row asks for piles side by side, yet expects the same places as the row above it.
test.each([
  ['an empty table', [], false, 48, { x: 168, y: 200 }, { x: 232, y: 200 }],
  ['one above the other', [], true, 48, { x: 200, y: 158.4 }, { x: 200, y: 241.6 }],
  [
    'a label beside the bank: turning costs less than moving',
    [{ left: 0, right: 150, top: 150, bottom: 250 }],
    false,
    48,
    { x: 200, y: 158.4 },
    { x: 200, y: 241.6 },
  ],
])('piles on %s', (_, labels, vertical, size, bank, top) => {
  expect(
    clearPileLayout({ center: { x: 200, y: 200 }, width: 400, height: 400, labels, vertical }),
  ).toMatchObject({
    size,
    bank,
    top,
  });
});

test('piles shrink when moving them is not enough', () => {
  // The walls leave an opening of 104 × 100 px around the middle.
  const walls = [
    { left: 0, right: 148, top: 0, bottom: 400 },
    { left: 252, right: 400, top: 0, bottom: 400 },
    { left: 148, right: 252, top: 0, bottom: 150 },
    { left: 148, right: 252, top: 250, bottom: 400 },
  ];
  const { size, score } = clearPileLayout({
    center: { x: 200, y: 200 },
    width: 400,
    height: 400,
    labels: walls,
  });
  expect([size, Math.round(score)]).toEqual([36, 180]);
});
