/** Where browsers have no locks, and on pages without a certificate, each tab keeps to its own order. */
const queues = new Map<string, Promise<unknown>>();

function queued<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const result = (queues.get(name) ?? Promise.resolve()).then(work);
  queues.set(
    name,
    result.catch(() => {}),
  );
  return result;
}

/** Of all tabs, one at a time does what goes by this name. */
export const oneTabAtATime = <Result>(name: string, work: () => Promise<Result>): Promise<Result> =>
  (globalThis.navigator.locks as LockManager | undefined)?.request(`korvane.${name}`, work) ??
  queued(name, work);
