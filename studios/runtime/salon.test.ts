import * as THREE from 'three';
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { CollectionRuntime } from '../../objects/contract';
import * as horizons from '../../objects/horizons/runtime';
import * as rooms from '../../objects/rooms/runtime';
import * as seats from '../../objects/seats/runtime';
import * as tables from '../../objects/tables/runtime';
import type { DecorLayout } from '../../shared/decor-placement';
import { effectiveTools } from '../../shared/object-library-tools';
import type { LibraryItem } from '../../shared/object-registry';
import { OBJECT_MODELS } from '../../shared/object-registry-data';
import type { PreparedLibrary, StudioConfiguration, StudioReport } from '../../shared/protocol/studio';
import type { Salon } from '../../shared/salon-record';
import { page } from '../page';
import { createLibraryComposer } from './composer/composer';
import { markModel } from './natural/model-settings';
import type { LibraryContext } from './offers';
import { createPlacementController } from './placement/controller';
import { isSolid, solidBounds } from './visible-bounds';

// The real objects, composed without a browser: shapes and places are true, pictures are not drawn.

vi.hoisted(() => {
  // Reading any property of ink or calling it gives ink again, so a chain of canvas calls of any
  // length runs without drawing. The set trap must return true, or an assignment would throw in
  // strict mode.
  const ink: unknown = new Proxy(() => ink, { get: () => ink, set: () => true });
  // vi.hoisted runs this ahead of the imports, so these globals exist by the time the imported
  // modules are evaluated.
  Object.assign(globalThis, {
    window: globalThis,
    document: { createElement: () => ({ width: 0, height: 0, getContext: () => ink, style: {} }) },
    location: { href: 'https://korvane.test/studios/signature.html' },
    innerWidth: 800,
    innerHeight: 600,
    // As window is globalThis, this also serves window.addEventListener: listeners are accepted
    // and never called.
    addEventListener() {},
    Path2D: class {},
  });
});

const RUNTIMES = new Map([tables, seats, rooms, horizons].map((runtime) => [runtime.COLLECTION_ID, runtime]));
/**
 * The collection comes after the last slash, where load cuts it out again to pick the runtime.
 */
const urlOf = (collection: string) => `blob:https://korvane.test/${collection}`;
/** Reflections would need a graphics card. */
const load = async (url: string): Promise<CollectionRuntime> => {
  const runtime = RUNTIMES.get(url.slice(url.lastIndexOf('/') + 1))!;
  // Takes the renderer out of the options and passes the others on to the real factory unchanged.
  const createCollectionObject: CollectionRuntime['createCollectionObject'] = (
    three,
    { renderer, ...options },
  ) => runtime.createCollectionObject(three, options);
  // The wrapper has to come after the spread, or the runtime's own factory would replace it.
  return { ...runtime, createCollectionObject };
};

/**
 * Each model but the cards, published and free, so that a refusal in a test comes from the list of
 * allowed ids and not from its state.
 */
const MODELS: LibraryItem[] = OBJECT_MODELS.filter(({ kind }) => kind !== 'cards').map((model) => ({
  ...model,
  legacy: false,
  productId: '',
  published: true,
  publicationStatus: 'published',
  availability: 'free',
  tools: effectiveTools(model),
}));

const SALON: Partial<Salon> = {
  table: 'atelier-tables-01',
  furniture: 'atelier-seats-01',
  interior: 'atelier-rooms-13',
  seatCount: 4,
};

/**
 * Two wishes that compose takes for itself: what to inspect, and one model id to strike from the
 * allowed ones.
 */
interface Choice {
  inspect?: PreparedLibrary['inspect'];
  barred?: string;
}

/**
 * Does nothing until open puts the dispose of its composer here. Only the latest is kept, so a
 * test should open one composer.
 */
let leave = () => {};
afterEach(() => {
  leave();
  page.kvNaturalRoomRoot = undefined;
});

/**
 * The changes are spread last and only one level deep: passing a library replaces the whole
 * library, not single fields of it.
 */
function configurationOf(
  salon: Partial<Salon>,
  changes: Partial<StudioConfiguration> = {},
): StudioConfiguration {
  return {
    requestId: 1,
    theme: 'casino',
    mode: 'preview',
    playerIds: [],
    library: {
      models: MODELS,
      resourceUrls: Object.fromEntries(
        [...RUNTIMES.keys()].map((collection) => [`runtime/${collection}.js`, urlOf(collection)]),
      ),
      settings: {},
      inspect: null,
      role: 'player',
      allowedModelIds: MODELS.map(({ id }) => id),
      salon,
    },
    ...changes,
  };
}

const playersOf = (count: number) => Array.from({ length: count }, (_, index) => `Joueur ${index}`);

/** A page with a table of its own, which notes everything that it would tell the application. */
function createPage() {
  const said: StudioReport[] = [];
  // A real EventTarget, so that a test can dispatch pointer events to whatever listens on the
  // canvas. Capturing a pointer does nothing here.
  const surface = Object.assign(new EventTarget(), {
    tabIndex: 0,
    setPointerCapture() {},
    releasePointerCapture() {},
    hasPointerCapture: () => false,
    // As large as the window above, and with the same 4 : 3 as the camera. A pointer at (400, 300)
    // therefore looks through the middle of the picture.
    getBoundingClientRect: () => ({ left: 0, top: 0, width: 800, height: 600 }),
  });
  const scene = new THREE.Scene();
  const rootTableGroup = new THREE.Group();
  // An oval 4.6 wide and 2.8 deep. The height of 1.9 isn't scaled, so after the shift it reaches
  // from −1.7 up to 0.2.
  const ownTable = new THREE.CylinderGeometry(1, 1, 1.9, 48).scale(2.3, 1, 1.4).translate(0, -0.75, 0);
  rootTableGroup.add(new THREE.Mesh(ownTable, new THREE.MeshBasicMaterial()));
  scene.add(rootTableGroup);
  const camera = new THREE.PerspectiveCamera(45, 4 / 3);
  const controls = {
    target: new THREE.Vector3(),
    enabled: true,
    update() {},
    minDistance: 1,
    maxDistance: 9,
  };
  const context = {
    THREE,
    scene,
    camera,
    renderer: { domElement: surface, localClippingEnabled: false, shadowMap: {} },
    controls,
    tableModels: {},
    currentTheme: 'casino',
    rootTableGroup,
    // Joins type and fields into one report. The order of the calls is kept, so said.at(-1) is the
    // latest report.
    emit: (type: string, fields: object) => said.push({ type, ...fields } as StudioReport),
    stopCameraTransition() {},
  } as unknown as LibraryContext;
  return { context, said, surface };
}

/** A composer on such a page. */
function open() {
  const opened = createPage();
  const { context } = opened;
  const composer = createLibraryComposer(context, load);
  leave = composer.dispose;
  const compose = (
    salon: Partial<Salon>,
    { inspect = null, barred, ...changes }: Omit<Partial<StudioConfiguration>, 'inspect'> & Choice = {},
  ) => {
    const wanted = configurationOf(salon, changes as Partial<StudioConfiguration>);
    const { library } = wanted;
    // Without a barred id the comparison is with undefined, and all ids pass.
    const allowedModelIds = library!.allowedModelIds.filter((id) => id !== barred);
    // The composer gets a new shallow copy each time. Scene, camera and table group stay the same
    // objects, while a field that a test sets on context, such as currentTheme, arrives with the
    // next compose.
    return composer.configure(
      { ...context },
      { ...wanted, library: { ...library!, inspect, allowedModelIds } },
    );
  };
  return { ...opened, composer, compose };
}

/** A furnished room on the page, as bare as it can be. Returns its left wall. */
function buildHouse(size: number): THREE.Mesh {
  // The plaster is 0.16 thick around x = −8, so its inner face lies at −7.92, and it stands on y =
  // 0 because 2.825 is half its height. All of this is then multiplied by the size of the root.
  const plaster = new THREE.BoxGeometry(0.16, 5.65, 11.4).translate(-8, 2.825, 0);
  const wall = new THREE.Mesh(plaster, new THREE.MeshBasicMaterial());
  wall.name = 'Mur gauche';
  const root = new THREE.Group().add(wall);
  root.position.y = -1.709;
  root.scale.setScalar(size);
  root.userData.config = { interior: 'walnut' };
  // Putting the room on the page isn't enough by itself: the tests call naturalReady afterwards to
  // have the composer take it in.
  page.kvNaturalRoomRoot = root;
  return wall;
}

/** The cells of a fine grid through which the surface of an object passes. */
function cellsOf(root: THREE.Object3D, within: THREE.Box3): Set<string> {
  // Side of a cell in world units, and so the fineness of the collision test: surfaces count as
  // touching when they pass through the same cell.
  const SIZE = 0.03;
  const cells = new Set<string>();
  const corners = [0, 1, 2].map(() => new THREE.Vector3()) as [THREE.Vector3, THREE.Vector3, THREE.Vector3];
  const [a, b, c] = corners;
  const [left, right, point] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  // Nothing has been rendered, so parents and children need their world matrices brought up to
  // date before any vertex is placed.
  root.updateWorldMatrix(true, true);
  root.traverseVisible((node) => {
    const { geometry, material, matrixWorld } = node as THREE.Mesh;
    // The matrixWorld of an instanced mesh doesn't tell where its instances are, so such a mesh
    // can't be sampled this way and is passed over.
    if (!geometry || 'isInstancedMesh' in node || node.name === 'Plancher') return;
    // A mesh may have one material or a list of them; flat makes a list of both. One solid
    // material is enough for the mesh to count.
    if (![material].flat().some(isSolid)) return;
    const { position } = geometry.attributes;
    const index = geometry.index?.array;
    // Three entries make a triangle, taken from the index if there is one and otherwise from the
    // vertices in their order.
    for (let at = 0; at < (index?.length ?? position!.count); at += 3) {
      for (const [side, corner] of corners.entries()) {
        const vertex = index ? index[at + side]! : at + side;
        corner.fromBufferAttribute(position!, vertex).applyMatrix4(matrixWorld);
      }
      // Triangles well away from the space are dropped before the costly sampling.
      if (!within.intersectsBox(new THREE.Box3().setFromPoints(corners))) continue;
      const longest = Math.max(a.distanceTo(b), b.distanceTo(c), c.distanceTo(a));
      // Keeps neighbouring samples at most 0.7 of a cell apart, so that no cell is stepped over
      // along an edge. A longest side of 0.3 gives ceil(0.3 / 0.021) = 15 steps of 0.02.
      const steps = Math.ceil(longest / (SIZE * 0.7));
      for (let row = 0; row <= steps; row++) {
        left.lerpVectors(a, b, row / steps);
        right.lerpVectors(a, c, row / steps);
        for (let column = 0; column <= row; column++) {
          // Row 0 is the single corner a, where column / row would be 0 / 0; the && yields 0
          // instead.
          point.lerpVectors(left, right, row && column / row);
          // A cell is written as its three whole numbers. With 0.03 a side, the point (0.05,
          // −0.01, 0) falls into "1,-1,0"; floor keeps the cells on both sides of zero apart.
          if (within.containsPoint(point))
            cells.add(`${point.toArray().map((value) => Math.floor(value / SIZE))}`);
        }
      }
    }
  });
  return cells;
}

/** What some objects take up, from their feet to a seated player's head. */
function spaceOf(things: THREE.Object3D[]): THREE.Box3 {
  const space = new THREE.Box3();
  for (const thing of things) space.union(solidBounds(thing));
  // Begins 0.05 above the floor level of −1.709, so that standing on the floor isn't taken for a
  // collision. The height thus runs from −1.659 to −0.109.
  space.min.y = -1.709 + 0.05;
  space.max.y = -1.709 + 1.6;
  return space;
}

const touches = (one: Set<string>, other: Set<string>) => [...one].some((cell) => other.has(cell));

const DECOR: Partial<Salon> = {
  decorations: ['plant', 'floorlamp', 'sideboard'],
  decorModels: {
    plant: 'atelier-horizons-13',
    floorlamp: 'atelier-horizons-16',
    sideboard: 'atelier-horizons-21',
  },
};

describe('a composed salon', () => {
  // The last value of a row is the number of players. The seats follow the players even where the
  // salon asks for none or for two, and with 0 players they follow the seatCount of SALON, which
  // is four.
  test.each([
    ['a round room under trees', 'atelier-rooms-01', {}, 0],
    ['a room with a chimney, furnished', 'atelier-rooms-08', DECOR, 0],
    ['a game for two', 'atelier-rooms-13', {}, 2],
    ['a game for eight in a salon without seats', 'atelier-rooms-13', { seatCount: 0 }, 8],
    ['a full table', 'atelier-horizons-10', {}, 20],
    ['seven guests of a couple', 'atelier-rooms-16', { table: 'table-signature-casino', seatCount: 2 }, 7],
  ] as const)('%s: nothing stands in anything', async (_, interior, changes, players) => {
    const { composer, compose } = open();
    const mode = players ? ('game' as const) : undefined;
    await compose({ ...SALON, interior, ...changes }, { mode, playerIds: playersOf(players) });
    const { table, seats, decorEntries, roomObject, floorInfo } = composer.state!;
    expect(seats).toHaveLength(players || 4);
    // The place in this list is the number by which a collision is reported: 0 is the table, then
    // come the seats and the decor. The room is added last, for the cells only.
    const things = [table!, ...seats, ...decorEntries.map(({ root }) => root)];
    const space = spaceOf(things);
    const cells = [...things, roomObject!.root].map((root) => cellsOf(root, space));
    // Each pair is compared once, with the later ones only, and noted as two indices: for index 2,
    // an after of 1 means [2, 4]. A failing test so names what stands in what.
    const collisions = cells.flatMap((one, index) =>
      cells
        .slice(index + 1)
        .flatMap((other, after) => (touches(one, other) ? [[index, index + 1 + after]] : [])),
    );
    expect(collisions).toEqual([]);
    expect(things.filter(({ position }) => !floorInfo!.contains(position))).toEqual([]);
  });

  test('comes and goes without a trace', async () => {
    const { context, composer, compose } = open();
    const before = [...context.scene.children];
    const { fov } = context.camera;
    // Deliberately not awaited. The second call starts while the first is under way, and the first
    // must then resolve as cancelled and not show its room.
    const first = compose(SALON);
    const second = compose({ ...SALON, interior: 'atelier-rooms-08' });
    expect(await first).toEqual({ active: false, cancelled: true });
    expect(await second).toMatchObject({ active: true, changed: true });
    expect(await compose({ ...SALON, interior: 'atelier-rooms-08' })).toMatchObject({ changed: false });
    // An empty object will do for a canvas, because nothing uploads the texture. What counts is
    // its dispose event.
    const tableMap = new THREE.CanvasTexture({} as HTMLCanvasElement);
    (context.rootTableGroup.children[0] as THREE.Mesh<never, THREE.MeshBasicMaterial>).material.map =
      tableMap;
    const givenBack = vi.fn();
    tableMap.addEventListener('dispose', givenBack);
    composer.beforeRender()!();
    // A second frame, to show that the hidden table is released once and not again with each
    // frame.
    composer.beforeRender()!();
    expect(context.rootTableGroup.visible).toBe(false);
    expect(givenBack, 'the hidden table leaves the graphics card once').toHaveBeenCalledTimes(1);
    await expect(
      compose({ ...SALON, furniture: 'atelier-seats-02' }, { barred: 'atelier-seats-02' }),
    ).rejects.toThrow('Un objet du salon n’est plus autorisé.');
    // The refused salon has left the one before it in place.
    expect(page.kvLibraryState?.interior).toBe('atelier-rooms-08');

    // Only one of the page's own tables is asked for and nothing else, so there is nothing to
    // compose. The composer must then give back the scene, the field of view and the visible table
    // as it found them.
    expect(await compose({ table: 'table-signature-casino' })).toEqual({ active: false });
    expect(context.scene.children).toEqual(before);
    expect(context.camera.fov).toBe(fov);
    expect(context.rootTableGroup.visible).toBe(true);
    expect([page.kvLibraryActive, page.kvLibrarySeats, page.kvLibraryState]).toEqual([false, [], undefined]);
  });

  test('is laid out around whichever of the page’s own tables is on show', async () => {
    const { context, compose } = open();
    const tables = { casino: new THREE.Group(), tavern: new THREE.Group() };
    for (const [at, table] of Object.values(tables).entries()) {
      // The tables are 3 and 4 wide, which is what the seat positions are compared by below.
      table.add(new THREE.Mesh(new THREE.BoxGeometry(3 + at, 0.2, 2), new THREE.MeshBasicMaterial()));
      // It has only begun to grow into its size.
      table.scale.setScalar(0.94);
      context.rootTableGroup.add(table);
    }
    // Has to be set before compose, which copies the fields of the context.
    context.tableModels = tables;
    const salon = { ...SALON, table: 'table-signature-casino' };
    await compose(salon, { theme: 'casino' });
    expect(page.kvLibraryTable).toBe(tables.casino);
    const [, , , right] = page.kvLibrarySeats!;
    const near = right!.position.x;
    context.currentTheme = 'tavern';
    await compose(salon, { theme: 'tavern' });
    expect(page.kvLibraryTable).toBe(tables.tavern);
    // Half the difference in width, 4 / 2 − 3 / 2 = 0.5. Measured at the present scale of 0.94 it
    // would be 0.47, which toBeCloseTo rejects, so the layout goes by the full size.
    expect(page.kvLibrarySeats![3]!.position.x - near).toBeCloseTo(0.5);
  });

  test('takes in the older furniture, in its own measure and on its own floor', async () => {
    const { composer, compose, context } = open();
    const salon = { ...SALON, furniture: 'oak' };
    const { naturalSize } = await compose(salon);
    const table = solidBounds(composer.state!.table!);
    // The page's own tables are 1.8 high, and the older chairs made for them.
    expect(naturalSize! * 1.8).toBeCloseTo(0.72, 1);

    // Built by hand like buildHouse, with the floor at the same level and the scale that the
    // composer reported.
    const root = new THREE.Group();
    root.position.y = -1.709;
    root.scale.setScalar(naturalSize!);
    // Adds a block of 1 × 2 × 1 whose base is at y = 0, so that the y given is the height of its
    // foot. Places are in the units of the scaled root.
    const add = (id: string, decoration: string, ...at: [number, number, number]) => {
      const piece = new THREE.Group().add(
        new THREE.Mesh(new THREE.BoxGeometry(1, 2, 1).translate(0, 1, 0), new THREE.MeshBasicMaterial()),
      );
      piece.position.set(...at);
      Object.assign(piece.userData, { decoration });
      root.add(markModel(piece, id));
      return piece;
    };
    const lamp = add('floorlamp-brass', 'floorlamp', 14, 0, 12);
    const picture = add('frame-oak', 'frame', -7.87, 2, 1.6);
    page.kvNaturalRoomRoot = root;
    // Only now does the composer learn of the pieces. Their positions are expected to have changed
    // after this call, not before it.
    composer.naturalReady();
    const { floorInfo } = composer.state!;
    // Looks at two opposite corners of the box, the lowest and the highest.
    const onFloor = ({ min, max }: THREE.Box3) => floorInfo!.contains(min) && floorInfo!.contains(max);
    const standing = solidBounds(lamp);
    // In this order: on the floor, clear of what takes up the room, and not in the table.
    expect([onFloor(standing), floorInfo!.clear(standing), standing.intersectsBox(table)]).toEqual([
      true,
      true,
      false,
    ]);
    expect(solidBounds(picture).min.z - floorInfo!.bounds.min[2], 'at the back').toBeLessThan(1.6);

    // Without the room they stand where they were made for.
    await compose({ ...salon, interior: 'studio' });
    // The same pieces are taken in again, this time in a studio, and must return to exactly the
    // coordinates they were added with.
    composer.naturalReady();
    expect(lamp.position.toArray()).toEqual([14, 0, 12]);
    expect(picture.position.toArray()).toEqual([-7.87, 2, 1.6]);
    composer.cameraView('room');
    // project uses the camera's world matrix, which isn't refreshed without a render after the
    // camera has been moved.
    context.camera.updateMatrixWorld();
    // After project, −1 to 1 is the visible range on both axes.
    const seen = solidBounds(lamp).getCenter(new THREE.Vector3()).project(context.camera);
    expect(Math.max(Math.abs(seen.x), Math.abs(seen.y)), 'in the picture').toBeLessThan(1);
    page.kvNaturalRoomRoot = undefined;
  });

  test('takes new settings, and the old ones again when they are dropped', async () => {
    const { composer, compose, said } = open();
    await compose(SALON);
    const stage = composer.state!;
    // Compares materials by identity: another object means that the seat has been painted anew.
    const painted = () => (stage.seats[0]!.children[0]!.children[0] as THREE.Mesh).material;
    const before = painted();
    composer.settings('atelier-seats-01', { paletteIndex: 2, unheardOf: 1 });
    expect(painted()).not.toBe(before);
    expect(said.at(-1)).toMatchObject({ type: 'object-settings', values: { paletteIndex: 2 } });
    // Takes the settings as the composer now holds them. A salon that brings the same ones must
    // count as unchanged, and one without them as changed.
    const modelSettings = { 'atelier-seats-01': composer.state!.key.settings['atelier-seats-01']! };
    expect(await compose({ ...SALON, modelSettings })).toMatchObject({ changed: false });
    expect(await compose(SALON)).toMatchObject({ changed: true });
    // The command is meant for another kind of object, and is refused with an error instead of
    // being ignored.
    expect(() => composer.command('toggleLamps', { id: 'atelier-seats-01' })).toThrow(
      'Cet outil n’est pas autorisé pour cet objet.',
    );
    composer.command('toggleCutaway', { id: 'atelier-rooms-13' });
    expect(said.at(-1)).toMatchObject({ type: 'object-settings', values: { smartCutaway: false } });
  });

  test('is lit by a lamp over its table, until the player wants the day', async () => {
    const { composer, compose } = open();
    // Runs one frame first, so that the lights are read in the state in which they would be drawn.
    // A light in a hidden branch doesn't count.
    const lights = () => {
      composer.beforeRender()!();
      const shown: THREE.Object3D[] = [];
      composer.state!.roomObject!.root.traverseVisible((node) => 'isLight' in node && shown.push(node));
      return shown;
    };
    await compose(SALON, { mode: 'game', playerIds: playersOf(4) });
    const lamp = lights().find(({ castShadow }) => castShadow)!;
    // From the playing surface to the lamp: the expected 2.4 is a height above the table, not
    // above the floor.
    const over = lamp.getWorldPosition(new THREE.Vector3()).sub(page.kvLibrarySurfacePoint!()!);
    expect([lamp.type, over.y]).toEqual(['SpotLight', expect.closeTo(2.4)]);
    expect(Math.hypot(over.x, over.z)).toBeLessThan(0.6);
    composer.settings('atelier-rooms-13', { lightMood: 'day' });
    expect(lights().map(({ type }) => type)).toEqual(expect.not.arrayContaining(['SpotLight']));
    expect(lights().some(({ type }) => type === 'DirectionalLight')).toBe(true);
  });

  test('draws twenty chairs as one, each where it stands, and its shadows only after something moved', async () => {
    const { composer, compose, context } = open();
    await compose(SALON, { mode: 'game', playerIds: playersOf(20) });
    const { group, seats } = composer.state!;
    const lamps: THREE.SpotLight[] = [];
    group.traverse((node) => node instanceof THREE.SpotLight && node.castShadow && lamps.push(node));
    // Tells for each lamp whether the next picture would redraw its shadows. Clearing needsUpdate
    // afterwards plays the part of the renderer, which does so once it has drawn them; otherwise
    // the second frame would still look due.
    const drawsShadows = () => {
      composer.beforeRender()!();
      const wanted = lamps.map(({ shadow }) => shadow.autoUpdate || shadow.needsUpdate);
      for (const { shadow } of lamps) shadow.needsUpdate = false;
      return wanted;
    };
    // The single value in the list also shows that just one spotlight casts shadows.
    expect(drawsShadows()).toEqual([true]);
    expect(drawsShadows()).toEqual([false]);
    // Moved directly, without telling the composer, which must notice it by the next frame.
    seats[7]!.position.x += 0.4;
    expect(drawsShadows()).toEqual([true]);

    const drawn = new THREE.Box3();
    const place = new THREE.Matrix4();
    let calls = 0;
    group.traverseVisible((node) => {
      // Meshes on layers that the camera doesn't see cost no draw and are left out, which is how
      // the count can stay low with twenty chairs in the scene.
      if (!(node instanceof THREE.Mesh) || !node.layers.test(context.camera.layers)) return;
      // An instanced mesh counts once, however many instances it has.
      calls++;
      if (!(node instanceof THREE.InstancedMesh) || node.parent !== group) return;
      node.geometry.computeBoundingBox();
      for (let index = 0; index < node.count; index++) {
        // The box around all instances together must match the box around the seats to within
        // 0.01, so an instance drawn beside its chair at the edge would show.
        node.getMatrixAt(index, place);
        drawn.union(node.geometry.boundingBox!.clone().applyMatrix4(place));
      }
    });
    const space = new THREE.Box3();
    for (const seat of seats) space.union(solidBounds(seat));
    for (const end of ['min', 'max'] as const) expect(drawn[end].distanceTo(space[end])).toBeLessThan(0.01);
    expect(calls).toBeLessThan(80);
  });

  test.each(['heritage', 'atelier-horizons-29'])(
    'the room takes its rug away for the carpet %s',
    async (carpet) => {
      const { composer, compose } = open();
      // Whether the rug is shown is read after a frame, and looked up anew each time, since
      // compose may have put another room there.
      const rug = () => {
        composer.beforeRender()!();
        return composer.state!.roomObject!.root.children.find(({ userData }) => userData.underTable)!.visible;
      };
      await compose(SALON);
      expect(rug()).toBe(true);
      await compose({ ...SALON, carpet });
      expect(rug()).toBe(false);
    },
  );

  test('a carpet lies under the table, and lamps without a wall wait for one', async () => {
    const { composer, compose, context } = open();
    const decor = {
      carpet: 'atelier-horizons-29',
      decorations: ['sconces'],
      decorModels: { sconces: 'atelier-horizons-19' },
    };
    // Height is set to 0, so distances between two middles are measured on the floor only.
    const middle = (root: THREE.Object3D) => solidBounds(root).getCenter(new THREE.Vector3()).setY(0);
    // Counts the visible decor without the carpet, which in this test leaves the lamps.
    const shown = () =>
      page.kvLibraryDecor!.filter(({ key, root }) => key !== 'carpet' && root.visible).length;
    await compose({ ...SALON, ...decor });
    const { root } = page.kvLibraryDecor!.find(({ key }) => key === 'carpet')!;
    expect(middle(root).distanceTo(middle(page.kvLibraryTable!))).toBeLessThan(0.3);
    expect(shown()).toBe(2);
    const plain = { ...SALON, interior: 'studio' };
    const eyeOn = async (salon: object) => {
      await compose(salon);
      composer.cameraView('room');
      return context.camera.position.toArray();
    };
    // The lamps are in the decor but hidden here. The same eye position with and without them
    // shows that hidden pieces don't widen the view.
    const eye = await eyeOn({ ...plain, ...decor });
    expect(shown()).toBe(0);
    expect(await eyeOn({ ...plain, carpet: decor.carpet }), 'nor does one step back for them').toEqual(eye);
  });

  test('in the furnished room plants stand inside, and lamps hang on its wall and vanish with it', async () => {
    const { composer, compose } = open();
    const decor = {
      decorations: ['sconces', 'plant'],
      decorModels: { sconces: 'atelier-horizons-19', plant: 'atelier-horizons-13' },
    };
    const { naturalSize } = await compose({ ...SALON, ...decor, interior: 'walnut' });
    // The order matters: compose reports the size, the house is built with it, and only then can
    // naturalReady hang the lamps on its wall.
    const wall = buildHouse(naturalSize!);
    composer.naturalReady();

    const decorated = page.kvLibraryDecor!.map((piece) => piece.root);
    // The pieces come in the order of the decorations: first the two lamps, then the plant.
    const [right, left, plant] = decorated.map((piece) => solidBounds(piece));
    const plaster = solidBounds(wall);
    expect(plant!.min.x).toBeGreaterThan(plaster.max.x);
    for (const lamp of [left!, right!]) expect(lamp.min.x).toBeCloseTo(plaster.max.x);
    // Edges along the wall from its one end to the other. If they are already sorted, both lamps
    // lie within the wall and don't overlap.
    const along = [plaster.min.z, left!.min.z, left!.max.z, right!.min.z, right!.max.z, plaster.max.z];
    expect(along).toEqual(along.toSorted((one, other) => one - other));
    wall.visible = false;
    // The lamps react to the hidden wall in the next frame, not at once. The plant stands on the
    // floor and stays.
    composer.beforeRender()!();
    expect(decorated.map(({ visible }) => visible)).toEqual([false, false, true]);
  });

  test('a room makes place for older chairs as soon as they are chosen', async () => {
    const { compose } = open();
    const salon = { ...SALON, furniture: 'none' };
    await compose(salon);
    // Read before the next compose, which replaces the state on the page.
    const before = page.kvLibraryState!.floor!.gameBounds;
    expect(await compose({ ...salon, furniture: 'club' })).toMatchObject({ changed: true });
    const after = page.kvLibraryState!.floor!.gameBounds;
    expect(after.max[0]).toBeGreaterThan(before.max[0]);
    expect(await compose({ ...salon, furniture: 'club', back: 'back-mint' })).toMatchObject({
      changed: false,
    });
  });

  test('stays when a room is to be looked at that it doesn’t have', async () => {
    const { composer, compose } = open();
    // With this id the salon stays laid out with its four seats. The room inspected below is shown
    // by itself, without table or seats.
    await compose(SALON, { inspect: { id: 'interior-walnut', mode: 'room' } });
    expect(composer.state!.seats).toHaveLength(4);
    await compose(SALON, { inspect: { id: 'atelier-rooms-08', mode: 'room' } });
    expect(page.kvLibraryState).toMatchObject({ inspect: 'atelier-rooms-08', seats: 0, table: null });
  });
});

describe('arranging', () => {
  // The salon has to be composed before the controller is configured, as the controller works on
  // what is on the page. The edit settings switch placing on, with nothing selected yet.
  async function arrange(salon: Partial<Salon> = SALON) {
    const opened = open();
    const { compose, context, said } = opened;
    await compose(salon);
    const controller = createPlacementController(context, () => {});
    const edit = { universe: true, placement: { enabled: true, selected: '' } };
    controller.configure(configurationOf(salon, edit));
    // Found anew at each call by its seatIndex, so a test never holds on to a chair that has been
    // replaced.
    const chair = () => page.kvLibrarySeats!.find(({ userData }) => userData.seatIndex === 1)!;
    // The layout of the latest change reported. There must have been one, or this fails.
    const layout = () =>
      (said.findLast(({ type }) => type === 'placement-change') as { layout: DecorLayout }).layout;
    return { ...opened, controller, chair, layout };
  }

  test('a chair stops at the wall, and comes back on request', async () => {
    const { controller, chair, layout, said } = await arrange();
    const start = chair().position.clone();
    controller.command({ operation: 'select', key: 'seat-1' });
    let steps = 0;
    // A move that is refused returns false and ends the loop, so steps counts the accepted ones
    // only. The limit of 100 ends it if nothing ever stops the chair.
    while (steps < 100 && controller.command({ operation: 'move', u: -0.05, v: 0 })) steps++;
    expect(steps).toBeGreaterThan(3);
    expect(steps).toBeLessThan(20);
    expect(said.at(-1)).toEqual({
      type: 'placement-notice',
      message: 'Cet emplacement déborde du salon ou rencontre un meuble.',
    });
    const [room] = page.kvLibraryTable!.parent!.children.filter(({ name }) => name === SALON.interior);
    // Both are sampled within the space of the chair alone, at the last place it was allowed.
    const [seat, walls] = [chair(), room!].map((root) => cellsOf(root, spaceOf([chair()])));
    expect(touches(seat!, walls!)).toBe(false);
    const moved = layout();
    const there = chair().position.clone();
    expect(there.x).toBeLessThan(start.x - 0.5);

    // An empty layout puts the chair back where the composer had set it, and the saved one returns
    // it to the wall.
    controller.command({ operation: 'layout', layout: { version: 1, items: {} } });
    expect(chair().position.distanceTo(start)).toBeLessThan(1e-6);
    controller.command({ operation: 'layout', layout: moved });
    expect(chair().position.distanceTo(there)).toBeLessThan(1e-6);

    controller.restore();
    // The same layout now arrives as part of the salon, in a running game. It is applied, but the
    // reset below is refused.
    controller.configure(
      configurationOf({ ...SALON, decorLayout: moved }, { mode: 'game', playerIds: playersOf(4) }),
    );
    expect(chair().position.distanceTo(there)).toBeLessThan(1e-6);
    expect(page.kvGamePlacement).toEqual({ valid: true, invalid: [], tablePreserved: true });
    expect(controller.command({ operation: 'reset' })).toBe(false);
  });

  test('the table takes its seats along, which then move as they are turned', async () => {
    const { controller, chair } = await arrange();
    const table = page.kvLibraryTable!;
    // The seat as the table sees it. As long as this doesn't change, the seat has moved and turned
    // along with the table.
    const from = (seat: THREE.Object3D) => table.worldToLocal(seat.getWorldPosition(new THREE.Vector3()));
    const before = from(chair());
    controller.command({ operation: 'select', key: 'table' });
    expect(controller.command({ operation: 'rotate', delta: Math.PI / 2 })).toBe(true);
    expect(controller.command({ operation: 'move', u: 0.05, v: 0 })).toBe(true);
    expect(from(chair()).distanceTo(before)).toBeLessThan(1e-6);

    const start = chair().position.clone();
    controller.command({ operation: 'select', key: 'seat-1' });
    expect(controller.command({ operation: 'move', u: 0.05, v: 0 })).toBe(true);
    // Although the table has been turned by 90°, the chair still goes along x when moved by u, and
    // not along the turned side of the table.
    const way = chair().position.clone().sub(start);
    expect([way.x > 0.1, Math.abs(way.z) < 1e-6]).toEqual([true, true]);
  });

  test('what the player has placed stays when its neighbour is taken away', async () => {
    const decorModels = { sideboard: 'atelier-horizons-22', plant: 'atelier-horizons-14' };
    const salon = { ...SALON, interior: 'atelier-rooms-03', decorModels };
    const { controller, compose, layout } = await arrange({ ...salon, decorations: ['sideboard', 'plant'] });
    const palm = () => page.kvLibraryDecor!.find(({ key }) => key === 'decor-plant')!.root;
    const byItself = palm().position.clone();
    controller.command({ operation: 'select', key: 'decor-plant' });
    // A turn too small to matter, which nevertheless makes the controller report a layout with the
    // plant in it. The plant mustn't shift by that.
    expect(controller.command({ operation: 'rotate', delta: 0.01 })).toBe(true);
    expect(palm().position.distanceTo(byItself)).toBeLessThan(1e-6);

    const alone = { ...salon, decorations: ['plant'], decorLayout: layout() };
    // Undoes the controller's changes before the composer lays the salon out again.
    controller.restore();
    await compose(alone);
    // Shows that the case is a real one: composed without the sideboard, the plant goes to another
    // place, until the controller applies the saved layout.
    expect(palm().position.distanceTo(byItself), 'unless told, it would stand elsewhere').toBeGreaterThan(
      0.2,
    );
    controller.configure(configurationOf(alone));
    expect(palm().position.distanceTo(byItself)).toBeLessThan(1e-6);
  });

  test('in the furnished room, what earlier versions have placed stays there, and what is placed now stays inside', async () => {
    const { composer, compose, context, said } = open();
    const controller = createPlacementController(context, () => {});
    const models = { plant: 'atelier-horizons-13', frame: 'atelier-horizons-27' };
    const salon = { ...SALON, interior: 'walnut', decorations: Object.keys(models), decorModels: models };
    // Positions are cloned, because the objects themselves go on moving during the test.
    const placesOf = () =>
      Object.fromEntries(page.kvLibraryDecor!.map(({ key, root }) => [key, root.position.clone()]));
    // One full round: restore, compose, take in the house, configure. The house is built the first
    // time only and then stays on the page. Without an argument the salon has no decorLayout at
    // all.
    const show = async (decorLayout?: DecorLayout) => {
      controller.restore();
      const shown = { ...salon, ...(decorLayout && { decorLayout }) };
      const { naturalSize } = await compose(shown);
      if (!page.kvNaturalRoomRoot) buildHouse(naturalSize!);
      composer.naturalReady();
      const edit = { universe: true, placement: { enabled: true, selected: '' } };
      controller.configure(configurationOf(shown, edit));
      return placesOf();
    };
    await compose(salon);
    // The places before any house was there, from which the shifts of the hand-written layout are
    // measured further down.
    const withoutHouse = placesOf();
    const inside = await show();

    const place = { u: 0.2, v: 0.1, rotation: 0 };
    const items = Object.entries(models).map(([slot, modelId]) => [`decor-${slot}`, { ...place, modelId }]);
    const placed = await show({ version: 1, items: Object.fromEntries(items) });
    const { min, max } = page.kvLibraryState!.floor!.bounds;
    // A u of 0.2 comes to a tenth of the floor's width and a v of 0.1 to a twentieth of its depth,
    // so both are counted in halves of the floor.
    const [right, front] = [0.1 * (max[0] - min[0]), 0.05 * (max[2] - min[2])];
    const way = (key: string) => placed[key]!.clone().sub(withoutHouse[key]!).toArray();
    expect(way('decor-plant')).toEqual([right, 0, front].map((side) => expect.closeTo(side)));
    // For the frame the same v changes the height instead of the depth: 0.1 lowers it by 0.2.
    expect(way('decor-frame')).toEqual([right, -0.2, 0].map((side) => expect.closeTo(side)));

    expect(await show(), 'untouched').toEqual(inside);
    for (const key of Object.keys(inside)) {
      controller.command({ operation: 'select', key });
      expect(controller.command({ operation: 'move', u: 0.05, v: 0 }), key).toBe(true);
    }
    const moved = placesOf();
    const { layout } = said.findLast(({ type }) => type === 'placement-change') as { layout: DecorLayout };
    const again = await show(layout);
    for (const key of Object.keys(moved)) {
      expect(layout.items[key], 'near its place in other rooms too').toMatchObject({
        u: expect.closeTo(0.05),
        v: 0,
      });
      // The frame and the plant may be shifted a little to remain inside, but the saved layout
      // must then bring back exactly the place that was shown.
      expect(moved[key]!.distanceTo(inside[key]!), key).toBeLessThan(0.5);
      expect(again[key]!.distanceTo(moved[key]!), key).toBeLessThan(1e-6);
    }
  });

  test('a drag that is broken off leaves no trace', async () => {
    const { context, surface, said, chair, controller } = await arrange();
    const { camera } = context;
    const start = chair().position.clone();
    // The camera is 6 above the chair. The 0.01 keeps its line of sight off its own up axis, so
    // the picture has a definite turn, with x growing to the right.
    camera.position.copy(start).add(new THREE.Vector3(0, 6, 0.01));
    camera.lookAt(start);
    // Without a render the camera's world matrix is still the old one, and a ray through the
    // pointer would start from there.
    camera.updateMatrixWorld();
    // A plain Event with the pointer's fields added to it. All presses are at half height, so a
    // drag runs purely sideways.
    const press = (type: string, clientX: number) =>
      surface.dispatchEvent(
        Object.assign(new Event(type), { button: 0, pointerId: 1, clientX, clientY: 300 }),
      );
    press('pointerdown', 400);
    expect(said.at(-1)).toMatchObject({ type: 'placement-state', selected: 'seat-1' });
    // 20 pixels to the left, which from this camera means towards smaller x.
    press('pointermove', 380);
    expect(chair().position.x).toBeLessThan(start.x - 0.05);
    press('pointercancel', 380);
    expect(chair().position.distanceTo(start)).toBeLessThan(1e-6);
    // The chair did move in between, but a drag that is cancelled reports no change.
    expect(said.some(({ type }) => type === 'placement-change')).toBe(false);

    press('pointerdown', 400);
    press('pointermove', 380);
    press('pointerup', 380);
    // The same drag, ended properly, gives one report in all and not one for each move.
    expect(said.filter(({ type }) => type === 'placement-change')).toHaveLength(1);
    expect(controller.snapshot().items['seat-1']!.u).toBeLessThan(0);
  });
});
