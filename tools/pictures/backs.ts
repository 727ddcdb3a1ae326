import { type Drawing, line, picture, place, shape, times } from './draw';
import { CARD_HEIGHT, CARD_WIDTH } from './faces';
import { word } from './letters';
import { frame, SIGNS, type SignName } from './signs';

interface Back {
  edge: string;
  field: string;
  thread: string;
  signs: [SignName, SignName];
}

/** The tier colours are those of the card-back table in the catalogue. */
const WOVEN: Record<string, Back> = {
  classic: { edge: '#E9D6AA', field: '#7B3141', thread: '#E9D6AA', signs: ['lozenge', 'cross'] },
  tier_1_free: { edge: '#E2E8F0', field: '#065F46', thread: '#34D399', signs: ['lozenge', 'cross'] },
  tier_2_standard: { edge: '#CBD5E1', field: '#172554', thread: '#93C5FD', signs: ['star', 'lozenge'] },
  tier_3_epic: { edge: '#F59E0B', field: '#4C0519', thread: '#FBBF24', signs: ['sun', 'lozenge'] },
  tier_4_legendary: { edge: '#22D3EE', field: '#090D16', thread: '#06B6D4', signs: ['circuit', 'circuit'] },
  tier_5_mythic: { edge: '#FACC15', field: '#78350F', thread: '#FDE047', signs: ['facet', 'sun'] },
};

const COLUMNS = 5;
const ROWS = 7;
const CELL = 50 * 0.84;

const signs = ({ thread, signs: pair }: Pick<Back, 'thread' | 'signs'>): Drawing =>
  times(COLUMNS * ROWS, (cell) => {
    const column = (cell % COLUMNS) - 2;
    const row = Math.floor(cell / COLUMNS) - 3;
    if (Math.abs(column) + Math.abs(row) <= 1) return '';
    const sign = SIGNS[pair[Math.abs(column + row + 1) % 2]!];
    const x = CARD_WIDTH / 2 + column * 44 - CELL / 2;
    const y = CARD_HEIGHT / 2 + row * 46 - CELL / 2;
    return place(x, y, 0.84, sign(thread, 3.6 / 0.84));
  });

const lozenge = (halfWidth: number, halfHeight: number): string =>
  `M125 ${175 - halfHeight}L${125 + halfWidth} 175 125 ${175 + halfHeight} ${125 - halfWidth} 175Z`;

const emblem = (thread: string, field: string): Drawing =>
  shape(lozenge(62, 67), thread, 10) +
  line(lozenge(49, 53), field, 2.8, '6.5 4.8') +
  place(125, 191, 1, shape(word('KV', 46), field));

const woven = (back: Back): Drawing =>
  picture(
    CARD_WIDTH,
    CARD_HEIGHT,
    frame(CARD_WIDTH, CARD_HEIGHT, 0, 0, back.edge) +
      frame(CARD_WIDTH, CARD_HEIGHT, 9, 15, back.field) +
      signs(back) +
      emblem(back.thread, back.field),
  );

export const BACKS: Record<string, Drawing> = Object.fromEntries(
  Object.entries(WOVEN).map(([name, back]) => [name, woven(back)]),
);
