/*
 * Tests the furnished room through the functions it puts on page, with made-up files and no
 * drawing. openRoom supplies models made of blocks, blank pictures and a manifest, then offers the
 * room; a test asks for a room with show, moves the camera with look and finds parts by the start
 * of their name. What stands is read from page.kvNaturalRoomRoot and page.kvInspectionObject, or
 * from the scene itself. The floor of the room lies at -1.71.
 */
import * as THREE from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ModelSettings } from '../../../shared/object-registry';
import { page } from '../../page';
import type { NaturalRoomSettings } from '../offers';
import { collectEntries } from '../placement/entries';
import { createAssets, type FILES } from './assets';
import { MODELS } from './configuration';
import './decorations/build';
import { merged } from './primitives';
import { offerNaturalRoom } from './room';

// The real room, built without a browser: shapes and places are true, pictures are not drawn.

vi.hoisted(() => {
  // vi.hoisted runs before the imports, so modules that look for window or document while loading
  // find them. Reading a property of ink or calling it gives ink again, which lets a chain of
  // drawing calls go on for any length. Writes must return true, or strict code would throw on
  // setting a fill style.
  const ink: unknown = new Proxy(() => ink, { get: () => ink, set: () => true });
  Object.assign(globalThis, {
    window: globalThis,
    document: { createElement: () => ({ width: 0, height: 0, getContext: () => ink, style: {} }) },
  });
});

const MANIFEST: Awaited<ReturnType<typeof FILES.manifest>> = {
  assets: [
    { id: 'one', type: 'model', name: 'club', file: 'club' },
    { id: 'two', type: 'model', name: 'dining', file: 'dining' },
    { id: 'three', type: 'model', name: 'plant', file: 'plant' },
    { id: 'four', type: 'material', name: 'fabric', maps: { diffuse: 'fabric', normal: 'bumps' } },
    { id: 'five', type: 'panorama', name: 'day', file: 'day' },
    { id: 'six', type: 'panorama', name: 'night', file: 'night' },
  ],
};

const block = (name: string, ...size: [number, number, number]) => {
  const mesh = new THREE.Mesh(new THREE.BoxGeometry(...size), new THREE.MeshStandardMaterial());
  mesh.name = name;
  // addTableShadow copies only meshes that cast a shadow, so without this the table would have
  // none.
  mesh.castShadow = true;
  return mesh;
};

/** Files that are read at once, unless a test holds one back. */
function openRoom({ held }: { held?: Record<string, Promise<unknown>> } = {}) {
  const read: string[] = [];
  const given: THREE.Object3D[] = [];
  const reading =
    <Thing>(make: () => Thing) =>
    async (file: string) => {
      // Noted before the wait, so a file counts as read even when its promise fails. held is
      // looked up at that moment, which lets a test swap an entry between two calls of show.
      read.push(file);
      await held?.[file];
      return make();
    };
  const picture = () => Object.assign(new THREE.Texture(), { image: { width: 8, height: 4 } });
  offerNaturalRoom(
    createAssets({
      manifest: async () => MANIFEST,
      model: reading(() => {
        const scene = new THREE.Group();
        const [pot, leaves] = [block('potted_plant_01_pot', 1, 1, 1), block('leaves', 2, 3, 1)];
        // The model is 4 high and its middle lies at x = 5, so a chair found at x = 0 shows that
        // it was centred when it was built.
        pot.position.set(5, 0.5, 0);
        leaves.position.set(5, 2.5, 0);
        given.push(scene.add(pot, leaves));
        return scene;
      }),
      picture: reading(picture),
      panorama: reading(picture),
      environment: picture,
    }),
  );
  const scene = new THREE.Scene();
  const table = new THREE.Group().add(block('top', 3, 0.2, 2));
  const camera = new THREE.PerspectiveCamera();
  camera.position.set(0, 1, 0);
  const show = (settings: NaturalRoomSettings) =>
    page.kvNaturalRoom!(scene, settings, table, camera, {} as THREE.WebGLRenderer);
  const look = (...at: [number, number, number]) => {
    camera.position.set(...at);
    page.kvNaturalRoomView!(camera);
  };
  const named = (start: string) => {
    const found: THREE.Object3D[] = [];
    scene.traverse((part) => {
      if (part.name.startsWith(start)) found.push(part);
    });
    return found;
  };
  return { scene, camera, table, read, given, show, look, named };
}

function sizeOf(object: THREE.Object3D): THREE.Box3 {
  object.updateWorldMatrix(true, true);
  return new THREE.Box3().setFromObject(object);
}
/**
 * Adding 0 turns -0, which rounding a small negative number gives, into 0; toEqual tells the two
 * apart.
 */
const rounded = (values: number[]) => values.map((value) => Math.round(value * 100) / 100 + 0);

beforeEach(() => {
  // page outlives a test, so a room left there would pass for the next test's own.
  page.kvNaturalRoomRoot = undefined;
  page.kvInspectionObject = undefined;
});

test('only what a room shows is fetched, once, and again after a failure', async () => {
  let fail = (_error: Error) => {};
  const held = { club: new Promise((_done, failed) => (fail = failed)) };
  const { show, read, scene, named } = openRoom({ held });
  await show({ furniture: 'oak' });
  expect(read).toEqual(['fabric', 'bumps', 'day']);
  const before = page.kvNaturalRoomRoot;

  // Both wishes wait for the same reading of club: one failure rejects the two, and the oak room
  // stays in place.
  const waiting = [show({ furniture: 'club' }), show({ furniture: 'club', timeOfDay: 'night' })];
  fail(new Error('Hors ligne'));
  expect((await Promise.allSettled(waiting)).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(read.filter((file) => file === 'club')).toHaveLength(1);
  expect(scene.children).toEqual([before]);

  held.club = Promise.resolve();
  await show({ furniture: 'club' });
  expect(read.filter((file) => file === 'club')).toHaveLength(2);
  const [chair] = named('Siège naturel');
  const { min, max } = sizeOf(chair!);
  expect(rounded([min.y, max.y, (min.x + max.x) / 2])).toEqual([-1.71, 0.34, 0]);
});

test('the latest wish stands alone, and a cancelled one never', async () => {
  let arrive = (_value: unknown) => {};
  const { show, scene } = openRoom({ held: { club: new Promise((done) => (arrive = done)) } });
  // The empty room asked for second is done while club is still held back. When the file comes,
  // the first wish must neither fail nor replace what stands.
  const slow = show({ furniture: 'club' });
  await show({});
  arrive(true);
  await slow;
  expect(scene.children).toEqual([page.kvNaturalRoomRoot]);
  expect(page.kvNaturalRoomRoot!.children).toEqual([]);

  const cancelled = show({ furniture: 'oak' });
  page.kvNaturalRoomCancel!();
  await cancelled;
  expect(page.kvNaturalRoomRoot!.children).toEqual([]);
});

test.each([
  { seats: 4, places: [0, 2.22, -2.82, 0, 0, -2.22, 2.82, 0] },
  { seats: 2, places: [0, 2.22, 0, -2.22] },
  { seats: 2, game: true, places: [2.82, 0, -2.82, 0] },
  { seats: 0, places: [] },
])('$seats chairs around the table, game: $game', async ({ places, ...settings }) => {
  const { show, named } = openRoom();
  await show({ furniture: 'oak', ...settings });
  const chairs = named('Siège naturel');
  expect(rounded(chairs.flatMap(({ position: { x, z } }) => [x, z]))).toEqual(places);
  for (const chair of chairs) {
    // A chair's front is its +z. Turned to the table at the origin, it points against the chair's
    // own position, hence a dot product of -1.
    const ahead = new THREE.Vector3(0, 0, 1).applyQuaternion(chair.quaternion);
    expect(ahead.dot(chair.position.clone().normalize())).toBeCloseTo(-1);
  }
});

test('a wall vanishes when the camera comes near it or goes behind it', async () => {
  const { show, look, named } = openRoom();
  await show({ interior: 'walnut', curtains: 'velvet' });
  // Walls come in the order of the scene: the one towards -z, then the one towards -x, then the
  // one towards +x, as the cases below tell. From (9, 2, -9) the camera is beyond the first and
  // the third.
  const seen = () => named('Mur').map(({ visible }) => visible);
  look(0, 2, 3);
  expect(seen()).toEqual([true, true, true]);
  look(0, 2, -4);
  expect(seen()).toEqual([false, true, true]);
  look(-6, 2, 2);
  expect(seen()).toEqual([true, false, true]);
  look(9, 2, -9);
  expect(seen()).toEqual([false, true, false]);
  page.kvNaturalRoomSetView!('exterior');
  look(9, 2, -9);
  expect(seen()).toEqual([true, true, true]);
  page.kvNaturalRoomSetView!('auto');

  await show({ interior: 'garden' });
  const [roof] = named('Verrière');
  look(0, 2, 3);
  expect(roof!.visible).toBe(true);
  look(0, 12, 1);
  expect(roof!.visible).toBe(false);
});

test('the plant that a player may move stands inside the walls', async () => {
  const { show } = openRoom();
  await show({ interior: 'atelier', decorations: ['plant'] });
  const entries = collectEntries({ natural: page.kvNaturalRoomRoot }, { 'decor-plant': 'plant-terracotta' });
  expect(entries.map(({ key }) => key)).toEqual(['decor-plant']);
  expect(entries[0]!.root.getWorldPosition(new THREE.Vector3()).z).toBeGreaterThan(-5.5);
});

test('the table throws a shadow of its full size while it still grows', async () => {
  const { show, table, named } = openRoom();
  // At a quarter of its size the table's top measures 0.75 across. addTableShadow multiplies by 1
  // / 0.25 = 4 and gets back to 3.
  table.scale.setScalar(0.25);
  await show({ interior: 'atelier' });
  const [shadow] = named('Ombre de la table');
  expect(rounded(sizeOf(shadow!).getSize(new THREE.Vector3()).toArray())).toEqual([3, 0.2, 2]);
});

test('names that only the library knows count as nothing chosen', async () => {
  const { show } = openRoom();
  // 'toString' is found on any plain object, so a mere look-up by name would accept it; like the
  // other names it must count as unknown.
  await show({ interior: 'atelier-rooms-13', furniture: 'atelier-seats-01', carpet: 'toString', seats: 3 });
  expect(page.kvNaturalRoomRoot!.children).toEqual([]);
  expect(page.kvNaturalRoomRoot!.userData.config).toMatchObject({ interior: 'studio', carpet: 'none' });
  await show({ inspect: { category: 'interior', model: 'atelier' } });
  // null, not the undefined set before each test: the piece was asked for and could not be built.
  expect(page.kvInspectionObject).toBeNull();
  expect(page.kvNaturalRoomRoot!.userData.inspect).toBeUndefined();
});

test('a piece that is inspected stands alone in the middle of its disc', async () => {
  const { show } = openRoom();
  for (const [category, model] of [
    ['furniture', 'club'],
    ['curtains', 'sage'],
    ['carpet', 'jute'],
    ['floorlamp', 'arc'],
  ] as const) {
    await show({ interior: 'garden', inspect: { category, model } });
    const root = page.kvNaturalRoomRoot!;
    const piece = page.kvInspectionObject!;
    const { min, max } = sizeOf(piece);
    expect(rounded([min.x + max.x, min.z + max.z, min.y])).toEqual([0, 0, -1.71]);
    // Lights aside, only the piece and its disc may be there, in the order showPiece adds them,
    // though a garden was asked for too.
    const seen = root.children.filter((part) => part.visible && !(part as THREE.Light).isLight);
    expect(seen).toHaveLength(2);
    expect(seen[0]).toBe(piece);
  }
});

test('players resize and turn a kind of chair, within bounds', async () => {
  const { show, named } = openRoom();
  await show({ furniture: 'club', seats: 3 });
  const [chair] = named('Siège naturel');
  const yaw = chair!.rotation.y;
  const set = (values: ModelSettings) => page.kvNaturalModelSettings!('furniture-club', values);
  expect(set({ scale: 200, rotation: 10 })).toBe(true);
  // Sent twice to the same effect: settings start from how the chair was placed, so they don't add
  // up. 200 is held to 140 percent and 10 radians to 2π.
  expect(set({ scale: 200, rotation: 10 })).toBe(true);
  for (const { scale } of named('Siège naturel')) expect(scale.x).toBeCloseTo(1.4);
  expect(chair!.rotation.y).toBeCloseTo(yaw + 2 * Math.PI);
  // A scale given as text counts as none, so the chair goes back to 100 percent, not to 90.
  expect(set({ scale: '90' })).toBe(true);
  expect(chair!.scale.x).toBe(1);
  expect(page.kvNaturalModelSettings!('furniture-oak', {})).toBe(false);

  const standing = page.kvNaturalRoomRoot;
  // The same settings, with one more for a thing this room doesn't have, leave the room standing;
  // asking without them builds another.
  const kept = { 'furniture-club': { scale: '90' }, 'atelier-tables-01': { exposure: 2 } };
  await show({ furniture: 'club', seats: 3, modelSettings: kept });
  expect(page.kvNaturalRoomRoot, 'the room is what it was asked for already').toBe(standing);
  await show({ furniture: 'club', seats: 3 });
  expect(page.kvNaturalRoomRoot).not.toBe(standing);
});

test('a room gives back all that it owns and nothing that is shared', async () => {
  const { show, scene, given } = openRoom();
  const furnished = {
    interior: 'garden',
    furniture: 'club',
    curtains: 'velvet',
    carpet: 'heritage',
    timeOfDay: 'night' as const,
    decorations: Object.keys(MODELS),
    decorModels: { plant: 'basket', frame: 'gallery', vase: 'atelier-decor-01' },
  };
  await show(furnished);
  const gone = new Set<unknown>();
  const note = ({ target }: THREE.Event) => gone.add(target);
  const watch = (thing: unknown) => (thing as THREE.BufferGeometry).addEventListener('dispose', note);
  const owned = new Set<unknown>();
  const shared = new Set<unknown>();
  scene.traverse((part) => {
    const { geometry, material } = part as THREE.Mesh<THREE.BufferGeometry, THREE.MeshStandardMaterial>;
    if (!geometry) return;
    // Marked geometry is used elsewhere too, such as the table's own in its shadow. Of the
    // textures, bump maps are painted for this room, while normal maps come from the files and
    // must outlive it.
    const kept = part.userData.sharedAsset || part.userData.sharedGeometry;
    (kept ? shared : owned).add(geometry);
    if (material.bumpMap) owned.add(material.bumpMap);
    if (material.normalMap) shared.add(material.normalMap);
  });
  for (const model of given) model.traverse((part) => 'geometry' in part && shared.add(part.geometry));
  for (const thing of [...owned, ...shared]) watch(thing);
  // Guards the checks below, which an empty set would pass as well.
  expect(owned.size).toBeGreaterThan(40);

  await show({});
  expect([...owned].filter((thing) => !gone.has(thing))).toEqual([]);
  expect([...shared].filter((thing) => gone.has(thing))).toEqual([]);
});

test('every decoration stands on its floor and shines only at night', async () => {
  const { show } = openRoom();
  for (const [kind, models] of Object.entries(MODELS))
    for (const model of models)
      for (const timeOfDay of ['day', 'night'] as const) {
        await show({ inspect: { category: kind, model }, timeOfDay });
        // The group's first child is the piece itself. showPiece moves it by the height of its
        // lowest point, so position.y stays 0 only when it was built upwards from its own origin.
        const made = page.kvInspectionObject!.children[0]!;
        expect(made.userData, `${kind} ${model}`).toMatchObject({ decoration: kind, model });
        // Nobody had to lift it onto the disc.
        expect(made.position.y, `${kind} ${model}`).toBeCloseTo(0);
        const lights: THREE.Object3D[] = [];
        made.traverse((part) => 'isLight' in part && lights.push(part));
        const isLamp = kind === 'floorlamp' || kind === 'sconces';
        // A mask of 4 is layer 2 alone. By day even the lamps carry no light.
        expect(lights.map(({ layers }) => layers.mask)).toEqual(isLamp && timeOfDay === 'night' ? [4] : []);
      }
});

test('joined by material, a thing keeps its shape', () => {
  const group = new THREE.Group();
  const [wood, wool] = [new THREE.MeshBasicMaterial(), new THREE.MeshBasicMaterial()];
  for (const [index, material] of [wood, wool, wood].entries()) {
    const mesh = new THREE.Mesh(new THREE.BoxGeometry(1, 1, 1), material);
    mesh.position.x = index * 2;
    group.add(new THREE.Group().add(mesh));
  }
  // The group's own height must not enter the result: the joined wood keeps y from -0.5 to 0.5,
  // and spans x from -0.5 to 4.5 for its boxes at 0 and 4.
  group.position.y = 7;
  const whole = merged(group);
  expect(whole.children.map((part) => (part as THREE.Mesh).material)).toEqual([wood, wool]);
  expect(sizeOf(whole.children[0]!)).toEqual(
    new THREE.Box3(new THREE.Vector3(-0.5, -0.5, -0.5), new THREE.Vector3(4.5, 0.5, 0.5)),
  );
});
