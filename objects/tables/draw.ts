import type { Piece } from '../kit/furnishing';
import type { Palette } from '../kit/model';
import { keepWhole } from '../kit/weld';
import type { Workshop } from '../kit/workshop';
import { FEET } from './feet';
import type { TableLook } from './models';
import { PIECES } from './pieces';
import { drawTop } from './top';

const HEIGHT = 0.76;

export function drawTable(shop: Workshop, look: TableLook, palette: Palette): Piece {
  const { width, depth } = look;
  const feet = FEET[look.feet](shop, look, palette, HEIGHT - 0.05);
  const setting = PIECES[look.pieces](shop, palette);
  const under = shop.part('Piètement', ...feet.parts);
  const top = shop.part('Plateau', ...drawTop(shop, look, palette, HEIGHT));
  const pieces = shop.part('Accessoires', ...setting.parts);
  // Beside the middle, which belongs to the cards, and away from whoever sits in front.
  pieces.position.set(-width * 0.2, HEIGHT + 0.002, -depth * 0.2);
  pieces.scale.setScalar(1.25);
  const turning = [...(feet.turning ?? []), ...(setting.turning ?? [])];
  for (const [node] of turning) {
    keepWhole(node);
    // A small shadow that never rests would have all the others drawn again with every picture.
    node.traverse((part) => {
      part.castShadow = false;
    });
  }
  const start = turning.map(([node]) => node.rotation.y);
  return {
    parts: [under, top, pieces],
    playSurfaceY: HEIGHT,
    playSurface: top,
    apart: [
      [top, [0, 0.3, 0]],
      [pieces, [0, 0.42, 0]],
    ],
    extras: [pieces],
    stand: Math.hypot(width, depth) * 0.42,
    tick({ elapsed }) {
      turning.forEach(([node, speed], index) => {
        node.rotation.y = start[index]! + elapsed * speed;
      });
    },
  };
}
