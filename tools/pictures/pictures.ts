import { ANIMAL_ATLAS } from './animals';
import { BACK_WEAVE, CLASSIC_BACKS, PRINTED_BACKS, TIER_BACKS } from './backs';
import type { Drawing } from './draw';
import { CLOTHS, HOME_SCREEN_ICON, ICON, SUIT_SIGNS } from './emblems';
import { CARD_FIGURES, FACES, frenchCourt } from './faces';
import { FIGURE_HEIGHT, FIGURE_WIDTH, FIGURES, LINE_UP } from './figures';
import { FURNITURE, OBJECT } from './furniture';
import { PIMLO } from './pimlo';
import { PEOPLE_ATLAS } from './portraits';
import { REFERENCES } from './references';
import { ROBOT } from './robot';
import { ROOM, ROOMS } from './rooms';
import { SUITS } from './suits';
import { TEXTURE, TEXTURES } from './textures';

export interface Picture {
  /** Where it is served, from the root of the site. */
  file: string;
  drawing: Drawing;
  width: number;
  height: number;
  /** Of a WebP file; flat colours keep their hard edges at the usual 0.95. */
  quality?: number;
  /** A flat drawing needs no more than so many, and has no loss otherwise. */
  colours?: number;
}

/** Cards are looked at from close by in the 3D rooms, so they are drawn larger than the table needs. */
const CARD = { width: 480, height: 672 };
/** Four columns of three heads, each 256 pixels wide. */
const ATLAS = { width: 1024, height: 768 };
const FIGURE = { width: 600, height: 708 };

/** The cards that the card studio shows one by one, under its own names. */
const SPECIAL_FACES = {
  joker_red: FACES['joker-red']!,
  joker_black: FACES['joker-black']!,
  ace_spade: FACES['spades-A']!,
  seven_heart: FACES['hearts-7']!,
  jack_club: frenchCourt('J', SUITS.clubs),
  king_diamond: frenchCourt('K', SUITS.diamonds),
  queen_heart: frenchCourt('Q', SUITS.hearts),
  two_wild: FACES['spades-2']!,
};

const named = (
  drawings: Record<string, Drawing>,
  file: (name: string) => string,
  size: { width: number; height: number; quality?: number; colours?: number },
): Picture[] => Object.entries(drawings).map(([name, drawing]) => ({ file: file(name), drawing, ...size }));

export const PICTURES: Picture[] = [
  ...named({ ...FACES, ...CLASSIC_BACKS }, (name) => `assets/cards/${name}.webp`, {
    ...CARD,
    colours: 24,
  }),
  ...named(TIER_BACKS, (name) => `studios/cards/backs/${name}.png`, CARD),
  ...named(SPECIAL_FACES, (name) => `studios/cards/images/texCard_${name}.jpeg`, CARD),
  ...named(FIGURES, (name) => `studios/cards/images/texImg_${name}.png`, {
    ...{ width: FIGURE_WIDTH, height: FIGURE_HEIGHT },
  }),
  { file: 'studios/cards/images/characters.webp', drawing: LINE_UP, width: 1000, height: 480 },
  ...named(CARD_FIGURES, (name) => `studios/cards/figures/${name}.svg`, CARD),
  ...named(
    { ...PRINTED_BACKS, ...CLOTHS, ...SUIT_SIGNS, icon: ICON, 'game-card-weave': BACK_WEAVE },
    (name) => `assets/${name}.svg`,
    CARD,
  ),
  { file: 'assets/home-screen-icon.png', drawing: HOME_SCREEN_ICON, width: 512, height: 512, colours: 64 },
  ...named(PIMLO, (name) => `assets/${name}.webp`, { ...FIGURE, colours: 48 }),
  ...named(FURNITURE, (name) => `assets/${name}.webp`, { ...OBJECT, colours: 48 }),
  { file: 'assets/robot-mascot.webp', drawing: ROBOT, ...OBJECT, colours: 48 },
  ...named(REFERENCES, (name) => `assets/references/${name}.webp`, { ...OBJECT, quality: 0.85 }),
  { file: 'assets/avatars/anime-atlas.png', drawing: PEOPLE_ATLAS, ...ATLAS, colours: 128 },
  { file: 'assets/avatars/toon-atlas.png', drawing: ANIMAL_ATLAS, ...ATLAS, colours: 128 },
  ...named(TEXTURES, (name) => `assets/textures/${name}.webp`, TEXTURE),
  ...named(ROOMS, (name) => `assets/${name}.webp`, ROOM),
];
