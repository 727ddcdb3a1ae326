import { Box3, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { seatRing } from './seat-ring';

const table = new Box3(new Vector3(-1, -1.7, -0.6), new Vector3(1, -1, 0.6));
const chair = { scale: 1, ground: 0, box: new Box3(new Vector3(-0.3, 0, -0.3), new Vector3(0.3, 1, 0.3)) };
const chairs = (count: number) => Array.from({ length: count }, () => chair);

const SIDES: Record<string, (at: Vector3) => boolean> = {
  front: ({ x, z }) => Math.abs(x) < 0.01 && z > 0.9,
  back: ({ x, z }) => Math.abs(x) < 0.01 && z < -0.9,
  left: ({ x, z }) => x < -1.3 && Math.abs(z) < 0.01,
  right: ({ x, z }) => x > 1.3 && Math.abs(z) < 0.01,
};

test.each([
  ['four', 4, false, ['front', 'left', 'back', 'right']],
  ['two', 2, false, ['front', 'back']],
  ['two who play', 2, true, ['right', 'left']],
  ['four who play', 4, true, ['front', 'left', 'back', 'right']],
])('%s sit around the table and look at it', (_, count, game, sides) => {
  const { poses } = seatRing(chairs(count), table, { game });
  poses.forEach((pose, index) => {
    const { position, yaw, scale } = pose!;
    expect([sides[index], SIDES[sides[index]!]!(position)]).toEqual([sides[index], true]);
    const forward = new Vector3(Math.sin(yaw), 0, Math.cos(yaw));
    expect(forward.dot(position.clone().setY(0).normalize())).toBeCloseTo(-1, 6);
    expect(scale).toBe(1);
  });
});

test('twenty seats take more floor in a salon, and none in a game', () => {
  const four = seatRing(chairs(4), table);
  const salon = seatRing(chairs(20), table);
  const game = seatRing(chairs(20), table, { game: true });
  expect([salon.poses[0]!.scale, game.radius]).toEqual([1, four.radius]);
  expect(salon.radius.x).toBeGreaterThan(four.radius.x + 0.5);
  expect(game.poses[0]!.scale).toBeLessThan(0.7);
  expect(four.bounds.containsBox(game.bounds)).toBe(true);
});

test('without seats the salon keeps its floor', () => {
  expect(seatRing([undefined, undefined], table)).toMatchObject({
    poses: [undefined, undefined],
    radius: { x: 3, z: 2.5 },
  });
});
