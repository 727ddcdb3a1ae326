// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { state } from '../../app/core/state';
import { cardImage } from '../../app/kit/cards';
import { createGame, type GameEvent, type GameView, viewFor } from '../../shared/game';
import { animateCardFrame, captureCardFrame } from './animate';

/** When the cards leave that have been sent since the last drawing. */
let delays: number[] = [];
// Replaces the browser's animation with a record of delays. Elements count only if their whole
// class name is 'motion-card', and a missing delay counts as 0. The returned `finished` never
// settles, so whatever the tests see ending has to be ended by a timer.
Element.prototype.animate = function (this: Element, _, timing) {
  if (this.className === 'motion-card') delays.push((timing as KeyframeAnimationOptions).delay ?? 0);
  return { finished: new Promise(() => {}) } as unknown as Animation;
};

function draw(game: GameView): number | undefined {
  delays = [];
  // Must be captured before `innerHTML` is replaced, because the old cards and their places are
  // gone afterwards.
  const before = captureCardFrame();
  document.querySelector('main')!.innerHTML = `
    ${game.players.map(({ id }) => `<span data-player="${id}"></span>`).join('')}
    <button class="bank-pile"><span class="deck-back"></span></button><div id="top-card">${cardImage(game.top)}</div>
    <div class="hand-scroller">${game.hand.map(({ id }) => `<button data-card="${id}"><img></button>`).join('')}</div>`;
  return animateCardFrame(game, before);
}

const players = ['you', 'ana', 'noe'].map((id) => ({ id, name: id, bot: id !== 'you' }));
/**
 * The fixed seed deals the same cards in each run, and the view is that of 'you', whose hand the
 * tests borrow cards from.
 */
const dealt = viewFor(createGame({ players, seed: 4, rules: { cardsPerPlayer: 5 } }), 'you');
/** The table with what happened since `game`. */
function after(game: GameView, events: Partial<GameEvent>[], change: Partial<GameView> = {}): GameView {
  const last = game.events.at(-1)!.id;
  // The id comes after the spread, so it overrides any id given by a test: if the last event has
  // id 7, two new ones get 8 and 9. An event's own text, however, replaces the empty one.
  const news = events.map((event, index) => ({ text: '', ...event, id: last + 1 + index }) as GameEvent);
  return { ...game, ...change, events: [...game.events, ...news] };
}
const [a, b, c, d, e] = dealt.hand;

let tables = 0;
beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<main></main>';
  const settings = { ...state.settings, motion: true };
  // Gives each test a table id not used before in these tests, so that none begins with a table
  // that an earlier one has drawn.
  Object.assign(state, { offlineId: `table ${tables++}`, settings });
  Object.assign(state.page, { route: 'game', mode: 'offline' });
});

test('a round is dealt once, and not when the table is found in the middle of it', () => {
  expect(draw(dealt)).toBeUndefined();
  // Three players and a hand of five make 2 × (3 + 5) = 16, exactly the limit of 16 in the next
  // line.
  const places = 2 * (dealt.players.length + dealt.hand.length);
  expect(delays).toHaveLength(Math.min(16, places));
  expect(draw(dealt)).toBe(0);
  expect(delays).toEqual([]);

  state.offlineId = 'another table';
  // The added event puts this unfamiliar table in the middle of a round, which is why no card is
  // dealt.
  draw(after(dealt, [{ kind: 'skip' }]));
  expect(delays).toEqual([]);
});

test.each<[string, Partial<GameEvent>[], length: number, delays: number[]]>([
  [
    'two others draw',
    [
      { kind: 'draw', playerId: 'ana' },
      { kind: 'penalty', playerId: 'noe', amount: 4 },
    ],
    650,
    [0, 0],
  ],
  [
    'two and three cards are played',
    [
      { kind: 'play', playerId: 'ana', cards: [a!, b!] },
      { kind: 'play', playerId: 'noe', cards: [c!, d!, e!] },
    ],
    1310,
    [0, 440, 0, 440, 880],
  ],
  [
    'a card slips under the pile',
    [{ kind: 'play', playerId: 'ana', cards: [a!], underPile: true }],
    850,
    [0],
  ],
])('%s', (_, events, length, expected) => {
  // Starting after a skip keeps the deal out of the measurement. The first drawing sets the point
  // from which the second finds the case's events new.
  const start = after(dealt, [{ kind: 'skip' }]);
  draw(start);
  expect(draw(after(start, events))).toBe(length);
  // Two players' moves start together, each with its own spacing: two cards leave at 0 and 440,
  // three at 0, 440 and 880. The whole lasts 1310, which is 430 beyond the last start.
  expect(delays).toEqual(expected);
  // The length of 850 doubles as the mark of the case with `underPile`; a new row of that length
  // would have to expect a cover as well.
  expect(document.querySelectorAll('.under-pile-cover')).toHaveLength(length === 850 ? 1 : 0);
});

test('own cards come after the play of the same moment, which covers the new top card while it lasts', async () => {
  // The hand starts with one card, so that the two others count as newly drawn in the next view.
  const start = after(dealt, [{ kind: 'skip' }], { hand: [a!] });
  draw(start);
  const events: Partial<GameEvent>[] = [
    { kind: 'play', playerId: 'ana', cards: [d!] },
    { kind: 'penalty', playerId: 'you', amount: 2 },
  ];
  expect(draw(after(start, events, { hand: [a!, b!, c!], top: d! }))).toBe(650);
  // Ana's card leaves at once; the two penalty cards follow at 420 and 510, 90 apart.
  expect(delays).toEqual([0, 420, 510]);
  const isTopHidden = () => document.querySelector('#top-card img')!.hasAttribute('data-in-flight');
  expect(isTopHidden()).toBe(true);
  // After 500 of the 650 the cover is already gone. The asynchronous form also lets promise
  // callbacks run between timers.
  await vi.advanceTimersByTimeAsync(500);
  expect([isTopHidden(), document.querySelector('.sequence-stack')]).toEqual([false, null]);
});
