import { type Card, cardLabel, type GameView } from '../../../shared/game';
import { currentIdentity } from '../../core/server';
import { html } from '../../kit';
import { element } from '../../kit/fill';

const MOST_EVENTS = 3;

/** Screen readers follow only a region that stays, and the table is drawn anew at every change. */
const region = element(html`<div id="spoken-game" class="visually-hidden" role="status"></div>`);
let told = 0;
let news = '';
/** What the player has drawn since the last event: nobody else is told. */
let drawn = '';
let held: readonly Card[] = [];

/** Tells what has happened since the last drawing, and when it is the player's turn; each thing once. */
export function speakGame(game: GameView | undefined, withEvents: boolean): void {
  if (!region.isConnected) document.body.append(region);
  // The large calls say the same.
  document.getElementById('celebration-root')?.setAttribute('aria-hidden', String(withEvents));
  if (game) follow(game);
  const text = game ? [withEvents && news, drawn, turnOf(game)].filter(Boolean).join(' ') : '';
  if (region.textContent !== text) region.textContent = text;
}

/** Whoever has just drawn knows whose turn it is. */
function turnOf({ drawnCardId, top }: GameView): string {
  const [title, ...threats] = document.querySelectorAll(
    '.my-hand[data-turn="true"] :is(.hand-title, .threat)',
  );
  if (!title || drawnCardId) return '';
  const parts = [
    title.textContent,
    `${cardLabel(top)} sur la table`,
    ...threats.map((one) => one.textContent),
  ];
  return parts.map((part) => `${part.trim()}.`.replace('..', '.')).join(' ');
}

function follow({ events, hand, drawnCardId }: GameView): void {
  const latest = events.at(-1)?.id ?? 0;
  if (latest === told) return;
  const isFollowed = told > 0 && latest > told;
  const fresh = isFollowed ? events.filter(({ id }) => id > told) : events.slice(-1);
  const isOwnDraw = ({ kind, playerId }: GameView['events'][number]) =>
    playerId === currentIdentity() && (kind === 'draw' || kind === 'penalty');
  const come = hand.filter(({ id }) => !held.some((card) => card.id === id));
  const isTold = isFollowed && fresh.some(isOwnDraw) && come.length > 0;
  drawn = isTold ? `Vous avez pioché ${listed(come)}${choice(come, drawnCardId)}.` : '';
  news = fresh
    .filter((event) => !(isTold && isOwnDraw(event)))
    .slice(-MOST_EVENTS)
    .map(({ text }) => text)
    .join(' ');
  told = latest;
  held = hand;
}

const listed = (cards: readonly Card[]) => new Intl.ListFormat('fr').format(cards.map(cardLabel));

function choice(cards: readonly Card[], drawnCardId: string | null): string {
  const card = cards.find(({ id }) => id === drawnCardId);
  if (!card) return '';
  const it = card.rank === 'Q' ? 'la' : 'le';
  return `\u202f: posez-${it} ou gardez-${it}`;
}
