import { type Drawing, line, picture, rect, times } from './draw';
import { SIGNS, type SignName } from './signs';

/** Surfaces for the 3D rooms. All repeat without a seam: noise is stitched, lines leave where they enter. */
export const TEXTURE = { width: 512, height: 512, quality: 0.85 };

interface Grain {
  ground: string;
  grain: string;
  /** How fine the grain runs across and along. */
  across: number;
  along: number;
  strength: number;
}

const grained = ({ ground, grain, across, along, strength }: Grain, over = ''): Drawing =>
  picture(
    512,
    512,
    rect(0, 0, 512, 512, 0, ground) +
      `<filter id="grain" x="0" y="0" width="100%" height="100%" color-interpolation-filters="sRGB">` +
      `<feTurbulence type="fractalNoise" baseFrequency="${across} ${along}" numOctaves="4" seed="7" stitchTiles="stitch"/>` +
      `<feColorMatrix values="0 0 0 0 0  0 0 0 0 0  0 0 0 0 0  ${strength} 0 0 0 ${-strength * 0.42}" result="cover"/>` +
      `<feFlood flood-color="${grain}"/><feComposite in2="cover" operator="in"/></filter>` +
      `<rect width="512" height="512" filter="url(#grain)"/>${over}`,
  );

const boards = (count: number, colour: string): Drawing =>
  times(count, (board) => rect(0, (board * 512) / count, 512, 3, 0, colour)) +
  times(count, (board) => rect((board * 197 + 90) % 512, (board * 512) / count, 3, 512 / count, 0, colour));

const rug = (): Drawing => {
  const row: SignName[] = ['lozenge', 'sun', 'lozenge', 'cross'];
  return (
    times(16, (cell) => {
      const x = (cell % 4) * 128 + 14;
      const y = Math.floor(cell / 4) * 128 + 14;
      const sign = SIGNS[row[((cell % 4) + Math.floor(cell / 4)) % 4]!];
      return `<g transform="translate(${x} ${y}) scale(2)" opacity=".8">${sign('#E4C386', 3.4)}</g>`;
    }) + times(4, (seam) => line(`M0 ${seam * 128}H512`, '#F08A6E', 4, '12 9.333', 'butt'))
  );
};

const flags = (): Drawing =>
  times(4, (row) => {
    const shift = row % 2 ? 85 : 0;
    return (
      rect(0, row * 128, 512, 5, 0, '#6E675C') +
      times(3, (stone) => rect(shift + stone * 170.667, row * 128, 5, 128, 0, '#6E675C'))
    );
  });

export const TEXTURES: Record<string, Drawing> = {
  'wood-grain': grained({ ground: '#B98755', grain: '#7A4529', across: 0.006, along: 0.09, strength: 2.4 }),
  'felt-fiber': grained({ ground: '#E9E9E4', grain: '#B4B4AC', across: 0.5, along: 0.5, strength: 1.8 }),
  'room-walnut': grained(
    { ground: '#7A4529', grain: '#4A2818', across: 0.006, along: 0.08, strength: 2.2 },
    boards(4, '#35190F'),
  ),
  'room-rug': grained(
    { ground: '#8A2F1C', grain: '#6A2012', across: 0.35, along: 0.35, strength: 1.6 },
    rug(),
  ),
  'room-stone': grained(
    { ground: '#A79F90', grain: '#857D6F', across: 0.03, along: 0.03, strength: 2.2 },
    flags(),
  ),
};
