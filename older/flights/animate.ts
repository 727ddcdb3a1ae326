/*
 * Compares the game with what was last drawn and sends cards across the table for the difference.
 * `animateCardFrame` keeps a snapshot in `previous`; a new round key goes to `openRound`, which
 * deals, and an unchanged key goes to `playBack`, which turns the newer events into flights.
 * Positions come from two frames, `before` from the caller and one measured during the call, so
 * the table has to be redrawn already when it is called. `topUntil` outlives a single call,
 * because a redraw can come while cards are still landing on the pile.
 */
import { roundKey } from '../../app/core/game-view';
import { currentIdentity } from '../../app/core/server';
import { gameSound } from '../../app/core/sound';
import { state } from '../../app/core/state';
import { wantsMotion } from '../../app/table/calls/place';
import { face, hide, show } from '../../app/table/flights/cards';
import { type Box, type CardFrame, captureCardFrame, topPicture } from '../../app/table/flights/frame';
import { isFreshRound } from '../../app/table/flights/pace';
import type { Card, GameEvent, GameView } from '../../shared/game/types';
import { clearTable, fly, later, put, takeAway } from './fly';
import '../../app/table/flights/animate.css';

export { captureCardFrame };

// The first flights of the cards: every move starts at once and takes its fixed time.

const PLAY = 430;
const PLAY_UNDER = 850;
const BETWEEN_CARDS = 440;
const DRAW = 650;
const BETWEEN_DRAWN = 90;
const MOST_DRAWN = 6;
const DEAL = 500;
const BETWEEN_DEALT = 65;
const MOST_DEALT = 16;
const COVER = 900;

interface Seen {
  key: string;
  event: number;
  hand: ReadonlySet<string>;
  top: Card;
}

/**
 * Undefined until the table is first drawn and again after it is left, so the next drawing counts
 * as a new round.
 */
let previous: Seen | undefined;
/** The played cards cover the new top card until then. */
let topUntil = 0;
/**
 * Keys of the rounds already dealt. Leaving the table does not empty it, so coming back does not
 * deal the same round again.
 */
const dealt = new Set<string>();

function clear(): void {
  clearTable();
  // `clearTable` cancels the timer that would show the top card again; a leftover time here would
  // hide the card at the next drawing with nothing to bring it back.
  topUntil = 0;
}

/** Shows what happened since the last drawing of the table; says how many milliseconds that takes. */
export function animateCardFrame(game: GameView | undefined, before: CardFrame): number | undefined {
  if (!game || state.page.route !== 'game') {
    clear();
    previous = undefined;
    return undefined;
  }
  const old = previous;
  // Replaced before the check for motion, so events that pass while motion is off are not played
  // back once it is on.
  previous = {
    key: roundKey(game),
    event: game.events.at(-1)?.id ?? 0,
    hand: new Set(game.hand.map(({ id }) => id)),
    top: game.top,
  };
  if (!wantsMotion()) return undefined;
  if (old?.key !== previous.key) {
    openRound(game, previous.key);
    return undefined;
  }
  const length = playBack(game, old, before);
  state.table.motionUntil = Date.now() + length;
  return length;
}

function openRound(game: GameView, key: string): void {
  clear();
  if (!isFreshRound(game) || dealt.has(key)) return;
  dealt.add(key);
  const { bank, players, cards, hand } = captureCardFrame();
  const places = [...players.values(), ...cards.values()];
  // Two cards for each place or as many as the hand holds, whichever is more, up to 16. With 9
  // places and 6 cards in hand, 18 becomes 16, and the last card starts after 15 * 65 = 975 ms.
  // Without places the index is NaN, and the cards go to the hand.
  const count = Math.min(MOST_DEALT, Math.max(game.hand.length, 2 * places.length));
  for (let index = 0; index < count; index++)
    fly(bank, places[index % places.length] ?? hand, { delay: index * BETWEEN_DEALT, duration: DEAL });
  document
    .querySelector('.hand-scroller')
    ?.animate([{ opacity: 0.15 }, { opacity: 1 }], { duration: 1200, easing: 'ease-out' });
}

interface Table {
  old: Seen;
  before: CardFrame;
  now: CardFrame;
}

function playBack(game: GameView, old: Seen, before: CardFrame): number {
  const events = game.events.filter(({ id }) => id > old.event);
  const table = { old, before, now: captureCardFrame() };
  const added = game.hand.map(({ id }) => id).filter((id) => !old.hand.has(id));
  const isPlayed = events.some(({ kind }) => kind === 'play');
  // A redraw during an earlier play may have brought the top card back into view, so it is hidden
  // again.
  if (Date.now() < topUntil) hide(topPicture());
  const lengths = events.map((event) => {
    if (event.kind === 'play') return play(event, table);
    if (event.kind !== 'draw' && event.kind !== 'penalty') return 0;
    draw(event, table, added, isPlayed ? 420 : 0);
    return DRAW;
  });
  if (events.some(({ underPile }) => underPile)) coverPile(game.top, table.now.top);
  // Flights overlap, so the longest counts and not the sum. The 0 covers a call without new
  // events, and the -10 ms that `play` gives for an empty list of cards.
  return Math.max(0, ...lengths);
}

const seatOf = ({ before, now }: Table, id = '') => before.players.get(id) ?? now.players.get(id) ?? now.top;

function play({ cards = [], playerId, underPile: under }: GameEvent, table: Table): number {
  const { old, before, now } = table;
  const duration = under ? PLAY_UNDER : PLAY;
  // Three cards onto the pile take 2 * 440 + 430 = 1310 ms.
  const length = (cards.length - 1) * BETWEEN_CARDS + duration;
  const stack = !under && cards.length && now.top ? layStack(old.top, now.top, length) : undefined;
  for (const [index, card] of cards.entries()) {
    const delay = index * BETWEEN_CARDS;
    fly(before.cards.get(card.id) ?? seatOf(table, playerId), now.top, { card, delay, duration, under });
    if (!stack) continue;
    // The picture joins the stack 30 ms before its flight is due to end, so the pile has it before
    // the flying card is taken away.
    later(
      () => {
        if (index) gameSound('play');
        const picture = face(card);
        picture.style.transform = `translate(${(index % 3) - 1}px, ${index % 2}px) rotate(${index % 2 ? 1 : -1}deg)`;
        stack.append(picture);
      },
      delay + duration - 30,
    );
  }
  return length;
}

/** Keeps the former top card on show while others land on it. */
function layStack(former: Card, place: Box, length: number): HTMLElement {
  const stack = document.createElement('div');
  stack.className = 'sequence-stack on-pile';
  stack.append(face(former));
  put(stack, place);
  hide(topPicture());
  // The last card joins the stack at `length - 30` and the stack goes at `length + 60`, which
  // leaves it 90 ms at rest. The maximum keeps a shorter play from uncovering the pile under a
  // longer one.
  topUntil = Math.max(topUntil, Date.now() + length + 60);
  later(() => {
    takeAway(stack);
    // A longer play of the same moment still covers it.
    if (Date.now() >= topUntil) show(topPicture());
  }, length + 60);
  return stack;
}

/** Own cards go from `added` to their places in the hand; of the others' it is only seen who draws. */
function draw({ playerId }: GameEvent, table: Table, added: string[], delay: number): void {
  const { before, now } = table;
  const bank = before.bank ?? now.bank;
  if (playerId !== currentIdentity()) {
    fly(bank, seatOf(table, playerId), { duration: DRAW });
    return;
  }
  // `splice` takes the ids out of the list that the events share, so a second own draw gets the
  // rest: of 8 new cards, 6 fly for the first event and 2 for the next.
  for (const [index, id] of added.splice(0, MOST_DRAWN).entries())
    fly(bank, now.cards.get(id) ?? now.hand, { delay: delay + index * BETWEEN_DRAWN, duration: DRAW });
}

/** The top card stays above the one that slips under it, and rises a little to let it in. */
function coverPile(top: Card, place: Box | undefined): void {
  if (!place) return;
  const cover = document.createElement('div');
  cover.className = 'sequence-stack on-pile under-pile-cover';
  cover.append(face(top));
  put(cover, place);
  cover.animate([{ translate: '0' }, { offset: 0.45, translate: '0 -8px' }, { translate: '0' }], PLAY_UNDER);
  later(() => takeAway(cover), COVER);
}
