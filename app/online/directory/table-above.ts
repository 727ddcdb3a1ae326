import { state } from '../../core/state';
import { html, type Markup } from '../../kit';
import { profileAvatar } from '../../people/avatar';
import { chair, figure, heldCards, reservedCard, robotFigure } from './figures';
import './table-above.css';

export interface TableSize {
  width: number;
  height: number;
  rim: number;
}

export const LISTED: TableSize = { width: 296, height: 138, rim: 10 };
export const SEARCH: TableSize = { width: 292, height: 244, rim: 14 };
export const WIDE_SEARCH: TableSize = { width: 560, height: 300, rim: 18 };

export interface Guests {
  places: number;
  people: number;
  bots?: number;
  reserved?: number;
  playing?: boolean;
  /** Chooses the figures, so that a table keeps its people. */
  seed?: string;
  /** The place at the bottom is the player's own, who is drawn by the page. */
  own?: boolean;
}

/** What stands around the table: a chair reaches this far. */
const AROUND = 32;
const CHAIR = 56;

interface Place {
  x: number;
  y: number;
  /** How far the chair is turned, in degrees. */
  turn: number;
}

/** Places at even distances along the edge, from the middle of the near side clockwise. */
function placesAround({ width, height }: TableSize, count: number): Place[] {
  const radius = Math.min(width, height) / 2;
  const half = width / 2 - radius;
  const bend = Math.PI * radius;
  const edge = 4 * half + 2 * bend;
  return Array.from({ length: count }, (_, index) => {
    const way = (index * edge) / count;
    // The far half of the edge is the near one turned about the middle.
    const far = way >= edge / 2;
    const along = far ? way - edge / 2 : way;
    const angle = Math.min(Math.max(0, along - half), bend) / radius;
    const straight = along <= half ? along : half - Math.max(0, along - half - bend);
    const x = -(straight + radius * Math.sin(angle));
    const y = radius * Math.cos(angle);
    const sign = far ? -1 : 1;
    return { x: sign * x, y: sign * y, turn: (angle * 180) / Math.PI + (far ? 180 : 0) };
  });
}

const numberFrom = (text: string) =>
  [...text].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 997, 7);

/** The player's own place, at the near side of the table. */
export const ownSeat = (): Markup =>
  html`<div class="own-seat">${profileAvatar()}<b>${state.profile.name}</b></div>`;

/** A table seen from above with whoever sits there. It shows nothing that the words beside it don't say. */
export function tableAbove(size: TableSize, guests: Guests): Markup {
  const { width, height, rim } = size;
  const { places, people, bots = 0, reserved = 0, playing, seed = '', own } = guests;
  const around = placesAround(size, places);
  const gap = Math.hypot(around[1]!.x - around[0]!.x, around[1]!.y - around[0]!.y);
  const scale = Math.min(1, (gap - 6) / CHAIR);
  const first = numberFrom(seed);
  const at = ({ x, y, turn }: Place, content: Markup, inner = '') =>
    html`<g transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) rotate(${turn.toFixed(1)}) scale(${scale.toFixed(2)})"${inner && html` class="${inner}"`}>${content}</g>`;
  const isTaken = (index: number) => index < people;
  const isKept = (index: number) => !isTaken(index) && index < people + reserved;
  const person = (index: number) => (index >= people - bots ? robotFigure() : figure(first + index));
  const round = (inset: number) =>
    html`x="${inset - width / 2}" y="${inset - height / 2}" width="${width - 2 * inset}" height="${height - 2 * inset}" rx="${Math.min(width, height) / 2 - inset}"`;
  // One gradient for each size: a picture that is not shown lends its own to nobody.
  const walnut = `walnut-${width}-${height}`;
  return html`<svg class="table-above" viewBox="${-width / 2 - AROUND} ${-height / 2 - AROUND} ${width + 2 * AROUND} ${height + 2 * AROUND}" aria-hidden="true">
${around.map((place, index) => (own && index === 0 ? null : at(place, chair())))}
<linearGradient id="${walnut}" x2="0" y2="1"><stop class="walnut-lit"/><stop offset="1" class="walnut-dark"/></linearGradient>
<rect ${round(0)} class="table-edge"/><rect ${round(0)} fill="url(#${walnut})"/>
<rect ${round(rim)} class="table-brass"/><rect ${round(rim + 8)} class="table-stitch"/>
${around.map((place, index) => {
  if (own && index === 0) return null;
  if (isTaken(index)) return at(place, html`${person(index)}${playing && heldCards()}`, 'sitting');
  if (isKept(index)) return at(place, reservedCard(-place.turn));
  // The words lie in the middle, and at the player's own table also in the corners.
  const hasRoom = own ? places !== 3 : Math.abs(place.x) > 40;
  return (
    places <= 4 &&
    hasRoom &&
    at(place, html`<rect class="free-card" x="-10" y="-${rim + 42}" width="20" height="28" rx="4"/>`)
  );
})}</svg>`;
}
