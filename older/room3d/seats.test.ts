/*
 * Checks the arithmetic of the seats: where chairs stand and look, who sits first, and how much
 * the overhead view takes in. The expected numbers follow from constants in the tested module, so
 * a change of its radii, scale limits or margin must be carried over here.
 */
import { expect, test } from 'vitest';
import { overheadFrame, seatedPlayers, seatLayout } from './seats';

test('everybody looks at the middle of the table, the first player from the near side, on to the left', () => {
  const table = { x: 1, z: -2, scaleX: 1.75, scaleZ: 1.35 };
  for (const portrait of [false, true]) {
    const seats = seatLayout(4, { ...table, portrait });
    for (const { x, z, rotation } of seats) {
      // Going this distance along the seat's rotation must end at the table's centre; sine belongs
      // to x and cosine to z because rotation 0 looks along +z.
      const distance = Math.hypot(table.x - x, table.z - z);
      expect(x + Math.sin(rotation) * distance).toBeCloseTo(table.x);
      expect(z + Math.cos(rotation) * distance).toBeCloseTo(table.z);
    }
    // Up the screen lies −z, on an upright one +x; to the right +x, there +z.
    const seen = seats.map(({ x, z }) => {
      // The + 0 after rounding turns −0 into 0, which toEqual would tell apart.
      const [dx, dz] = [x - table.x, z - table.z];
      return (portrait ? [dz, dx] : [dx, -dz]).map((way) => Math.round(way * 1000) / 1000 + 0);
    });
    // 2.9 × 1.75 = 5.075 and 1.82 × 1.35 = 2.457.
    const [across, up] = portrait ? [2.457, 5.075] : [5.075, 2.457];
    expect(seen).toEqual([
      [0, -up],
      [-across, 0],
      [0, up],
      [across, 0],
    ]);
  }
  // Chairs shrink by 9 / count: 12 give 0.75, while 20 would give 0.45 and are held at 0.68.
  const sizes = [1, 9, 12, 20].map((count) => seatLayout(count)[0]!.scale);
  expect(sizes).toEqual([1, 1, 0.75, 0.68]);
  expect(seatLayout(0)).toEqual([]);
  for (const count of [-1, 2.5, 21])
    expect(() => seatLayout(count)).toThrow(new RangeError('Le salon accepte de 0 à 20 sièges.'));
});

test('the local player comes first, and nobody who has left', () => {
  const players = ['a', 'b', 'c', 'd', 'e'].map((id) => ({ id, eliminated: id === 'b' }));
  const order = (localId: string) =>
    seatedPlayers(players, localId)
      .map(({ id }) => id)
      .join('');
  // Without b the order is a, c, d, e. Since b isn't found among the seated, the list starts with
  // the first of them.
  expect([order('d'), order('a'), order('b')]).toEqual(['deac', 'acde', 'acde']);
});

// In the last row the height 0 counts as 1, so the aspect is 300: 2.55 × 1.04 = 2.652 upwards and
// 300 times that to the right.
test.each([
  [1000, 500, 5.304, 2.652],
  [500, 1000, 2.652, 5.304],
  [300, 0, 795.6, 2.652],
])('the table fills an area of %i × %i pixels', (width, height, right, top) => {
  const frame = overheadFrame(width, height);
  expect(frame.right).toBeCloseTo(right);
  expect(frame.top).toBeCloseTo(top);
});
