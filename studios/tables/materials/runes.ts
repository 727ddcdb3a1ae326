import { type Ink, roundedRectangle } from '../../../objects/kit/canvas';
import { clouds } from './noise';
import { drawn, greys, type Painted, ramp } from './sheet';
import { RUNES, sign } from './signs';

/** The board is half as wide again as it is deep; the picture is square. */
const STRETCH = 3.45 / 2.22;

interface Chisel {
  stroke: string;
  glow?: [colour: string, blur: number];
  /** How much wider than drawn: a carved line has sloping sides. */
  wider?: number;
}

/** Everything is drawn on a field as wide as the board, so that circles stay round and runes upright. */
function carve(ink: Ink, { stroke, glow, wider = 0 }: Chisel) {
  const right = 1024 * STRETCH;
  const at = (x: number) => x * STRETCH;
  ink.save();
  ink.scale(1 / STRETCH, 1);
  ink.strokeStyle = stroke;
  ink.lineCap = ink.lineJoin = 'round';
  if (glow) [ink.shadowColor, ink.shadowBlur] = glow;
  const line = (width: number, draw: () => void) => {
    ink.lineWidth = width + wider;
    ink.beginPath();
    draw();
    ink.stroke();
  };
  line(8, () => ink.rect(48, 48, right - 96, 928));
  line(4, () => ink.rect(72, 72, right - 144, 880));
  line(4, () => {
    ink.moveTo(72, 485);
    ink.lineTo(right / 2 - 68, 485);
    ink.moveTo(right / 2 + 68, 485);
    ink.lineTo(right - 72, 485);
  });
  line(4, () => ink.arc(right / 2, 485, 68, 0, Math.PI * 2));
  line(2.5, () => ink.arc(right / 2, 485, 54, 0, Math.PI * 2));
  for (const x of [215, 413, 611, 809]) line(4, () => roundedRectangle(ink, [at(x) - 80, 560, 160, 240], 10));
  ink.lineWidth = 4.5 + wider;
  for (const [index, rune] of RUNES.entries())
    for (const y of [118, 906]) sign(ink, rune, [10, 16], [at(112 + 53 * index), y], 40, 'stroke');
  sign(ink, RUNES[6]!, [10, 16], [right / 2, 485], 50, 'stroke');
  ink.restore();
}

/** A granite board with runes that glow as if embers lay under them. */
export function paintRuneStone(dark: string, light: string): Painted & { glow: HTMLCanvasElement } {
  const spots = clouds(1024, 1024, 160, 100, 3);
  const stains = clouds(1024, 1024, 5, 3, 3);
  const tones = spots.map((spot, at) => 0.1 + (spot - 0.5) * 1.3 + stains[at]! * 0.8);
  const colours = ramp(tones, 1024, [dark, light]);
  const heights = greys(
    spots.map((spot) => 0.62 + (spot - 0.5) * 0.25),
    1024,
  );
  carve(colours.getContext('2d')!, { stroke: 'rgba(8,6,6,.8)', wider: 5 });
  carve(colours.getContext('2d')!, { stroke: '#ff9d3b', glow: ['#ff6a00', 10] });
  carve(heights.getContext('2d')!, { stroke: 'rgba(20,20,20,.5)', wider: 6 });
  carve(heights.getContext('2d')!, { stroke: '#101010', wider: 1 });
  const glow = drawn(1024, 1024, (ink) => {
    ink.fillStyle = '#000';
    ink.fillRect(0, 0, 1024, 1024);
    carve(ink, { stroke: 'rgba(255,106,0,.35)', glow: ['#ff6a00', 26], wider: 4 });
    carve(ink, { stroke: '#ffa648', glow: ['#ff6a00', 10], wider: -1 });
  });
  return { colours, heights, glow };
}
