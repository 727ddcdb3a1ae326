/*
 * Produces two framed pictures that differ only in what is drawn. `framed` cuts the moulding,
 * prepares the canvas and mounts the sheet, while each recipe passes it a callback that paints in
 * units of 300 by 420. Within a callback, later shapes cover earlier ones, so the order of the
 * calls is the order of the layers.
 */
import type { Material } from 'three';
import { css } from '../../kit/canvas';
import type { Workshop } from '../../kit/workshop';
import type { Decor } from './recipe';

/** A painted sheet in its frame, hung by the middle. */
function framed(
  shop: Workshop,
  frame: Material,
  height: number,
  draw: (ink: CanvasRenderingContext2D) => void,
) {
  const { THREE, mesh, paint, picture, rounded } = shop;
  const width = height * 0.74;
  const border = rounded(width, height, 0.012);
  // The opening is 0.15 smaller than the frame and the sheet only 0.14, so the sheet tucks 0.005
  // behind the moulding on every side. `height` must stay above about 0.203, or the opening has no
  // width.
  border.holes.push(rounded(width - 0.15, height - 0.15, 0.006));
  // A negative offset equal to the bevel size keeps the outline at its given width. The bevel also
  // reaches 0.014 behind the extrusion, and placing the mesh at z = 0.014 brings its back flush
  // with z = 0.
  const moulding = new THREE.ExtrudeGeometry(border, {
    depth: 0.03,
    bevelSize: 0.012,
    bevelThickness: 0.014,
    bevelOffset: -0.012,
  });
  const map = picture(1024, (ink, size) => {
    // The picture is square, so both axes are squeezed differently and the sheet stretches them
    // back. At height 1 the sheet is 0.6 by 0.86, a ratio of 0.70 against 0.71 here, which leaves
    // circles almost round.
    ink.scale(size / 300, size / 420);
    draw(ink);
  });
  return [
    mesh(moulding, frame, [0, 0, 0.014]),
    mesh(
      new THREE.PlaneGeometry(width - 0.14, height - 0.14),
      paint(0xffffff, { map, rough: 0.9, print: true }),
      [0, 0, 0.02],
    ),
  ];
}

export const FRAMES: Decor[] = [
  (shop, { timber }, { accent, metal, stone }, size) =>
    framed(shop, timber, size, (ink) => {
      const shape = (colour: string, path: string) => {
        ink.fillStyle = colour;
        ink.fill(new Path2D(path));
      };
      ink.fillStyle = '#1f2f73';
      ink.fillRect(0, 0, 300, 420);
      // An arc whose ends coincide draws nothing, so circles stop 0.1 short of their start and the
      // fill closes the gap. This one has radius 130 and spans y 60 to 320.
      shape(css(stone), 'M150 60A130 130 0 1 0 150.1 60Z');
      shape(css(accent), 'M10 420Q14 300 150 296Q286 300 290 420Z');
      shape(css(accent), 'M96 150Q30 60 120 66Q150 76 150 110Q150 76 180 66Q270 60 204 150Z');
      shape('#6f3820', 'M124 250H176V320Q150 340 124 320Z');
      shape('#8b4a2b', 'M98 150H202V220Q196 286 150 288Q104 286 98 220Z');
      shape(css(metal), 'M88 196Q86 122 150 118Q214 122 212 196Q150 148 88 196Z');
      shape('#1a1430', 'M128 208A7 7 0 1 0 128.1 208ZM172 208A7 7 0 1 0 172.1 208Z');
      shape('#c5331b', 'M134 252Q150 266 166 252Q150 258 134 252Z');
      shape(css(metal), 'M92 234A12 12 0 1 0 92.1 234ZM208 234A12 12 0 1 0 208.1 234Z');
      // The chord of 116 is twice the radius of 58, so the stroke is half an ellipse, sagging from
      // 304 to 354. It comes last to lie over the shoulders and neck.
      ink.strokeStyle = css(metal);
      ink.lineWidth = 12;
      ink.stroke(new Path2D('M92 304A58 50 0 0 0 208 304'));
    }),
  (shop, { timber }, { accent, metal, stone, light }, size) =>
    framed(shop, timber, size, (ink) => {
      const shape = (colour: string, path: string) => {
        ink.fillStyle = colour;
        ink.fill(new Path2D(path));
      };
      // Covers the whole sheet first, since whatever the later shapes leave bare shows this
      // colour.
      shape(css(light), 'M0 0H300V420H0Z');
      shape(css(accent), 'M150 70A90 90 0 1 0 150.1 70Z');
      shape(css(metal), 'M150 100A60 60 0 1 0 150.1 100Z');
      shape('#2f4a8f', 'M0 240 70 170 130 230 200 150 300 250V320H0Z');
      shape(css(stone), 'M40 330 110 226H190L260 330Z');
      shape('#fff8e8', 'M118 240H144V270H108ZM156 240H182L192 270H156Z');
      shape(css(accent), 'M86 290H214L224 306H76Z');
      shape('#17204a', 'M0 330H300V420H0Z');
      // The lettering needs the dark band beneath it, so it follows that fill. With centred
      // alignment, x = 150 is the middle of the 300 units, whatever width the fallback font gives
      // the words.
      ink.fillStyle = css(light);
      ink.textAlign = 'center';
      ink.font = '700 34px sans-serif';
      ink.fillText('LIGNE BLEUE', 150, 385);
    }),
];
