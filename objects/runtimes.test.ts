/*
 * Checks five collections of three.js objects through the one interface they share, with no
 * graphics card and no real canvas. A runtime is looked up by the collection part of a model id,
 * prepared once before the tests run, and then builds a fresh object for each check. Objects are
 * configured, sent commands and stepped through frames, after which their boxes, visible meshes,
 * pictures and answers are measured. The lists of models behind `test.each` are read from the
 * registry while the tests are being collected, before any runtime is prepared, so they may use
 * registry data only.
 */
import type { Mesh, Object3D, Texture } from 'three';
import * as THREE from 'three';
import { beforeAll, describe, expect, test } from 'vitest';
import type { CameraPreset, ModelSettings, ToolValue } from '../shared/object-registry';
import { OBJECT_MODELS } from '../shared/object-registry-data';
import * as cards from './cards/runtime';
import type { CollectionObject, CollectionRuntime, ObjectOptions } from './contract';
import * as horizons from './horizons/runtime';
import * as rooms from './rooms/runtime';
import * as seats from './seats/runtime';
import * as tables from './tables/runtime';

const RUNTIMES = new Map<string, CollectionRuntime>(
  [tables, seats, rooms, cards, horizons].map((runtime) => [runtime.COLLECTION_ID, runtime]),
);

/** Takes every stroke and draws nothing: these tests look at shapes and behaviour, not at pictures. */
const ink: unknown = new Proxy(() => ink, { get: () => ink, set: () => true });
/**
 * Canvases start at 0 by 0 and simply keep the size written to them, so a texture's dimensions can
 * be read back although nothing is drawn.
 */
const page = {
  createElement: () => ({ width: 0, height: 0, getContext: () => ink, style: {} }),
} as unknown as Document;

beforeAll(async () => {
  Object.assign(globalThis, { Path2D: class {} });
  for (const runtime of RUNTIMES.values()) {
    await runtime.prepareCollectionAssets({ resourceUrls: {}, document: page });
  }
});

/**
 * Cuts the last three characters off the id to find the runtime: 'atelier-tables-04' becomes
 * 'atelier-tables'. Ids must therefore end in a dash and two digits. A later option wins over the
 * studio presentation.
 */
const create = (id: string, options: Partial<ObjectOptions> = {}) =>
  RUNTIMES.get(id.slice(0, -3))!.createCollectionObject(THREE, { id, presentation: 'studio', ...options });

const camera = new THREE.PerspectiveCamera();
camera.position.set(6, 8, 12);
/**
 * Runs 45 frames, three quarters of a second. The clock starts at 0 again on each call while the
 * step stays 1/60, so movement that adds up steps goes on across repeated calls.
 */
const settle = (object: CollectionObject) => {
  for (let frame = 0; frame < 45; frame++) object.update(frame / 60, 1 / 60, { camera });
};

/**
 * Refreshes matrices from `root` downwards only. For a child, the parents' matrices must already
 * be up to date, otherwise the box lands in the wrong place.
 */
function boundsOf(root: Object3D) {
  root.updateMatrixWorld(true);
  return new THREE.Box3().setFromObject(root);
}

/**
 * A box with NaN in it does not count as empty, because comparisons with NaN are false, so the six
 * coordinates are checked as well.
 */
const finite = (box: THREE.Box3) =>
  !box.isEmpty() && [...box.min.toArray(), ...box.max.toArray()].every(Number.isFinite);

test.each([...RUNTIMES.keys()])(
  'every model of %s takes shape, and comes apart without a trace',
  (collection) => {
    const models = OBJECT_MODELS.filter((model) => model.collection === collection);
    // Without this, a collection id that matches no model would pass with an empty loop.
    expect(models.length).toBeGreaterThan(0);
    for (const { id } of models) {
      const object = create(id);
      settle(object);
      // The id travels in both arrays so that a failure inside the loop names the model.
      expect([id, finite(boundsOf(object.root))]).toEqual([id, true]);
      expect([id, object.inspectables.length > 0]).toEqual([id, true]);
      object.dispose();
      expect(object.root.children).toEqual([]);
    }
  },
);

test.each(['atelier-tables-04', 'atelier-seats-06', 'atelier-rooms-08', 'atelier-cards-50'])(
  '%s keeps its shape through every setting and command',
  (id) => {
    const { configSchema, defaults, presentationCommands } = OBJECT_MODELS.find((model) => model.id === id)!;
    const object = create(id, { allowedModelIds: OBJECT_MODELS.map((model) => model.id) });
    // Makes one change per possible value: a setting with three choices and a boolean give five
    // changes. Settings with neither choices nor a boolean type give none and stay at their
    // default.
    const changes: ModelSettings[] = Object.entries(configSchema).flatMap(([key, tool]) => {
      const values: ToolValue[] =
        tool.choices?.map(({ value }) => value) ?? (tool.type === 'boolean' ? [true, false] : []);
      return values.map((value) => ({ [key]: value }));
    });
    for (const change of changes) {
      // Starting from the defaults each time undoes the previous change, so settings are tried one
      // by one and not in combination.
      object.configure({ ...defaults, ...change });
      object.update(1, 1 / 60, { camera });
      expect([change, finite(boundsOf(object.root))]).toEqual([change, true]);
      const { framing } = object;
      const views: CameraPreset[] = [framing.default, ...Object.values(framing.presets)];
      expect(views.every(({ radius }) => radius > 0)).toBe(true);
    }
    // The commands run one after another on the same object, so each meets the state the last one
    // left. An undefined answer turns into 'nothing' and fails with the action beside it.
    for (const { action } of presentationCommands)
      expect([action, object.command(action) ?? 'nothing']).not.toContain('nothing');
    settle(object);
    expect(finite(boundsOf(object.root))).toBe(true);
  },
);

describe('in a salon', () => {
  const placed = (kind: string) => OBJECT_MODELS.filter((model) => model.kind === kind).map(({ id }) => id);

  test.each([...placed('table'), ...placed('furniture')])(
    '%s stands on its feet without a stand or lights',
    (id) => {
      const { root, anchors } = create(id, { presentation: 'object' });
      const box = boundsOf(root);
      expect(Math.abs(box.min.y)).toBeLessThan(0.03);
      expect(anchors.groundY).toBe(0);
      // A table is measured by its playing surface, a seat by its sitting surface; an object with
      // neither fails, as undefined is not greater than 0.3.
      expect(anchors.playSurfaceY ?? anchors.seatSurfaceY).toBeGreaterThan(0.3);
      // A mesh placed directly under the root fails here. An object without children would pass
      // this line, but its empty box has already failed the ground check.
      expect(root.children.every((child) => child.type === 'Group')).toBe(true);
      root.traverse((node) => expect('isLight' in node).toBe(false));
    },
  );

  /** What the graphics card has to do for an object and, when something has moved, for its shadow. */
  function costOf(root: Object3D, withShadow = true) {
    const cost = { calls: 0, triangles: 0 };
    // Hidden branches are skipped whole, so switching a part off lowers the cost.
    root.traverseVisible((node) => {
      if (!('isMesh' in node)) return;
      const { geometry, castShadow } = node as Mesh;
      // A mesh that casts a shadow is drawn a second time into the shadow map. A box with 36
      // indices counts as 12 triangles in one call, or 24 in two with its shadow.
      const times = withShadow && castShadow ? 2 : 1;
      cost.calls += times;
      cost.triangles += (times * (geometry.index ?? geometry.attributes.position!).count) / 3;
    });
    return cost;
  }

  test('rooms and what stands in them leave a phone time to play', () => {
    const tooMuch = OBJECT_MODELS.filter(({ kind }) => kind !== 'cards' && kind !== 'furniture').filter(
      ({ id, kind }) => {
        const { calls, triangles } = costOf(create(id, { presentation: 'object' }).root, false);
        // Triangles first, then calls, both inclusive; kinds not named in the table get 4000 and
        // 4. Shadows are left out of this count.
        const [most, mostCalls] = { table: [12000, 8], interior: [35000, 35] }[kind] ?? [4000, 4];
        return triangles > most! || calls > mostCalls!;
      },
    );
    expect(tooMuch.map(({ name }) => name)).toEqual([]);
  });

  test.each(placed('furniture'))('twenty of %s are no burden to a phone, and its cushion comes off', (id) => {
    const seat = create(id, { presentation: 'object' });
    const { calls, triangles } = costOf(seat.root);
    // Three calls leave room for one mesh with a shadow and one without. Twenty seats then stay
    // within 60 calls and 60,000 triangles.
    expect(calls).toBeLessThanOrEqual(3);
    expect(triangles).toBeLessThanOrEqual(3000);
    if (!('showCushionAndOttoman' in seat.config)) return;
    seat.configure({ showCushionAndOttoman: false });
    // No frame is run in between: the cushion has to be gone as soon as `configure` returns.
    expect(costOf(seat.root).triangles).toBeLessThan(triangles);
  });

  test.each(placed('table'))('%s costs no more than its share', (id) => {
    const { root } = create(id, { presentation: 'object' });
    const { calls, triangles } = costOf(root);
    // Here shadows count too, so four meshes that all cast one already use up the eight calls.
    expect(calls).toBeLessThanOrEqual(8);
    expect(triangles).toBeLessThanOrEqual(12_000);
  });

  test('a seat is drawn as one, comes apart on request, and closes again', () => {
    const seat = create('atelier-seats-10', { presentation: 'object' });
    const closed = costOf(seat.root);
    seat.configure({ explodedView: true });
    settle(seat);
    const opened = costOf(seat.root);
    // Opening may only split the drawing into more calls; the same triangles must still be there.
    expect(opened.triangles).toBe(closed.triangles);
    expect(opened.calls).toBeGreaterThan(closed.calls);
    seat.configure({ explodedView: false, showCushionAndOttoman: false });
    // Four rounds make 180 frames, three seconds of steps, for the parts to travel back and be
    // joined again.
    for (let again = 0; again < 4; again++) settle(seat);
    const bare = costOf(seat.root);
    // The cushion shares its draw calls with other parts, so removing it saves triangles but no
    // call.
    expect(bare.calls).toBe(closed.calls);
    expect(bare.triangles).toBeLessThan(closed.triangles);
  });

  test.each(placed('interior'))('%s has a floor and leaves its front half to the table', (id) => {
    const { root } = create(id, { presentation: 'object' });
    // Needed before the floor is measured, since `boundsOf` on a child does not refresh the root
    // above it.
    root.updateMatrixWorld(true);
    const floors = root.children.filter((child) => 'isMesh' in child) as Mesh[];
    expect(floors.map(({ name }) => name)).toEqual(['Plancher']);
    const floor = boundsOf(floors[0]!);
    const size = floor.getSize(new THREE.Vector3());
    // Four answers in one array, so a failure shows which measure is off. The walking surface has
    // to lie at height 0, with the thickness of the floor below it.
    expect([size.x > 5, size.z > 4, size.y <= 0.55, Math.abs(floor.max.y) < 0.01]).toEqual([
      true,
      true,
      true,
      true,
    ]);

    // Room for a table for four with its seats, from the floor to a seated player's head.
    const free = new THREE.Box3(new THREE.Vector3(-1.9, 0.07, -0.1), new THREE.Vector3(1.9, 1.5, 3.2));
    const inTheWay: string[] = [];
    const vertex = new THREE.Vector3();
    root.traverse((node) => {
      if (!('isMesh' in node)) return;
      const { geometry, userData } = node as Mesh;
      const { position } = geometry.attributes;
      // A curved wall is judged by its surface, all else by the box around it.
      const blocked = userData.kvObstacleFootprint
        ? Array.from({ length: position!.count }, (_, at) =>
            vertex.fromBufferAttribute(position!, at).applyMatrix4(node.matrixWorld),
          ).some((point) => free.containsPoint(point))
        : boundsOf(node).intersectsBox(free);
      if (blocked) inTheWay.push(node.parent!.name);
    });
    expect(inTheWay).toEqual([]);
  });

  test('opens the walls that stand before the eye, and closes them on request', () => {
    const room = create('atelier-rooms-07', { presentation: 'object' });
    // Relies on the order of the root's children: the five after the first are the ones that open
    // and close.
    const shown = () => room.root.children.slice(1, 6).map(({ visible }) => visible);
    // No time passes in this update, so visibility has to follow the eye at once and not fade in
    // over several frames.
    room.update(0, 0, { position: new THREE.Vector3(7, 9, 12) });
    expect(shown()).toEqual([true, true, false, false, false]);
    room.update(0, 0, { position: new THREE.Vector3(0, 1.5, 1) });
    expect(shown()).toEqual([true, true, true, true, true]);
    expect(room.command('toggleCutaway')?.config?.smartCutaway).toBe(false);
    room.update(0, 0, { position: new THREE.Vector3(7, 9, 12) });
    expect(shown()).toEqual([true, true, true, true, true]);
  });
});

test('commands answer with the settings or with what the host has to do', () => {
  const allowedModelIds = ['atelier-cards-03', 'atelier-cards-07', 'atelier-tables-01', 'atelier-cards-50'];
  const deck = create('atelier-cards-07', { allowedModelIds });
  // The table between the two decks in the allowed list is stepped over: from 07 the next is 50,
  // the previous 03.
  expect(deck.command('nextModel')).toEqual({ hostAction: 'selectModel', id: 'atelier-cards-50' });
  expect(deck.command('previousModel')).toEqual({ hostAction: 'selectModel', id: 'atelier-cards-03' });
  expect(deck.command('toggleBox')?.config?.boxOpen).toBe(true);
  expect(deck.config.boxOpen).toBe(true);
  // The 7 is this deck's own number, put in the right-hand place.
  expect(deck.command('addCompare')).toMatchObject({
    hostAction: 'frameGallery',
    config: { galleryMode: 'compare', compareLeft: 25, compareCenter: 50, compareRight: 7 },
  });
  expect(deck.command('zoomIn')).toEqual({ hostAction: 'zoomIn' });
  expect(deck.command('juggle')).toBeUndefined();
});

test.each(['studio', 'deck54', 'matrix', 'compare'])(
  'the pictures of a card scene fit into a phone: %s',
  (galleryMode) => {
    // One deck of each kind of box; the comparison shows the three heaviest.
    const compared = { compareLeft: 10, compareCenter: 12, compareRight: 11 };
    for (const number of [1, 4, 10, 11, 12, 14, 15, 19]) {
      const id = `atelier-cards-${String(number).padStart(2, '0')}`;
      const { root } = create(id, { config: { galleryMode, ...compared } });
      // A set, because a picture shared by several meshes takes up memory only once.
      const pictures = new Set<Texture>();
      root.traverse((node) => {
        const { map, bumpMap } = ((node as Mesh).material ?? {}) as THREE.MeshStandardMaterial;
        for (const picture of [map, bumpMap]) if (picture) pictures.add(picture);
      });
      // Four bytes a point, and a third more for the smaller copies.
      const bytes = [...pictures].reduce((sum, { image }) => sum + (image.width * image.height * 16) / 3, 0);
      // A canvas of 750 by 1050 comes to 4.2 million bytes, so two fit and three do not. The lower
      // limit catches scenes in which no pictures turned up.
      expect([id, bytes > 1e6, bytes < 12e6]).toEqual([id, true, true]);
    }
  },
);

test('a card back is a canvas of a card, ready at once', () => {
  const texture: Texture = cards.createBackTexture(THREE, {
    id: 'atelier-cards-25',
    config: {},
    resourceUrls: {},
  });
  expect(texture.image).toMatchObject({ width: 750, height: 1050 });
});
