import { BRAND_MARK } from '../../app/kit/icon-paths';
import { type Drawing, picture, place, rect } from './draw';
import { tableEdge } from './furniture';
import { CLOTH, FELT, LAMP } from './palette';
import { ribbon, weave } from './signs';
import { SUITS, sewnSuitAt } from './suits';

export const ICON = picture(48, 48, BRAND_MARK);

/** The suits by themselves, as they are sewn onto the cards: a player may ask for one. */
export const SUIT_SIGNS: Record<string, Drawing> = Object.fromEntries(
  Object.entries(SUITS).map(([name, suit]) => [
    `suit-${name}`,
    picture(100, 100, sewnSuitAt(suit, 50, 50, 100)),
  ]),
);

/** For home screens that cut their own shape out of a full square. */
export const HOME_SCREEN_ICON = picture(
  96,
  96,
  rect(0, 0, 96, 96, 0, CLOTH) +
    `<rect x="6" y="6" width="84" height="84" rx="15" fill="none" stroke="#FFF6E3" stroke-opacity=".3" stroke-width="1.6" stroke-dasharray="5 4" stroke-linecap="round"/>` +
    place(12, 12, 1.5, BRAND_MARK),
);

const tinted = (opacity: number, drawing: Drawing): Drawing => `<g opacity="${opacity}">${drawing}</g>`;

/** Drawings that the style sheets lay behind the page; each carries its own faintness. */
export const CLOTHS: Record<string, Drawing> = {
  'floor-weave': picture(288, 144, tinted(0.07, weave('#fff'))),
  'sidebar-ribbon': picture(22, 88, tinted(0.55, ribbon(LAMP))),
  'home-table': picture(1360, 224, tableEdge(680, 0, 680, 224, FELT)),
};
