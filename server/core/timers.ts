/** The time and its alarms; tests bring their own, so that nobody has to wait. */
export interface Timers {
  /** Never goes back. */
  now(): number;
  /** Runs the task once, later; the returned function calls it off. */
  after(ms: number, task: () => void): () => void;
  /** Tells how long something takes, to fractions of a millisecond. */
  stopwatch(): number;
}

/** How much of its pace a clock loses that is ahead: a turn of half a minute then lasts three seconds longer. */
const MAKING_UP = 0.1;

/**
 * The computer's clock may be set back, and every turn, pause and limit would last that much longer. This one goes on,
 * and runs a little slower until both agree again.
 */
export function steadyClock(): () => number {
  let time = Date.now();
  let read = performance.now();
  return () => {
    const date = Date.now();
    const passed = performance.now() - read;
    read += passed;
    const ahead = time + passed - date;
    time = date + Math.max(0, ahead - MAKING_UP * passed);
    return Math.floor(time);
  };
}

export const systemTimers: Timers = {
  now: steadyClock(),
  stopwatch: () => performance.now(),
  after: (ms, task) => {
    const timer = setTimeout(task, ms).unref();
    return () => clearTimeout(timer);
  },
};
