import { state } from '../../core/state';
import { announceMotion, motion } from './motion';

/** A thread held up for longer than this pushes everything else back, or the late cards would leave in a burst. */
const TOLERANCE = 45;

interface Step {
  run: () => void;
  due: number;
  timer?: ReturnType<typeof setTimeout>;
}

const steps = new Set<Step>();
let suspendedAt = 0;

/** Every delayed step of the flights goes through here, so that all of them can be held, moved and forgotten. */
export function later(run: () => void, delay: number): void {
  const step = { run, due: Date.now() + Math.max(0, delay) };
  steps.add(step);
  arm(step);
}

/** Goes on after a promise, unless the table was cleared in the meantime. */
export function afterwards(promise: Promise<unknown>, run: () => void): void {
  const { epoch } = motion;
  void promise.then(() => {
    if (epoch === motion.epoch) run();
  });
}

function arm(step: Step): void {
  if (!suspendedAt) step.timer = setTimeout(fire, Math.max(0, step.due - Date.now()), step);
}

function fire(step: Step): void {
  steps.delete(step);
  const start = Date.now();
  pushBackIfLate(start - step.due);
  step.run();
  pushBackIfLate(Date.now() - start);
}

function pushBackIfLate(time: number): void {
  if (time > TOLERANCE) shiftTimeline(time);
}

function shiftTimeline(time: number): void {
  for (const step of steps) {
    clearTimeout(step.timer);
    step.due += time;
    arm(step);
  }
  if (state.table.motionUntil) state.table.motionUntil += time;
  if (state.table.dealUntil) state.table.dealUntil += time;
  if (motion.topUntil) motion.topUntil += time;
}

export function forgetSteps(): void {
  for (const { timer } of steps) clearTimeout(timer);
  steps.clear();
}

const animations = (playState: AnimationPlayState) =>
  [...motion.onScreen]
    .flatMap((element) => element.getAnimations({ subtree: true }))
    .filter((animation) => animation.playState === playState);

export function pauseCardMotion(): void {
  if (suspendedAt) return;
  suspendedAt = Date.now();
  for (const { timer } of steps) clearTimeout(timer);
  for (const animation of animations('running')) animation.pause();
}

export function resumeCardMotion(): void {
  if (!suspendedAt) return;
  const away = Date.now() - suspendedAt;
  suspendedAt = 0;
  shiftTimeline(away);
  for (const animation of animations('paused')) animation.play();
}

/** Plans motion until then. Its end is announced once that time is over and every card has landed. */
export function motionBudget(until: number): void {
  state.table.motionUntil = until;
  const wait = until - Date.now();
  announceMotion(wait > 0);
  later(testEnd, wait + 10);
}

function testEnd(): void {
  const now = Date.now();
  const until = state.table.motionUntil ?? 0;
  if (motion.pending.size) {
    state.table.motionUntil = Math.max(until, now + 80);
    if (state.table.dealUntil) state.table.dealUntil = state.table.motionUntil;
    later(testEnd, 50);
  } else if (now >= until - 5) announceMotion(false);
  else later(testEnd, until - now + 5);
}
