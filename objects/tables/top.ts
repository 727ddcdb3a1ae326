import type { Object3D, Shape } from 'three';
import { createCanvas, css, type Ink } from '../kit/canvas';
import type { Palette } from '../kit/model';
import { cloth, dimples, marble, plaster, type Surface, tiles, wood } from '../kit/surfaces';
import { around, type Finish, type Workshop } from '../kit/workshop';
import type { TableLook } from './models';

const CORNERS: Partial<Record<TableLook['top'], number>> = { octagon: 8, hexagon: 6 };

/** The table's edge seen from above, or a line that far inside it. */
export function outline({ THREE, rounded, ellipse }: Workshop, look: TableLook, inset = 0): Shape {
  const { top, width, depth } = look;
  const corners = CORNERS[top];
  if (corners) {
    const radius = width / 2 - inset / Math.cos(Math.PI / corners);
    const points = around(
      corners,
      (angle) => new THREE.Vector2(Math.cos(angle) * radius, Math.sin(angle) * radius),
      Math.PI / corners,
    );
    return new THREE.Shape(points);
  }
  if (top === 'round' || top === 'oval') {
    return ellipse(width - inset * 2, depth - inset * 2);
  }
  const radius = top === 'stadium' ? depth / 2 : 0.07;
  return rounded(width - inset * 2, depth - inset * 2, Math.max(0.02, radius - inset));
}

const COVERS: Record<TableLook['cover'], { surface: Surface; finish: Finish }> = {
  felt: { surface: cloth, finish: { rough: 0.95 } },
  wood: { surface: wood, finish: { rough: 0.5, coat: 0.25 } },
  marble: { surface: marble, finish: { rough: 0.22, coat: 0.6 } },
  glass: { surface: plaster, finish: { rough: 0.12, coat: 1 } },
  hammered: { surface: plaster, finish: { rough: 0.34, metal: 0.75, relief: dimples } },
  tiles: { surface: tiles, finish: { rough: 0.3, coat: 0.5 } },
};

type Inlay = (ink: Ink, x: number, y: number) => void;

const polygon = (ink: Ink, points: [number, number][]) => {
  ink.beginPath();
  for (const [x, y] of points) ink.lineTo(x, y);
  ink.closePath();
  ink.stroke();
};

const lozenge = (ink: Ink, x: number, y: number) =>
  polygon(ink, [
    [0, -y],
    [x, 0],
    [0, y],
    [-x, 0],
  ]);

const circle = (ink: Ink, radius: number) => {
  ink.beginPath();
  ink.arc(0, 0, radius, 0, Math.PI * 2);
  ink.stroke();
};

/** Drawn around the middle of the table, in metres; `x` and `y` reach to the stitched line. */
const INLAYS: Record<TableLook['inlay'], Inlay> = {
  none: () => {},
  lozenge(ink, x, y) {
    lozenge(ink, x, y);
    ink.setLineDash([0.001, 0.03]);
    ink.lineWidth = 0.012;
    lozenge(ink, x * 0.78, y * 0.78);
  },
  star(ink, x, y) {
    const radius = Math.min(x, y) * 0.92;
    for (const share of [1, 0.62]) {
      polygon(
        ink,
        around(16, (angle, index) => {
          const reach = radius * share * (index % 2 ? 0.62 : 1);
          return [Math.sin(angle) * reach, Math.cos(angle) * reach] as [number, number];
        }),
      );
    }
    circle(ink, radius * 0.2);
  },
  dial(ink, x, y) {
    const radius = Math.min(x, y) * 0.94;
    for (const share of [1, 0.82, 0.4]) circle(ink, radius * share);
    for (const angle of around(24, (value) => value)) {
      const inner = radius * (Math.round(angle / (Math.PI / 12)) % 2 ? 0.9 : 0.84);
      ink.beginPath();
      ink.moveTo(Math.sin(angle) * inner, Math.cos(angle) * inner);
      ink.lineTo(Math.sin(angle) * radius, Math.cos(angle) * radius);
      ink.stroke();
    }
    lozenge(ink, radius * 0.1, radius * 0.76);
    lozenge(ink, radius * 0.76, radius * 0.1);
  },
  waves(ink, x, y) {
    for (let row = -3; row <= 3; row++) {
      const reach = x * Math.sqrt(1 - (row / 3.6) ** 2);
      ink.beginPath();
      for (let at = -reach; at <= reach; at += 0.02)
        ink.lineTo(at, (row / 3.6) * y + Math.sin(at * 22) * 0.018);
      ink.stroke();
    }
  },
  circuit(ink, x, y) {
    const radius = Math.min(x, y);
    for (const angle of around(6, (value) => value)) {
      ink.save();
      ink.rotate(angle);
      for (const side of [-1, 0, 1]) {
        ink.beginPath();
        ink.moveTo(side * 0.05, -0.16);
        ink.lineTo(side * 0.05, -radius * 0.5);
        ink.lineTo(side * 0.13, -radius * 0.62);
        ink.lineTo(side * 0.13, -radius * (0.86 - Math.abs(side) * 0.1));
        ink.stroke();
      }
      ink.restore();
    }
    circle(ink, 0.16);
  },
};

function coverPicture(shop: Workshop, look: TableLook, palette: Palette, inset: number) {
  const { width, depth, cover, inlay } = look;
  return shop.picture(1024, (ink, size) => {
    const cloth = createCanvas(512, 512);
    COVERS[cover].surface(cloth.ink, 512, palette.stone, shop.random);
    ink.fillStyle = ink.createPattern(cloth.canvas, 'repeat')!;
    ink.fillRect(0, 0, size, size);
    const lamp = ink.createRadialGradient(size / 2, size * 0.4, 0, size / 2, size / 2, size * 0.62);
    lamp.addColorStop(0, 'rgba(255,231,154,.16)');
    lamp.addColorStop(1, 'rgba(0,0,0,.24)');
    ink.fillStyle = lamp;
    ink.fillRect(0, 0, size, size);

    ink.translate(size / 2, size / 2);
    ink.scale(size / width, size / depth);
    ink.lineCap = 'round';
    ink.lineJoin = 'round';
    ink.strokeStyle = css(palette.light, cover === 'felt' ? 0.95 : 0.7);
    if (cover === 'felt') {
      ink.lineWidth = 0.014;
      ink.setLineDash([0.034, 0.028]);
      polygon(
        ink,
        outline(shop, look, inset + 0.06)
          .getSpacedPoints(120)
          .map(({ x, y }) => [x, -y]),
      );
      ink.setLineDash([]);
    }
    ink.lineWidth = 0.01;
    ink.globalAlpha = 0.75;
    INLAYS[inlay](ink, width / 2 - inset - 0.06, depth / 2 - inset - 0.06);
  });
}

/** The board with its rim and what is laid on it; its upper side is `height`. */
export function drawTop(shop: Workshop, look: TableLook, palette: Palette, height: number): Object3D[] {
  const { mesh, paint, slab, metric, ball, THREE } = shop;
  const { rim, width, depth, cover } = look;
  const timber = paint(palette.wood, { rough: 0.45, coat: 0.35, surface: wood });
  const metal = paint(palette.metal, { rough: 0.3, metal: 0.85 });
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
    uv!.setXY(index, position!.getX(index) / width + 0.5, 0.5 - position!.getZ(index) / depth);
  }
  const laid = mesh(
    felt,
    paint(0xffffff, { ...COVERS[cover].finish, map: coverPicture(shop, look, palette, inset) }),
    [0, height, 0],
  );
  laid.castShadow = false;
  const line = mesh(slab(frame(inset - 0.008, inset + 0.004), 0.009, 0.002), metal, [0, height - 0.004, 0]);
  const pieces: Object3D[] = [board, laid, line];

  if (rim === 'rail') {
    pieces.push(mesh(slab(frame(-0.02, inset - 0.008), 0.075, 0.026), timber, [0, height - 0.045, 0]));
  }
  if (rim === 'band') {
    pieces.push(mesh(slab(frame(-0.002, 0.014), 0.062, 0.004), metal, [0, height - 0.056, 0]));
  }
  if (rim === 'carved') {
    pieces.push(mesh(metric(slab(outline(shop, look, 0.07), 0.08, 0.012)), timber, [0, height - 0.125, 0]));
    const bead = ball(0.014, 10);
    for (const { x, y } of outline(shop, look, 0.055).getSpacedPoints(44).slice(1)) {
      pieces.push(mesh(bead, metal, [x, height - 0.062, y]));
    }
  }
  return pieces;
}
