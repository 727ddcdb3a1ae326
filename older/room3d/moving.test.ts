// @vitest-environment happy-dom

import { Group, Scene, Vector3 } from 'three';
import { beforeEach, expect, test } from 'vitest';
import { found } from '../../app/core/fixtures';
import { state } from '../../app/core/state';
import { pose } from '../../app/table/game-chairs';
import { normalizeSalon } from '../../shared/salon';
import { older } from '../state';
import { moveByKey } from './arrange';
import { savedPose } from './poses';
import type { Room } from './record';
import { recycleBank } from './recycle-bank';

/** A room with one piece, as far as moving it asks. */
function roomWith(sceneKey: string, mode: Room['mode']) {
  const piece = new Group();
  piece.userData.sceneKey = sceneKey;
  // Holds only the fields that these tests need, hence the cast. The table stands off the middle,
  // so that looking at it differs from looking at the middle of the room.
  const room = {
    mode,
    isReady: true,
    isPortrait: false,
    host: { isConnected: true } as HTMLElement,
    scene: new Scene(),
    furniture: new Group().add(piece),
    pickable: [piece],
    tablePosition: new Vector3(1, 0, 1),
    pileDistance: 1.1,
    requestDraw() {},
    rebuild() {},
  } as unknown as Room;
  return { room, piece };
}

// The tests write into these shared objects, and the last one switches motion off, so each starts
// from fresh values.
beforeEach(() => {
  Object.assign(state, { server: '', auths: {}, salon: normalizeSalon({}), settings: { motion: true } });
  Object.assign(state.page, { mode: 'offline' });
  Object.assign(older, { sceneEdit: true, sceneSelected: 'seat-0' });
});

test('a chair that is moved looks at the table and keeps the turn that the player gave it', () => {
  const { room, piece } = roomWith('seat-0', 'salon');
  // Straight in front of the table, where looking at it means a turn of π. The remaining 0.3 is
  // the player's own.
  piece.position.set(1, 0, 4.95);
  piece.userData.defaultRotation = Math.PI;
  piece.rotation.y = Math.PI + 0.3;
  moveByKey(room, 'ArrowDown');
  for (let steps = 0; steps < 27; steps++) moveByKey(room, 'ArrowLeft');

  const { x, z, rotation } = state.salon.positions3d['seat-0']!;
  // The room ends five metres from its middle.
  expect(z).toBe(5);
  // Each press moves 0.15, so 27 presses lead from 1 to -3.05.
  expect(x).toBeCloseTo(1 - 27 * 0.15);
  expect(rotation).toBeCloseTo(0.3);
  // Without the player's 0.3, the chair's forward direction must point exactly at the table, which
  // a dot product of 1 shows.
  const towards = new Vector3(0, 0, 1).applyAxisAngle(new Vector3(0, 1, 0), piece.rotation.y - 0.3);
  const table = room.tablePosition.clone().sub(piece.position).normalize();
  expect(towards.dot(table)).toBeCloseTo(1);
});

test('a piece of the flat salon that grows or moves does the same in the room', () => {
  // The chair is only enlarged, so it keeps its default place in the room and 140 becomes a scale
  // of 1.4. The table is only shifted.
  found.salon.placements = {
    'seat-1': { ...pose('seat-1', {}), scale: 140 },
    table: { x: 60, y: 89, scale: 100 },
  };
  const chair = savedPose({ mode: 'salon' }, 'seat-1', { x: -2.9, y: 0, z: 0 });
  expect(chair).toEqual({ x: -2.9, y: 0, z: 0, rotation: 0, scale: 1.4 });
  expect(savedPose({ mode: 'salon' }, 'table', { x: 0, y: 0, z: 0 }).x).toBeCloseTo(0.9);
});

test('the mascot carries the played cards to the bank and is back at its place, also when it is interrupted', async () => {
  const { room, piece: mascot } = roomWith('mascot', 'game');
  const home = new Vector3(-2.45, 0, 2.4);
  mascot.position.copy(home);
  const cards = () => room.scene.children[0]!;

  const first = recycleBank(room, 1000);
  const { x: pile } = room.tablePosition;
  // The cards wait on the pile for at least half the time and by 0.869 lie 1.1 further left, the
  // room's `pileDistance`.
  for (const [share, x] of Object.entries({ 0: pile, 0.5: pile, 0.869: pile - 1.1 })) {
    // The first update starts the clock, so 500 is the beginning and 1369 is the share 0.869.
    room.action!.update(500 + Number(share) * 1000);
    expect(cards().position.x).toBeCloseTo(x, 2);
  }
  expect(cards().visible).toBe(true);
  expect(mascot.position.distanceTo(cards().position)).toBeLessThan(0.6);

  // Starting again while the first run is under way ends that one: its promise resolves to true,
  // and the mascot is home before the second begins.
  const second = recycleBank(room, 1000);
  expect(await first).toBe(true);
  expect(mascot.position).toEqual(home);
  room.action!.update(0);
  room.action!.update(1000);
  expect(await second).toBe(true);
  // At the full duration nothing is left over: no cards in the scene and no action on the room.
  expect([mascot.position, room.scene.children.length, room.action]).toEqual([home, 0, undefined]);

  // Without motion there is no animation, and the result is false.
  found.settings.motion = false;
  expect(await recycleBank(room, 1000)).toBe(false);
});
