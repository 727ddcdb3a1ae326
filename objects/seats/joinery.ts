import type { Mesh } from 'three';
import type { Lofts, Spot } from '../kit/lofts';
import type { Cut } from '../kit/swatches';
import type { Point } from '../kit/workshop';

type Tools = Lofts & Record<'timber' | 'metal' | 'cover' | 'lining' | 'thread', Cut>;

/** Too small to be missed in the shadow. */
export const fine = (...meshes: Mesh[]): Mesh[] => {
  for (const mesh of meshes) mesh.castShadow = false;
  return meshes;
};

const CORNERS: Spot[] = [
  [1, 1],
  [1, -1],
  [-1, -1],
  [-1, 1],
];

/** What several seats are made of. */
export function createJoinery({
  skin,
  pad,
  cushion,
  outline,
  limb,
  spindle,
  stitches,
  quilt,
  buttons,
  ...cuts
}: Tools) {
  const { timber, metal, cover, thread, lining } = cuts;

  /** A stuffed seat up to `top` on its wooden frame, with a sewn edge. */
  function upholstered(line: Spot[], top: number, { thick = 0.085, sewn = true, soft = 0.032 } = {}): Mesh[] {
    const seam = line.map(([x, y]): Point => {
      const inset = 1 - soft / Math.hypot(x, y);
      return [x * inset, top, -y * inset];
    });
    const frame = (
      [
        [1, 0],
        [1.035, 0.006],
        [1.035, 0.026],
        [0.96, 0.03],
      ] as const
    ).map(([grow, up]) => line.map(([x, y]): Point => [x * grow, up, -y * grow]));
    return [
      cover(pad(line, thick, { soft, laidOn: true }), [0, top - thick, 0]),
      ...fine(
        timber(skin(frame, { hollow: true }), [0, top - thick - 0.026, 0]),
        ...(sewn ? [thread(stitches(seam))] : []),
      ),
    ];
  }

  /** Four straight legs that widen towards the seat and stand on metal tips. */
  const tapered = (height: number, reach: number, { spread = 1.2, thick = 0.024 } = {}): Mesh[] =>
    CORNERS.flatMap(([x, z]) => {
      const at = (share: number): Point => {
        const far = reach * (spread + (1 - spread) * share);
        return [x * far, height * share, z * far];
      };
      return [
        timber(limb([at(0.12), at(1)], [thick * 0.62, thick])),
        ...fine(metal(limb([at(0), at(0.13)], [thick * 0.5, thick * 0.66]))),
      ];
    });

  /** Four turned legs, each cut to the same outline of radius and height. */
  const turned = (shape: [radius: number, height: number][], reach: number, depth = reach): Mesh[] =>
    CORNERS.map(([x, z]) => timber(spindle(shape, 7), [x * reach, 0, z * depth]));

  /** A small cushion that leans against the back. */
  const pillow = (at: Point, width = 0.28, height = 0.21, lean = -0.25): Mesh =>
    lining(cushion(outline(width, height, 3.4, 12), 0.075, { soft: 0.034, dome: 0.02 }), at, [lean, 0, 0.06]);

  /** Cloth held by metal buttons, over whatever stuffing stands behind it. */
  const tufted = (...net: Parameters<Lofts['quilt']>): Mesh[] =>
    fine(cover(quilt(...net)), metal(buttons(...net)));

  return { upholstered, tufted, tapered, turned, pillow, corners: CORNERS };
}

export type Joinery = ReturnType<typeof createJoinery>;
