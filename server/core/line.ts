import { THREAD } from './limits';
import type { Meter } from './meter';

/** Something that waits for its turn. */
export interface Waiting {
  go(): void;
  /** How much room it takes meanwhile. What takes none is never turned away. */
  weight?: number;
  turnAway?(): void;
}

/** All that one asker waits for. */
interface Wishes {
  asker: string;
  people: number;
  /** When it will be forgotten what the asker has used. */
  forgottenAt: number;
  own: Waiting[];
}

function leastOf<T>(all: Iterable<T>, measure: (one: T) => number): T | undefined {
  let first: T | undefined;
  let least = Infinity;
  for (const one of all) {
    const found = measure(one);
    if (found >= least) continue;
    first = one;
    least = found;
  }
  return first;
}

/** Those who wait in one network. Whoever has used least comes first; whoever would come last makes room. */
function createQueue({ forgottenAt }: Meter) {
  const waiting = new Map<string, Wishes>();
  let weight = 0;

  const enter = (asker: string, people: number, own: Waiting[]) =>
    waiting.set(asker, { asker, people, forgottenAt: forgottenAt(asker, people), own });
  const takeOut = ({ asker, people, own }: Wishes, place: number): Waiting => {
    const [one] = own.splice(place, 1);
    waiting.delete(asker);
    // What it has used by now is known once the others have been looked at.
    if (own.length) enter(asker, people, own);
    weight -= one!.weight ?? 0;
    return one!;
  };
  const turnAwayLast = () => {
    const lastOf = ({ own }: Wishes) => own.findLastIndex((one) => one.weight);
    const last = leastOf(waiting.values(), (wishes) =>
      lastOf(wishes) < 0 ? Infinity : -wishes.forgottenAt,
    )!;
    takeOut(last, lastOf(last)).turnAway!();
  };
  return {
    add(asker: string, people: number, one: Waiting): void {
      const known = waiting.get(asker);
      if (known) known.own.push(one);
      else enter(asker, people, [one]);
      weight += one.weight ?? 0;
      while (weight > THREAD.waiting) turnAwayLast();
    },
    next(): Waiting | undefined {
      const first = leastOf(waiting.values(), (wishes) => wishes.forgottenAt);
      return first && takeOut(first, 0);
    },
  };
}

/** Everybody who waits for a turn. It is always that of the network that has used least. */
export function createLine(ofNetworks: Meter, ofAskers: Meter) {
  const queues = new Map<string, ReturnType<typeof createQueue>>();
  return {
    add(network: string, asker: string, people: number, one: Waiting): void {
      const queue = queues.get(network) ?? createQueue(ofAskers);
      queues.set(network, queue);
      queue.add(asker, people, one);
    },
    next(): Waiting | undefined {
      for (;;) {
        const network = leastOf(queues.keys(), ofNetworks.usedBy);
        if (network === undefined) return undefined;
        const one = queues.get(network)!.next();
        if (one) return one;
        queues.delete(network);
      }
    },
  };
}
