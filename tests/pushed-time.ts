import { systemTimers, type Timers } from '../server/core/timers';

export interface PushedTime extends Timers {
  /** Skips this much time; whatever was due in it happens at once. */
  pass(ms: number): void;
}

/** The real time of a server that runs by itself, and that a test in a hurry can push forward. */
export function pushedTime(): PushedTime {
  let ahead = 0;
  const alarms = new Map<symbol, { at: number; task: () => void; timer?: NodeJS.Timeout }>();
  const now = () => Date.now() + ahead;
  const set = (id: symbol) => {
    const alarm = alarms.get(id)!;
    clearTimeout(alarm.timer);
    const ring = () => {
      alarms.delete(id);
      alarm.task();
    };
    alarm.timer = setTimeout(ring, Math.max(0, alarm.at - now())).unref();
  };
  return {
    now,
    stopwatch: systemTimers.stopwatch,
    after(ms, task) {
      const id = Symbol();
      alarms.set(id, { at: now() + ms, task });
      set(id);
      return () => {
        clearTimeout(alarms.get(id)?.timer);
        alarms.delete(id);
      };
    },
    pass(ms) {
      ahead += ms;
      for (const [id] of [...alarms].sort(([, a], [, b]) => a.at - b.at)) set(id);
    },
  };
}
