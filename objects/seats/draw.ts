/*
 * Turns a seat design and a palette into a finished piece. Colours and finishes become cutting
 * functions, which are joined with the loft and joinery tools into one shop; the design's draw
 * receives that shop and returns loose objects. These are gathered into four groups, creases are
 * shaded, and the groups go out with their offsets for showing the seat taken apart.
 */
import type { Object3D } from 'three';
import { shadeCreases } from '../kit/creases';
import type { Piece } from '../kit/furnishing';
import { createLofts, type Lofts } from '../kit/lofts';
import type { Palette } from '../kit/model';
import { cloth, type Surface, wood } from '../kit/surfaces';
import { type Cut, createSwatches, type Swatch } from '../kit/swatches';
import type { Workshop } from '../kit/workshop';
import { leather, straw, velvet } from './fabrics';
import { createJoinery, fine, type Joinery } from './joinery';

/**
 * These names serve twice: as keys of a design's finish and as the cutting functions in the shop.
 */
type Material = 'timber' | 'metal' | 'cover' | 'lining' | 'thread';

export type SeatShop = Lofts &
  Joinery &
  Record<Material, Cut> & {
    THREE: Workshop['THREE'];
    random: () => number;
    part: Workshop['part'];
  };

/** Built on the seat's own spot, its front towards +z. */
export interface SeatParts {
  legs: Object3D[];
  sitting: Object3D[];
  back?: Object3D[];
  /** What lies on it, and goes when the player puts the accessories away. */
  cushion?: Object3D[];
}

export interface SeatDesign {
  cover: keyof typeof COVERS;
  /** Where its materials differ from varnished wood, polished metal and plain thread. */
  finish?: Partial<Record<Material, Partial<Swatch>>>;
  /** Height of the seat itself, where a player sits. */
  height?: number;
  /** For those that one sinks into: a stool for the feet comes with them. */
  footstool?: boolean;
  /**
   * The height given here is also reported as the sitting surface, so the drawing has to bring its
   * seat up to it.
   */
  draw(shop: SeatShop, height: number): SeatParts;
}

/**
 * With satisfies the four keys stay literal, so a design's cover can only be one of them.
 */
const COVERS = {
  fabric: { rough: 0.95, surface: cloth },
  velvet: { rough: 0.7, surface: velvet },
  leather: { rough: 0.5, surface: leather },
  rush: { rough: 0.9, surface: straw },
} satisfies Record<string, Partial<Swatch> & { surface: Surface }>;

/**
 * The legs end at 0.19, which is 0.01 inside the pad that starts at 0.18, and they stand wider on
 * the floor than under it.
 */
function footstool({ pad, outline, limb, timber, cover }: SeatShop): Object3D[] {
  const line = outline(0.34, 0.29, 4, 16);
  return [
    cover(pad(line, 0.1), [0, 0.18, 0]),
    ...[-1, 1].flatMap((x) =>
      [-1, 1].map((z) =>
        timber(
          limb(
            [
              [x * 0.13, 0, z * 0.11],
              [x * 0.11, 0.19, z * 0.09],
            ],
            [0.011, 0.018],
          ),
        ),
      ),
    ),
  ];
}

export function drawSeat(shop: Workshop, design: SeatDesign, palette: Palette, alone: boolean): Piece {
  const { cover, finish = {}, height = 0.45, footstool: withStool } = design;
  const { part, THREE, random } = shop;
  // Later spreads win, one property at a time: a finish of rough 0.34 for timber replaces 0.58 but
  // keeps the wood surface. The lining shares the cover's surface unless the finish names another.
  const swatches = createSwatches<Material>(shop, {
    timber: { colour: palette.wood, rough: 0.58, surface: wood, ...finish.timber },
    cover: { colour: palette.accent, ...COVERS[cover], ...finish.cover },
    lining: { colour: palette.stone, ...COVERS[cover], ...finish.lining },
    metal: { colour: palette.metal, rough: 0.3, metal: 0.85, ...finish.metal },
    thread: { colour: palette.light, rough: 0.9, ...finish.thread },
  });
  const lofts = createLofts(THREE, alone);
  const tools = { ...swatches, ...lofts, THREE, random, part };
  // Joinery is made from the tools and therefore comes after them; where names coincide, its
  // functions take precedence.
  const seatShop: SeatShop = { ...tools, ...createJoinery(tools) };
  const made = design.draw(seatShop, height);
  const legs = part('Piètement', ...made.legs);
  const sitting = part('Assise', ...made.sitting);
  const back = part('Dossier', ...(made.back ?? []));
  const comfort = part('Coussin et repose-pieds', ...fine(...(made.cushion ?? [])));
  // The stool joins the comfort group, so it is put away together with the cushion.
  if (alone && withStool) {
    const stool = part('Repose-pieds', ...footstool(seatShop));
    stool.position.set(0.5, 0, 0.42);
    stool.rotation.y = -0.4;
    comfort.add(stool);
  }
  shadeCreases(THREE, [legs, sitting, back], [comfort]);
  return {
    parts: [legs, sitting, back, comfort],
    seatSurfaceY: height,
    apart: [
      [sitting, [0, 0.14, 0]],
      [back, [0, 0.26, -0.2]],
      [comfort, [0, 0.3, 0.05]],
    ],
    extras: [comfort],
    fused: true,
    stand: 0.78,
  };
}
