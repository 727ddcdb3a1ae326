/*
 * Draws what belongs at a table seen from above, as SVG shapes laid out around the origin. Up the
 * page means a smaller y, so hands at y -12 reach ahead of a head at y 7. Nothing is remembered
 * between calls: the same arguments give the same drawing. The shapes for seats need an svg around
 * them that puts them in place, while the plant brings its own.
 */
import { html, type Markup } from '../../kit';

/** What tells one figure from the next: nobody knows these players yet, so nothing of it means a person. */
interface Look {
  skin: string;
  clothes: string;
  hair: string;
  /** What they wear on their head. */
  detail: Markup;
}

/**
 * The ends lie at y 10 and the middle sinks to 13.5, so the band crosses the hair, which is
 * centred at y 10.5.
 */
const ring = (color: string) =>
  html`<path d="M-11 10Q0 17 11 10" fill="none" stroke="${color}" stroke-width="3.4"/>`;
/**
 * Centred 12 from the middle with a radius of 5, they reach to 17 and stick out on both sides of
 * the hair, whose radius is 11.
 */
const buns = (color: string) =>
  html`<g fill="${color}"><circle cx="-12" cy="13" r="5"/><circle cx="12" cy="13" r="5"/></g>`;

/**
 * The place in this list decides who gets which look. An entry put in or taken out gives many
 * numbers another look.
 */
const LOOKS: readonly Look[] = [
  { skin: '#8B4A2B', clothes: '#F08A6E', hair: '#1A1430', detail: ring('#F7B733') },
  {
    skin: '#E3B188',
    clothes: '#8FA6E8',
    hair: '#1A1430',
    detail: html`<circle cx="-8" cy="16" r="4.6" fill="#FFF6E3"/><circle cx="-8" cy="16" r="1.8" fill="#F7B733"/>`,
  },
  {
    skin: '#C88B5A',
    clothes: '#D2341F',
    hair: '#2F9468',
    detail: html`<circle cy="11" r="2.2" fill="#F7B733"/>`,
  },
  { skin: '#E3B188', clothes: '#4FB286', hair: '#B8442A', detail: buns('#B8442A') },
  {
    skin: '#C88B5A',
    clothes: '#5B8DEF',
    hair: '#4A2A18',
    detail: html`${ring('#FFF6E3')}<g fill="#D2341F"><rect x="-15" y="6" width="6" height="9" rx="2.5"/><rect x="9" y="6" width="6" height="9" rx="2.5"/></g>`,
  },
  { skin: '#8B4A2B', clothes: '#D2341F', hair: '#FFF6E3', detail: buns('#17204A') },
  {
    skin: '#C88B5A',
    clothes: '#EBDDB8',
    hair: '#5B8DEF',
    detail: html`<path d="M-10 6Q0 -2 10 6Z" fill="#3E6ECB"/>`,
  },
  {
    skin: '#5A3322',
    clothes: '#C4583A',
    hair: '#E3E6F2',
    detail: html`<path d="M0 2V20" stroke="#BBC7EC" stroke-width="1.6"/>`,
  },
];

/**
 * The hands are painted after the sleeves, so they cover the round ends of the strokes.
 */
const arms = (clothes: string, hands: string) =>
  html`<path d="M-15 8C-19 -2 -13 -9 -7 -11M15 8C19 -2 13 -9 7 -11" fill="none" stroke="${clothes}" stroke-width="10" stroke-linecap="round"/>
<g fill="${hands}"><circle cx="-7" cy="-12" r="4.3"/><circle cx="7" cy="-12" r="4.3"/></g>`;

const body = (clothes: string) => html`<ellipse cy="9" rx="20.5" ry="11.5" fill="${clothes}"/>`;

/** Somebody at the table seen from above, who looks up the page. */
export function figure(number: number): Markup {
  // With eight looks, 9 gives 9 % 8 = 1, the second one. A negative number or a fraction finds no
  // entry, and taking it apart throws. In the drawing, later shapes cover earlier ones: the hair
  // sits 3.5 lower than the head and leaves a strip of skin at the top, which is the face.
  const { skin, clothes, hair, detail } = LOOKS[number % LOOKS.length]!;
  return html`${body(clothes)}${arms(clothes, skin)}<circle cy="7" r="10.6" fill="${skin}"/><circle cy="10.5" r="11" fill="${hair}"/>${detail}`;
}

/**
 * Shares body and arms with the people, so it fits the same seat, but takes nothing from the list
 * of looks.
 */
export const robotFigure = (): Markup =>
  html`${body('#2F9A7E')}${arms('#2F9A7E', '#E4C386')}<rect x="-11" y="0" width="22" height="21" rx="5" fill="#E4C386"/><rect x="-7.5" y="3" width="15" height="5.5" rx="2.7" fill="#1A1430"/><path d="m0 12 1.4 2.6 2.9.5-2 2.1.4 3L0 19l-2.7 1.2.4-3-2-2.1 2.9-.5Z" fill="#F7B733"/>`;

/** The cards of somebody who is playing. */
export const heldCards = (): Markup =>
  html`<g fill="#FFF8E8" stroke="#D8C59B" stroke-width=".8"><rect x="-10" y="-27" width="9" height="13" rx="1.5" transform="rotate(-9 -5 -14)"/><rect x="1" y="-27" width="9" height="13" rx="1.5" transform="rotate(9 5 -14)"/><rect x="-4.5" y="-28" width="9" height="13" rx="1.5"/></g>`;

/**
 * Open towards the table at y -8, with its back at y 30. It has the same origin as the figures and
 * is larger than their bodies, so it has to be painted before whoever sits on it.
 */
export const chair = (): Markup =>
  html`<path d="M-25 -8H25V14Q25 30 8 30H-8Q-25 30 -25 14Z" fill="#0F4A3A"/><path d="M-18.5 -8H18.5V11Q18.5 23 5 23H-5Q-18.5 23 -18.5 11Z" fill="#1B6E57"/>`;

/** Lies on the chair that is kept for somebody, turned so that its tick can be read. */
export const reservedCard = (turn: number): Markup =>
  html`<g transform="translate(0 11) rotate(${turn.toFixed(1)})"><rect x="-9" y="-12" width="18" height="24" rx="2.5" fill="#FFF8E8"/><path d="M-4.8 .4-1.4 3.8 5-3.4" fill="none" stroke="#1F7D55" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round"/></g>`;

/** Stands beside the table. */
export const plant = (): Markup =>
  html`<svg class="table-plant" viewBox="0 0 46 62" aria-hidden="true"><g fill="#2F9468"><path d="M22 37Q0 34 0 12 17 15 22 37Z"/><path d="M24 37Q46 34 46 12 29 15 24 37Z"/></g><path d="M23 37Q10 18 23 0 36 18 23 37Z" fill="#4FB286"/><path d="M8 40H38L34 62H12Z" fill="#B5532E"/><rect x="5" y="35" width="36" height="7" fill="#CE6540"/><path d="m12 51 4-3.5 4 3.5 4-3.5 4 3.5 4-3.5" fill="none" stroke="#FFF6E3" stroke-width="2"/></svg>`;
