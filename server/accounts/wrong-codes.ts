import type { Store } from '../core/database';
import { WRONG_CODES } from '../core/limits';
import type { Timers } from '../core/timers';

const DAY = 24 * 60 * 60 * 1000;

/**
 * Six digits can be guessed by whoever tries often enough, or at many addresses. So a few wrong codes are taken in a day,
 * for one address and for all together, whoever brings them and whether or not there is an account.
 */
export function wrongCodes(store: Store, { now }: Pick<Timers, 'now'>) {
  const count = store.prepare(`
    SELECT count(*) AS ofAll, count(*) FILTER (WHERE address = ?) AS ofAddress FROM wrong_codes WHERE tried_at > ?`);
  const note = store.prepare('INSERT INTO wrong_codes (address, tried_at) VALUES (?, ?)');
  const forget = store.prepare('DELETE FROM wrong_codes WHERE tried_at <= ?');
  return {
    areMany: (address: string): boolean => {
      const { ofAll, ofAddress } = count.get(address, now() - DAY) as { ofAll: number; ofAddress: number };
      return ofAddress >= WRONG_CODES.ofAddress || ofAll >= WRONG_CODES.ofAll;
    },
    note: (address: string): void => {
      forget.run(now() - DAY);
      note.run(address, now());
    },
  };
}
