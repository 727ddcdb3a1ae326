// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  applyAction,
  type Card,
  chooseBotAction,
  createGame,
  type GameEvent,
  type GameView,
  viewFor,
} from '../../../shared/game';
import { on } from '../../core/events';
import { found } from '../../core/fixtures';
import { installHub } from '../../core/hub';
import { connectSound, type SoundSystem } from '../../core/sound';
import { state } from '../../core/state';
import { spaced } from '../../core/typography';
import { cardImage } from '../../kit/cards';
import { element } from '../../kit/fill';
import * as flights from './animate';

// Nothing is drawn behind the tests' back: each drawing is an explicit call of draw.
installHub({ render() {} });

/** Runs on the test's clock; the page's own animations can't be simulated. */
class Animation {
  playState: AnimationPlayState = 'running';
  ready = Promise.resolve();
  finished: Promise<void>;
  private end!: { resolve: () => void; reject: (reason: Error) => void };
  private timer?: ReturnType<typeof setTimeout>;
  private startedAt = 0;
  /**
   * What is left to run, in milliseconds. An animation of 500 ms that is paused after 200 keeps
   * 300, and play starts a new timer for just those.
   */
  constructor(private left: number) {
    this.finished = new Promise((resolve, reject) => {
      this.end = { resolve, reject };
    });
    // Keeps a cancelled animation that nobody waits for from failing the test run as an unhandled
    // rejection. Whoever awaits finished still gets the error.
    this.finished.catch(() => {});
    this.play();
  }
  play() {
    this.playState = 'running';
    this.startedAt = Date.now();
    this.timer = setTimeout(() => {
      this.playState = 'finished';
      this.end.resolve();
    }, this.left);
  }
  pause() {
    this.playState = 'paused';
    clearTimeout(this.timer);
    this.left -= Date.now() - this.startedAt;
  }
  cancel() {
    clearTimeout(this.timer);
    this.playState = 'idle';
    // Has no effect on an animation that has already finished, as its promise is settled.
    this.end.reject(new Error('cancelled'));
  }
}

const animations = new Map<Element, Animation[]>();
Object.assign(Element.prototype, {
  animate(this: Element, _frames: unknown, { duration }: { duration: number }) {
    const animation = new Animation(duration);
    // Added to the earlier ones rather than replacing them, so one element can have several
    // animations.
    animations.set(this, [...(animations.get(this) ?? []), animation]);
    return animation;
  },
  getAnimations(this: Element) {
    // Answers for the element and everything inside it, whatever options are passed.
    return [...animations].flatMap(([element, own]) => (this.contains(element) ? own : []));
  },
});

let start: number;
/** What flew, was heard or announced, with its time since the last `draw`. */
let log: string[];
/**
 * The text of the progress label at each start of a flight, or an empty string where there is
 * none.
 */
let progress: string[];
/** To ten milliseconds: a timer without a delay takes one here. */
const now = () => Math.round((Date.now() - start) / 10) * 10;
const note = (text: string) => log.push(`${now()} ${text}`);
const shown = (selector: string) => document.querySelector(selector)?.textContent;
/**
 * The ids of hand cards whose picture is marked as still in flight, in the order of the hand.
 */
const hidden = () =>
  [...document.querySelectorAll<HTMLElement>('[data-card]')]
    .filter((card) => card.querySelector('[data-in-flight]'))
    .map((card) => card.dataset.card);
const counts = () => [...document.querySelectorAll('[data-card-count]')].map((count) => count.textContent);
const isTopHidden = () => document.querySelector('#top-card img')!.hasAttribute('data-in-flight');
/**
 * Cards are compared by the alternative text of their picture, which is what can be read back from
 * the pile.
 */
const nameOf = (card: Card) => element(cardImage(card)).getAttribute('alt');
/** What a player sees on the pile. */
function seenOnPile() {
  // The last stack in the document counts as the uppermost, and its last picture as the card on
  // top. Without a stack it is the table's own top card, unless that one is still in flight; then
  // the result is undefined.
  const stack = [...document.querySelectorAll('.on-pile')].at(-1);
  const own = '#top-card img:not([data-in-flight])';
  return (stack?.querySelector('img:last-child') ?? document.querySelector(own))?.getAttribute('alt');
}
/**
 * The asynchronous form lets promise callbacks run between the timers, which code that awaits an
 * animation depends on.
 */
const wait = (time: number) => vi.advanceTimersByTimeAsync(time);

function deal(cardsPerPlayer = 5) {
  // The fixed seed gives the same cards on every call, so a test may call deal again to get at the
  // first state.
  const players = ['you', 'ana'].map((id) => ({ id, name: id.toUpperCase(), bot: id !== 'you' }));
  return viewFor(createGame({ players, seed: 4, rules: { cardsPerPlayer } }), 'you');
}

/** The table with what happened since `game`. */
function after(game: GameView, events: Partial<GameEvent>[], change: Partial<GameView> = {}): GameView {
  const last = game.events.at(-1)!.id;
  // Ids carry on from the last known event, so these count as news. The id stands last and can't
  // be overridden, while the empty text can.
  const news = events.map((event, index) => ({ text: '', ...event, id: last + 1 + index }) as GameEvent);
  return { ...game, ...change, events: [...game.events, ...news] };
}

/** One drawing of the page, as the shell does it. */
function draw(game: GameView): number {
  start = Date.now();
  log = [];
  progress = [];
  flights.syncCardMotion();
  // The frame is captured while the old table is still in the page; the next statement replaces
  // it.
  const before = flights.captureCardFrame();
  document.querySelector('main')!.innerHTML = `
    ${game.players.map(({ id }) => `<span data-player="${id}"><b data-card-count>${game.hand.length}</b></span>`).join('')}
    <button class="bank-pile"><span class="deck-back"></span><small>Banque · ${game.bankCount}</small></button>
    <div id="top-card">${cardImage(game.top)}</div>
    <div class="hand-scroller">${game.hand.map(({ id }) => `<button data-card="${id}"><img></button>`).join('')}</div>`;
  flights.restoreCardLayout(before, game);
  return flights.animateCardFrame(game, before);
}

/** A table on which nothing has flown yet, and which was not dealt just now. */
function settled(): GameView {
  // An event after the deal makes the round count as begun, so this drawing flies nothing.
  // Whatever a test adds with after is then the only news.
  const game = after(deal(), [{ kind: 'skip' }]);
  draw(game);
  return game;
}

connectSound({
  // An exclamation mark stands for a sound that came with an event key, as in 'play!'.
  gameSound: (kind, options) => void note(kind! + (options?.eventKey ? '!' : '')),
  syncAmbience: () => {},
} as SoundSystem);
on('korvane-flight-start', () => progress.push(shown('.motion-counter') ?? ''));
// Only the end of motion is noted, not its beginning.
on('korvane-card-motion', (moving) => moving || note('still'));

let tables = 0;
beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  document.body.innerHTML = '<main></main>';
  const settings = { motion: true, animationSpeed: 'normal' };
  // Every test gets a table id of its own, so that what was remembered about an earlier table does
  // not count for it.
  Object.assign(state, { offlineId: `table ${tables++}`, settings });
  Object.assign(state.page, { route: 'game', mode: 'offline' });
  log = [];
  progress = [];
});
afterEach(() => {
  // Draws without a game while the fake clock is still in place, so that nothing is carried over
  // into real time.
  flights.animateCardFrame(undefined, flights.captureCardFrame());
  vi.useRealTimers();
});

/**
 * The space before the name makes the match exact: 'draw' finds '420 draw', but 'play' does not
 * find '520 play!'. parseFloat then reads the time at the start of the line.
 */
const times = (sound: string) => log.filter((line) => line.endsWith(` ${sound}`)).map(Number.parseFloat);

test('a round is dealt once, card by card, and then its first card is turned up', async () => {
  const game = deal();
  // Ten cards start at 0, 420 and then every 210 ms, the last at 2100. The first card is turned up
  // from 2630 on, and 300 ms later all is done.
  expect(draw(game)).toBe(2930);
  expect([hidden().length, isTopHidden(), document.body.dataset.distributing]).toEqual([5, true, 'true']);
  await wait(1000);
  expect(times('draw')).toEqual([0, 420, 630, 840]);
  expect(progress.at(-1)).toBe(spaced('Distribution · 4 / 10'));
  // After a second only the first card of the hand has landed.
  expect(hidden()).toEqual(game.hand.slice(1).map(({ id }) => id));
  expect(state.table.dealUntil).toBeGreaterThan(Date.now());

  // It also empties the log and sets its clock to zero, so the times below count from 1000 ms into
  // the deal.
  expect(draw(game), 'a second drawing deals nothing').toBe(0);
  expect([hidden().length, isTopHidden(), counts()]).toEqual([4, true, ['1', '1']]);
  await wait(1650);
  // Six of the ten cards were still to start, and 1630 here is 2630 from the beginning of the
  // deal.
  expect([times('draw').length, times('card-slide'), isTopHidden()]).toEqual([6, [1630], true]);
  await wait(555);
  expect([hidden(), isTopHidden(), state.table.dealUntil, state.table.cardMotionPending]).toEqual([
    [],
    false,
    0,
    0,
  ]);
  expect(document.querySelector('.motion-card, .motion-counter')).toBeNull();
  await wait(200);
  expect(document.body.dataset.cardMotion).toBe('false');
});

test('a round that has begun is shown as it is', () => {
  expect(draw(after(deal(), [{ kind: 'skip' }]))).toBe(0);
  expect([hidden(), isTopHidden(), document.body.dataset.cardMotion]).toEqual([[], false, 'false']);
});

test('cards of the hand fly one by one onto the former top card', async () => {
  const game = settled();
  const cards = game.hand.slice(0, 3);
  const effect = { kind: 'attack', amount: 2, attackRank: '7' } as const;
  const play = { kind: 'play', playerId: 'you', cards, effect } as const;
  // The new state is already complete, with the hand three cards shorter and the last of them on
  // top. The flights have to hide that until each card has landed.
  expect(draw(after(game, [play], { hand: game.hand.slice(3), top: cards[2] }))).toBe(1795);
  const pile = () => [...document.querySelectorAll<HTMLImageElement>('.on-pile img')].map(({ alt }) => alt);
  await wait(20);
  // The single card on the pile is the former top card, which covers the new one.
  expect([isTopHidden(), pile().length]).toEqual([true, 1]);
  expect(
    document.querySelectorAll('.sequence-stack:not(.on-pile)'),
    'two wait for their flight',
  ).toHaveLength(2);
  // At 720 ms the first card, which landed at 520, lies on the former top card.
  await wait(700);
  expect(pile().length).toBe(2);
  await wait(1300);
  // Each card lands 520 ms after it sets off. The attack is heard once, after the third landing
  // and not with each card.
  expect(log).toEqual([
    '0 card-slide',
    '520 play!',
    '720 card-slide',
    '1240 play!',
    '1340 card-slide',
    '1860 play!',
    '1900 attack-seven!',
    '1940 still',
  ]);
  expect([isTopHidden(), document.querySelector('.sequence-stack')]).toEqual([false, null]);
});

test('another player’s penalty goes to that player', async () => {
  const game = settled();
  draw(after(game, [{ kind: 'penalty', playerId: 'ana', amount: 4 }]));
  await wait(1500);
  // The label names the player and counts up with each start; the own hand hides nothing, as no
  // card goes there.
  expect(progress).toEqual([1, 2, 3, 4].map((count) => spaced(`Pénalité · ANA · ${count} / 4`)));
  expect([times('draw'), hidden()]).toEqual([[0, 480, 720, 960], []]);
});

test('a card that is drawn after the played ones were shuffled appears when it lands', async () => {
  const game = settled();
  const card = { id: 'drawn', rank: '5', suit: 'clubs' } as const;
  const events = [{ kind: 'recycle' }, { kind: 'draw', playerId: 'you', amount: 1 }] as const;
  draw(after(game, [...events], { hand: [...game.hand, card], bankCount: 31 }));
  await wait(500);
  expect([shown('.bank-pile small'), document.body.dataset.recycling]).toEqual(['Mélange…', 'true']);
  await wait(530);
  // At 1030 ms the shuffling is over and the count is back, but the drawn card is still on its
  // way.
  expect([shown('.bank-pile small'), hidden()]).toEqual(['Banque · 31', ['drawn']]);
  await wait(550);
  expect(hidden()).toEqual([]);
  expect(times('bank-refill')[0]).toBeLessThan(times('draw')[0]!);
});

test('what happens while cards fly waits for its turn, and shows nothing before it', async () => {
  const game = settled();
  const [first, second] = game.hand;
  const play = (card = first!): Partial<GameEvent> => ({ kind: 'play', playerId: 'ana', cards: [card] });
  const next = after(game, [play()], { top: first });
  draw(next);
  const seen = [seenOnPile()];
  await wait(255);
  // Drawn while the first card is in the air, about 265 ms before it lands.
  expect(draw(after(next, [play(second)], { top: second }))).toBe(855);
  for (let time = 0; time < 1000; time += 5) {
    // Looks every 5 ms and keeps only changes, so a short gap or a flash of the wrong card would
    // show up as an extra entry.
    if (seen.at(-1) !== seenOnPile()) seen.push(seenOnPile());
    await wait(5);
  }
  expect(seen.map((name) => name ?? 'nothing')).toEqual([game.top, first!, second!].map(nameOf));
  // Counted from the second drawing: the first card lands at about 525 ms of its own drawing,
  // undelayed by the news, and the second one 550 ms after it.
  expect(times('play!')).toEqual([270, 820]);
});

test('however early others play, the pile shows each card once and in its turn', async () => {
  let game = deal();
  const [first, second, third] = game.hand;
  const play = (card?: Card): Partial<GameEvent> => ({ kind: 'play', playerId: 'ana', cards: [card!] });
  const drawn = { kind: 'draw', playerId: 'ana', amount: 1 } as const;
  // Keyed by the time of the move in milliseconds. The first three come in the middle of the deal,
  // the last one when it is over.
  const moves: Record<number, [Partial<GameEvent>, Card?]> = {
    1000: [play(first), first],
    1020: [drawn],
    1040: [play(second), second],
    3300: [play(third), third],
  };
  draw(game);
  const seen = [seenOnPile()];
  for (let time = 0; time < 8000; time += 20) {
    if (moves[time]) {
      // A draw names no card, so the top stays as it is.
      const [event, top = game.top] = moves[time];
      draw((game = after(game, [event], { top })));
    }
    if (seen.at(-1) !== seenOnPile()) seen.push(seenOnPile());
    await wait(20);
  }
  // Begins with undefined, because nothing lies on the pile during the deal. The first top card
  // comes from a new deal, as game has been replaced by then.
  expect(seen).toEqual([undefined, deal().top, first!, second!, third!].map((card) => card && nameOf(card)));
});

test('a wild card slips under the pile, whose top card stays', async () => {
  const game = settled();
  const card = { id: 'wild', rank: '2', suit: 'clubs' } as const;
  draw(after(game, [{ kind: 'play', playerId: 'ana', cards: [card], underPile: true }]));
  for (let time = 0; time < 700; time += 50) {
    // At no moment may the wild card be seen on top, not even when it lands at 520 ms.
    expect(seenOnPile()).toBe(nameOf(game.top));
    await wait(50);
  }
  expect([times('play!'), document.querySelector('.sequence-stack')]).toEqual([[520], null]);
});

test('turning motion off clears the table at once; events are then only heard', async () => {
  const game = deal();
  draw(game);
  await wait(700);
  // Switched off in the middle of the deal, with cards in the air and the top card hidden.
  found.settings.motion = false;
  const next = after(game, [
    { kind: 'penalty', playerId: 'ana', amount: 2, effect: { kind: 'paid', amount: 2 } },
    { kind: 'draw', playerId: 'ana', amount: 0 },
    { kind: 'play', playerId: 'ana', cards: [game.top] },
  ]);
  expect(draw(next)).toBe(0);
  expect([hidden(), isTopHidden(), document.querySelector('#card-flight-layer, .motion-counter')]).toEqual([
    [],
    false,
    null,
  ]);
  draw(next);
  await wait(5000);
  // The second drawing emptied the log, so this shows that the same events are not heard again.
  expect([log, state.table.cardMotionPending]).toEqual([['0 still', '0 still'], 0]);
});

/** From flight to flight, the first one from the drawing of the table. */
const gaps = (sound: string) => times(sound).map((at, index, all) => at - (all[index - 1] ?? 0));

test.each([10_000, 0])('after a pause of %i ms the deal goes on where it stopped', async (away) => {
  draw(deal());
  // Four cards have started, and the fifth is due at 1050, so 110 ms of its wait are left.
  await wait(940);
  flights.pauseCardMotion();
  // A second pause in a row must change nothing.
  flights.pauseCardMotion();
  await wait(away);
  expect(times('draw')).toHaveLength(4);
  expect(state.table.cardMotionPending).toBeGreaterThan(0);
  flights.resumeCardMotion();
  // The end of the deal moves by exactly the length of the pause.
  expect(state.table.dealUntil).toBe(start + 2930 + away);
  await wait(2400);
  // Takes the pause out again: after 10,000 ms away the fifth card is heard at 11,050, which
  // becomes 1050.
  const undisturbed = times('draw').map((at) => (at > 940 ? at - away : at));
  // Rounding to 30 ms lets a start be a few milliseconds off; the expected times are all multiples
  // of 30.
  const steps = undisturbed.map((at) => Math.round(at / 30) * 30);
  expect(steps).toEqual([0, 420, 630, 840, 1050, 1260, 1470, 1680, 1890, 2100]);
  expect(state.table.cardMotionPending).toBe(0);
});

test('a thread that was held up lets the other cards follow at their usual distance', async () => {
  draw(after(settled(), [{ kind: 'draw', playerId: 'ana', amount: 5 }]));
  await wait(500);
  // Moves the date but not the timers, as if the thread had been blocked for 200 ms.
  vi.setSystemTime(Date.now() + 200);
  await wait(2000);
  // The third card comes 200 ms late, at 440 instead of 240. The ones after it keep their 240 and
  // don't hurry to catch up.
  expect(gaps('draw')).toEqual([0, 480, 440, 240, 240]);
});

test('what happened while the game was away is not played back', () => {
  const game = after(settled(), [{ kind: 'draw', playerId: 'ana', amount: 3 }]);
  flights.skipCardBacklog(game);
  expect(draw(game)).toBe(0);
});

test('a round that began while the game was away can be played at once', () => {
  settled();
  // With a new id the same deal counts as a table not seen before, which would otherwise be dealt
  // card by card.
  state.offlineId = `table ${tables++}`;
  const game = deal();
  expect(flights.isBeingDealt(game)).toBe(true);
  flights.skipCardBacklog(game);
  expect(draw(game)).toBe(0);
  expect(flights.isBeingDealt(game)).toBe(false);
});

test.each([
  ['fast', 513],
  ['normal', 570],
  ['slow', 684],
] as const)('a card that is drawn takes its time: %s', (animationSpeed, duration) => {
  const game = settled();
  found.settings.animationSpeed = animationSpeed;
  // Fast takes 0.9 and slow 1.2 times the normal 570 ms; the comparison allows for rounding in the
  // product.
  expect(draw(after(game, [{ kind: 'draw', playerId: 'ana', amount: 1 }]))).toBeCloseTo(duration);
});

test('after every move of a tournament the table is whole again', async () => {
  const players = ['you', 'ana', 'leo'].map((id) => ({ id, name: id, bot: true }));
  let game = createGame({ players, seed: 11 });
  for (let move = 0; game.phase !== 'tournamentOver'; move++) {
    const { currentPlayerId } = game;
    // Between rounds there is no card to choose, so the next round is asked for instead.
    const next = game.phase === 'roundOver' ? { type: 'nextRound' as const } : undefined;
    game = applyAction(game, currentPlayerId, next ?? chooseBotAction(game, currentPlayerId, 'normal'));
    const view = viewFor(game, 'you');
    draw(view);
    // Online, moves may come faster than cards fly.
    for (let step = 0; step < move % 5; step++) {
      await wait(150);
      // Left out during a deal, when the pile is still empty.
      if (!document.body.dataset.distributing) expect(seenOnPile(), 'a card always lies there').toBeTruthy();
    }
    // Two moves out of three are followed by the next one after at most 600 ms, often with cards
    // still flying. After every third the table gets a minute to come to rest, and nothing of the
    // flights may be left.
    if (move % 3) continue;
    await wait(60_000);
    const left = document.querySelectorAll(
      '[data-in-flight], .motion-card, .sequence-stack, .motion-counter',
    );
    expect([...left].map(({ outerHTML }) => outerHTML)).toEqual([]);
    expect(state.table.cardMotionPending).toBe(0);
    expect(document.body.dataset).toMatchObject({ cardMotion: 'false' });
  }
});
