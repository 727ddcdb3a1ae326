/*
 * Plays an evening of one player with two or three devices against a game server, all on one
 * clock, and compares what pages and account hold at the end with what they should. A seed becomes
 * a list of steps; a step acts on a tab and notes the expected result in the belongings of the
 * account or of the device's guest. Then everything comes to rest and is judged, and a failing
 * evening is played again with fewer steps. Plays share the library's offers, so they must run one
 * after the other.
 */
import { Worker } from 'node:worker_threads';
import { createGameServer } from '../../server/app';
import { createApi } from '../../server/core/api';
import { registerObjectLibrary } from '../../server/files/object-library';
import type { ObjectEntry } from '../../server/shop/offers';
import { Belongings } from './belongings';
import { Device, GOOD_LINE, type Tab, type World } from './browser';
import { type Chance, chance } from './chance';
import { Clock } from './clock';
import type { Choice, Collection, Look } from './player';

const EIGHT_IN_THE_EVENING = Date.UTC(2027, 0, 3, 19);

/** One thing that the player does. Everything in it that is left to chance follows from its own seed. */
export interface Step {
  device: number;
  kind: keyof typeof KINDS;
  seed: number;
}

interface Seat {
  device: Device;
  /** Whose device it is, as the player knows; nothing while that changes, or when the page was closed meanwhile. */
  isSignedIn?: boolean;
  /**
   * Sign-ins and sign-outs still under way. While it isn't zero, owner names nobody, and steps
   * neither answer nor start another switch.
   */
  switches: number;
  guest: Belongings;
  games: { played: number; won: number };
}

interface Evening {
  world: World;
  seats: Seat[];
  account: Belongings;
  chosenTables: Set<string>;
  /** What the server has last told of the account. */
  saved?: object;
  faults: string[];
  log: string[];
}

interface Moment {
  evening: Evening;
  seat: Seat;
  tab: Tab;
  random: Chance;
}

const LINES = {
  good: GOOD_LINE,
  slow: { slowest: 4000, unheard: 0, unanswered: 0 },
  'losing questions': { slowest: 300, unheard: 5, unanswered: 0 },
  'losing answers': { slowest: 300, unheard: 0, unanswered: 6 },
  bad: { slowest: 4000, unheard: 2, unanswered: 2 },
  no: { ...GOOD_LINE, offline: true },
};

/** Whose things the player changes here; nobody knows while another player comes. */
function owner({ evening, seat, tab }: Moment): Belongings | undefined {
  const isSignedIn = tab.player.isSignedIn();
  // After one tab has signed in or out, its neighbours may not know yet. A change made then could
  // end up with either owner, so all tabs must agree and no switch may be open.
  const isSettled =
    !seat.switches && seat.device.tabs.every(({ player }) => player.isSignedIn() === isSignedIn);
  if (!isSettled) return undefined;
  return isSignedIn ? evening.account : seat.guest;
}

const owners = ({ evening, seat }: Moment) => [evening.account, seat.guest];

function add(moment: Moment, kind: Collection): string {
  // A draw of 482113 gives the rules “Partie 482113” and the thing “rulePresets/Partie 482113”,
  // spelled as the page's look spells it, so that the two can be compared.
  const name = `${kind === 'rulePresets' ? 'Partie' : 'Ambiance'} ${moment.random.below(1e6)}`;
  const thing = `${kind}/${name}`;
  const belongings = owner(moment);
  if (belongings) belongings.add(thing);
  else for (const each of owners(moment)) each.doubt(thing);
  moment.tab.player.add(kind, name);
  return `adds ${thing}`;
}

/** Everybody's. The last one comes to the library in the course of the evening. */
const TABLES = Array.from(
  { length: 20 },
  (_, index) => `atelier-tables-${String(index + 1).padStart(2, '0')}`,
);
const NEWEST = TABLES.at(-1)!;
const BEFORE_IT: ObjectEntry[] = [{ id: NEWEST, availability: 'removed' }];
/**
 * The library and the game server both get a function that returns this, not the list itself, so
 * that a new value can reach them. It outlives an evening, which is why play sets it back.
 */
let sold = BEFORE_IT;
const library = createApi();
registerObjectLibrary({ api: library, offers: { objects: () => sold, packs: () => [] } });

function choose(moment: Moment, choice: Choice): string | undefined {
  const { evening, tab, random } = moment;
  const before = tab.player.look().choices[choice];
  const belongings = owner(moment);
  if (choice === 'table') {
    // None is chosen twice, so that everybody can tell whose choice it is.
    const left = TABLES.filter((table) => !evening.chosenTables.has(table));
    const table = left.length ? random.among(left) : '';
    // A table that this page won't equip stays free for a later step, and this step counts for
    // nothing.
    if (!table || !tab.player.equip(table)) return undefined;
    evening.chosenTables.add(table);
  } else tab.player.choose(choice, random.below(1e6) / 1e6);
  // Read back from the page, so that the expectation has the form that looks have: a draw of
  // 250000 makes 0.25, and as a bio that is “Texte 0.25”.
  const value = tab.player.look().choices[choice];
  if (value === before) return undefined;
  if (belongings) belongings.choose(choice, before, value, moment.seat.device.name);
  else for (const each of owners(moment)) each.doubtChoice(choice, value);
  return `changes ${choice} from ${before} to ${value}`;
}

/** Signs in or out, which takes a while, and may fail. */
function change({ evening, seat, tab }: Moment, isSignedIn: boolean): string {
  const { player } = tab;
  const question = player.question();
  // Neither an open question nor a session that has ended keeps anybody from signing out.
  const theirs =
    question?.theirs ??
    ((player.isExpired() || !player.hasMet()) && player.lookAtAccount(evening.saved ?? {}));
  // Signing out now leaves the choice between two saves unmade, so the account's belongings hear
  // of both. The other save comes from the question, or else from what the server last told any
  // device.
  if (theirs && !isSignedIn) evening.account.leaveOpen(player.look(), theirs);
  seat.switches++;
  // Emptying onEnd keeps a later closing of the tab from counting this switch down a second time.
  const finish = (outcome: string) => {
    tab.onEnd = () => {};
    seat.switches--;
    evening.log.push(`    ${tab.name}: ${outcome}`);
  };
  const work = isSignedIn ? player.signIn() : player.signOut();
  // Not awaited, because the work needs the clock, which moves only after this step has returned.
  // When it fails, the seat's isSignedIn keeps its old value.
  work.then(
    () => {
      seat.isSignedIn = isSignedIn;
      finish(isSignedIn ? 'is signed in' : 'is signed out');
    },
    (error: Error) => finish(`stays: ${error.message}`),
  );
  tab.onEnd = () => {
    seat.switches--;
    // The server may or may not have carried it out. Judge passes over an undefined value, and the
    // next switch that succeeds fills it in.
    seat.isSignedIn = undefined;
  };
  return isSignedIn ? 'signs in' : 'signs out';
}

function answer({ evening, seat, tab }: Moment, keepsOwn: boolean): string | undefined {
  const { player } = tab;
  const question = player.question();
  if (!question || seat.switches) return undefined;
  const [mine, { theirs, isFirstMeeting }] = [player.look(), question];
  if (keepsOwn) evening.account.keepOwn(mine, theirs, isFirstMeeting, seat.device.name);
  else evening.account.takeTheirs(mine, theirs, player.lookAtAccount(evening.saved ?? {}), seat.device.name);
  player.answer(keepsOwn).catch((error) => evening.log.push(`    ${tab.name}: ${error.message}`));
  return keepsOwn ? 'keeps the choices of this device' : 'takes the save of the account';
}

function leaveRoom({ evening, tab }: Moment): string | undefined {
  if (!tab.player.isInRoom()) return undefined;
  tab.player.leaveRoom().catch((error: Error) => evening.log.push(`    ${tab.name}: ${error.message}`));
  return 'leaves the room';
}

/** What a player may do; nothing when it makes no sense now. */
const KINDS = {
  changesVolume: (moment: Moment) => choose(moment, 'volume'),
  changesVoice: (moment: Moment) => choose(moment, 'voiceVolume'),
  writesText: (moment: Moment) => choose(moment, 'bio'),
  equipsTable: (moment: Moment) => choose(moment, 'table'),
  seesNewTable() {
    if (sold !== BEFORE_IT) return undefined;
    sold = [];
    return `can find ${NEWEST} in the library from now on`;
  },
  addsRules: (moment: Moment) => add(moment, 'rulePresets'),
  addsSalon: (moment: Moment) => add(moment, 'salonPresets'),
  removes(moment: Moment) {
    const { seat, tab, random } = moment;
    const { things } = tab.player.look();
    if (!things.length) return undefined;
    const thing = random.among(things);
    const belongings = owner(moment);
    if (belongings) belongings.remove(thing, seat.device.name);
    else for (const each of owners(moment)) each.doubt(thing);
    const [kind, name] = thing.split('/') as [Collection, string];
    tab.player.remove(kind, name);
    return `takes ${thing} away`;
  },
  finishesGame({ seat, tab, random }: Moment) {
    const hasWon = random.below(2) > 0;
    seat.games.played++;
    if (hasWon) seat.games.won++;
    tab.player.finishGame(hasWon);
    return `${hasWon ? 'wins' : 'loses'} a game`;
  },
  // A guest may sign in, and so may an account whose session has ended, but not while another
  // switch is under way, so steps never start two at once on a device.
  signsIn: (moment: Moment) =>
    (moment.tab.player.isSignedIn() && !moment.tab.player.isExpired()) || moment.seat.switches
      ? undefined
      : change(moment, true),
  signsOut: (moment: Moment) =>
    !moment.tab.player.isSignedIn() || moment.seat.switches ? undefined : change(moment, false),
  entersRoom({ evening, tab }: Moment) {
    if (tab.player.isInRoom()) return undefined;
    tab.player.enterRoom().catch((error: Error) => evening.log.push(`    ${tab.name}: ${error.message}`));
    return 'enters a room';
  },
  leavesRoom: (moment: Moment) => leaveRoom(moment),
  answers: (moment: Moment) => answer(moment, moment.random.below(2) > 0),
  opens({ seat }: Moment) {
    if (seat.device.tabs.length > 1) return undefined;
    return `opens ${seat.device.open().name}`;
  },
  closes({ seat, tab, random }: Moment) {
    if (seat.device.tabs.length < 2) return undefined;
    tab.close(random.below(3) === 0);
    return 'is closed';
  },
  reloads({ tab, random }: Moment) {
    tab.reload(random.below(3) === 0);
    return 'is reloaded';
  },
  getsLine({ seat, random }: Moment) {
    const name = random.among(Object.keys(LINES) as (keyof typeof LINES)[]);
    seat.device.line = LINES[name];
    return `has a ${name} line`;
  },
  waits: () => 'rests',
};

/** How often each of them happens. */
const WEIGHTS: Record<keyof typeof KINDS, number> = {
  ...{
    changesVolume: 5,
    changesVoice: 4,
    writesText: 5,
    addsRules: 9,
    equipsTable: 5,
    seesNewTable: 1,
    addsSalon: 4,
    removes: 8,
  },
  ...{
    finishesGame: 3,
    signsIn: 3,
    signsOut: 2,
    entersRoom: 3,
    leavesRoom: 2,
    answers: 6,
    opens: 3,
    closes: 2,
    reloads: 3,
  },
  ...{ getsLine: 8, waits: 5 },
};
/**
 * Each kind stands in the deck as often as its weight says, 81 cards in all, so a plain draw gives
 * addsRules 9 times in 81.
 */
const DECK = Object.entries(WEIGHTS).flatMap(([kind, weight]) =>
  Array<keyof typeof KINDS>(weight).fill(kind as keyof typeof KINDS),
);
/** Nobody uses two pages faster than that, one after the other. */
const TURNING = 400;
/**
 * 0 and 1000 stand here twice and come up twice as often as the others. Even a pause of 0 lets
 * promises settle and rings the alarms that are due.
 */
const PAUSES = [0, 0, 20, 300, 1000, 1000, 3000, 10_000, 40_000];

/**
 * Draws only where, what and a seed for each step. Everything else follows from that seed while
 * the step is played, so leaving out its neighbours doesn't change its draws.
 */
export function plan(seed: number, length: number): Step[] {
  const random = chance(seed);
  const devices = 2 + random.below(2);
  return Array.from({ length }, () => ({
    device: random.below(devices),
    kind: random.among(DECK),
    seed: random.below(2 ** 31),
  }));
}

/** A password is made hard to guess by the time that it takes, and nobody guesses here. */
const { postMessage } = Worker.prototype;
// Holds for all workers of this process from the import on. Only a message that has a cost is
// altered, and in a copy, so the sender's own object stays as it was.
Worker.prototype.postMessage = function (message, ...rest) {
  postMessage.call(this, message?.cost ? { ...message, cost: { N: 2, r: 1, p: 1 } } : message, ...rest);
};

export interface Outcome {
  faults: string[];
  log: string[];
}

/** Plays the steps, lets everything come to rest, and tells what is wrong then. */
export async function play(steps: readonly Step[], code: string): Promise<Outcome> {
  const clock = new Clock(EIGHT_IN_THE_EVENING);
  const game = createGameServer({
    data: ':memory:',
    timers: {
      now: () => clock.time,
      stopwatch: () => clock.time,
      after: (ms, task) => clock.after(ms, task),
    },
  });
  sold = BEFORE_IT;
  game.offers.objects = () => sold;
  const evening: Evening = { seats: [], faults: [], log: [], chosenTables: new Set() } as never;
  let random = chance(1);
  // Its random looks up the variable at each call, because every step puts a new chance there. The
  // first chance itself, handed over once, would go on with its own numbers.
  const world: World = {
    clock,
    random: Object.assign(() => random(), {
      below: (limit: number) => random.below(limit),
      among: <Value>(values: readonly Value[]) => random.among(values),
    }),
    code,
    async ask(address, options) {
      const { pathname } = new URL(address);
      const { api } = pathname === '/v1/object-library' ? { api: library } : game;
      const response = await api.request(address, options);
      // Both the plain answer and the conflict carry the account's sections. A body can be read
      // only once, so a clone is read here and the page gets the original.
      if (pathname === '/v1/sync' && [200, 409].includes(response.status))
        evening.saved = (await response.clone().json()).sections;
      return response;
    },
    fault: (where, error) => void evening.faults.push(`${where}: ${(error as Error)?.stack ?? error}`),
  };
  evening.world = world;
  const escaped = (error: unknown) => world.fault('a page', error);
  // A rejection that nobody catches would normally end the whole process. Here it becomes a fault
  // of this evening, and the listener is taken away again in finally.
  process.on('unhandledRejection', escaped);
  try {
    // Begin needs two devices even when no step is left, so a 1 counts among the indexes: no steps
    // give A and B, a highest index of 2 gives A, B and C.
    for (const name of ['A', 'B', 'C'].slice(0, 1 + Math.max(...steps.map(({ device }) => device), 1))) {
      const device = new Device(name, name === 'B', world);
      const guest = new Belongings(device.open().player.look());
      // The account grows out of the first device, which registers it, so it starts as a copy of
      // what that guest has.
      evening.account ??= guest.copy();
      evening.seats.push({
        ...{ device, guest, switches: 0, isSignedIn: false },
        games: { played: 0, won: 0 },
      });
      await clock.pass(2000);
    }
    await begin(evening);
    for (const step of steps) {
      random = chance(step.seed);
      const seat = evening.seats[step.device]!;
      const tab = random.among(seat.device.tabs);
      // A table that stands in another window may come to its end there.
      const isSeen = step.kind !== 'finishesGame' || seat.device.isPhone;
      if (isSeen && seat.device.turnTo(tab)) await clock.pass(TURNING);
      if (!tab.isAlive) continue;
      // No hand is quicker than the browser, which takes what a page has written to the others.
      if (['closes', 'reloads'].includes(step.kind)) await clock.pass(100);
      const text = KINDS[step.kind]({ evening, seat, tab, random });
      // A step that makes no sense now leaves no line and takes no pause. Shorten relies on that,
      // since a step may lose the earlier one that it needed.
      if (!text) continue;
      const time = new Date(clock.time).toISOString().slice(11, 23);
      evening.log.push(`${time} ${tab.name} ${text}`);
      await clock.pass(random.among(PAUSES));
    }
    random = chance(2);
    await rest(evening);
    await judge(evening);
  } finally {
    process.off('unhandledRejection', escaped);
    for (const { device } of evening.seats) for (const tab of [...device.tabs]) tab.close(true);
    game.close();
  }
  return { faults: evening.faults, log: evening.log };
}

/** The first device makes the account, and the second one signs in. */
async function begin({ seats, world }: Evening): Promise<void> {
  const [first, second] = seats as [Seat, Seat];
  // The work is started, then the clock moves, and only then is it awaited. Awaiting it first
  // could hang, because time stands still between passes.
  const work = first.device.tabs[0]!.player.register();
  await world.clock.pass(5000);
  await work;
  const entry = second.device.tabs[0]!.player.signIn();
  await world.clock.pass(5000);
  await entry;
  first.isSignedIn = true;
  second.isSignedIn = true;
}

const A_WHILE = 35_000;

/** All lines are good again, and the player answers what is asked. */
async function rest(evening: Evening): Promise<void> {
  const { seats, world, log } = evening;
  log.push('Everybody comes to rest.');
  for (const { device } of seats) {
    device.line = GOOD_LINE;
    for (const tab of device.tabs) tab.raise('window', tab.event('online'));
  }
  // It ends after three rounds in a row in which nothing had to be done, or after 20. A device
  // with two tabs shows them in turn, so three quiet rounds, say with tabs 0, 1 and 0, have looked
  // at both.
  for (let quiet = 0, round = 0; quiet < 3 && round < 20; round++) {
    quiet++;
    for (const seat of seats) {
      const tab = seat.device.tabs[round % seat.device.tabs.length]!;
      seat.device.turnTo(tab);
      if (leaveRoom({ evening, seat, tab, random: world.random })) {
        log.push(`${tab.name} leaves the room`);
        quiet = 0;
      }
      if (tab.player.isExpired()) {
        change({ evening, seat, tab, random: world.random }, true);
        quiet = 0;
      }
      await world.clock.pass(A_WHILE);
      const text = answer({ evening, seat, tab, random: world.random }, world.random.below(2) > 0);
      if (!text) continue;
      log.push(`${tab.name} ${text}`);
      quiet = 0;
      await world.clock.pass(A_WHILE);
    }
  }
}

/**
 * The order of keys counts in this comparison. Looks are built by one function that sorts their
 * things, and expected in judge names its keys in the order of counts.
 */
const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

async function judge(evening: Evening): Promise<void> {
  const { seats, account, faults, world } = evening;
  const check = (where: string, found: string[]) =>
    faults.push(...found.map((fault) => `${where}: ${fault}`));
  let isAccountChecked = false;
  for (const seat of seats) {
    const { device, guest, games } = seat;
    const isSignedIn = device.tabs[0]!.player.isSignedIn();
    if (seat.isSignedIn !== undefined && seat.isSignedIn !== isSignedIn)
      check(device.name, [`is signed ${isSignedIn ? 'in' : 'out'}, which the player hasn't asked for`]);
    for (const tab of device.tabs) {
      device.turnTo(tab);
      await world.clock.pass(1000);
      const { player } = tab;
      if (player.isSignedIn() !== isSignedIn) check(tab.name, ['has another player than its neighbour']);
      const look: Look = player.look();
      const saved = player.lookAtAccount(evening.saved ?? {});
      if (isSignedIn && !same(look, saved))
        check(tab.name, [`shows ${JSON.stringify(look)}, and the account has ${JSON.stringify(saved)}`]);
      if (!isSignedIn) check(`${tab.name}, a guest`, guest.faults(look));
      else if (!isAccountChecked) check('The account', account.faults(saved));
      isAccountChecked ||= isSignedIn;
      const counts = player.counts();
      const { played, won } = games;
      // Each finished game has one round, and the history holds at most 30: after 34 games there
      // are 34 rounds and a history of 30.
      const expected = { played, won, rounds: played, history: Math.min(30, played) };
      if (!same(counts, expected))
        check(tab.name, [`counts ${JSON.stringify(counts)} instead of ${JSON.stringify(expected)}`]);
    }
    if (!isSignedIn) continue;
    // Signing out must bring back the guest's own things, which are compared below. The catch
    // turns a failure into a fault, so that the other seats are still judged.
    const outcome = device.tabs[0]!.player.signOut().catch((error: Error) =>
      check(device.name, [`can't sign out: ${error.message}`]),
    );
    await world.clock.pass(5000);
    await outcome;
    for (const tab of device.tabs) check(`${tab.name}, a guest again`, guest.faults(tab.player.look()));
  }
}

/** Leaves out whatever the evening doesn't need to fail. */
export async function shorten(steps: readonly Step[], code: string, patience = 120): Promise<Step[]> {
  let left = [...steps];
  // Patience counts plays. Once it is used up nothing seems to fail, so the loops run out and left
  // stays the shortest list known to fail. Any fault counts, not just the one that was seen first.
  const fails = async (some: readonly Step[]) => patience-- > 0 && (await play(some, code)).faults.length > 0;
  // 40 steps are tried in pieces of 20, 10, 5, 3, 2 and 1. Half of 1 rounds up to 1 again, so the
  // 0 is what ends the loop.
  for (let size = Math.ceil(left.length / 2); size >= 1; size = size > 1 ? Math.ceil(size / 2) : 0) {
    for (let start = 0; start < left.length; ) {
      const fewer = [...left.slice(0, start), ...left.slice(start + size)];
      // After a success start stays where it is, as the next steps have moved up to it.
      if (await fails(fewer)) left = fewer;
      else start += size;
    }
  }
  return left;
}

/** Plays the evening of this seed. When it ends badly, the text tells of it with no more steps than that needs. */
export async function tellFailure(seed: number, length: number, code: string): Promise<string | undefined> {
  const steps = plan(seed, length);
  const { faults } = await play(steps, code);
  if (!faults.length) return undefined;
  const fewer = await shorten(steps, code);
  const outcome = await play(fewer, code);
  const story = [...outcome.log, ...outcome.faults.map((fault) => `! ${fault}`)];
  return [`The evening ${seed} of ${length} steps ends badly, also with ${fewer.length}:`, ...story].join(
    '\n  ',
  );
}
