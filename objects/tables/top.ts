/*
 * Builds the top of a table: board, painted cover, metal seam and whatever the rim calls for. The
 * layers are cut from the same outline at different insets, so each follows the table's shape. The
 * cover's picture is painted in metres but stretched to a square, and drawTop gives the cover
 * texture coordinates that undo the stretch. Picture, cover and seam have to share one inset, or
 * the painting would no longer fit its edge.
 */
import type { MeshStandardMaterial, Object3D, Shape } from 'three';
import { createCanvas, css } from '../kit/canvas';
import type { Palette } from '../kit/model';
import { cloth, dimples, marble, plaster, type Surface, tiles, wood } from '../kit/surfaces';
import type { Finish, Workshop } from '../kit/workshop';
import { EDGES } from './edges';
import type { TableLook } from './look';
import { polygon } from './painting';

/**
 * A positive inset shrinks the edge; a negative one lets it stand out, as the outer edges of the
 * rail and the band do.
 */
export const outline = (shop: Workshop, { top, width, depth }: TableLook, inset = 0): Shape =>
  EDGES[top](shop, width, depth, inset);

/** Cards have to be readable under any lamp, so even polished stone and glass mirror none. */
const COVERS: Record<TableLook['cover'], { surface: Surface; finish: Finish }> = {
  felt: { surface: cloth, finish: { rough: 0.95 } },
  wood: { surface: wood, finish: { rough: 0.85 } },
  marble: { surface: marble, finish: { rough: 0.8 } },
  glass: { surface: plaster, finish: { rough: 0.8 } },
  hammered: { surface: plaster, finish: { rough: 0.75, metal: 0.2, relief: dimples } },
  tiles: { surface: tiles, finish: { rough: 0.8 } },
};

function coverPicture(shop: Workshop, look: TableLook, palette: Palette, inset: number) {
  const { width, depth, cover, inlay } = look;
  return shop.picture(1024, (ink, size) => {
    const weave = createCanvas(512, 512);
    COVERS[cover].surface(weave.ink, 512, palette.stone, shop.random);
    ink.fillStyle = ink.createPattern(weave.canvas, 'repeat')!;
    ink.fillRect(0, 0, size, size);

    ink.translate(size / 2, size / 2);
    // From here on units are metres around the middle. A top of 2 by 1.24 gets 512 pixels a metre
    // across and 826 down. The pattern is laid before this, as it would be scaled too.
    ink.scale(size / width, size / depth);
    ink.lineCap = 'round';
    ink.lineJoin = 'round';
    ink.strokeStyle = ink.fillStyle = css(palette.light, cover === 'felt' ? 0.95 : 0.7);
    if (cover === 'felt' && !look.unsewn) {
      ink.lineWidth = 0.014;
      ink.setLineDash([0.034, 0.028]);
      polygon(
        ink,
        outline(shop, look, inset + 0.06)
          .getSpacedPoints(120)
          .map(({ x, y }) => [x, -y]),
      );
      // Without this the inlay's own lines would come out dashed.
      ink.setLineDash([]);
    }
    ink.lineWidth = 0.01;
    ink.globalAlpha = 0.75;
    ink.save();
    // On a sewn cover the inlay stops at the stitches: with width 1.84 and inset 0.06, x is 0.8,
    // or 0.86 unsewn.
    const margin = inset + (look.unsewn ? 0 : 0.06);
    inlay(ink, { x: width / 2 - margin, y: depth / 2 - margin, palette, random: shop.random });
    ink.restore();

    // The restore above only returns to metres, since the scale was set before the save; the
    // shading is measured in pixels.
    ink.setTransform(1, 0, 0, 1, 0, 0);
    ink.globalAlpha = 1;
    const dusk = ink.createRadialGradient(size / 2, size / 2, size * 0.2, size / 2, size / 2, size * 0.62);
    dusk.addColorStop(0, 'rgba(0,0,0,0)');
    dusk.addColorStop(1, 'rgba(0,0,0,.24)');
    ink.fillStyle = dusk;
    ink.fillRect(0, 0, size, size);
  });
}

/** The board with its rim, and the cover that is laid on it; its upper side is `height`. */
export function drawTop(shop: Workshop, look: TableLook, palette: Palette, height: number) {
  const { mesh, paint, slab, metric, ball, THREE } = shop;
  const { rim, width, depth, cover } = look;
  const timber = look.lacquered
    ? paint(palette.wood, { rough: 0.42 })
    : paint(palette.wood, { rough: 0.5, surface: wood });
  const metal = paint(palette.metal, { rough: 0.5, metal: 0.6 });
  const inset = { slim: 0.035, rail: 0.12, carved: 0.07, band: 0.06 }[rim];
  const frame = (outer: number, inner: number) => {
    const shape = outline(shop, look, outer);
    shape.holes.push(outline(shop, look, inner));
    return shape;
  };
  const board = mesh(slab(outline(shop, look, rim === 'band' ? 0.012 : 0), 0.045, 0.012), timber, [
    0,
    height - 0.05,
    0,
  ]);

  const felt = new THREE.ShapeGeometry(outline(shop, look, inset), 40).rotateX(-Math.PI / 2);
  const { position, uv } = felt.attributes;
  for (let index = 0; index < position!.count; index++) {
    // ShapeGeometry fills uv with plain shape coordinates, here metres, so they are mapped to 0 to
    // 1: x 0.46 at width 1.84 gives 0.75. Depth is read from z because the shape has already been
    // turned flat.
    uv!.setXY(index, position!.getX(index) / width + 0.5, 0.5 - position!.getZ(index) / depth);
  }
  const map = coverPicture(shop, look, palette, inset);
  const laid = mesh(felt, paint(0xffffff, { ...COVERS[cover].finish, map }), [0, height, 0]);
  laid.castShadow = false;
  // Let into the edge, so only its upper side is ever seen.
  const seam = new THREE.ShapeGeometry(frame(inset - 0.008, inset + 0.004)).rotateX(-Math.PI / 2);
  // Two millimetres of height keep the strip from flickering against the cover, whose edge it
  // straddles.
  const line = mesh(seam, metal, [0, height + 0.002, 0]);
  const parts: Object3D[] = [board, laid, line];

  if (rim === 'rail')
    parts.push(mesh(slab(frame(-0.02, inset - 0.008), 0.075, 0.0155), timber, [0, height - 0.045, 0]));
  if (rim === 'band') parts.push(mesh(slab(frame(-0.002, 0.014), 0.062, 0), metal, [0, height - 0.056, 0]));
  if (rim === 'carved') {
    parts.push(mesh(metric(slab(outline(shop, look, 0.07), 0.08, 0.012)), timber, [0, height - 0.125, 0]));
    const bead = ball(0.014, 5);
    // On a closed outline 44 divisions give 45 points, the last equal to the first; slice drops
    // the double, so no two beads coincide there.
    for (const { x, y } of outline(shop, look, 0.055).getSpacedPoints(44).slice(1))
      parts.push(mesh(bead, metal, [x, height - 0.062, y]));
  }
  return { parts, cover: laid.material as MeshStandardMaterial };
}
