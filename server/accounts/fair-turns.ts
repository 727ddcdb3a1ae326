/** From the widest group to the one who asks: a network, a kind of asker in it, a single one of them. */
export type Asker = string[];

export interface Turns<Job> {
  add(asker: Asker, job: Job): void;
  /** Takes out the job whose turn it is. */
  next(): Job | undefined;
  /** How many would come before the asker's next job. */
  ahead(asker: Asker): number;
}

interface Group<Job> {
  /** How often it has been served, or the others had been when it came. */
  turns: number;
  members: Map<string, Group<Job>>;
  /** Of the asker alone. */
  jobs: Job[];
  /** The jobs of all its members. */
  size: number;
  /** The turns of the member that was served last. */
  round: number;
}

const newGroup = <Job>(turns: number): Group<Job> => ({
  turns,
  members: new Map(),
  jobs: [],
  size: 0,
  round: 0,
});

function add<Job>(group: Group<Job>, [name, ...rest]: Asker, job: Job): void {
  group.size++;
  if (name === undefined) return void group.jobs.push(job);
  const member = group.members.get(name) ?? newGroup<Job>(group.round);
  group.members.set(name, member);
  add(member, rest, job);
}

function next<Job>(group: Group<Job>): Job | undefined {
  if (group.size === 0) return undefined;
  group.size--;
  if (group.jobs.length) return group.jobs.shift();
  const [name, member] = [...group.members].reduce((best, one) =>
    best[1].turns <= one[1].turns ? best : one,
  );
  group.round = member.turns++;
  if (member.size === 1) group.members.delete(name);
  return next(member);
}

function ahead<Job>(group: Group<Job> | undefined, [name, ...rest]: Asker): number {
  if (!group) return 0;
  if (name === undefined) return group.size;
  const own = ahead(group.members.get(name), rest);
  // Meanwhile each of the others gets as many turns.
  const others = [...group.members].filter(([other]) => other !== name);
  return others.reduce((sum, [, { size }]) => sum + Math.min(size, own + 1), own);
}

/**
 * Gives all groups turns alike, and inside each of them all its members. So a busy network holds up itself alone, and who
 * asks a thousand times waits behind who asks once.
 */
export function fairTurns<Job>(): Turns<Job> {
  const all = newGroup<Job>(0);
  return {
    add: (asker, job) => add(all, asker, job),
    next: () => next(all),
    ahead: (asker) => ahead(all, asker),
  };
}
