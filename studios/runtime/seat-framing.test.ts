/*
 * Checks the seat layout on real three.js cameras and boxes, without a renderer or a page. A
 * made-up table and ring of chairs go through one helper that builds a fresh camera for each call,
 * and the expectations read the returned layout, whose positions are shares of the free area with
 * y growing downwards. The cases cover fitting, which seat lies at the bottom, turning the window,
 * an empty scene and a scaled table.
 */
import { Box3, PerspectiveCamera, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import { frameGame, type GameScene, type GameWindow } from './seat-framing';

const table = new Box3(new Vector3(-2.1, -1.7, -1.3), new Vector3(2.1, 0.2, 1.3));
const surface = new Vector3(0, 0.08, 0);

/** Chairs around the table, evenly on an ellipse that leaves each its place. */
function chairs(count: number): Box3[] {
  // The ring keeps its size for small groups and grows with larger ones: 13 players still get 2.9
  // by 2.21, 20 get 3.4 by 3.4.
  const [wide, deep] = [Math.max(2.9, count * 0.17), Math.max(2.1, count * 0.17)];
  return Array.from({ length: count }, (_, index) => {
    // Two chairs start at angle 0 and so lie at x = 2.9 and -2.9; any other count starts at
    // positive z, the lower edge of a wide picture.
    const angle = (count === 2 ? 0 : Math.PI / 2) + (index / count) * 2 * Math.PI;
    // With a height of 1.2 around -1.1 a chair reaches from -1.7 to -0.5, so it stands as low as
    // the table.
    const middle = new Vector3(Math.cos(angle) * wide, -1.1, Math.sin(angle) * deep);
    return new Box3().setFromCenterAndSize(middle, new Vector3(0.7, 1.2, 0.7));
  });
}

const WINDOWS: Record<string, GameWindow> = {
  'a phone': { fullWidth: 390, fullHeight: 844, area: { x: 0, y: 96, width: 390, height: 470 } },
  'a small phone': { fullWidth: 360, fullHeight: 640, area: { x: 0, y: 80, width: 360, height: 370 } },
  'a phone on its side': { fullWidth: 844, fullHeight: 390, area: { x: 0, y: 40, width: 844, height: 250 } },
  'a desktop': { fullWidth: 1440, fullHeight: 900, area: { x: 260, y: 70, width: 1180, height: 600 } },
};

function frame(scene: Pick<GameScene, 'seats'>, count: number, window: GameWindow, seat?: number) {
  const camera = new PerspectiveCamera(40, 1, 0.1, 100);
  // `frameGame` copies into `target` and merely assigns the other fields, so a bare object with a
  // real vector is enough.
  const controls = { target: new Vector3() } as never;
  const players = Array.from({ length: count }, (_, index) => `p${index}`);
  // Left undefined, the default of `frameGame` applies and the nearest seat goes to the first
  // player.
  const rotation = seat === undefined ? undefined : () => seat;
  return {
    camera,
    layout: frameGame({ table, surface, ...scene }, camera, controls, players, window, rotation),
  };
}

describe.each(Object.entries(WINDOWS))('on %s', (_, window) => {
  const { width, height } = window.area;

  // These counts reach each of the label widths, from 100 down to 58.
  test.each([1, 2, 3, 4, 6, 9, 13, 20])('%i players see their whole table and every label', (count) => {
    for (const seats of [chairs(count), []]) {
      const layout = frame({ seats }, count, window).layout!;
      expect(layout.positions.map(({ playerId }) => playerId)).toEqual(layout.playerIds);
      expect(new Set(layout.positions.map(({ seatIndex }) => seatIndex)).size, 'a seat each').toBe(count);
      for (const { x, y } of layout.positions) {
        const [sideways, upwards] = [layout.labelWidth / 2 / width, layout.labelHeight / 2 / height];
        expect(Math.min(x - sideways, 1 - x - sideways), 'left and right').toBeGreaterThanOrEqual(0);
        expect(Math.min(y - upwards, 1 - y - upwards), 'above and below').toBeGreaterThanOrEqual(0);
      }
      // Bounds run from -1 to 1 across the free area, not across the whole frame.
      for (const { x, y } of layout.bounds.flat())
        expect(Math.max(Math.abs(x), Math.abs(y)), 'furniture').toBeLessThanOrEqual(1);
      const own = layout.positions[0]!;
      const lowest = Math.max(...layout.positions.map(({ y }) => y));
      // Seats projected within 0.01 of each other count as equally low, which is under 0.01 of the
      // area's height in all four windows.
      expect(own.y, 'the first player sits nearest').toBeGreaterThan(lowest - 0.01);
    }
  });
});

test('two chairs left and right lie above and below in an upright window', () => {
  const seats = chairs(2);
  const across = frame({ seats }, 2, WINDOWS['a desktop']!).layout!;
  expect(across.positions[0]!.y).toBeCloseTo(across.positions[1]!.y, 1);
  expect(across.positions[0]!.x).toBeLessThan(across.positions[1]!.x - 0.3);

  // Passing on the seat from the wide window keeps the first player in the same chair, here index
  // 1 at x = -2.9, the end that an upright picture puts at the bottom.
  const upright = frame({ seats }, 2, WINDOWS['a phone']!, across.positions[0]!.seatIndex).layout!;
  expect(upright.positions[0]!.x).toBeCloseTo(upright.positions[1]!.x, 1);
  expect(upright.positions[0]!.y, 'whoever turns the phone stays at the bottom').toBeGreaterThan(
    upright.positions[1]!.y + 0.3,
  );
});

test.each([2, 3, 4, 9])(
  'without chairs %i players sit as before, the first one below, however the window is turned',
  (count) => {
    const turned = ['a desktop', 'a phone'].map(
      (name) => frame({ seats: [] }, count, WINDOWS[name]!, 0).layout!,
    );
    for (const { positions } of turned) {
      const [own, next] = positions;
      expect(own!.x, 'in the middle').toBeCloseTo(0.5, 1);
      expect(own!.y, 'below everybody').toBe(Math.max(...positions.map(({ y }) => y)));
      // With two players the next one sits opposite, so there is no left to check.
      if (count > 2) expect(next!.x, 'the next one on the left').toBeLessThan(own!.x - 0.1);
    }
  },
);

test('a table that nobody sees leaves the camera alone', () => {
  const camera = new PerspectiveCamera(40, 1, 0.1, 100);
  camera.position.set(1, 2, 3);
  // A new `Box3` is empty, so the call returns before it touches the camera or the controls, which
  // may therefore be an empty object.
  const scene = { table: new Box3(), seats: [], surface };
  expect(frameGame(scene, camera, {} as never, ['p0'], WINDOWS['a phone']!)).toBeUndefined();
  expect(camera.position.toArray()).toEqual([1, 2, 3]);
});

test('a table of another size has its players as near', () => {
  const size = 0.4;
  // The corners are cloned because `multiplyScalar` changes its vector, and the other tests share
  // this table.
  const small = {
    table: new Box3(table.min.clone().multiplyScalar(size), table.max.clone().multiplyScalar(size)),
    surface: surface.clone().multiplyScalar(size),
    seats: [],
    size,
  };
  const [own, prepared] = [{ seats: [] }, small].map(
    (scene) => frame(scene, 4, WINDOWS['a phone']!).layout!.positions,
  );
  for (const [index, { x, y }] of prepared!.entries()) {
    expect(x).toBeCloseTo(own![index]!.x, 1);
    expect(y).toBeCloseTo(own![index]!.y, 1);
  }
});
