/*
 * Keeps where the player has put the salon's objects, applies that to the scene and lets pointer,
 * arrow keys and commands change it. `configure` comes first: it puts the former objects home,
 * normalizes the saved layout, measures the ground and collects the entries that the rest works
 * on. A single move or turn then runs through `update`, which tries the place in the scene itself
 * and writes it to `layout` only if the crowding allows it. Objects missing from `layout` have no
 * place of their own and count as standing at home.
 */
import { Box3, Box3Helper, type LineBasicMaterial, Vector3 } from 'three';
import {
  type DecorLayout,
  type DecorPosition,
  normalizeDecorLayout,
  placementSlots,
} from '../../../shared/decor-placement';
import type { PlacementStep, StudioConfiguration, ThemeKey } from '../../../shared/protocol/studio';
import { bounded } from '../../../shared/values';
import { page } from '../../page';
import { FLOOR_Y } from '../composer/stage';
import type { LibraryContext } from '../offers';
import { solidBounds } from '../visible-bounds';
import {
  arrange,
  crowding,
  type Ground,
  hasRoom,
  homeOf,
  inTableFrame,
  type Place,
  putHome,
  shareOf,
  wayOf,
} from './arrangement';
import { collectEntries, isSeatKey, type PlacementEntry } from './entries';
import { listenToHands } from './hands';

const NO_PLACE = 'Cet emplacement déborde du salon ou rencontre un meuble.';
const TOO_FEW_SEATS =
  'La disposition enregistrée manque de place pour certains sièges. La table reste à son emplacement ; aménagez le salon pour accueillir davantage de joueurs.';

const emptyLayout = (): DecorLayout => ({ version: 1, items: {} });

/** The floor of the composed room, or as much as the furnished room offers. */
function groundOf(): Ground {
  const { floor } = page.kvLibraryState ?? {};
  const [left, , back] = floor?.bounds.min ?? [-8, 0, -5.5];
  const [right, , front] = floor?.bounds.max ?? [8, 0, 5.5];
  const box = new Box3(new Vector3(left, FLOOR_Y, back), new Vector3(right, FLOOR_Y, front));
  const inBox = ({ x, z }: { x: number; z: number }) => box.containsPoint(new Vector3(x, FLOOR_Y, z));
  // `half` stays at 0.05 or more because `shareOf` divides by it. The fallback floor of 16 by 11
  // gives 8 and 5.5, so u = 0.1 means 0.8.
  return {
    box,
    half: { x: Math.max(0.1, right - left) / 2, z: Math.max(0.1, front - back) / 2 },
    wallHeight: 6 * (floor?.scale ?? 1),
    // `liesOnFloor` takes this function off its object, so it must do without `this`. Only a
    // missing answer falls back to the box; a plain false stands.
    contains: ({ x, z }) => page.kvLibraryFloorContains?.(new Vector3(x, FLOOR_Y, z)) ?? inBox({ x, z }),
    clear: (wanted) => page.kvLibraryPlacementClear?.(wanted) ?? true,
  };
}

/** The editor of the salon: keeps the player's arrangement, and lets the player change it. */
export function createPlacementController(context: LibraryContext, draw: () => void) {
  const surface = context.renderer.domElement;
  let entries: PlacementEntry[] = [];
  let layout = emptyLayout();
  let salon: unknown = {};
  let ground = groundOf();
  let editing = false;
  let selected = '';
  let outline: Box3Helper | undefined;
  /** Whether the camera could be turned before editing began. */
  let couldTurn = true;

  const entryOf = (key: string) => entries.find((entry) => entry.key === key);
  const placeOf = (key: string): DecorPosition | undefined => layout.items[key];

  function put(entry: PlacementEntry, place: Place): void {
    arrange(entry, place, entries, placeOf, ground);
    refreshOutline();
  }

  // three.js keeps geometry and material on the graphics card until they are disposed, even after
  // the outline has left the scene.
  function removeOutline(): void {
    outline?.parent?.remove(outline);
    outline?.geometry.dispose();
    (outline?.material as LineBasicMaterial | undefined)?.dispose();
    outline = undefined;
  }

  // Looks up the selected object, not the one just put: a selected seat also moves when its table
  // does.
  function refreshOutline(): void {
    const entry = entryOf(selected);
    if (outline && entry) outline.box.copy(solidBounds(entry.root));
  }

  function drawOutline({ root }: PlacementEntry): void {
    outline = new Box3Helper(solidBounds(root));
    Object.assign(outline.material, { fog: false, toneMapped: false });
    (outline.material as LineBasicMaterial).color.set(0xffd16b).convertSRGBToLinear();
    outline.layers.enableAll();
    // It belongs to no composition, and yet is to be seen in it.
    outline.userData.kvPlacementOutline = true;
    context.scene.add(outline);
  }

  function report(): void {
    context.emit('placement-state', {
      enabled: editing,
      selected,
      layout: structuredClone(layout),
      objects: entries.map(({ key, modelId, label, support }) => ({
        key,
        modelId,
        label,
        support,
        movable: support !== 'fixed',
      })),
    });
  }

  function reportChange(): void {
    context.emit('placement-change', { layout: structuredClone(layout) });
  }

  // An unknown key clears the selection. The old outline has to go first, since `drawOutline`
  // overwrites the only reference to it.
  function select(key: string): void {
    const entry = entryOf(key);
    selected = entry ? key : '';
    removeOutline();
    if (editing && entry) drawOutline(entry);
    report();
    draw();
  }

  /** Moves an object if it has room there; otherwise it stays where it was. */
  function update(key: string, next: Partial<Place>, notify = true): boolean {
    const entry = entryOf(key);
    if (!editing || !entry) return false;
    const { modelId } = entry;
    const before = placeOf(key) ?? { ...homeOf(entry, ground), modelId, inside: true };
    const wanted = { version: 1, items: { [key]: { ...before, ...next, modelId } } };
    const candidate = normalizeDecorLayout(wanted, salon).items[key];
    if (!candidate) return false;
    // Has to be measured before `put`, because `crowding` reads the boxes from the scene.
    const crowded = crowding(entry, entries, ground);
    put(entry, candidate);
    // What already stands in something may be moved out of it, step by step.
    const now = crowding(entry, entries, ground);
    // From 0.3 a move to 0.2 or to 0.3 passes, one to 0.4 does not; from 0 any crowding is
    // refused, and Infinity is refused whatever came before.
    if (now === Infinity || (now > 0 && now > crowded)) {
      put(entry, before);
      if (notify) context.emit('placement-notice', { message: NO_PLACE });
      return false;
    }
    // Written only now: `arrange` takes the tried place as an argument, so the trial needs no item
    // here and a refusal leaves none behind.
    layout.items[key] = candidate;
    draw();
    if (notify) {
      reportChange();
      report();
    }
    return true;
  }

  /** Puts a moved object back, as if nobody had touched it. */
  function revert(key: string, before: DecorPosition | undefined): void {
    const entry = entryOf(key);
    // Deleting the item, rather than storing the home place, keeps the object among those nobody
    // has moved.
    if (before) layout.items[key] = before;
    else delete layout.items[key];
    if (entry) put(entry, before ?? homeOf(entry, ground));
    draw();
  }

  const hands = listenToHands(surface, {
    context,
    // Functions instead of values, since `configure` replaces the entries and the ground.
    isEditing: () => editing,
    entries: () => entries,
    ground: () => ground,
    selected: () => selected,
    placeOf,
    select,
    move: (key, place) => update(key, place, false),
    revert,
    finish() {
      reportChange();
      report();
    },
    step: (u, v) => command({ operation: 'move', u, v }),
  });

  // A running drag is cancelled while the entries still exist, as `revert` needs them. Putting
  // everything home matters for the next `collectEntries`, which reads home positions from the
  // objects and would otherwise take a moved place for one.
  function restore(): void {
    hands.cancel();
    for (const entry of entries) putHome(entry);
    entries = [];
    removeOutline();
  }

  /** Table and seats that a saved arrangement has left without room in this game. */
  const seatsWithoutRoom = (): string[] =>
    entries
      .filter(({ key }) => key === 'table' || isSeatKey(key))
      .filter(({ root }) => !hasRoom(solidBounds(root), ground))
      .map(({ key }) => key);

  function setEditing(wanted: boolean, ownsCamera: boolean): void {
    const { controls } = context;
    // Only the change into editing remembers this; a second `configure` while editing could find
    // the controls already off and store false.
    if (wanted && !editing) couldTurn = controls.enabled;
    editing = wanted;
    page.kvPlacementEditing = wanted;
    if (ownsCamera) controls.enabled = !wanted;
    surface.tabIndex = wanted ? 0 : -1;
  }

  function configure(wanted: StudioConfiguration): void {
    restore();
    const { library, playerIds, decor, mode, placement, universe, visit, inspect } = wanted;
    const game = mode === 'game';
    const saved = library?.salon ?? {};
    // An empty list of players counts as none, hence `||`. If no whole number comes out, the saved
    // salon is used as it is.
    const roster = playerIds?.length || decor?.seats;
    // A game may have more players than the salon has seats: each gets a slot of its own.
    salon = game && Number.isInteger(roster) ? { ...saved, seatCount: roster } : saved;
    layout = normalizeDecorLayout(saved.decorLayout, salon);
    const inspected = Boolean(library?.inspect || inspect);
    const ownsCamera = Boolean(universe && !visit && !inspected);
    const enabled = placement?.enabled === true && universe === true && !visit && !game && !library?.inspect;
    setEditing(enabled, ownsCamera);
    ground = groundOf();

    if (!inspected) {
      const { tableModels, currentTheme } = context;
      const scene = {
        table: page.kvLibraryTable ?? tableModels[currentTheme as ThemeKey],
        seats: page.kvLibrarySeats,
        decor: page.kvLibraryDecor,
        natural: page.kvNaturalRoomRoot,
      };
      // Needs the seat count set above: objects without a slot are left out.
      entries = collectEntries(scene, placementSlots(salon));
    }
    // The table comes first in the entries and takes the seats along; seats with a place of their
    // own are then put again, relative to it.
    for (const entry of entries) {
      const place = placeOf(entry.key);
      if (place) put(entry, place);
    }

    page.kvGamePlacement = undefined;
    if (game) {
      const invalid = seatsWithoutRoom();
      page.kvGamePlacement = { valid: !invalid.length, invalid, tablePreserved: true };
      if (invalid.length) context.emit('notice', { message: TOO_FEW_SEATS });
    }
    select(placement?.selected || selected);
  }

  function step(entry: PlacementEntry, u: number, v: number): boolean {
    const { support, key } = entry;
    const from = placeOf(key) ?? homeOf(entry, ground);
    const way = { u: bounded(u, -0.1, 0.1, 0), v: bounded(v, -0.1, 0.1, 0) };
    const table = isSeatKey(key) ? placeOf('table') : undefined;
    // A seat's place turns with the table, so the step is turned back first. With the table turned
    // by a quarter and half sizes 8 and 5.5, u = 0.1 is 0.8 along x, which becomes 0.8 along z: v
    // grows by about 0.145, and `arrange` turns that into x again.
    const by = table
      ? shareOf(inTableFrame(wayOf({ ...way, rotation: 0 }, support, ground), table), support, ground)
      : way;
    return update(key, { u: from.u + by.u, v: from.v + by.v });
  }

  function command(input: PlacementStep): boolean {
    if (!editing) return false;
    switch (input.operation) {
      case 'select':
        select(input.key);
        return true;
      case 'layout':
        layout = normalizeDecorLayout(input.layout, salon);
        // Objects missing from the new layout go home, as the former one may have moved them.
        for (const entry of entries) put(entry, placeOf(entry.key) ?? homeOf(entry, ground));
        select(selected);
        return true;
      case 'reset':
        layout = emptyLayout();
        // `putHome` leaves the outline behind; the `select` below draws it anew.
        entries.forEach(putHome);
        reportChange();
        select(selected);
        return true;
    }
    const entry = entryOf(selected);
    if (!entry) return false;
    if (input.operation === 'rotate') {
      const { rotation } = placeOf(selected) ?? homeOf(entry, ground);
      return update(selected, { rotation: rotation + bounded(input.delta, -Math.PI, Math.PI, 0) });
    }
    return input.operation === 'move' && entry.support !== 'fixed' && step(entry, input.u, input.v);
  }

  return {
    configure,
    command,
    restore,
    snapshot: (): DecorLayout => structuredClone(layout),
    dispose(): void {
      restore();
      page.kvPlacementEditing = false;
      // Reads `editing` before it is cleared: if nobody was editing, the controls stay as they
      // are.
      if (editing) context.controls.enabled = couldTurn;
      editing = false;
      hands.dispose();
    },
  };
}

export type PlacementController = ReturnType<typeof createPlacementController>;
