import type { Object3D } from 'three';
import type { Piece } from '../kit/furnishing';
import type { Palette } from '../kit/model';
import { cloth, dimples, matting, type Surface, wood } from '../kit/surfaces';
import type { Finish, Point, Workshop } from '../kit/workshop';
import { BACKS, type SeatPaints, type SeatSize } from './backs';
import { CRESTS } from './crests';
import { LEGS } from './legs';
import type { SeatLook } from './models';

const COVERS: Record<SeatLook['cover'], Finish & { surface?: Surface }> = {
  fabric: { rough: 0.95, surface: cloth },
  velvet: { rough: 0.72, surface: cloth },
  leather: { rough: 0.46, coat: 0.2, relief: dimples },
  wood: { rough: 0.5, coat: 0.3, surface: wood },
  rush: { rough: 0.9, surface: matting },
};

/** How high the back reaches over the seat, where the crest sits. */
const CREST_AT: Partial<Record<SeatLook['back'], Point>> = {
  high: [0, 0.86, -0.1],
  tufted: [0, 0.6, -0.09],
  hoop: [0, 0.53, -0.1],
  cane: [0, 0.51, -0.08],
  round: [0, 0.34, -0.03],
};

function arms(
  shop: Workshop,
  { timber, cover }: SeatPaints,
  { width, depth, seat }: SeatSize,
  look: SeatLook,
): Object3D[] {
  if (!look.arms || look.back === 'round') return [];
  const { mesh, block, bar, tube } = shop;
  return [-1, 1].flatMap((side) => {
    const x = side * (width / 2 + 0.015);
    const y = seat + 0.2;
    if (look.back === 'wings')
      return [mesh(block(0.1, 0.24, depth * 0.94, 0.035), cover, [x, seat - 0.03, 0.02])];
    return [
      mesh(
        tube(
          [
            [x, y + 0.02, -depth / 2 + 0.02],
            [x * 1.04, y + 0.012, 0],
            [x * 1.05, y, depth * 0.32],
            [x * 1.03, y - 0.03, depth * 0.42],
          ],
          0.026,
        ),
        timber,
      ),
      bar(timber, [x * 0.98, seat - 0.05, depth * 0.27], [x * 1.04, y, depth * 0.33], 0.016, 0.013),
      ...(look.back === 'tufted'
        ? [mesh(block(0.06, 0.03, depth * 0.42, 0.013), cover, [x * 1.03, y + 0.01, 0])]
        : []),
    ];
  });
}

function ottoman(shop: Workshop, paints: SeatPaints, look: SeatLook): Object3D {
  const { mesh, slab, rounded } = shop;
  const made = shop.part(
    '',
    mesh(
      slab(rounded(0.4, 0.34, look.seat === 'round' ? 0.17 : 0.05), 0.12, 0.045),
      paints.cover,
      [0, 0.2, 0],
    ),
    mesh(slab(rounded(0.38, 0.32, look.seat === 'round' ? 0.16 : 0.04), 0.04), paints.timber, [0, 0.17, 0]),
    ...LEGS.tapered(shop, paints.timber, paints.metal, 0.18, 0.12),
  );
  made.position.set(0.46, 0, 0.34);
  made.scale.setScalar(0.8);
  made.rotation.y = -0.4;
  return made;
}

export function drawSeat(shop: Workshop, look: SeatLook, palette: Palette, alone: boolean): Piece {
  const { mesh, slab, rounded, paint, part } = shop;
  const covering = COVERS[look.cover];
  const paints: SeatPaints = {
    timber: paint(
      palette.wood,
      look.back === 'ball' ? { rough: 0.25, coat: 0.8 } : { rough: 0.48, coat: 0.3, surface: wood },
    ),
    metal: paint(palette.metal, { rough: 0.3, metal: 0.85 }),
    cover: paint(palette.accent, { ...covering, bothSides: look.back === 'ball' }),
    lining: paint(palette.stone, covering),
    thread: paint(palette.light, look.crest === 'light' ? { glow: 1.1 } : { rough: 0.9 }),
  };
  const size: SeatSize = { width: 0.54, depth: 0.52, seat: look.legs === 'block' ? 0.36 : 0.45 };
  const { width, depth, seat } = size;
  const plan = (grow: number) => rounded(width + grow, depth + grow, look.seat === 'round' ? 0.26 : 0.06);
  const hard = look.cover === 'wood';
  const pad = hard ? 0.02 : 0.085;

  const seam = plan(-0.1)
    .getSpacedPoints(40)
    .map(({ x, y }): Point => [x, seat + 0.002, y]);
  const sitting = part(
    'Assise',
    mesh(slab(plan(0), 0.035), paints.timber, [0, seat - pad - 0.03, 0]),
    mesh(
      slab(plan(hard ? 0.01 : -0.02), pad + 0.005, hard ? 0.008 : 0.036),
      hard ? paints.timber : paints.cover,
      [0, seat - pad, 0],
    ),
    ...(hard || look.cover === 'rush' ? [] : [shop.stitches(seam, paints.thread, [0, 1, 0], 0.018)]),
  );
  const legs = part(
    'Piètement',
    ...LEGS[look.legs](
      shop,
      paints.timber,
      paints.metal,
      seat - pad - 0.01,
      look.back === 'ball' ? 0.26 : 0.2,
    ),
  );
  const back = part('Dossier', ...BACKS[look.back](shop, paints, size), ...arms(shop, paints, size, look));
  const crest = CREST_AT[look.back];
  if (crest) {
    const ornament = part('', ...CRESTS[look.crest](shop, paints));
    ornament.position.set(crest[0], seat + crest[1], -depth / 2 + 0.03 + crest[2]);
    back.add(ornament);
  }

  const comfort = part('Coussin et repose-pieds');
  if (look.back !== 'none' && look.cover !== 'wood') {
    const cushion = mesh(
      slab(rounded(0.27, 0.21, 0.05), 0.085, 0.04),
      paints.lining,
      [0.02, seat + 0.11, -depth / 2 + 0.13],
      [1.24, 0, 0.1],
    );
    comfort.add(cushion);
  }
  if (alone) comfort.add(ottoman(shop, paints, look));
  return {
    parts: [legs, sitting, back, comfort],
    seatSurfaceY: seat,
    apart: [
      [sitting, [0, 0.14, 0]],
      [back, [0, 0.26, -0.2]],
      [comfort, [0, 0.3, 0.05]],
    ],
    extras: [comfort],
    stand: 0.78,
  };
}
