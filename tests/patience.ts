import { afterAll, vi } from 'vitest';

const { waitFor } = vi;
/** What is waited for comes late on a busy machine, and a second is soon over there. */
vi.waitFor = (condition, options = 30_000) => waitFor(condition, options);

if ('document' in globalThis) {
  // Node has a storage of its own by now, which hides that of the page and can't be used without a file.
  globalThis.localStorage = new Storage();
  globalThis.sessionStorage = new Storage();

  // What a page has put off ends with it. Node's timers would go on, and miss the document.
  const timers = new Set<NodeJS.Timeout>();
  const apply = (begin: typeof setTimeout, self: unknown, details: Parameters<typeof setTimeout>) => {
    const timer = Reflect.apply(begin, self, details);
    timers.add(timer);
    return timer;
  };
  globalThis.setTimeout = new Proxy(setTimeout, { apply });
  globalThis.setInterval = new Proxy(setInterval, { apply });
  afterAll(() => timers.forEach(clearTimeout));
}
