/** The time and its alarms; tests bring their own, so that nobody has to wait. */
export interface Timers {
  /** Never goes back. */
  now(): number;
  /** Runs the task once, later; the returned function calls it off. */
  after(ms: number, task: () => void): () => void;
  /** How long the program has worked so far, to fractions of a millisecond. */
  worked(): number;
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

/** To ask for the processor's time takes some microseconds; within this time nothing else has held the program up. */
const MOMENT = 1;

/** Stands still while the program waits for something, or the machine does something else. */
function workClock(): () => number {
  const processorTime = () => {
    const { user, system } = process.cpuUsage();
    return (user + system) / 1000;
  };
  let worked = 0;
  let read = performance.now();
  let used = processorTime();
  return () => {
    const now = performance.now();
    if (now - read < MOMENT) return worked + now - read;
    const all = processorTime();
    // Other threads may have worked at the same time.
    worked += Math.min(now - read, all - used);
    read = now;
    used = all;
    return worked;
  };
}

export const systemTimers: Timers = {
  now: steadyClock(),
  worked: workClock(),
  after: (ms, task) => {
    const timer = setTimeout(task, ms).unref();
    return () => clearTimeout(timer);
  },
};
