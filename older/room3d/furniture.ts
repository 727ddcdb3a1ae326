/*
 * Rebuilds the room's furniture and players when a signature of salon, game and players has
 * changed, and otherwise refreshes just the card fans and the light. A rebuild empties the
 * furniture and actor groups, then sets the table first, because its position and scale, kept on
 * the room, decide where chairs, deck and hourglass go by default. Chairs and players follow, then
 * props, and in a game the finished chairs are batched.
 */
import { InstancedMesh, type Material, Mesh, type Object3D, Vector3 } from 'three';
import { currentIdentity } from '../../app/core/server';
import { state } from '../../app/core/state';
import { chairStyle } from '../../app/table/game-chairs';
import type { PlayerView } from '../../shared/game/types';
import { buildArchitecture } from './architecture';
import { makeCompanion } from './companion';
import { makeDeck } from './deck';
import { showFans } from './fan';
import { makeFigure } from './figures';
import { batchGameChairs } from './game-chairs';
import { updateLighting } from './lighting';
import { instanceModel, type ModelName, slot } from './pieces';
import { makePimlo } from './pimlo';
import { savedPose } from './poses';
import type { Room } from './record';
import { tintReferenceFelt } from './reference-models';
import { isSalonView, shownSalon } from './salon';
import { facing, seatedPlayers, seatLayout } from './seats';
import { selectCurrent } from './selection';

const SEAT_COUNTS = [0, 2, 4, 6];

/** The movable props, where they stand at first and how large they are. */
const PROPS: Record<string, [model: ModelName, at: (table: Vector3) => Vector3, scale: number]> = {
  'object-plant': ['plant', () => new Vector3(-3.65, 0, -3.4), 1],
  'object-lamp': ['lamp', () => new Vector3(3.35, 0, -3.5), 1],
  'object-hourglass': ['hourglass', ({ x, z }) => new Vector3(x + 1.3, 1.07, z + 0.35), 0.62],
};
/** Every room has a plant and a lamp, its player's or these. */
const FIXTURES: [owned: string, key: string, model: ModelName, x: number, z: number][] = [
  ['object-plant', 'architecture-plant', 'plant', 4.6, -5.6],
  ['object-lamp', 'architecture-lamp', 'lamp', 2.7, -5.4],
];

/** Brings table, chairs, props, mascot and players up to date with the salon and the game. */
export function updateFurniture(room: Room): void {
  if (!room.isReady) return;
  // Outside a game the list is empty, so the table keeps its plain size and the chairs get no
  // figures.
  const players = room.mode === 'game' ? seatedPlayers(room.game?.players ?? [], currentIdentity()) : [];
  const signature = describe(room, players);
  if (signature === room.signature) {
    showFans(room, document.body.dataset.distributing === 'true');
    updateLighting(room);
    return;
  }
  // Stored before the work starts, so a nested call for the same state takes the short way above
  // instead of rebuilding again.
  room.signature = signature;
  clear(room);
  placeTable(room, players.length);
  placeSeats(room, players);
  placeProps(room);
  // Batching copies the world matrices of the chairs, so it has to wait until they stand in their
  // final places.
  if (room.mode === 'game') batchGameChairs(room);
  updateLighting(room);
  buildArchitecture(room);
  room.resize();
  selectCurrent(room);
}

/** Everything that the furniture depends on. The light changes without a rebuild. */
function describe({ mode, isPortrait, game }: Room, players: readonly PlayerView[]): string {
  const {
    background,
    table,
    back,
    feltColor,
    chair,
    seatCount,
    seatStyles,
    placements,
    positions3d,
    objects,
    mascot,
  } = shownSalon({ mode });
  // Tells two matches apart that have the same players and round. In the salon it is replaced by
  // null and causes no rebuild.
  const match = state.page.mode === 'online' ? state.online.room?.code : state.offlineId;
  return JSON.stringify([
    [
      background,
      table,
      back,
      feltColor,
      chair,
      seatCount,
      seatStyles,
      placements,
      positions3d,
      objects,
      mascot,
    ],
    [mode, isPortrait, players.map(({ id, bot, avatar }) => [id, bot, avatar]), game?.round],
    mode === 'game' ? match : null,
  ]);
}

/** Empties the room and gives back what was made for it; models and shared materials stay. */
function clear(room: Room): void {
  const release = (material: Material) => {
    // Materials without these marks are shared through the room and used again by the next
    // rebuild.
    if (material.userData.referenceFeltColor || material.userData.ownedMascotMaterial) material.dispose();
  };
  for (const group of [room.furniture, room.actors]) {
    group.traverse((part: Object3D) => {
      (part.userData.decorativeCardMaterial as Material | undefined)?.dispose();
      // An instanced mesh also holds buffers for its instances, which disposing of its geometry
      // would not free.
      if (part instanceof InstancedMesh) part.dispose();
      if (!(part instanceof Mesh)) return;
      // Unmarked geometry may be shared with the templates. Chairs hidden by batching are still in
      // the group, so their merged geometry is reached here too.
      if (part.userData.mergedGeometry || part.userData.ownedGeometry) part.geometry.dispose();
      [part.material].flat().forEach(release);
    });
    // Only after the walk, because taking children away during `traverse` would upset it.
    group.clear();
  }
  room.pickable.length = room.seats.length = 0;
}

function placeTable(room: Room, players: number): void {
  const { materials, tablePosition, tableScale } = room;
  const { table, feltColor } = shownSalon(room);
  const { color, accent } = slot('table', table);
  const felt = feltColor || color || '#105342';
  materials.felt.color.set(felt);
  materials.tableBrass.color.set(accent || '#D8B66E');

  const pose = savedPose(room, 'table', { x: 0, y: 0, z: 0 });
  tablePosition.set(pose.x, 0, pose.z);
  // Up to ten players the size stays 1. Fifteen give a growth of 1.5, so 1.5 in x and 1.2 in z;
  // twenty give 2, which is capped at 1.75 and 1.35.
  const growth = Math.max(1, players / 10);
  tableScale
    .set(Math.min(1.75, growth), 1, Math.min(1.35, 1 + (growth - 1) * 0.4))
    .multiplyScalar(pose.scale);
  const piece = instanceModel(room, 'table-lounge', 'table', { ...pose, y: 0 });
  if (piece.userData.originalModel) tintReferenceFelt(piece, felt);
  // Replaces the even scale that `placePiece` has set, since a table for many players grows more
  // in x than in z.
  piece.scale.copy(tableScale);
  piece.userData.baseScale = tableScale.clone();
}

function placeSeats(room: Room, players: readonly PlayerView[]): void {
  const { tablePosition: table, tableScale, isPortrait } = room;
  const salon = shownSalon(room);
  const isGame = room.mode === 'game';
  // A salon with a count outside the list, such as 5, gets four chairs; 0 is in the list and gives
  // none.
  const count = isGame ? players.length : SEAT_COUNTS.includes(salon.seatCount) ? salon.seatCount : 4;
  const layout = seatLayout(count, {
    x: table.x,
    z: table.z,
    scaleX: tableScale.x,
    scaleZ: tableScale.z,
    portrait: isGame && isPortrait,
  });
  layout.forEach((place, index) => {
    const key = `seat-${index}`;
    // Places that the player saved count in the salon only; in a game the layout decides alone.
    const pose = isGame ? { ...place, rotation: 0 } : savedPose(room, key, place);
    // A chair looks at the table, and from there turns as far as the player has turned it.
    const defaultRotation = isGame ? place.rotation : facing(pose, table);
    // A saved rotation is just the player's extra turn. The default is kept on the piece too, so
    // that moving the chair can separate the two again.
    pose.rotation += defaultRotation;
    const { image, color } = chairStyle(salon, key);
    instanceModel(room, image as ModelName, key, pose, color).userData.defaultRotation = defaultRotation;
    const seat = { key, at: new Vector3(pose.x, pose.y, pose.z), rotation: pose.rotation, scale: pose.scale };
    const player = players[index];
    // Without a player the seat has no id, and no name label can find it.
    room.seats.push({ ...seat, ...(player && { id: player.id, ...makeFigure(room, player, seat) }) });
  });
}

function placeProps(room: Room): void {
  const { tablePosition: table, tableScale } = room;
  const { objects } = shownSalon(room);
  if (objects.includes('object-robot'))
    makeCompanion(room, savedPose(room, 'object-robot', { x: 3.1, y: 0, z: 2.5 }));
  // The deck's default height follows the table: at a table scale of 1.4 it lies at 1.03 × 1.4 =
  // 1.442.
  if (isSalonView(room))
    makeDeck(room, savedPose(room, 'deck', { x: table.x + 0.6, y: 1.03 * tableScale.y, z: table.z }));
  for (const id of objects) {
    const prop = PROPS[id];
    // The robot ends here, as it has no entry in `PROPS` and was made above.
    if (!prop) continue;
    const [model, at, size] = prop;
    const pose = savedPose(room, id, at(table));
    instanceModel(room, model, id, { ...pose, scale: pose.scale * size });
  }
  const pimlo = savedPose(room, 'mascot', { x: -2.45, y: 0, z: 2.4 });
  makePimlo(room, { ...pimlo, scale: pimlo.scale * 0.88 });
  for (const [owned, key, model, x, z] of FIXTURES) {
    if (objects.includes(owned)) continue;
    const piece = instanceModel(room, model, key, { x, y: 0, z, rotation: 0, scale: 1.2 });
    // `instanceModel` has made the piece pickable, but a fixture is not the player's to move.
    room.pickable = room.pickable.filter((other) => other !== piece);
  }
}
