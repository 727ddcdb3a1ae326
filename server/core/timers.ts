/** The time and its alarms; tests bring their own, so that nobody has to wait. */
export interface Timers {
  /** Never goes back. */
  now(): number;
  /** Runs the task once, later; the returned function calls it off. */
  after(ms: number, task: () => void): () => void;
}

/** How fast a clock runs that is ahead: a turn of half a minute then lasts three seconds longer. */
const SLOWLY = 0.9;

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
    time = Math.max(date, time + (time > date ? SLOWLY : 1) * passed);
    return Math.floor(time);
  };
}

export const systemTimers: Timers = {
  now: steadyClock(),
  after: (ms, task) => {
    const timer = setTimeout(task, ms).unref();
    return () => clearTimeout(timer);
  },
};
