import * as THREE from 'three';
import { weld } from '../../objects/kit/weld';
import { createWorkshop, type Point, type Workshop } from '../../objects/kit/workshop';
import type { Finish } from './gltf';
import { bent, buttons, cushion, tufted } from './shapes';

// Chairs in metres, facing +z. The room makes all of them equally high, so they are drawn for a seat at 0.5 m.

export interface Model {
  /**
   * Its meshes carry materials whose names are keys of `finishes`.
   */
  object: THREE.Object3D;
  finishes: Record<string, Finish>;
}

type Draw = (shop: Workshop, finish: (name: string) => THREE.Material) => void;

/** Draws a model and joins what shares a finish. */
export function model(
  finishes: Record<string, Finish>,
  draw: (...tools: Parameters<Draw>) => THREE.Object3D[],
): Model {
  const shop = createWorkshop(THREE, 3);
  // They only stand for the finishes of their names. Standard ones would be taken for paint and joined.
  const materials = new Map(
    Object.keys(finishes).map((name) => [name, new THREE.MeshBasicMaterial({ name })]),
  );
  // A drawing may only ask for names that are keys of `finishes`; the lookup gives undefined for
  // others, whatever the type says.
  const object = shop.part('', ...draw(shop, (name) => materials.get(name)!));
  weld(shop, object);
  return { object, finishes };
}

/**
 * Multiplied into x, it mirrors a part to the left and the right.
 */
const SIDES = [-1, 1] as const;

/**
 * In glTF the colour is multiplied with the picture, so one picture of wood serves light and dark
 * chairs; the other two spread this finish and replace only the colour.
 */
const oiled: Finish = { colour: [0.4, 0.23, 0.125], roughness: 0.5, picture: 'wood.jpg' };
const leather = (...colour: Finish['colour']): Finish => ({
  colour,
  roughness: 0.46,
  picture: 'leather.jpg',
  relief: 'leather-relief.jpg',
});
const brass: Finish = { colour: [0.72, 0.5, 0.22], roughness: 0.34, metalness: 0.85 };

/** A wooden frame with black leather cushions. */
export const club = () =>
  model(
    {
      wood: oiled,
      leather: leather(0.045, 0.042, 0.04),
      seam: { colour: [0.2, 0.16, 0.12], roughness: 0.8 },
    },
    ({ mesh, bar, tube, block }, finish) => {
      const wood = finish('wood');
      const hide = finish('leather');
      const seam = finish('seam');
      // The rear leg ends at 0.48 and the back post begins at 0.46, so they overlap and show no
      // gap. The post runs 0.1 backward over a height of 0.52, a slope of about 0.19, which the
      // slats and back cushions repeat.
      const frame = SIDES.flatMap((side) => [
        bar(wood, [side * 0.29, 0, 0.26], [side * 0.27, 0.66, 0.22], 0.016, 0.024),
        bar(wood, [side * 0.27, 0, -0.3], [side * 0.25, 0.48, -0.22], 0.016, 0.024),
        bar(wood, [side * 0.25, 0.46, -0.21], [side * 0.235, 0.98, -0.31], 0.024, 0.017),
        mesh(block(0.062, 0.026, 0.54, 0.012), wood, [side * 0.275, 0.655, -0.01], [0.05, side * 0.04, 0]),
        mesh(block(0.028, 0.06, 0.5, 0.01), wood, [side * 0.25, 0.36, -0.01]),
      ]);
      // Each slat is moved back by the slope of the posts and tilted by the matching angle. The
      // one at 0.56 stands at z = -0.244, the one at 0.92 at -0.313.
      const slats = [0.56, 0.68, 0.8, 0.92].map((height) =>
        mesh(
          block(0.47, 0.036, 0.014, 0.006),
          wood,
          [0, height, -0.233 - (height - 0.5) * 0.19],
          [-0.19, 0, 0],
        ),
      );
      const rails = [0.24, -0.21].map((z) => mesh(block(0.5, 0.06, 0.028, 0.01), wood, [0, 0.36, z]));
      // The last point repeats the first to close the loop around the seat.
      const piping = (height: number): Point[] =>
        [
          [-0.235, 0.22],
          [0, 0.245],
          [0.235, 0.22],
          [0.245, 0],
          [0.235, -0.18],
          [0, -0.19],
          [-0.235, -0.18],
          [-0.245, 0],
          [-0.235, 0.22],
        ].map(([x, z]) => [x!, height, z!]);
      return [
        ...frame,
        ...slats,
        ...rails,
        mesh(cushion(0.5, 0.14, 0.47, 0.3), hide, [0, 0.475, 0.03]),
        mesh(tube(piping(0.512), 0.004, 4, 0.004, 20), seam),
        mesh(cushion(0.48, 0.5, 0.13, 0.34), hide, [0, 0.775, -0.185], [-0.19, 0, 0]),
        mesh(cushion(0.44, 0.13, 0.1, 0.6), hide, [0, 0.965, -0.205], [-0.19, 0, 0]),
      ];
    },
  );

/** A high back of buttoned brown leather. */
export const dining = () =>
  model(
    {
      wood: { ...oiled, colour: [0.13, 0.07, 0.04] },
      leather: leather(0.17, 0.07, 0.033),
      brass,
    },
    ({ mesh, bar, block, ball }, finish) => {
      const [wood, hide, metal] = [finish('wood'), finish('leather'), finish('brass')];
      const lean: Point = [-0.12, 0, 0];
      // The group is placed at the foot of the back and leaned as a whole, so the parts inside are
      // given upright, relative to that point, and stay together when the angle changes.
      const back = new THREE.Group();
      back.position.set(0, 0.52, -0.2);
      back.rotation.set(...lean);
      back.add(
        mesh(cushion(0.48, 0.55, 0.085, 0.22), hide, [0, 0.25, 0]),
        mesh(tufted(0.42, 0.48, 0.042, 4, 4), hide, [0, 0.25, 0.034]),
        ...buttons(0.42, 0.48, 4, 4).map(([x, y]) => mesh(ball(0.009, 8), metal, [x, 0.25 + y, 0.054])),
      );
      // Nineteen nails at steps of 0.025 run from -0.225 to 0.225, evenly about the middle.
      const nails = Array.from({ length: 19 }, (_, at) =>
        mesh(ball(0.007, 6), metal, [-0.225 + at * 0.025, 0.425, 0.242]),
      );
      return [
        back,
        ...nails,
        mesh(cushion(0.5, 0.13, 0.48, 0.26), hide, [0, 0.475, 0.01]),
        mesh(block(0.47, 0.055, 0.45, 0.012), wood, [0, 0.365, 0]),
        ...SIDES.flatMap((side) => [
          bar(wood, [side * 0.21, 0, 0.21], [side * 0.205, 0.39, 0.19], 0.013, 0.025),
          bar(wood, [side * 0.21, 0, -0.28], [side * 0.2, 0.39, -0.19], 0.014, 0.025),
          mesh(ball(0.014, 8), metal, [side * 0.21, 0.014, 0.21]),
        ]),
      ];
    },
  );

/** A bent wooden shell with a patinated leather lining, on a star of four feet. */
export const lounge = () =>
  model(
    { wood: { ...oiled, colour: [0.2, 0.095, 0.048] }, leather: leather(0.24, 0.105, 0.045), brass },
    ({ mesh, bar, pole, ball }, finish) => {
      const [wood, hide, metal] = [finish('wood'), finish('leather'), finish('brass')];
      // u runs across and v from the front edge to the rear. The fourth power keeps the middle
      // nearly flat and lifts the sides: halfway out the rise is 0.006, at the edge 0.1. The term
      // with (1 - v) raises the front by 0.03 and soon fades.
      const seat = (u: number, v: number): Point => {
        const [x, z] = [(u - 0.5) * 2, 0.26 - v * 0.5];
        return [x * (0.3 - 0.03 * v), 0.41 + 0.1 * x ** 4 + 0.03 * (1 - v) ** 3 - 0.02 * v, z];
      };
      // v runs upward here. The sides come forward by 0.13 at the bottom and 0.078 at the top, so
      // the shell wraps around the sitter and opens a little with height.
      const back = (u: number, v: number): Point => {
        const x = (u - 0.5) * 2;
        // Cubed, so the narrowing is left to the upper part: half the width is still 0.291 midway
        // and 0.23 at the top.
        const narrow = 0.3 - 0.07 * v ** 3;
        return [
          x * narrow,
          0.44 + v * 0.58 - 0.03 * x ** 2 * v,
          -0.22 - v * 0.12 + 0.13 * x ** 2 * (1 - 0.4 * v),
        ];
      };
      return [
        mesh(bent(seat, 0.014), wood),
        mesh(bent(back, 0.014), wood),
        mesh(cushion(0.5, 0.11, 0.46, 0.34), hide, [0, 0.485, 0.02]),
        mesh(cushion(0.42, 0.28, 0.1, 0.42), hide, [0, 0.655, -0.2], [-0.2, 0, 0]),
        mesh(cushion(0.4, 0.2, 0.1, 0.5), hide, [0, 0.885, -0.25], [-0.2, 0, 0]),
        ...SIDES.map((side) => mesh(cushion(0.06, 0.045, 0.3, 0.5), hide, [side * 0.295, 0.615, 0.02])),
        ...SIDES.map((side) => bar(metal, [side * 0.285, 0.46, 0.02], [side * 0.295, 0.6, 0.02], 0.009)),
        mesh(pole(0.03, 0.3, 0.024), metal, [0, 0.1, 0]),
        ...[0, 1, 2, 3].flatMap((foot) => {
          // The eighth of a turn puts the feet on the diagonals, at about 0.212 in x and z.
          const angle = Math.PI / 4 + (foot * Math.PI) / 2;
          const [x, z] = [Math.cos(angle) * 0.3, Math.sin(angle) * 0.3];
          return [
            bar(wood, [0, 0.13, 0], [x, 0.03, z], 0.026, 0.013),
            mesh(ball(0.015, 8), metal, [x, 0.015, z]),
          ];
        }),
      ];
    },
  );
