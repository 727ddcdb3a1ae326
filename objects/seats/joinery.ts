import type { BufferGeometry, Mesh, Object3D } from 'three';
import type { Lofts, Spot } from '../kit/lofts';
import type { Cut } from '../kit/swatches';
import type { Point } from '../kit/workshop';

type Tools = Lofts & Record<'timber' | 'metal' | 'cover' | 'lining' | 'thread', Cut>;

/** Too small to be missed in the shadow. */
export const fine = <T extends Object3D>(...pieces: T[]): T[] => {
  for (const piece of pieces)
    piece.traverse((node) => {
      node.castShadow = false;
    });
  return pieces;
};

const CORNERS: Spot[] = [
  [1, 1],
  [1, -1],
  [-1, -1],
  [-1, 1],
];

/** What several seats are made of. */
export function createJoinery({
  near,
  skin,
  draped,
  pad,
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

  /** Two pieces of cloth sewn together and stuffed: thick in the middle, and nothing at the seam. */
  function stuffed(line: Spot[], thick: number): BufferGeometry {
    const half = near ? [0.25, 0.5, 0.7, 0.84, 0.94] : [0.5, 0.86];
    const usual = line.reduce((sum, [x, y]) => sum + Math.hypot(x, y), 0) / line.length;
    const ring = (share: number, side: number) =>
      line.map(([x, y]): Point => {
        // Whatever its outline, it swells into a round.
        const grow = share * (share + ((1 - share) * usual) / Math.hypot(x, y));
        return [x * grow, y * grow, (side * thick * Math.sqrt(1 - share ** 2)) / 2];
      });
    const back = half.map((share) => ring(share, -1));
    return draped(skin([...back, ring(1, 0), ...half.map((share) => ring(share, 1)).reverse()]));
  }

  /** A small cushion that leans against the back, its corners drawn out. */
  function pillow(at: Point, width = 0.3, height = 0.23, lean = -0.25, cut = lining): Mesh {
    const waisted = outline(width, height, 9, 16).map(([x, y]): Spot => {
      const [across, up] = [(2 * x) / width, (2 * y) / height];
      return [x * (0.88 + 0.12 * up ** 2), y * (0.88 + 0.12 * across ** 2)];
    });
    return cut(stuffed(waisted, 0.13), at, [lean, 0, 0.06]);
  }

  /** A ball, or what is left of it when it is pressed flat. */
  const ball = (radius: number, flat = 1) =>
    spindle(
      Array.from({ length: near ? 13 : 7 }, (_, at, steps = near ? 12 : 6): [number, number] => {
        const angle = (at / steps) * Math.PI;
        return [Math.sin(angle) * radius, -Math.cos(angle) * radius * flat];
      }),
      10,
    );

  /** Cloth held by metal buttons, over whatever stuffing stands behind it. */
  const tufted = (...net: Parameters<Lofts['quilt']>): Mesh[] =>
    fine(cover(quilt(...net)), metal(buttons(...net)));

  return { upholstered, tufted, tapered, turned, stuffed, pillow, ball, corners: CORNERS };
}

export type Joinery = ReturnType<typeof createJoinery>;
