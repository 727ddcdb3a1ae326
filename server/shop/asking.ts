import { logError } from '../core/log';
import type { Timers } from '../core/timers';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

const LOOK_EVERY = 5000;
export const FIRST_PAUSE = MINUTE / 2;
/** After this nobody's bank or store gives money back by itself. */
const ENDS_AFTER = 120 * DAY;

/**
 * When to ask again how something stands that began then: after as long again. That comes to twenty times in all, most of
 * them in the first hour.
 */
export const nextAsking = (since: number, now: number): number | null =>
  now - since > ENDS_AFTER ? null : now + Math.max(FIRST_PAUSE, now - since);

/** Whoever doesn't answer in this time is asked again later. */
export async function inTime<T>(answer: Promise<T>, ms: number): Promise<T> {
  let timer: NodeJS.Timeout | undefined;
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`No answer in ${ms / 1000} seconds`)), ms);
  });
  try {
    return await Promise.race([answer, tooLate]);
  } finally {
    clearTimeout(timer);
  }
}

/** Looks every few seconds whether there is somebody to ask; one look begins when the former has ended. */
export function keepAsking(timers: Timers, look: () => Promise<unknown>): { close(): void } {
  let isClosed = false;
  const lookAgain = async () => {
    try {
      await look();
    } catch (error) {
      if (!isClosed) logError('The shop could not look after its payments', error);
    }
    if (!isClosed) callOff = timers.after(LOOK_EVERY, lookAgain);
  };
  let callOff = timers.after(LOOK_EVERY, lookAgain);
  return {
    close: () => {
      isClosed = true;
      callOff();
    },
  };
}
