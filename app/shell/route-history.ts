import { asRecord } from '../../shared/values';
import type { RouteSnapshot } from '../core/hub';

const STACK_KEY = 'korvane.route-history.v1';

/** A step back or forward that the browser has already made, waiting for the application's decision. */
export interface HistoryMove {
  to: number;
  accept(): void;
  /** The application stays where it was, so the browser is sent back there. */
  restore(): void;
}

export interface RouteHistoryOptions {
  history: Pick<History, 'state' | 'pushState' | 'replaceState' | 'go'>;
  /** Lives as long as the tab. */
  storage: Pick<Storage, 'getItem' | 'setItem'>;
  /** What stands before the "#" of an entry's address. */
  address(): string;
  onMove(entry: RouteSnapshot, move: HistoryMove): void;
}

interface Stack {
  entries: RouteSnapshot[];
  index: number;
  /** Written into every browser entry, so that those of another stack are told apart. */
  id: string;
}

/** Maps the routes onto the browser's history, and finds them again after the tab was reloaded. */
export function createRouteHistory({ history, storage, address, onMove }: RouteHistoryOptions) {
  let stack: Stack = { entries: [], index: 0, id: '' };
  /** The browser has gone to a new entry by itself, and no page has taken it yet. */
  let isEntryFree = false;

  const current = (): RouteSnapshot | undefined => stack.entries[stack.index];
  const browserEntry = () => ({ kvNav: stack.id, index: stack.index });
  const currentAddress = () => `${address()}#${current()!.route}`;

  function save(): void {
    try {
      storage.setItem(STACK_KEY, JSON.stringify(stack));
    } catch {
      // Without the stored stack, a reload starts a new one.
    }
  }

  function savedStack(): Partial<Stack> {
    try {
      return asRecord(JSON.parse(storage.getItem(STACK_KEY) ?? ''));
    } catch {
      return {};
    }
  }

  function replace(snapshot: RouteSnapshot): void {
    stack.entries[stack.index] = snapshot;
    history.replaceState(browserEntry(), '', currentAddress());
  }

  function push(snapshot: RouteSnapshot): void {
    stack.entries = [...stack.entries.slice(0, stack.index + 1), snapshot];
    stack.index++;
    if (isEntryFree) history.replaceState(browserEntry(), '', currentAddress());
    else history.pushState(browserEntry(), '', currentAddress());
    isEntryFree = false;
  }

  function init(snapshot: RouteSnapshot): void {
    const { kvNav, index } = asRecord(history.state);
    const saved = savedStack();
    const entry = Array.isArray(saved.entries) ? saved.entries[index as number] : undefined;
    if (saved.id && saved.id === kvNav && entry?.route === snapshot.route) {
      stack = { ...(saved as Stack), index: index as number };
      stack.entries[stack.index] = snapshot;
    } else {
      stack = { entries: [], index: 0, id: Math.random().toString(36).slice(2) };
      replace({ ...snapshot, route: 'home' });
      if (snapshot.route !== 'home') push(snapshot);
    }
    save();
  }

  /** While a step back is being judged the browser has already made it, and a new page goes after that one. */
  function followBrowser(): boolean {
    const { kvNav, index } = asRecord(history.state);
    const moved = kvNav === stack.id && index !== stack.index && Boolean(stack.entries[index as number]);
    if (moved) stack.index = index as number;
    return moved;
  }

  function commit(snapshot: RouteSnapshot, replacing = false): void {
    const moved = followBrowser();
    if (JSON.stringify(current()) === JSON.stringify(snapshot)) return;
    if (replacing && !moved && !isEntryFree) replace(snapshot);
    else push(snapshot);
    save();
  }

  function pop({ state }: Pick<PopStateEvent, 'state'>): void {
    const { kvNav, index } = asRecord(state);
    const to = index as number;
    const entry = kvNav === stack.id ? stack.entries[to] : undefined;
    // After a refused move the browser comes back to where the application stayed.
    if (!entry || to === stack.index) return;
    onMove(entry, {
      to,
      accept() {
        stack.index = to;
        save();
      },
      restore() {
        if (stack.index !== to) history.go(stack.index - to);
      },
    });
  }

  /** After somebody changed the address: the page that `open` shows belongs to it; without one the browser is sent back. */
  function follow(open: () => void): void {
    isEntryFree = true;
    open();
    if (isEntryFree) history.go(-1);
    isEntryFree = false;
  }

  function go(index: number): void {
    if (index !== stack.index && stack.entries[index]) history.go(index - stack.index);
  }

  /** The page before this one; a second entry of the same page would be a step that nobody sees. */
  function previous(): { entry: RouteSnapshot; index: number } | undefined {
    const shown = JSON.stringify(current());
    let index = stack.index - 1;
    while (index >= 0 && JSON.stringify(stack.entries[index]) === shown) index--;
    const entry = stack.entries[index];
    return entry && { entry, index };
  }

  return { init, commit, pop, follow, go, previous, current };
}
