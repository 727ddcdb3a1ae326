import type { Timers } from '../core/timers';

const LOOK_EVERY = 1000;

/** Something that holds against a player, until a moment or for good. */
export interface Held {
  id: string;
  player: string;
  until?: number;
}

/** Tells of what begins to hold against a player and what no longer does, be it by a changed file or by its end. */
export function watchChanges<Each extends Held>(
  all: () => Each[],
  { now, after }: Timers,
  tell: (playerId: string, begun: Each[]) => void,
): { close(): void } {
  let known = new Map<string, Each>();
  let seen: Each[] | undefined;
  let nextEnd = 0;

  const look = () => {
    callOff = after(LOOK_EVERY, look);
    if (all() === seen && now() < nextEnd) return;
    seen = all();
    const former = known;
    const holding = seen.filter(({ until = Infinity }) => until > now());
    known = new Map(holding.map((each) => [each.id, each]));
    nextEnd = holding.reduce((first, { until = Infinity }) => Math.min(first, until), Infinity);

    const changes = new Map<string, Each[]>();
    for (const { id, player } of former.values()) if (!known.has(id)) changes.set(player, []);
    for (const each of holding)
      if (!former.has(each.id)) changes.set(each.player, [...(changes.get(each.player) ?? []), each]);
    for (const [player, begun] of changes) tell(player, begun);
  };
  let callOff = after(LOOK_EVERY, look);
  return { close: () => callOff() };
}
