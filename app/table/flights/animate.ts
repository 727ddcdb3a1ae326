import type { Card, GameEvent, GameView } from '../../../shared/game/types';
import { on } from '../../core/events';
import { roundKey } from '../../core/game-view';
import { hub } from '../../core/hub';
import { gameSound, type SoundKind } from '../../core/sound';
import { state } from '../../core/state';
import { presentCardEffect } from '../calls/effects';
import { wantsMotion } from '../calls/place';
import { hide, showAll } from './cards';
import { countAtSeats, deal } from './deal';
import { type CardFrame, handPicture, restorePlacement } from './frame';
import { closeRanks, conceal, holdPlayed, reveal } from './hand';
import { keepLayer, removeLayer, removeProgress } from './layer';
import { announceMotion, motion, publishPending } from './motion';
import { isFreshRound } from './pace';
import { hideTop, isTopAwaited, keepFormerTop } from './pile';
import { coversTop, playBack } from './run';
import { afterwards, forgetSteps, pauseCardMotion } from './steps';

export { type CardFrame, captureCardFrame } from './frame';
export { pauseCardMotion, resumeCardMotion } from './steps';

/** The table as it was last animated. */
interface Seen {
  key: string;
  event: number;
  hand: ReadonlySet<string>;
  top: Card;
}

let previous: Seen | undefined;
/** Rounds that have been dealt; a round is dealt once, however often its table is opened. */
const dealt = new Set<string>();

const seen = (game: GameView): Seen => ({
  key: roundKey(game),
  event: game.events.at(-1)?.id ?? 0,
  hand: new Set(game.hand.map(({ id }) => id)),
  top: game.top,
});

const newEvents = (game: GameView, old: Seen) => game.events.filter(({ id }) => id > old.event);
const newCards = (game: GameView, old: Seen) =>
  game.hand.map(({ id }) => id).filter((id) => !old.hand.has(id));

function clear(): void {
  motion.epoch++;
  forgetSteps();
  for (const card of motion.onScreen) {
    for (const animation of card.getAnimations({ subtree: true })) animation.cancel();
    card.remove();
  }
  motion.onScreen.clear();
  motion.pending.clear();
  if (motion.received.size) {
    motion.received.clear();
    countAtSeats();
  }
  motion.concealed.clear();
  motion.waiting.clear();
  motion.pendingPlays = 0;
  motion.pendingTop = undefined;
  motion.topUntil = 0;
  motion.lastPlayback = Promise.resolve();
  publishPending();
  state.table.motionUntil = 0;
  state.table.dealUntil = 0;
  delete document.body.dataset.distributing;
  delete document.body.dataset.recycling;
  removeProgress();
  removeLayer();
  showAll();
  announceMotion(false);
}

/** At the start of every drawing of the page: the commands rest until it is known whether cards fly. */
export function syncCardMotion(): void {
  if (!wantsMotion()) clear();
  else if (state.page.route === 'game') announceMotion(true);
}

/** Right after the table was drawn anew: what flies, and what it will change, must look as before. */
export function restoreCardLayout(before: CardFrame, game?: GameView): void {
  restorePlacement(before);
  keepLayer();
  if (motion.received.size) countAtSeats();
  for (const id of motion.concealed) hide(handPicture(id));
  if (!game || !previous || !wantsMotion() || previous.key !== roundKey(game)) return;
  const events = newEvents(game, previous);
  const covers = events.some(coversTop);
  if (before.top && (covers || isTopAwaited())) {
    hideTop();
    if (covers) keepFormerTop(previous.top, before.top);
  }
  holdPlayed(events, before);
  newCards(game, previous).forEach(conceal);
  // The table is still to be placed and the hand to be scrolled back; only then is it known who moved.
  afterwards(new Promise(requestAnimationFrame), () => closeRanks(before));
}

/** Shows what happened since the last time; returns how many milliseconds that will take. */
export function animateCardFrame(game: GameView | undefined, before: CardFrame): number {
  if (!game || state.page.route !== 'game') {
    clear();
    previous = undefined;
    return 0;
  }
  const old = previous;
  previous = seen(game);
  const { key } = previous;
  if (old?.key !== key) return openRound(game, key);

  const events = newEvents(game, old);
  const added = newCards(game, old);
  if (!events.length) {
    added.forEach(reveal);
    if (isTopAwaited()) hideTop();
    if (Date.now() >= (state.table.motionUntil ?? 0)) announceMotion(false);
    return 0;
  }
  if (!wantsMotion()) {
    clear();
    for (const event of events) present(key, event);
    return 0;
  }
  return playBack({ game, key, events, before, top: old.top, added });
}

/** The cards of this round are still to come, or on their way. */
export const isBeingDealt = (game: GameView): boolean =>
  wantsMotion() && isFreshRound(game) && (isYetToOpen(roundKey(game)) || Boolean(state.table.dealUntil));

/** A round that began while nobody looked is on show already, and nothing will deal it any more. */
const isYetToOpen = (key: string) => key !== previous?.key && !dealt.has(key);

function openRound(game: GameView, key: string): number {
  clear();
  if (!wantsMotion() || !isFreshRound(game) || dealt.has(key)) return 0;
  dealt.add(key);
  return deal(game);
}

const SOUNDS: Partial<Record<GameEvent['kind'], [sound: SoundKind, name: string]>> = {
  play: ['play', 'card'],
  draw: ['draw', 'draw'],
  recycle: ['shuffle', 'shuffle'],
};

/** For players who want no motion: an event is heard and named, but nothing flies. */
function present(key: string, event: GameEvent): void {
  const { kind, id, amount } = event;
  const [sound, name] = SOUNDS[kind] ?? [];
  if (sound && !(kind === 'draw' && amount === 0)) gameSound(sound, { eventKey: `${key}:${name}:${id}` });
  if (kind === 'play' || kind === 'penalty') presentCardEffect(key, event);
}

/** What happened on the table while nobody looked is not played back. */
export function skipCardBacklog(game?: GameView): void {
  clear();
  if (game) previous = seen(game);
}

addEventListener('pagehide', pauseCardMotion);
// Flying cards were on their way to where piles and seats are no more.
matchMedia('(orientation: portrait)').addEventListener('change', () => {
  if (state.page.route !== 'game' || !motion.pending.size) return;
  clear();
  hub.render();
});
matchMedia('(prefers-reduced-motion: reduce)').addEventListener('change', ({ matches }) => {
  if (matches) clear();
  hub.render();
});
on('korvane-card-motion', (moving) => {
  document.body.dataset.cardMotion = String(moving);
});
