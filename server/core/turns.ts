import { THREAD } from './limits';
import { createLine, type Waiting } from './line';
import { createMeter } from './meter';
import type { Timers } from './timers';

/** For whom the thread works. */
export interface Asker {
  /** A player, or what stands for all those in a network whom nobody knows yet. */
  id: string;
  network: string;
  /** So many players it stands for. */
  people?: number;
}

export interface Turns {
  /** Does the work at once while nobody waits and the asker's network takes little, otherwise when it is the asker's turn. */
  take(asker: Asker, work: () => void, waiting?: Omit<Waiting, 'go'>): void;
  /**
   * Begins to measure. The returned function puts down to somebody what the thread has done since, unless that was for
   * somebody else, and what comes on top of it.
   */
  measure(): (asker: Asker, more?: number) => void;
}

/** Whatever the thread is asked to do goes on in microtasks until it waits for something outside; ticks come after them. */
export const whenDone = (task: () => void) => queueMicrotask(() => process.nextTick(task));

/**
 * Everything is done in one thread, and whoever makes it work for long makes everybody wait. So it notes how much of its
 * time goes to whom, be it for an answer or for what a page is shown. When more is asked than can be done at once, those come
 * first whose network has taken least of it, and in a network those who have played here before others whom anybody can make
 * up. While nobody else wants anything, nobody notices.
 */
export function createTurns(
  { now, stopwatch }: Pick<Timers, 'now' | 'stopwatch'>,
  isRegular = (_id: string) => false,
): Turns {
  const ofNetworks = createMeter(now, THREAD.networkHalfForgotten);
  const ofAskers = createMeter(now, THREAD.halfForgotten);
  const line = createLine(ofNetworks, ofAskers);
  let isCalling = false;
  /** So many have had to wait so far. */
  let comers = 0;
  /** All that has been put down to somebody. */
  let paid = 0;

  const measure: Turns['measure'] = () => {
    const since = stopwatch() - paid;
    return ({ id, network }, more = 0) => {
      const work = Math.max(0, stopwatch() - paid - since);
      paid += work;
      ofNetworks.add(network, work + more);
      // Now and then the program tidies its memory meanwhile, and that is nobody's fault.
      ofAskers.add(id, Math.min(work, THREAD.longest));
    };
  };

  /** Lets those who wait go on, one after the other, and looks now and then who else has come. */
  const callNext = (since = stopwatch()) => {
    const next = line.next();
    isCalling = next !== undefined;
    if (!next) return;
    whenDone(() => (stopwatch() - since < THREAD.stretch ? callNext(since) : letIn()));
    next.go();
  };
  /**
   * Each look brings whatever has arrived on all connections, but only one new connection, whose request the next one brings:
   * so it looks twice, and goes on as long as there is somebody.
   */
  const letIn = (since = stopwatch(), known = comers): void =>
    void setImmediate(() =>
      setImmediate(() =>
        comers > known && stopwatch() - since < THREAD.stretch ? letIn(since) : callNext(),
      ),
    );

  /** What had been paid at the latest look; nothing until somebody is served after it. */
  let paidBefore: number | undefined;
  const isTimeToLook = () => {
    if (paidBefore === undefined) {
      paidBefore = paid;
      setImmediate(() => {
        paidBefore = undefined;
      });
    }
    return paid - paidBefore >= THREAD.stretch;
  };

  return {
    measure,
    take(asker, work, waiting) {
      const { id, network } = asker;
      const go = () => {
        const charge = measure();
        work();
        charge(asker);
      };
      const isModest = ofNetworks.usedBy(network) <= THREAD.network;
      // What pages are shown of a room doesn't wait for others' requests: whoever moves by an old view is refused.
      if (isModest && (!waiting || (!isCalling && !isTimeToLook()))) return go();
      const { people = isRegular(id) ? THREAD.regular : 1 } = asker;
      line.add(network, id, people, { ...waiting, go });
      comers++;
      if (!isCalling) setImmediate(callNext);
      isCalling = true;
    },
  };
}
