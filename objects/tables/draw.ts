import type { BufferGeometry, Mesh, MeshStandardMaterial } from 'three';
import type { Piece } from '../kit/furnishing';
import type { Palette } from '../kit/model';
import { keepWhole } from '../kit/weld';
import type { Workshop } from '../kit/workshop';
import { FEET, type Feet } from './feet';
import type { TableLook } from './models';
import { PIECES, type Pieces } from './pieces';
import { drawTop } from './top';

const HEIGHT = 0.76;

/** How much more light falls on a table in a salon than on one that is shown alone, and how much of it is wanted. */
const LAMPS = { game: 4.1, visit: 2.3 };
const DARKEST = 0.19;
const CONTRAST = 0.5;

/**
 * The lamps over the cards are made for dark felt. Paler covers take less of their light, so that the middle of a marble
 * table is as pleasant to look at as that of a green one, and still the paler of the two.
 */
function coverShare({ THREE }: Workshop, { stone }: Palette, light: number) {
  const { r, g, b } = new THREE.Color(stone).convertSRGBToLinear();
  const pale = 0.21 * r + 0.72 * g + 0.07 * b;
  return Math.min(1, (DARKEST + CONTRAST * pale) / (light * pale));
}

export function drawTable(shop: Workshop, look: TableLook, palette: Palette): Piece {
  const { width, depth } = look;
  const foot: Feet = typeof look.feet === 'string' ? FEET[look.feet] : look.feet;
  const feet = foot(shop, look, palette, HEIGHT - 0.05);
  const furnish: Pieces = typeof look.pieces === 'string' ? PIECES[look.pieces] : look.pieces;
  const setting = furnish(shop, palette);
  const board = drawTop(shop, look, palette, HEIGHT);
  const under = shop.part('Piètement', ...feet.parts);
  const top = shop.part('Plateau', ...board.parts);
  const pieces = shop.part('Accessoires', ...setting.parts);
  // Near the edge: the middle belongs to the cards, and the side in front to a player.
  const corner = ['rectangle', 'bowed', 'soft'].includes(look.top) ? 0.36 : 0.25;
  const [x, z] = look.piecesAt ?? [-width * corner, -depth * Math.min(corner, 0.3)];
  pieces.position.set(x, HEIGHT + 0.002, z);
  pieces.scale.setScalar(1.15);
  const turning = [...(feet.turning ?? []), ...(setting.turning ?? [])];
  for (const [node] of turning) {
    keepWhole(node);
    // A small shadow that never rests would have all the others drawn again with every picture.
    node.traverse((part) => {
      part.castShadow = false;
    });
  }
  for (const part of [under, top, pieces])
    part.traverse((node) => {
      const { material } = node as Mesh<BufferGeometry, MeshStandardMaterial>;
      // A flame or a lit window throws no shadow.
      if (material && material.emissive?.getHex() !== 0) node.castShadow = false;
    });
  const start = turning.map(([node]) => node.rotation.y);
  return {
    parts: [under, top, pieces],
    playSurfaceY: HEIGHT,
    apart: [
      [top, [0, 0.3, 0]],
      [pieces, [0, 0.42, 0]],
    ],
    extras: [pieces],
    fused: true,
    stand: Math.hypot(width, depth) * 0.42,
    underLamps(game) {
      const light = game ? LAMPS.game : LAMPS.visit;
      const paints = new Set<MeshStandardMaterial>();
      for (const part of [under, top, pieces])
        part.traverse((node) => {
          const { material } = node as Mesh;
          if (material && 'roughness' in material) paints.add(material as MeshStandardMaterial);
        });
      // Lit from above, the faintest sheen would lie over the picture like a veil.
      Object.assign(board.cover, { roughness: 1, metalness: 0 });
      for (const paint of paints)
        paint.color.multiplyScalar(
          paint === board.cover ? coverShare(shop, palette, light) : 1 / Math.sqrt(light / 1.6),
        );
    },
    tick({ elapsed }) {
      turning.forEach(([node, speed], index) => {
        node.rotation.y = start[index]! + elapsed * speed;
      });
    },
  };
}
