import * as THREE from 'three';
import { createCanvas, css, type Ink, seeded } from '../../objects/kit/canvas';
import { herringbone } from '../../objects/kit/surfaces';

const SIDE = 2048;
/** Half the painted square, in the page's units. Beyond it, the night. */
const REACH = 9;
const MIDDLE = SIDE / 2;
const pixels = (units: number) => (units / REACH) * MIDDLE;

// What the page's tone curve turns into the colours of the house: #0d1740 for the night, #1c3a8c for the rug …
const NIGHT = 0x1d2445;
const OAK = 0x8a5636;
const RUG = 0x2c3e77;
const BRICK = 0x6a3220;
const THREAD = '#f2bf78';

/** What is seen of the rug around the table. */
const BORDER = 1.05;

/** How far the painted rug reaches; the floor is laid larger or smaller until it fits its table. */
const RUG_REACH = 4;

function disc(ink: Ink, radius: number, colour: string | CanvasGradient) {
  ink.fillStyle = colour;
  ink.beginPath();
  ink.arc(MIDDLE, MIDDLE, pixels(radius), 0, 7);
  ink.fill();
}

/** A piece of parquet that goes on at every side. */
export function parquet(): HTMLCanvasElement {
  const { canvas, ink } = createCanvas(384, 384);
  herringbone(ink, 384, OAK, seeded(7));
  return canvas;
}

function layBoards(ink: Ink) {
  ink.fillStyle = ink.createPattern(parquet(), 'repeat')!;
  ink.fillRect(0, 0, SIDE, SIDE);
}

/** Round, and as wide as the places around it: a blue border with a stitched seam, brick inside. */
function layRug(ink: Ink) {
  const reach = RUG_REACH;
  disc(ink, reach + 0.07, 'rgba(8,10,26,.45)');
  disc(ink, reach, css(RUG));
  disc(ink, 0.79 * reach, THREAD);
  disc(ink, 0.755 * reach, css(BRICK));
  ink.strokeStyle = THREAD;
  ink.lineWidth = pixels(0.05);
  ink.beginPath();
  ink.arc(MIDDLE, MIDDLE, pixels(0.895 * reach), 0, 7);
  const stitch = (2 * Math.PI * pixels(0.895 * reach)) / 88;
  ink.setLineDash([1.15 * stitch, 0.85 * stitch]);
  ink.stroke();
  ink.setLineDash([]);
}

/** The table hides the lamp from what lies beneath its edge. It takes up this share of the rug. */
function throwShadow(ink: Ink, table: number, strength = 1) {
  const reach = pixels(table * RUG_REACH);
  const shade = ink.createRadialGradient(MIDDLE, MIDDLE, 0.62 * reach, MIDDLE, MIDDLE, reach);
  shade.addColorStop(0, `rgba(4,6,20,${0.8 * strength})`);
  shade.addColorStop(0.35, `rgba(4,6,20,${0.5 * strength})`);
  shade.addColorStop(1, 'rgba(4,6,20,0)');
  disc(ink, RUG_REACH, shade);
}

/** One lamp hangs over the table; away from it everything falls into the night. */
function darken(ink: Ink) {
  const veil = ink.createRadialGradient(
    MIDDLE,
    MIDDLE,
    pixels(0.6 * RUG_REACH),
    MIDDLE,
    MIDDLE,
    pixels(2.1 * RUG_REACH),
  );
  veil.addColorStop(0, css(NIGHT, 0));
  veil.addColorStop(0.3, css(NIGHT, 0.22));
  veil.addColorStop(0.62, css(NIGHT, 0.8));
  veil.addColorStop(1, css(NIGHT));
  ink.fillStyle = veil;
  ink.fillRect(0, 0, SIDE, SIDE);
}

/** Something painted that lies flat under the table. */
function laid(shape: THREE.BufferGeometry, canvas: HTMLCanvasElement): THREE.Mesh {
  const map = new THREE.CanvasTexture(canvas);
  map.encoding = THREE.sRGBEncoding;
  map.anisotropy = 4;
  const floor = new THREE.Mesh(shape, new THREE.MeshBasicMaterial({ map }));
  floor.rotation.x = -Math.PI / 2;
  floor.name = 'Sol du soir';
  floor.userData.kvEnvironment = true;
  return floor;
}

/** The rug alone, for a table that is shown by itself. */
export function rugAlone(table = 1): THREE.Mesh {
  const { canvas, ink } = createCanvas(SIDE, SIDE);
  layRug(ink);
  throwShadow(ink, table, 0.5);
  const shape = new THREE.CircleGeometry(RUG_REACH, 96);
  // The circle shows only the middle of what is painted.
  const places = shape.attributes.uv!;
  for (let index = 0; index < places.count; index++)
    places.setXY(
      index,
      0.5 + (places.getX(index) - 0.5) * (RUG_REACH / REACH),
      0.5 + (places.getY(index) - 0.5) * (RUG_REACH / REACH),
    );
  return laid(shape, canvas);
}

/** The floor under a table that has no room around it: painted, light and all, so that it costs next to nothing. */
export function eveningFloor(table = 1): THREE.Mesh {
  const { canvas, ink } = createCanvas(SIDE, SIDE);
  layBoards(ink);
  layRug(ink);
  throwShadow(ink, table);
  darken(ink);
  const floor = laid(new THREE.PlaneGeometry(2 * REACH, 2 * REACH), canvas);
  const beyond = new THREE.Mesh(
    new THREE.RingGeometry(REACH * Math.SQRT2, 90, 4, 1, Math.PI / 4),
    new THREE.MeshBasicMaterial({ color: new THREE.Color(NIGHT).convertSRGBToLinear() }),
  );
  beyond.position.z = -0.01;
  return floor.add(beyond) as THREE.Mesh;
}

/** The rug comes out from under what stands on it as far on every side. */
export function fitFloor(floor: THREE.Object3D, table: THREE.Box3, border = BORDER): void {
  const { x, z } = table.getSize(new THREE.Vector3());
  const reach = (side: number) => (side / 2 + border) / RUG_REACH;
  floor.scale.set(reach(x), reach(z), 1);
  table.getCenter(floor.position);
}
