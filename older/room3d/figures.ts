/*
 * Seats a player at the table as a loaded model or, when there is none, as a figure put together
 * from simple parts. Those parts are merged after assembly, except the ones that must change
 * later. Both kinds are then placed by the same function and join the room's actors. The returned
 * head and its resting height let the frame loop nod it; a loaded model comes without a head, and
 * the loop passes over it.
 */
import {
  BoxGeometry,
  CapsuleGeometry,
  CylinderGeometry,
  Group,
  type Material,
  type Object3D,
  SphereGeometry,
  Vector3,
} from 'three';
import { botPersona } from '../../shared/bots/personas';
import type { PlayerView } from '../../shared/game/types';
import { addFan } from './fan';
import { cachedMaterial } from './materials';
import { mergeStatic } from './merge';
import { addPart, SIDES } from './parts';
import { createSeatedPlayer } from './player-models';
import type { Room, RoomSeat } from './record';

type Seated = Pick<PlayerView, 'id' | 'bot' | 'avatar' | 'finished'>;
type Place = Pick<RoomSeat, 'at' | 'rotation' | 'scale'>;

const PERSON = '#c6ab77';
const UP = new Vector3(0, 1, 0);

/** Whoever sits on a seat: a figure of the library, else one made of simple shapes, which can move its head. */
export function makeFigure(
  room: Room,
  player: Seated,
  place: Place,
): Pick<RoomSeat, 'group' | 'head' | 'base'> {
  const loaded = createSeatedPlayer(room.library, player);
  if (loaded) return { group: seat(room, loaded, place), base: 0 };

  const figure = new Group();
  figure.userData.playerId = player.id;
  const color = player.bot ? botPersona(player.avatar).color : PERSON;
  // The colour is part of the name, so each colour of cloth is cached under its own entry.
  const cloth = cachedMaterial(room, `cloth-${color}`, color, { roughness: 0.83 });
  const skin = cachedMaterial(room, 'figure-skin', 0xe3d9c2, { roughness: 0.7 });
  const dark = cachedMaterial(room, 'figure-dark', 0x1b302a, { roughness: 0.7 });
  const white = cachedMaterial(room, 'figure-eye', 0xf6eedc, { roughness: 0.4 });
  const back = cachedMaterial(room, 'figure-fan', 0x295845, { roughness: 0.7 });

  addPart(figure, new CapsuleGeometry(0.19, 0.28, 3, 8), cloth, [0, 1.01, 0.02]).scale.z = 0.7;
  const head = player.bot
    ? addPart(figure, new BoxGeometry(0.32, 0.29, 0.28, 2, 2, 2), cloth, [0, 1.48, 0.04])
    : addPart(figure, new SphereGeometry(0.17, 14, 10), skin, [0, 1.47, 0.03]);
  for (const side of SIDES) {
    addPart(figure, new SphereGeometry(0.04, 8, 6), white, [side * 0.075, 1.5, 0.18]);
    addPart(figure, new SphereGeometry(0.017, 6, 5), dark, [side * 0.075, 1.5, 0.215]);
    const shoulder = new Vector3(side * 0.19, 1.12, 0.02);
    const elbow = new Vector3(side * 0.29, 0.94, 0.32);
    const hand = new Vector3(side * 0.2, 1.05, 0.59);
    addLimb(figure, shoulder, elbow, 0.055, cloth);
    addLimb(figure, elbow, hand, 0.047, cloth);
    addPart(figure, new SphereGeometry(0.065, 8, 6), skin, hand.toArray());
    addPart(figure, new BoxGeometry(0.13, 0.13, 0.35), dark, [side * 0.11, 0.51, 0.3]);
    addPart(figure, new BoxGeometry(0.12, 0.31, 0.12), dark, [side * 0.11, 0.3, 0.43]);
    addPart(figure, new BoxGeometry(0.15, 0.09, 0.24), dark, [side * 0.11, 0.13, 0.49]);
  }
  const fan = addFan(figure, back, [1.14, 0.62], !player.finished);
  // The head is moved and the cards are shown or hidden on their own, so they must stay separate
  // from the merged rest.
  mergeStatic(figure, new Set([head, ...fan]));
  return { group: seat(room, figure, place), head, base: head.position.y };
}

function seat(room: Room, figure: Group, { at, rotation, scale }: Place): Group {
  figure.position.copy(at);
  figure.rotation.y = rotation;
  figure.scale.setScalar(scale);
  room.actors.add(figure);
  return figure;
}

/**
 * A cylinder stands upright around its middle, so it is put at the midpoint and turned from UP to
 * the limb's direction. For the upper arm at side 1, the way is (0.1, -0.18, 0.3), the length
 * about 0.364 and the middle (0.24, 1.03, 0.17). The two ends must differ, or there is no
 * direction to turn to.
 */
function addLimb(figure: Object3D, from: Vector3, to: Vector3, radius: number, material: Material): void {
  const along = to.clone().sub(from);
  const middle = from.clone().addScaledVector(along, 0.5);
  const limb = addPart(
    figure,
    new CylinderGeometry(radius, radius, along.length(), 8),
    material,
    middle.toArray(),
  );
  // normalize changes along itself, so the length and the middle have to be worked out before
  // this.
  limb.quaternion.setFromUnitVectors(UP, along.normalize());
}
