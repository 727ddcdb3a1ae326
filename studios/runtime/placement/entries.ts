import { type Euler, type Object3D, Vector3 } from 'three';
import { needsWall } from '../../../shared/decor-kinds';
import type { PlacedObject } from '../../../shared/protocol/studio';
import { isText } from '../../../shared/values';
import { type DecorationKind, isDecoration } from '../natural/configuration';
import type { DecorEntry } from '../offers';

/** An object that the player may move, and where its maker put it. */
export interface PlacementEntry {
  key: string;
  root: Object3D;
  label: string;
  support: PlacedObject['support'];
  modelId: string;
  position: Vector3;
  /** How far it steps aside for its neighbours, until the player gives it a place; both as its parent measures. */
  aside: Vector3;
  rotation: Euler;
}

/** What stands in the salon: composed objects, and what the furnished room adds to them. */
export interface PlacementScene {
  table?: Object3D | undefined;
  seats?: readonly Object3D[] | undefined;
  decor?: readonly DecorEntry[] | undefined;
  natural?: Object3D | undefined;
}

const DECORATIONS: Record<DecorationKind, string> = {
  plant: 'Plante',
  floorlamp: 'Lampadaire',
  sconces: 'Applique',
  sideboard: 'Buffet',
  vase: 'Vase',
  books: 'Livres',
  frame: 'Cadre',
};
/** These stand on another piece of furniture. */
const ON_FURNITURE = ['vase', 'books'];

export const isSeatKey = (key: string): boolean => /^seat-\d+$/.test(key);

function seatsByIndex({ natural, seats = [] }: PlacementScene): Map<number, Object3D> {
  const byIndex = new Map<number, Object3D>();
  const add = (seat: Object3D, at: number) => byIndex.set(seat.userData.seatIndex ?? at, seat);
  natural?.children.filter(({ userData }) => userData.seat).forEach(add);
  // A composed seat has taken the place of the chair with its number.
  seats.forEach(add);
  return byIndex;
}

function supportOf(kind: string, { position, userData }: Object3D): PlacedObject['support'] {
  if (ON_FURNITURE.includes(kind)) return 'fixed';
  if (!needsWall(kind)) return 'floor';
  if (userData.kvWall) return userData.kvWall;
  return Math.abs(position.x) > Math.abs(position.z) ? 'wall-x' : 'wall-z';
}

/** Every object of the salon that has a slot of its own, in the order in which the player is offered them. */
export function collectEntries(scene: PlacementScene, slots: Record<string, string>): PlacementEntry[] {
  const entries: PlacementEntry[] = [];
  const add = (
    key: string,
    root: Object3D | undefined,
    label: string,
    support: PlacedObject['support'] = 'floor',
  ) => {
    // A lamp without a wall waits for one.
    if (
      !root ||
      (!root.visible && root.userData.kvNeedsWall) ||
      !slots[key] ||
      entries.some((entry) => entry.root === root || entry.key === key)
    )
      return;
    const aside = root.userData.kvAside ?? new Vector3();
    entries.push({
      key,
      root,
      label,
      support,
      modelId: slots[key],
      position: root.position.clone().sub(aside),
      aside,
      rotation: root.rotation.clone(),
    });
  };

  add('table', scene.table, 'Table et sièges');
  for (const [index, seat] of seatsByIndex(scene)) add(`seat-${index}`, seat, `Siège ${index + 1}`);
  for (const { key, root, label, support } of scene.decor ?? []) add(key, root, label, support);

  const met: Record<string, number> = {};
  scene.natural?.traverse((node) => {
    const { decoration: kind, kvLegacyModelId: model } = node.userData;
    if (node === scene.natural) return;
    if (isDecoration(kind)) {
      const before = met[kind] ?? 0;
      met[kind] = before + 1;
      const key = before ? `decor-${kind}-${before}` : `decor-${kind}`;
      add(key, node, DECORATIONS[kind], supportOf(kind, node));
    } else if (isText(model) && model.startsWith('carpet-')) add('carpet', node, 'Moquette');
    else if (isText(model) && model.startsWith('curtains-')) add('curtains', node, 'Rideaux', 'wall-z');
  });
  return entries;
}
