import { CARD_FLIGHT_MS } from '../../../shared/game/timeline';
import type { Card } from '../../../shared/game/types';
import { clamp } from '../../../shared/values';
import { emit } from '../../core/events';
import { gameSound } from '../../core/sound';
import { face, takeAway } from './cards';
import { type Box, middleOf } from './frame';
import { letGo } from './hand';
import { motionLayer } from './layer';
import { motion, pace, publishPending } from './motion';
import { afterwards, later } from './steps';

const EASING = 'cubic-bezier(0.2, 0.65, 0.3, 1)';
const TALL = 1.4;

export interface FlightOptions {
  /** Shown face up; without it a card flies face down. */
  card?: Card;
  duration?: number;
  delay?: number;
  kind?: 'play' | 'draw' | 'shuffle';
  /** Slips under the pile. */
  under?: boolean;
  onStart?: () => void;
  onLand?: () => void;
  /** What the flight waits for after its delay, and for how long it waits then. */
  after?: Promise<unknown>;
  gap?: number;
}

export interface Flight {
  started: Promise<unknown>;
  landed: Promise<unknown>;
}

/** What the launch reports back. */
interface Log {
  start: () => void;
  end: () => void;
}

let flightId = 0;

/** Sends a card from one place to another; a card without a start or an end is there already. */
export function flight(from: Box | undefined, to: Box | undefined, options: FlightOptions = {}): Flight {
  if (!from || !to) return { started: Promise.resolve(), landed: Promise.resolve() };
  const { delay = 0, after, gap = 0 } = options;
  const log = {} as Log;
  const started = new Promise<void>((resolve) => {
    log.start = resolve;
  });
  const landed = new Promise<void>((resolve) => {
    log.end = () => {
      if (!motion.pending.delete(landed)) return;
      publishPending();
      log.start();
      resolve();
    };
  });
  motion.pending.add(landed);
  publishPending();
  const leave = () => launch(from, to, options, log);
  later(() => (after ? afterwards(after, () => later(leave, gap)) : leave()), delay);
  return { started, landed };
}

function launch(from: Box, to: Box, options: FlightOptions, log: Log): void {
  const { card: shown, kind = 'play', under, onStart, onLand } = options;
  const duration = options.duration ?? CARD_FLIGHT_MS * pace();
  const id = ++flightId;
  const report = { id, kind, duration };
  const width = clamp(to.width || from.width || 40, 25, 76);
  const card = document.createElement('div');
  card.className = 'motion-card';
  card.dataset.flight = kind;
  card.append(face(shown));
  const start = middleOf(from);
  Object.assign(card.style, {
    left: `${start.x - width / 2}px`,
    top: `${start.y - (TALL * width) / 2}px`,
    width: `${width}px`,
    height: `${TALL * width}px`,
    zIndex: under ? 80 : 82,
  });
  if (shown) letGo(shown.id);
  motionLayer().append(card);
  motion.onScreen.add(card);

  const animation = fly(card, from, to, duration, shown ? 3 : 0);
  const begin = () => {
    if (!card.isConnected) return;
    onStart?.();
    emit('korvane-flight-start', report);
    log.start();
    const pan = (start.x / innerWidth - 0.5) * 1.2;
    gameSound(kind === 'draw' ? 'draw' : 'card-slide', { pan });
  };
  const land = () => {
    takeAway(card);
    onLand?.();
    emit('korvane-flight-end', report);
    log.end();
  };
  const drop = () => {
    takeAway(card);
    log.end();
  };
  animation.ready.then(() => later(begin, 0), log.start);
  animation.finished.then(land, drop);
}

/** The largest card that fits into a place: a seat takes a small one, a card its own size. */
const cardWidthIn = ({ width, height }: Box) => Math.min(width, height / TALL);

/** A slight arc, quick at first, with the turn of a hand that lays the card down. */
function fly(card: HTMLElement, from: Box, to: Box, duration: number, tilt: number): Animation {
  const [start, end] = [middleOf(from), middleOf(to)];
  const [dx, dy] = [end.x - start.x, end.y - start.y];
  const arc = Math.min(36, 0.09 * Math.hypot(dx, dy));
  const width = Number.parseFloat(card.style.width);
  const size = clamp((from.width || width) / width, 0.55, 1.3);
  const timing = { duration, easing: EASING, fill: 'forwards' } as const;

  // The box of a flight keeps within fixed sizes; the card in it leaves and arrives as large as it lies there.
  const picture = card.firstElementChild as HTMLElement;
  const landing = cardWidthIn(to) / width;
  const leaving = cardWidthIn(from) / (width * size);
  picture.animate([{ transform: `scale(${leaving})` }, { transform: `scale(${landing})` }], timing);
  return card.animate(
    [
      { transform: `translate(0px, 0px) rotate(-6deg) scale(${size})` },
      {
        offset: 0.48,
        transform: `translate(${0.48 * dx}px, ${0.48 * dy - arc}px) rotate(-1deg) scale(${(size + 1) / 2})`,
      },
      { transform: `translate(${dx}px, ${dy}px) rotate(${tilt}deg) scale(1)` },
    ],
    timing,
  );
}
