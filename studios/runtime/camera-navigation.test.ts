/*
 * Checks where the camera guard leaves the eye, its target and its limits, using a real three.js
 * camera and a plain object in place of the orbit controls. The camera tests set bounds, put the
 * eye somewhere awkward and call constrain, which does all the correcting. One test measures
 * objects alone, and the last compares the usual guard with the one for sparse objects.
 */
import { Box3, BoxGeometry, Frustum, Group, Matrix4, Mesh, PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createCameraNavigation, navigationBounds } from './camera-navigation';
import { createSparseViewNavigation, sparseViewPoints } from './sparse-view';

/**
 * The guard remembers these limits when it is created, so they are what it must give back once the
 * bounds are gone.
 */
function camera(...eye: [number, number, number]) {
  const view = new PerspectiveCamera(40, 1.4, 0.1, 150);
  view.position.set(...eye);
  const controls = {
    target: new Vector3(),
    minDistance: 1.8,
    maxDistance: 14,
    minPolarAngle: 0,
    maxPolarAngle: 2,
  };
  const guard = createCameraNavigation(view, controls as never);
  return { view, controls, guard };
}

const box = (...size: [number, number, number]) => new Mesh(new BoxGeometry(...size));

test('the eye never enters an object nor its floor, wherever it is pushed', () => {
  const chair = new Box3(new Vector3(-0.4, 0, -0.4), new Vector3(0.4, 1.1, 0.4));
  for (let step = 0; step < 200; step++) {
    // The directions wind from straight up to almost straight down, turning by 2.4 radians at each
    // step.
    const direction = new Vector3().setFromSphericalCoords(1, (step / 200) * Math.PI, step * 2.4);
    const { view, controls, guard } = camera(0, 0, 0);
    controls.target.set(0.1, 0.5, 0);
    // At 0.2 from this target the eye starts inside the chair in every direction, so each pass
    // needs a push outwards.
    view.position.copy(controls.target).addScaledVector(direction, 0.2);
    guard.setBounds({ bounds: chair });
    guard.constrain();
    expect(chair.containsPoint(view.position), `from ${direction.toArray()}`).toBe(false);
    expect(view.position.y).toBeGreaterThan(0);
    const gaze = view.getWorldDirection(new Vector3());
    // The product of two unit vectors is 1 only when they agree: a camera that was moved must
    // still face its target.
    expect(gaze.dot(controls.target.clone().sub(view.position).normalize())).toBeCloseTo(1, 5);
  }
});

test('in a room the eye stays where it is, above the floor, and is free again afterwards', () => {
  const { view, controls, guard } = camera(2, 1.5, 3);
  // The copy shares the target vector, so the comparison below tests the numeric limits and the
  // clipping planes, not the target.
  const own = { ...controls, near: view.near, far: view.far };
  controls.target.set(0, 1, 0);
  const room = new Box3(new Vector3(-5, 0, -5), new Vector3(5, 3, 5));
  guard.setBounds({ bounds: room, mode: 'interior', floorY: 0.2 });
  expect(guard.constrain()).toMatchObject({ changed: false });
  view.position.y = -1;
  guard.constrain();
  // The margin is 0.015 of the room's diagonal of about 14.46, so the eye comes to rest near 0.2 +
  // 0.217 = 0.417.
  expect(view.position.y).toBeGreaterThan(0.2);

  // An empty box counts as no bounds: the guard restores its first limits, and constrain then
  // returns null and moves nothing.
  guard.setBounds({ bounds: new Box3() });
  expect({ ...controls, near: view.near, far: view.far }).toEqual(own);
  view.position.y = -1;
  expect(guard.constrain()).toBeNull();
  expect(view.position.y).toBe(-1);
});

test('before a house the eye sinks to the ground without coming nearer, and sees all of its lawn', () => {
  const { view, controls, guard } = camera(33, 24, 13);
  controls.target.set(0, 3, 0);
  const house = new Box3(new Vector3(-5, 0, -5), new Vector3(5, 6, 5));
  guard.setBounds({ bounds: house, mode: 'interior', floorY: 0 });
  const distance = view.position.distanceTo(controls.target);
  const way = new Vector3();
  // The eye meets the floor at about 1.64. The first three angles stay above it, the last three
  // have to be stopped there.
  for (const polar of [1, 1.4, 1.6, 2, 2.6, 3]) {
    way.setFromSphericalCoords(distance, polar, 1.2);
    view.position.copy(controls.target).add(way);
    guard.constrain();
    // Lifting the eye alone would shorten this distance; the guard also moves it outwards to make
    // up for that.
    expect(view.position.distanceTo(controls.target)).toBeCloseTo(distance, 3);
    expect(view.position.y).toBeGreaterThan(0);
    // Where the lower edge of the picture meets the ground.
    view.lookAt(controls.target);
    view.updateMatrixWorld();
    // The middle of the picture's lower edge, turned into a direction from the eye.
    const edge = new Vector3(0, -1, 0.5).unproject(view).sub(view.position);
    const ground = edge.multiplyScalar(view.position.y / -edge.y);
    // Measured along the gaze, the nearest visible ground must lie beyond the near plane, or a
    // strip of lawn would be cut away.
    expect(ground.dot(view.getWorldDirection(way))).toBeGreaterThan(view.near);
  }
  expect(controls.maxPolarAngle).toBeLessThan(1.8);
});

test('what counts of an object is what can be seen of it, without pedestal and landscape', () => {
  const object = new Group();
  // A mesh among the first three children counts as the pedestal; the chair is spared because it
  // is a group.
  const pedestal = box(9, 0.1, 9);
  const chair = new Group().add(box(1, 1, 1));
  // If hidden parts counted, the width would be 20 instead of 9.
  const hidden = new Group().add(box(20, 1, 1));
  hidden.visible = false;
  const garden = new Group().add(box(1, 1, 50));
  garden.userData.kvEnvironment = true;
  object.add(pedestal, chair, hidden, garden);
  object.position.x = 3;
  const size = (options?: object) => navigationBounds(object, options).getSize(new Vector3()).toArray();
  expect(size()).toEqual([9, 1, 50]);
  expect(size({ ignoreStudioBase: true })).toEqual([1, 1, 50]);
  expect(size({ ignoreStudioBase: true, ignoreEnvironment: true })).toEqual([1, 1, 1]);
});

test('a pair of curtains stays in the picture, however near the eye comes', () => {
  const curtains = new Group();
  for (const side of [-1, 1]) {
    const panel = box(0.5, 2.4, 0.05);
    // The panels reach from 1.25 to 1.75 on either side. From 0.4 away the picture shows only
    // about 0.2 to each side, so the eye looks through the gap.
    panel.position.set(side * 1.5, 1.2, 0);
    curtains.add(panel);
  }
  const points = sparseViewPoints(curtains);
  const { view, controls, guard } = camera(0, 1.2, 0.4);
  controls.target.set(0, 1.2, 0);
  const sparse = createSparseViewNavigation(view, controls as never, guard);
  sparse.setBounds({ bounds: navigationBounds(curtains) });
  const seen = () => {
    view.updateMatrixWorld();
    const picture = new Matrix4().multiplyMatrices(view.projectionMatrix, view.matrixWorldInverse);
    const frustum = new Frustum().setFromProjectionMatrix(picture);
    // One sampled point in the picture is enough; the curtains needn't be seen whole.
    return points.some(({ position }) => frustum.containsPoint(position));
  };
  sparse.constrain();
  expect(seen(), 'the usual limits let the eye come too near').toBe(false);
  // Only now does the guard know the parts themselves; before, it had just the box around them,
  // which includes the empty middle.
  sparse.setSparseRoot(curtains);
  sparse.constrain();
  expect(seen()).toBe(true);
  expect(view.position.length(), 'and no farther than needed').toBeLessThan(6);
});
