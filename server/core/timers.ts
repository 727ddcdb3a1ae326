/** The time and its alarms; tests bring their own, so that nobody has to wait. */
export interface Timers {
  now(): number;
  /** Runs the task once, later; the returned function calls it off. */
  after(ms: number, task: () => void): () => void;
}

export const systemTimers: Timers = {
  now: Date.now,
  after: (ms, task) => {
    const timer = setTimeout(task, ms).unref();
    return () => clearTimeout(timer);
  },
};
