/*
 * Plays browsers within one program: a device holds storage, locks and open pages, and each page
 * runs the application's code in a happy-dom window. Timers, dates, chance and network are
 * replaced by ones that follow the clock and the random source of the shared world. Opening a tab
 * first settles which page is in front and then runs the code. What a page writes or posts reaches
 * the device's other tabs after a random delay, and what it fetches goes to the world's `ask`.
 * Once a tab is closed, `isAlive` holds back what it still had to do.
 */
import { Window } from 'happy-dom';
import type { Chance } from './chance';
import type { Clock } from './clock';
import type { Player } from './player';

export const ORIGIN = 'http://localhost:3000';

/** Everything that the language itself gives, and that a page therefore shares with this program. */
const LANGUAGE = new Set([...Object.getOwnPropertyNames(globalThis).filter((name) => /^[A-Z]/.test(name))]);
const BROWSERS_OWN = [
  'Date',
  'Math',
  'Event',
  'CustomEvent',
  'EventTarget',
  'MessageChannel',
  'BroadcastChannel',
];
// Names left in the set are not taken from the window. These must be, since an event made by page
// code has to be of the kind that its own window dispatches.
for (const name of BROWSERS_OWN) LANGUAGE.delete(name);

export interface Line {
  /** The longest that a question or its answer takes. */
  slowest: number;
  /** How many of ten questions break before the server has heard them. */
  unheard: number;
  /** How many of ten answers never come, though the server has done what it was asked for. */
  unanswered: number;
  offline?: boolean;
}
export const GOOD_LINE: Line = { slowest: 60, unheard: 0, unanswered: 0 };

/** What all devices of an evening share. */
export interface World {
  clock: Clock;
  random: Chance;
  code: string;
  ask(address: string, options: RequestInit): Promise<Response> | Response;
  /** Something went wrong in a page, and nobody there has caught it. */
  fault(where: string, error: unknown): void;
}

interface Lock {
  name: string;
  mode: 'exclusive' | 'shared';
  tab: Tab;
}
/**
 * A granted wish is itself the lock: the same object moves from `wishes` to `held`, and is found
 * there by identity when it is released.
 */
interface LockWish extends Lock {
  grant(): void;
}

/** Each value with the number of the write that has left it. */
type Stored = Map<string, { value: string | null; write: number }>;

/** A browser with its storage, its locks and its open tabs. */
export class Device {
  readonly storage: Stored = new Map();
  /**
   * Numbers the writes across all tabs of the device, so that a page can tell which of two is the
   * later one.
   */
  writes = 0;
  readonly tabs: Tab[] = [];
  line: Line = GOOD_LINE;
  held: Lock[] = [];
  wishes: LockWish[] = [];
  opened = 0;
  front?: Tab;

  constructor(
    readonly name: string,
    /** On a phone one tab is seen at a time; on a computer the windows stand side by side. */
    readonly isPhone: boolean,
    readonly world: World,
  ) {}

  /** A page that opens anew behind the others stays there. */
  open(isInFront = true): Tab {
    const tab = new Tab(this, `${this.name}${++this.opened}`);
    this.tabs.push(tab);
    if (isInFront) this.turnTo(tab);
    else tab.show(!this.isPhone, false);
    // Runs last, so that the code finds `document.hidden` and `hasFocus()` settled from its first
    // line on.
    tab.run();
    return tab;
  }

  /** Puts the page in front; false when it is there. */
  turnTo(tab: Tab): boolean {
    if (this.front === tab) return false;
    this.front = tab;
    // The other pages hear of their loss before this one hears that it is in front. On a computer
    // they stay visible and lose only the focus.
    for (const other of this.tabs) if (other !== tab) other.show(!this.isPhone, false);
    tab.show(true, true);
    return true;
  }

  grantLocks(): void {
    // Goes through a copy, as granting takes wishes out of the list. Wishes of one name are served
    // in order: with a shared lock held and shared, exclusive, shared waiting, the first is
    // granted, the exclusive one must wait, and the last waits behind it though it would be
    // compatible.
    for (const wish of [...this.wishes]) {
      const isFirst = !this.wishes.some(
        (other) => other.name === wish.name && this.wishes.indexOf(other) < this.wishes.indexOf(wish),
      );
      if (!isFirst || !this.isFree(wish)) continue;
      this.wishes.splice(this.wishes.indexOf(wish), 1);
      this.held.push(wish);
      wish.grant();
    }
  }

  /**
   * An exclusive lock tolerates no other of its name, a shared one only other shared ones.
   */
  isFree = ({ name, mode }: Lock) =>
    !this.held.some((lock) => lock.name === name && (mode === 'exclusive' || lock.mode === 'exclusive'));
}

/** One page: the code of the application in a window of its own, on the time of the evening. */
export class Tab {
  isAlive = true;
  player!: Player;
  /** Called when the page is gone. */
  onEnd = () => {};
  readonly window: Window;
  #channels = new Set<{ name: string; onmessage?: unknown; receive(data: unknown): void }>();
  /**
   * Timeouts and intervals share these ids, so one `#stop` serves every kind of cancelling.
   */
  #alarms = new Map<number, () => void>();
  #ids = 0;
  #isHidden = false;
  #isFocused = true;

  constructor(
    readonly device: Device,
    readonly name: string,
  ) {
    // A copy: a new page sees at once all that has been written so far, but later writes of other
    // tabs only when they reach it through `#read`.
    this.#readable = new Map(device.storage);
    this.window = new Window({ url: `${ORIGIN}/`, console });
    this.window.document.body.innerHTML = '<div id="toast-root"></div>';
  }

  run(): void {
    const { world } = this.device;
    const scope = this.#scope();
    const names = Object.keys(scope);
    try {
      compiled(world.code, names)(...names.map((name) => scope[name]));
    } catch (error) {
      world.fault(this.name, error);
    }
    // The code leaves its `player` on the window. If it throws before that, this stays undefined.
    this.player = (this.window as unknown as { player: Player }).player;
  }

  /** Raises an event as the browser does. */
  raise(target: 'window' | 'document', event: object): void {
    if (this.isAlive)
      (target === 'window' ? this.window : this.window.document).dispatchEvent(event as never);
  }

  event = (name: string) => new this.window.Event(name);

  show(isSeen: boolean, isFocused: boolean): void {
    const [wasHidden, wasFocused] = [this.#isHidden, this.#isFocused];
    // Both states are set before either event is raised, so a listener to the first already reads
    // the new focus too. A state that stays the same raises nothing.
    this.#isHidden = !isSeen;
    this.#isFocused = isFocused;
    if (wasHidden !== this.#isHidden) this.raise('document', this.event('visibilitychange'));
    if (wasFocused !== isFocused) this.raise('window', this.event(isFocused ? 'focus' : 'blur'));
  }

  /** The player closes the page, or the system does, which tells it nothing. */
  close(isKilled = false): void {
    if (!this.isAlive) return;
    if (!isKilled) {
      // The page is still alive here, so its listeners can make a last write to the storage. A
      // killed page skips this and loses whatever it had not written.
      this.raise('window', this.event('pagehide'));
      if (!this.#isHidden) this.show(false, false);
    }
    this.isAlive = false;
    this.onEnd();
    for (const stop of this.#alarms.values()) stop();
    const { device } = this;
    device.tabs.splice(device.tabs.indexOf(this), 1);
    // A page that is gone gives up its locks and its place in the queue. Without this, other tabs
    // would wait forever for a lock whose holder can't release it.
    device.held = device.held.filter(({ tab }) => tab !== this);
    device.wishes = device.wishes.filter(({ tab }) => tab !== this);
    device.grantLocks();
    void this.window.happyDOM.abort();
    if (device.front !== this) return;
    device.front = undefined;
    if (device.tabs.length) device.turnTo(device.tabs[0]!);
  }

  reload(isKilled = false): void {
    if (!this.isAlive) return;
    // Must be read before closing, which puts another page in front. The reloaded page is a new
    // `Tab` with a new name, and this one stays dead.
    const isInFront = this.device.front === this;
    this.close(isKilled);
    this.device.open(isInFront);
  }

  /** Runs something of the page's at its time, unless the page is gone by then. */
  later(ms: number, work: () => unknown): number {
    const id = ++this.#ids;
    const stop = this.device.world.clock.after(ms, () => {
      this.#alarms.delete(id);
      return this.does(work);
    });
    this.#alarms.set(id, stop);
    return id;
  }

  /**
   * Page work that starts later comes through here, so that none of it runs after the end and what
   * it throws is reported as a fault of this page.
   */
  does(work: () => unknown): void {
    if (!this.isAlive) return;
    try {
      work();
    } catch (error) {
      this.device.world.fault(this.name, error);
    }
  }

  #stop = (id: number) => {
    this.#alarms.get(id)?.();
    this.#alarms.delete(id);
  };

  #scope(): Record<string, unknown> {
    const { window, device } = this;
    const { clock, random } = device.world;
    const every = (work: () => unknown, ms: number): number => {
      const again = (): void => {
        this.#alarms.set(
          id,
          clock.after(Math.max(4, ms), () => {
            // The next round is set under the same id before the work runs. Work that clears its
            // own interval thus cancels that round; set afterwards, it would survive the clearing.
            again();
            this.does(work);
          }),
        );
      };
      const id = ++this.#ids;
      again();
      return id;
    };
    // Only `new Date()` without arguments and `Date.now()` follow the evening's clock; a given
    // date is built as usual.
    class PageDate extends Date {
      constructor(...parts: []) {
        if (parts.length) super(...parts);
        else super(clock.time);
      }
      static override now = () => clock.time;
    }
    const start = clock.time;
    const location = {
      href: `${ORIGIN}/`,
      ...{ origin: ORIGIN, protocol: 'http:', host: 'localhost:3000', hostname: 'localhost', port: '3000' },
      ...{ pathname: '/', search: '', hash: '' },
      // The page runs on for a moment.
      reload: () => void this.later(random.below(30), () => this.reload()),
      replace() {},
      assign() {},
      toString: () => `${ORIGIN}/`,
    };
    // These take precedence over what the window offers. `Math` is a copy with its own `random`,
    // so the program's `Math` stays untouched; its members are not enumerable, which is why their
    // descriptors are copied.
    const own: Record<string, unknown> = {
      location,
      history: { state: null, length: 1, pushState() {}, replaceState() {}, back() {}, go() {} },
      localStorage: this.#storage(),
      navigator: this.#navigator(),
      fetch: this.#fetch,
      Date: PageDate,
      Math: Object.defineProperties(
        {},
        {
          ...Object.getOwnPropertyDescriptors(Math),
          random: { value: random },
        },
      ),
      performance: {
        now: () => clock.time - start,
        timeOrigin: start,
        mark() {},
        measure() {},
        getEntriesByType: () => [],
      },
      setTimeout: (work: (...args: unknown[]) => unknown, ms = 0, ...args: unknown[]) =>
        this.later(ms, () => work(...args)),
      clearTimeout: this.#stop,
      setInterval: every,
      clearInterval: this.#stop,
      requestAnimationFrame: (draw: (time: number) => void) => this.later(16, () => draw(clock.time - start)),
      cancelAnimationFrame: this.#stop,
      requestIdleCallback: (work: (deadline: object) => void) =>
        this.later(20 + random.below(200), () => work({ didTimeout: false, timeRemaining: () => 10 })),
      cancelIdleCallback: this.#stop,
      // Runs as a real microtask without waiting for the clock, but is dropped if the page has
      // ended by then.
      queueMicrotask: (work: () => void) => queueMicrotask(() => this.does(work)),
      MessageChannel: messageChannel(this),
      BroadcastChannel: this.#broadcastChannel(),
      structuredClone,
      AbortController,
      AbortSignal,
      TextEncoder,
      TextDecoder,
      URL,
      URLSearchParams,
      Blob,
      crypto,
      console: { ...console, warn() {}, info() {}, debug() {} },
    };
    // Also set on the window itself, so that `window.fetch` and a bare `fetch` are the same
    // function.
    for (const [name, value] of Object.entries(own))
      Object.defineProperty(window, name, { value, configurable: true, writable: true });
    Object.defineProperties(window.document, {
      hidden: { get: () => this.#isHidden },
      visibilityState: { get: () => (this.#isHidden ? 'hidden' : 'visible') },
      hasFocus: { value: () => this.#isFocused },
    });
    const scope: Record<string, unknown> = {};
    for (const name of windowNames(window)) {
      const value = Reflect.get(window, name) as unknown;
      // Page code calls functions such as `addEventListener` without an object, so they are bound
      // to the window. Names with a capital are classes and stay as they are.
      const isMethod = typeof value === 'function' && /^[a-z]/.test(name) && !(name in own);
      scope[name] = isMethod ? value.bind(window) : value;
    }
    // All three names lead to the page's window, so what the code sets on `globalThis` doesn't
    // reach other pages through this program's global object.
    return { ...scope, ...own, window, self: window, globalThis: window };
  }

  /** What this page can read: each page has a process of its own, and hears of what others have written a moment later. */
  #readable: Stored;

  #storage() {
    const { device } = this;
    const readable = this.#readable;
    const read = (key: string) => readable.get(key)?.value ?? null;
    // A removed key stays in the map with the value null and its write number, so that an older
    // write arriving late can't bring it back. Here such keys are left out.
    const keys = () => [...readable.keys()].filter((key) => read(key) !== null);
    const store = (key: string, value: string | null) => {
      const oldValue = read(key);
      // Writing the value that this page already reads counts as no write: it takes no number and
      // tells the other tabs nothing.
      if (!this.isAlive || value === oldValue) return;
      const stored = { value, write: ++device.writes };
      device.storage.set(key, stored);
      readable.set(key, stored);
      for (const other of device.tabs) if (other !== this) other.#read(key, stored, oldValue);
    };
    return {
      getItem: read,
      setItem: (key: string, value: string) => store(key, String(value)),
      removeItem: (key: string) => store(key, null),
      key: (index: number) => keys()[index] ?? null,
      clear: () => {
        for (const key of keys()) store(key, null);
      },
      get length() {
        return keys().length;
      },
    };
  }

  #read(key: string, stored: { value: string | null; write: number }, oldValue: string | null): void {
    // The event is raised even when the value is outdated. If this page has made write 7 and write
    // 6 arrives, `getItem` keeps the value of 7 while the event carries that of 6.
    this.hear(this.device.world.random.below(40), () => {
      // Of two writes the later one stands, also where the other one arrives after it.
      if ((this.#readable.get(key)?.write ?? 0) < stored.write) this.#readable.set(key, stored);
      const { StorageEvent } = this.window;
      this.raise('window', new StorageEvent('storage', { key, newValue: stored.value, oldValue } as never));
    });
  }

  #lastHeard = 0;
  /** What others tell arrives in the order in which it was told. */
  hear(ms: number, work: () => void): void {
    const { clock } = this.device.world;
    // Something told at 100 with a delay of 30 arrives at 130. If the next is told at 110 with a
    // delay of 5, it is held until 130 instead of arriving at 115. The clock must then run equal
    // times in the order in which they were set.
    this.#lastHeard = Math.max(this.#lastHeard, clock.time + ms);
    this.later(this.#lastHeard - clock.time, work);
  }

  #navigator() {
    const { device } = this;
    const { language, userAgent } = this.window.navigator;
    return {
      ...{ language, languages: [language], userAgent, maxTouchPoints: 0, hardwareConcurrency: 4 },
      get onLine() {
        return !device.line.offline;
      },
      locks: {
        request: (
          name: string,
          options: LockOptions | LockGrantedCallback<unknown>,
          work?: LockGrantedCallback<unknown>,
        ) =>
          work
            ? this.#lock(name, options as LockOptions, work)
            : this.#lock(name, {}, options as LockGrantedCallback<unknown>),
        query: async () => ({
          held: device.held.map(({ name, mode }) => ({ name, mode })),
          pending: device.wishes.map(({ name, mode }) => ({ name, mode })),
        }),
      },
    };
  }

  #lock(
    name: string,
    { mode = 'exclusive', ifAvailable, steal, signal }: LockOptions,
    work: LockGrantedCallback<unknown>,
  ): Promise<unknown> {
    const { device } = this;
    return new Promise((resolve, reject) => {
      if (signal?.aborted) return reject(signal.reason);
      // The lock counts as held from the moment it is granted, while the work starts only with the
      // next alarm. With null, the work runs without a lock and there is nothing to release.
      const hold = (lock: Lock | null) =>
        this.later(0, () => {
          const end = () => {
            if (!lock || !this.isAlive) return;
            device.held = device.held.filter((held) => held !== lock);
            device.grantLocks();
          };
          // The async wrapper turns an error thrown at once into a rejection, so the lock is
          // released in that case too.
          const result = (async () => work(lock as never))();
          result.then(resolve, reject);
          result.then(end, end);
        });
      const wish: LockWish = { name, mode, tab: this, grant: () => void hold(wish) };
      if (steal) device.held = device.held.filter((lock) => lock.name !== name);
      // A lock that others already wait for doesn't count as available, so `ifAvailable` can't
      // overtake the queue.
      const isFree = device.isFree(wish) && !device.wishes.some((other) => other.name === name);
      if (ifAvailable && !isFree) return void hold(null);
      device.wishes.push(wish);
      signal?.addEventListener('abort', () => {
        // After the lock is granted, the signal has no effect. A wish withdrawn earlier may have
        // blocked those behind it, such as a shared one behind an exclusive one, so the locks are
        // looked at again.
        if (!device.wishes.includes(wish)) return;
        device.wishes.splice(device.wishes.indexOf(wish), 1);
        reject(signal.reason);
        device.grantLocks();
      });
      device.grantLocks();
    });
  }

  #broadcastChannel() {
    const tab = this;
    const { device } = this;
    return class extends this.window.EventTarget {
      onmessage?: (event: object) => void;
      constructor(readonly name: string) {
        super();
        tab.#channels.add(this as never);
      }
      receive(data: unknown) {
        const event = new tab.window.MessageEvent('message', { data } as never);
        this.onmessage?.(event);
        this.dispatchEvent(event as never);
      }
      postMessage(data: unknown) {
        // Copied when it is sent, so what the sender changes before the delivery isn't seen by the
        // receivers.
        const copy = structuredClone(data);
        // Includes the sender's own tab: another channel of the same name there hears the message,
        // but the sending channel doesn't.
        for (const other of device.tabs)
          for (const channel of other.#channels)
            if ((channel as unknown) !== this && channel.name === this.name)
              other.hear(device.world.random.below(40), () => channel.receive(copy));
      }
      close() {
        tab.#channels.delete(this as never);
      }
    };
  }

  /** The question travels, the server works, and the answer travels: each may be late, or lost. */
  #fetch = (address: string, { signal, ...options }: RequestInit = {}): Promise<unknown> =>
    new Promise((resolve, reject) => {
      const { device } = this;
      const { clock, random, ask } = device.world;
      const { slowest, unheard, unanswered, offline } = device.line;
      const [out, back] = [random() * slowest, random() * slowest];
      // The stream of a room needs a socket: the page lives without it, as on a line that breaks at once.
      const isStream = /\/events\b/.test(address);
      // With `unheard` at 3, a draw of 0.24 gives 2.4 and the question breaks, while 0.3 gives 3
      // and it is heard.
      const isHeard = !offline && !isStream && random() * 10 >= unheard;
      const isAnswered = random() * 10 >= unanswered;
      const fail = () => reject(new TypeError('Failed to fetch'));
      signal?.addEventListener('abort', () => reject(signal.reason));
      if (!isHeard) return void this.later(offline ? 1 : out, fail);
      // Set on the clock itself and not through `later`: a question that is under way reaches the
      // server even if the page closes meanwhile. The answer does go through `later`, so a closed
      // page never gets it.
      clock.after(out, async () => {
        const response = await ask(new URL(address, ORIGIN).href, options);
        const text = await response.text();
        // Asks the device again whether it is offline, as the line may have changed since the
        // question was sent.
        this.later(back, () =>
          isAnswered && !device.line.offline ? resolve(answer(response, text)) : fail(),
        );
      });
    });
}

/**
 * The text has been read already, so it can be read any number of times, and `clone` may return
 * the same reply. Each `json()` parses anew and gives an object of its own.
 */
const answer = ({ status, headers }: Response, text: string) => {
  const reply = {
    ...{ status, headers, ok: status >= 200 && status < 300, body: null },
    text: async () => text,
    json: async () => JSON.parse(text),
    clone: () => reply,
  };
  return reply;
};

const messageChannel = (tab: Tab) =>
  class {
    port1 = port();
    port2 = port();
    constructor() {
      // The handler is looked up on delivery, so it may be set after the message was posted.
      this.port1.postMessage = (data) => void tab.later(0, () => this.port2.onmessage?.({ data }));
      this.port2.postMessage = (data) => void tab.later(0, () => this.port1.onmessage?.({ data }));
    }
  };
const port = () => ({
  onmessage: undefined as ((event: object) => void) | undefined,
  postMessage: (_: unknown): void => {},
  start() {},
  close() {},
});

let allNames: string[] | undefined;
/** Whatever a page can name without saying `window`. */
function windowNames(window: object): string[] {
  if (allNames) return allNames;
  const names = new Set<string>();
  // Climbs the prototypes, where much of what a window offers is defined, and stops before the
  // members that every object has.
  for (let holder = window; holder && holder !== Object.prototype; holder = Object.getPrototypeOf(holder))
    for (const name of Object.getOwnPropertyNames(holder)) names.add(name);
  const isName = (name: string) => /^[A-Za-z_$][\w$]*$/.test(name) && !LANGUAGE.has(name);
  // Not handed to the page: the code finds these in the program's global scope, if it doesn't
  // declare them. In strict code, `eval` and `arguments` can't be parameters at all.
  const reserved = [
    'constructor',
    'undefined',
    'NaN',
    'Infinity',
    'eval',
    'arguments',
    'name',
    'event',
    'top',
    'parent',
    'parseInt',
    'parseFloat',
    'isNaN',
    'isFinite',
    'escape',
    'unescape',
    'encodeURIComponent',
    'decodeURIComponent',
    'encodeURI',
    'decodeURI',
  ];
  allNames = [...names].filter((name) => isName(name) && !reserved.includes(name));
  return allNames;
}

const programs = new Map<string, (...scope: unknown[]) => void>();
/**
 * Kept by code alone, so the names must come in the same order for every page. They do, since
 * `windowNames` keeps its first list and the scope is always put together in the same way.
 */
function compiled(code: string, names: string[]): (...scope: unknown[]) => void {
  const program = programs.get(code) ?? (new Function(...names, code) as () => void);
  programs.set(code, program);
  return program;
}
