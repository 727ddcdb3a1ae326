import { inspect } from 'node:util';

const MINUTE = 60_000;
/** Players' requests decide how much there is to say: neither one line nor many may fill the disk. */
const LONGEST = 4000;
const MOST_A_MINUTE = 20;

/** How often each thing has gone wrong in the present minute. */
const counts = new Map<string, number>();

const write = (text: string) => console.error(`${new Date().toISOString()} ${text}`);

const shortened = (text: string) =>
  text.length > LONGEST ? `${text.slice(0, LONGEST)} … (${text.length - LONGEST} more characters)` : text;

function beginAnew(): void {
  for (const [what, count] of counts) {
    if (count > MOST_A_MINUTE) write(`${what}: ${count - MOST_A_MINUTE} more times in the last minute`);
  }
  counts.clear();
}

/** Writes into the server's log what has gone wrong, with the time, and with how much of it was left out. */
export function logError(what: string, error?: unknown): void {
  if (counts.size === 0) setTimeout(beginAnew, MINUTE).unref();
  const key = (error instanceof Error ? error.message : what).slice(0, 200);
  const count = (counts.get(key) ?? 0) + 1;
  counts.set(key, count);
  if (count <= MOST_A_MINUTE) write(shortened(error === undefined ? what : `${what}\n${inspect(error)}`));
}

/** Writes into the server's log what has happened, for whoever looks for it later. */
export const logEvent = (what: string) => console.log(`${new Date().toISOString()} ${what}`);
