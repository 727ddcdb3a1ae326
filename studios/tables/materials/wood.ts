import type { Ink } from '../../../objects/kit/canvas';
import { clouds } from './noise';
import { greys, type Painted, ramp } from './sheet';

/** Twice as fine across the grain as along it. */
const WIDTH = 512;
const HEIGHT = 1024;

/** Cuts that tools have left, as shares of the picture. */
const GOUGES = [
  [0.176, 0.215, 0.303, 0.288],
  [0.703, 0.664, 0.84, 0.596],
  [0.234, 0.771, 0.381, 0.811],
] as const;

/**
 * Wood with its grain along the picture. Each year's ring darkens slowly and ends at once, as it grew; where
 * the ring wavers the board shows the long flames of its figure.
 */
export function paintWood(base: string, dark: string, light: string, planks = 0, gouges = false): Painted {
  const sway = clouds(WIDTH, HEIGHT, 2, 5, 3);
  const fibres = clouds(WIDTH, HEIGHT, 5, 300, 2);
  const tones = new Float32Array(WIDTH * HEIGHT);
  const levels = new Float32Array(WIDTH * HEIGHT);
  const boards = Math.max(1, planks);
  // Varnish fills the grain of a fine board; sawn timber keeps it.
  const rough = planks || gouges ? 1 : 0.12;
  const shifts = Array.from({ length: boards }, () => [Math.random() * 9, (Math.random() - 0.5) * 0.16]);
  for (let y = 0, at = 0; y < HEIGHT; y++) {
    const [shift, tint] = shifts[Math.floor((y / HEIGHT) * boards)]!;
    for (let x = 0; x < WIDTH; x++, at++) {
      const year = (y / HEIGHT) * 14 + sway[at]! * 7 + shift!;
      const age = year - Math.floor(year);
      const late = age > 0.9 ? (1 - age) * 10 * 0.73 : age * age * age;
      const fibre = fibres[at]!;
      tones[at] = 0.74 + tint! - late * 0.5 - (fibre - 0.5) * 0.75;
      levels[at] = 0.55 - (late * 0.16 + (fibre - 0.5) * 0.5) * rough;
    }
  }
  const colours = ramp(tones, WIDTH, [dark, base, light]);
  const heights = greys(levels, WIDTH);
  const [colour, relief] = [colours, heights].map((canvas) => canvas.getContext('2d')!) as [Ink, Ink];

  for (let index = 0; index < 2600; index++) {
    const [x, y, length] = [Math.random() * WIDTH, Math.random() * HEIGHT, 4 + Math.random() * 16];
    colour.fillStyle = `rgba(10,3,0,${0.12 + Math.random() * 0.25})`;
    relief.fillStyle = `rgba(0,0,0,${0.4 * rough})`;
    for (const ink of [colour, relief]) ink.fillRect(x, y, length, 1);
  }
  for (let plank = 0; planks > 1 && plank < planks; plank++) seam(colour, relief, (plank / planks) * HEIGHT);
  if (gouges) for (const cut of GOUGES) gouge(colour, relief, cut);
  return { colours, heights };
}

/** The joint of two boards, half of it on either side, also where the picture meets itself. */
function seam(colour: Ink, relief: Ink, y: number) {
  for (const at of [y, y || HEIGHT]) {
    colour.fillStyle = 'rgba(8,4,2,.35)';
    colour.fillRect(0, at - 6, WIDTH, 12);
    colour.fillStyle = 'rgba(8,4,2,.85)';
    colour.fillRect(0, at - 3, WIDTH, 6);
    relief.fillStyle = 'rgba(21,21,21,.5)';
    relief.fillRect(0, at - 7, WIDTH, 14);
    relief.fillStyle = '#151515';
    relief.fillRect(0, at - 4, WIDTH, 8);
  }
}

function gouge(colour: Ink, relief: Ink, [x, y, endX, endY]: readonly [number, number, number, number]) {
  const cut = (ink: Ink, style: string, width: number, shift = 0) => {
    ink.strokeStyle = style;
    ink.lineWidth = width;
    ink.lineCap = 'round';
    ink.beginPath();
    ink.moveTo(x * WIDTH, y * HEIGHT + shift);
    ink.quadraticCurveTo((x + endX) * 0.5 * WIDTH, y * HEIGHT + shift, endX * WIDTH, endY * HEIGHT + shift);
    ink.stroke();
  };
  // The lower lip of a cut is worn and catches the light.
  cut(colour, 'rgba(255,220,170,.22)', 3, 4);
  cut(colour, 'rgba(14,6,2,.8)', 5);
  cut(relief, 'rgba(5,5,5,.45)', 10);
  cut(relief, '#050505', 5);
}

/** Strips of bamboo glued side by side; a fine ring crosses each where its leaves once grew. */
export function paintBamboo(base: string, dark: string, light: string): Painted {
  const strips = 24;
  const fibres = clouds(WIDTH, HEIGHT, 3, 400, 2);
  const tones = new Float32Array(WIDTH * HEIGHT);
  const levels = new Float32Array(WIDTH * HEIGHT);
  const cuts = Array.from({ length: strips }, () => [(Math.random() - 0.5) * 0.5, Math.random()]);
  for (let y = 0, at = 0; y < HEIGHT; y++) {
    const place = (y / HEIGHT) * strips;
    const strip = Math.floor(place);
    const [tint, start] = cuts[strip]!;
    const joint = Math.min(place - strip, strip + 1 - place) < 0.035 ? 0.4 : 0;
    for (let x = 0; x < WIDTH; x++, at++) {
      // Two rings a strip; the wood swells a little beside each.
      const ring = Math.abs((((x / WIDTH + start!) * 2) % 1) - 0.5) * WIDTH;
      const node = ring < 2 ? 0.45 : ring < 9 ? -0.12 : 0;
      const fibre = (fibres[at]! - 0.5) * 0.5;
      tones[at] = 0.22 + tint! * 0.8 - fibre - node - joint;
      levels[at] = 0.6 - fibre * 0.2 - node * 0.3 - joint * 0.6;
    }
  }
  return { colours: ramp(tones, WIDTH, [dark, base, light]), heights: greys(levels, WIDTH) };
}
