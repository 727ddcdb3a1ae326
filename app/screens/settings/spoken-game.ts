import type { GameView } from '../../../shared/game';
import { html } from '../../kit';
import { element } from '../../kit/fill';

const MOST_EVENTS = 3;

/** Screen readers follow only a region that stays, and the table is drawn anew at every change. */
const region = element(html`<div id="spoken-game" class="visually-hidden" role="status"></div>`);
let told = 0;
let news = '';

/** Tells what has happened since the last drawing, and when it is the player's turn; each thing once. */
export function speakGame(game: GameView | undefined, withEvents: boolean): void {
  if (!region.isConnected) document.body.append(region);
  if (game) follow(game);
  const turn = document.querySelectorAll('.my-hand[data-turn="true"] :is(.hand-title, .threat)');
  const parts = [withEvents && news, ...Array.from(turn, ({ textContent }) => `${textContent.trim()}.`)];
  const text = game ? parts.filter(Boolean).join(' ').replaceAll('..', '.') : '';
  if (region.textContent !== text) region.textContent = text;
}

function follow({ events }: GameView): void {
  const latest = events.at(-1)?.id ?? 0;
  if (latest === told) return;
  const isFollowed = told > 0 && latest > told;
  const fresh = isFollowed ? events.filter(({ id }) => id > told).slice(-MOST_EVENTS) : events.slice(-1);
  news = fresh.map(({ text }) => text).join(' ');
  told = latest;
}
