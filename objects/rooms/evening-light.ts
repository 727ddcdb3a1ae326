import type { SpotLight, Vector3 } from 'three';
import type { TableInRoom } from '../contract';
import type { Workshop } from '../kit/workshop';

interface Evening {
  lamp: { power: number; height: number; towardsTop: number; angle: number; softness: number };
  /** Two narrow lamps that only the cards feel. */
  felt: number;
  sky: number;
  /** What is left of the room's own lamps; the last one stands by the back wall. */
  bulbs: number[];
}

const GAME: Evening = {
  lamp: { power: 39, height: 2.4, towardsTop: 0.55, angle: 0.95, softness: 5 },
  felt: 44,
  sky: 1,
  bulbs: [0, 0, 0],
};
const VISIT: Evening = {
  lamp: { power: 26, height: 1.63, towardsTop: 0, angle: 1.2, softness: 7 },
  felt: 0,
  sky: 1.5,
  bulbs: [0.6, 0.6, 0.15],
};
export const eveningOf = (game: boolean): Evening => (game ? GAME : VISIT);

/** What the room's own lamps look like beside the one over the table. */
export const LAMP_GLOW = 0xffb060;

const OVER_FELT = { height: 2.7, apart: 0.32 };

/** One lamp hangs over the table; everything else falls into indigo. */
export function hangTableLamp({ THREE, part }: Workshop) {
  const spot = (colour: number, angle: number): SpotLight => {
    const light = new THREE.SpotLight(colour, 0, 0, angle, 1, 2);
    group.add(light, light.target);
    return light;
  };
  const group = part('');
  group.name = 'Lampe de table';
  const sky = new THREE.HemisphereLight(0x6f8cf0, 0x32429a, 1);
  group.add(sky);
  const lamp = spot(0xffc27a, 1);
  lamp.castShadow = true;
  lamp.shadow.mapSize.set(1024, 1024);
  lamp.shadow.normalBias = 0.02;
  lamp.shadow.bias = -0.0005;
  const felt = [-1, 1].map((side) => ({ side, light: spot(0xffecc4, 0.235) }));

  /** Nothing but what the table's place says; lengths grow with the room, and with a table larger than usual. */
  function hang({ at, along, top, up, size }: TableInRoom, game: boolean, isOn: boolean): void {
    const { lamp: wanted, felt: power, sky: dusk } = eveningOf(game);
    const place = (light: SpotLight, from: Vector3, height: number) => {
      light.position.copy(from).addScaledVector(up, height * size);
      light.target.position.copy(from);
    };
    place(lamp, at, wanted.height);
    lamp.position.addScaledVector(top, wanted.towardsTop * size);
    lamp.angle = wanted.angle;
    lamp.shadow.radius = wanted.softness;
    // Twice as far away, a lamp needs four times the strength.
    lamp.intensity = wanted.power * size ** 2 * (isOn ? 1 : 0.35);
    sky.intensity = dusk;
    for (const { side, light } of felt) {
      place(light, at.clone().addScaledVector(along, side * OVER_FELT.apart * size), OVER_FELT.height);
      light.visible = power > 0;
      light.intensity = power * size ** 2;
    }
  }
  return { group, hang };
}
