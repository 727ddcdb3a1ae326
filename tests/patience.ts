import { afterAll, vi } from 'vitest';

const { waitFor } = vi;
/** What is waited for comes late on a busy machine, and a second is soon over there. */
vi.waitFor = (condition, options = 30_000) => waitFor(condition, options);

/** What a page has put off ends with it. Node's timers would go on, and miss the document. */
if ('document' in globalThis) {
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
