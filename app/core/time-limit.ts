/** Ends a request after this time. Where browsers can't do that themselves, a timer does. */
export function timeLimit(ms: number): AbortSignal {
  // biome-ignore lint/nursery/noJsRestrictedProperties: it is asked for first.
  if ('timeout' in AbortSignal) return AbortSignal.timeout(ms);
  const limit = new AbortController();
  setTimeout(() => limit.abort(), ms);
  return limit.signal;
}
