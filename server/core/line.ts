import { THREAD } from './limits';
import type { Meter } from './meter';

/** Something that waits for its turn. */
export interface Waiting {
  go(): void;
  /** How much room it takes meanwhile. What takes none is never turned away. */
  weight?: number;
  turnAway?(): void;
}

interface Ranked {
  /** When it will be forgotten what has been used: whoever has used least comes first, and nobody waits for ever. */
  forgottenAt: number;
}

/** Puts it among the others, behind its equals. Thousands may wait, so nobody looks through all of them. */
function rank<One extends Ranked>(all: One[], one: One): void {
  let [from, to] = [0, all.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if (all[middle]!.forgottenAt <= one.forgottenAt) from = middle + 1;
    else to = middle;
  }
  all.splice(from, 0, one);
}

/** All that one asker waits for. */
interface Wishes extends Ranked {
  asker: string;
  people: number;
  own: Waiting[];
}

/** Those who wait in one network. Whoever would come last makes room. */
function createQueue({ forgottenAt }: Meter) {
  const waiting = new Map<string, Wishes>();
  const ranked: Wishes[] = [];
  let weight = 0;

  const takeOut = (wishes: Wishes, place: number): Waiting => {
    const [one] = wishes.own.splice(place, 1);
    ranked.splice(ranked.indexOf(wishes), 1);
    if (wishes.own.length) {
      wishes.forgottenAt = forgottenAt(wishes.asker, wishes.people);
      rank(ranked, wishes);
    } else waiting.delete(wishes.asker);
    weight -= one!.weight ?? 0;
    return one!;
  };
  const turnAwayLast = () => {
    const lastOf = ({ own }: Wishes) => own.findLastIndex((one) => one.weight);
    const last = ranked.findLast((wishes) => lastOf(wishes) >= 0)!;
    takeOut(last, lastOf(last)).turnAway!();
  };
  return {
    isEmpty: () => ranked.length === 0,
    add(asker: string, people: number, one: Waiting): void {
      const known = waiting.get(asker);
      if (known) known.own.push(one);
      else {
        const wishes = { asker, people, own: [one], forgottenAt: forgottenAt(asker, people) };
        waiting.set(asker, wishes);
        rank(ranked, wishes);
      }
      weight += one.weight ?? 0;
      while (weight > THREAD.waiting) turnAwayLast();
    },
    next: (): Waiting => takeOut(ranked[0]!, 0),
  };
}

interface Network extends Ranked {
  address: string;
  queue: ReturnType<typeof createQueue>;
}

/** Everybody who waits for a turn. It is always that of the network that has used least. */
export function createLine(ofNetworks: Meter, ofAskers: Meter) {
  const networks = new Map<string, Network>();
  const ranked: Network[] = [];
  /** Whose turn it was last. What that has cost is known when the next one is called. */
  let latest: Network | undefined;

  const enter = (network: Network) => {
    network.forgottenAt = ofNetworks.forgottenAt(network.address, 1);
    rank(ranked, network);
  };
  return {
    add(address: string, asker: string, people: number, one: Waiting): void {
      let network = networks.get(address);
      if (!network) {
        network = { address, queue: createQueue(ofAskers), forgottenAt: 0 };
        networks.set(address, network);
        enter(network);
      }
      network.queue.add(asker, people, one);
    },
    next(): Waiting | undefined {
      if (latest?.queue.isEmpty()) networks.delete(latest.address);
      else if (latest) enter(latest);
      latest = ranked.shift();
      return latest?.queue.next();
    },
  };
}
