import type { GameView, Phase } from '../../../shared/game/types';
import { html, nothing } from '../../../shared/markup';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { currentIdentity } from '../../core/server';
import { gameSound } from '../../core/sound';
import { state } from '../../core/state';
import { element, fill } from '../../kit/fill';
import { announcement } from './boxes';
import { animateConfetti } from './confetti';
import { ANNOUNCEMENT_MS, type AnnouncementItem, eventItems, outcomeItem, withoutOldCalls } from './items';
import { hitSeat, placeAbove, placeAtSeat, seatAnchor, spareTopLine, wantsMotion } from './place';
import './announce.css';

export { ANNOUNCEMENT_MS, eventAnnouncementDuration } from './items';

const MOST_WAITING = 30;
const SHORTEST_WAIT = 50;
const CONFETTI_WITHOUT_EVENT = 21;

/** What was last seen of the game on show; everything newer is news. */
interface Memory {
  key: string;
  round: number;
  phase: Phase;
  eventId: number;
}

interface Continuation {
  task: () => void;
  wakeAt: number;
  timer?: ReturnType<typeof setTimeout>;
}

let queue: AnnouncementItem[] = [];
let memory: Memory | undefined;
let showing = false;
let endsAt = 0;
let pausedAt: number | undefined;
let next: Continuation | undefined;
let stopConfetti = () => {};
/** A round has ended that this player neither won nor lost; the sound for that waits behind the last call. */
let isRoundOver = false;
/** Counts the resets, so that the end of an announcement that was swept away does nothing. */
let epoch = 0;

const announcementRoot = () => document.getElementById('celebration-root');

function gameKey() {
  if (state.page.mode !== 'online') return `offline-${state.offlineId}`;
  return `online-${state.online.room?.code}:${state.online.room?.tournamentId ?? 'legacy'}`;
}

const lastEventId = (game: GameView) => game.events.at(-1)?.id ?? 0;

const isHeld = () => document.body.hasAttribute('data-round-presentation-pending');

/** Lets the result of the round appear once its announcements have been seen. */
function closeRound() {
  if (isRoundOver) gameSound('round');
  isRoundOver = false;
  if (!isHeld()) return;
  document.body.removeAttribute('data-round-presentation-pending');
  hub.render();
}

/** Before each render: the result of a round waits behind the announcements that are still to come. */
export function preparePresentation(game?: GameView | null): void {
  if (!game || !memory || state.page.route !== 'game') return;
  if (game.round !== memory.round || game.phase === 'playing') return;
  const { eventId, phase } = memory;
  const isNews = game.phase !== phase || game.events.some(({ id, kind }) => kind === 'zobra' && id > eventId);
  if (isNews) document.body.setAttribute('data-round-presentation-pending', 'true');
}

/** After each render: announces what is new in the game, once its cards have landed in `delay` milliseconds. */
export function presentGame(game?: GameView | null, delay = 0): void {
  if (!game || state.page.route !== 'game') {
    if (memory) resetPresentation();
    return;
  }
  const key = gameKey();
  const { round, phase } = game;
  if (memory?.key !== key || memory.round !== round) {
    resetPresentation();
    memory = { key, round, phase, eventId: lastEventId(game) };
    return;
  }
  const me = currentIdentity();
  const readyAt = Date.now() + Math.max(0, delay);
  queue.push(...eventItems(game, memory.eventId, me, readyAt));
  if (phase !== memory.phase && phase !== 'playing') {
    const outcome = outcomeItem(game, me, readyAt);
    if (outcome) queue.push(outcome);
    else isRoundOver = true;
  }
  queue = withoutOldCalls(queue).slice(-MOST_WAITING);
  memory = { key, round, phase, eventId: lastEventId(game) };
  publishBudget();
  run();
  if (!queue.length && !showing) closeRound();
}

/** Robots, clock and moves wait until the announcements are over. */
function publishBudget() {
  let end = Math.max(Date.now(), showing ? endsAt : 0);
  for (const { kind, readyAt } of queue) end = Math.max(end, readyAt) + ANNOUNCEMENT_MS[kind];
  state.table.presentationUntil = end;
  state.table.presentationPending = showing || queue.length > 0;
  document.body.dataset.announcementPending = String(state.table.presentationPending);
}

function schedule(task: () => void, delay: number) {
  clearTimeout(next?.timer);
  const timer = setTimeout(() => {
    next = undefined;
    task();
  }, delay);
  next = { task, wakeAt: Date.now() + delay, timer };
}

function run() {
  const root = announcementRoot();
  const first = queue[0];
  if (pausedAt !== undefined || showing || !first || !root) return;
  const wait = Math.max(first.readyAt, state.table.motionUntil ?? 0) - Date.now();
  if (state.table.cardMotionPending || wait > 0) return schedule(run, Math.max(SHORTEST_WAIT, wait));
  queue.shift();
  show(first, root);
}

function show(item: AnnouncementItem, root: HTMLElement) {
  const { kind, id, playerId } = item;
  const shownIn = epoch;
  showing = true;
  emit('korvane-announcement-start', { kind, id });
  const { markup, sound } = announcement(item);
  placeOverTable(root);
  fill(root, markup);
  enter(root.firstElementChild!, kind);
  if (root.querySelector('.compact')) showAtSeat(root, kind, playerId);
  if (kind === 'tinka' || kind === 'zobra') playerCall(root, kind, playerId);
  if (kind === 'zobra' && wantsMotion())
    stopConfetti = animateConfetti(root, id ?? CONFETTI_WITHOUT_EVENT, () => pausedAt !== undefined);
  const eventKey = kind === 'duel-restart' ? `${memory?.key}:${memory?.round}:role:${id}` : undefined;
  if (sound) gameSound(sound, { eventKey });
  // The budget of a restarted duel leaves room for the cards that are dealt after it.
  const shownFor = kind === 'duel-restart' ? 700 : ANNOUNCEMENT_MS[kind];
  endsAt = Date.now() + shownFor;
  publishBudget();
  schedule(() => {
    if (shownIn === epoch) end(item, root);
  }, shownFor);
}

/** The middle of the table is not that of the window: a hand, and often a panel, stand beside it. */
function placeOverTable({ style }: HTMLElement) {
  const table = document.querySelector('.table-arena')?.getBoundingClientRect();
  if (!table) return;
  const { top, right, bottom, left, height } = table;
  style.inset = `${top}px ${innerWidth - right}px ${innerHeight - bottom}px ${left}px`;
  style.setProperty('--table-height', `${height}px`);
  style.setProperty('--aside', `${(left + right - innerWidth) / 2}px`);
}

function end({ kind, id }: AnnouncementItem, root: HTMLElement) {
  clearStage(root);
  emit('korvane-announcement-end', { kind, id });
  if (!queue.length) closeRound();
  publishBudget();
  run();
}

function clearStage(root = announcementRoot()) {
  stopConfetti();
  stopConfetti = () => {};
  if (root) fill(root, nothing);
  showing = false;
  endsAt = 0;
}

function enter(box: Element, kind: AnnouncementItem['kind']) {
  const moving = wantsMotion();
  const from = moving ? { opacity: 0.2, transform: 'translateY(12px) scale(.88)' } : { opacity: 0.35 };
  const to = moving ? { opacity: 1, transform: 'none' } : { opacity: 1 };
  const duration = moving ? (kind === 'zobra' ? 430 : 240) : 150;
  box.animate([from, to], { duration, easing: 'cubic-bezier(.16, 1, .3, 1)', fill: 'forwards' });
}

/** What happens to a player is said where that player sits, not over somebody else. */
function showAtSeat(root: HTMLElement, kind: AnnouncementItem['kind'], playerId?: string) {
  placeAtSeat(root.firstElementChild as HTMLElement, playerId);
  const ring = kind === 'penalty' && hitSeat(playerId);
  if (ring) root.append(ring);
}

/** Shows at the seat who called. */
function playerCall(root: HTMLElement, kind: 'tinka' | 'zobra', playerId?: string) {
  const isMine = playerId === currentIdentity();
  const anchor = isMine ? document.querySelector('.hand-title') : seatAnchor(playerId);
  if (!anchor) return;
  const badge = element(
    html`<span class="player-call ${kind}">${kind === 'zobra' ? 'Zobra' : 'Tinka'}</span>`,
  );
  root.append(badge);
  placeAbove(badge, anchor, { rise: 35, side: 48, top: 8, bottom: 45 });
  spareTopLine(badge);
}

export function pausePresentation(): void {
  if (pausedAt !== undefined) return;
  pausedAt = Date.now();
  clearTimeout(next?.timer);
  for (const animation of rootAnimations('running')) animation.pause();
}

export function resumePresentation(): void {
  if (pausedAt === undefined) return;
  const away = Date.now() - pausedAt;
  pausedAt = undefined;
  for (const item of queue) item.readyAt += away;
  if (showing) endsAt += away;
  for (const animation of rootAnimations('paused')) animation.play();
  publishBudget();
  if (next) schedule(next.task, Math.max(0, next.wakeAt + away - Date.now()));
  else run();
}

/** Those in this state only: a finished one would start again. */
const rootAnimations = (playState: AnimationPlayState) =>
  (announcementRoot()?.getAnimations({ subtree: true }) ?? []).filter(
    (animation) => animation.playState === playState,
  );

/** Drops everything that is shown, waits or is remembered; a pause stays a pause. */
export function resetPresentation(): void {
  epoch++;
  clearTimeout(next?.timer);
  next = undefined;
  queue = [];
  memory = undefined;
  isRoundOver = false;
  clearStage();
  state.table.presentationUntil = 0;
  state.table.presentationPending = false;
  document.body.removeAttribute('data-announcement-pending');
  document.body.removeAttribute('data-round-presentation-pending');
}
