import type { Store } from '../core/database';
import { Refusal } from '../core/http';
import { WRONG_CODES } from '../core/limits';
import type { Timers } from '../core/timers';

const DAY = 24 * 60 * 60 * 1000;
const PATIENCE = 10 * 60 * 1000;
/** Whoever brings ever new addresses pushes out the oldest ones, and fills no memory. */
const MOST_WAITING = 10_000;

export interface SecondCodes {
  /** What the asker has typed for the address: one code, or both of a mail. Refuses while the second is to come. */
  complete(address: string, asker: string, code: string): [first: string, second?: string];
  noteWrong(address: string): void;
  /** Another mail is on its way to the asker, whose first code comes first. */
  beginAnew(asker: string): void;
}

/**
 * Six digits can be guessed by whoever tries often enough, or at many addresses. So after some wrong codes for one
 * address, or many for all together, whoever types one is asked for the second code of the same mail too. Nobody guesses
 * both, and whoever reads the mail gets in, whatever others have tried. It is the same where there is no account.
 */
export function secondCodes(store: Store, { now }: Pick<Timers, 'now'>): SecondCodes {
  const sql = {
    count: store.prepare(`
      SELECT count(*) AS ofAll, count(*) FILTER (WHERE address = ?) AS ofAddress FROM wrong_codes WHERE tried_at > ?`),
    note: store.prepare('INSERT INTO wrong_codes (address, tried_at) VALUES (?, ?)'),
    forget: store.prepare('DELETE FROM wrong_codes WHERE tried_at <= ?'),
  };
  /** The first codes of those who are to type the second one. */
  const first = new Map<string, { code: string; at: number }>();

  const isGuessedAt = (address: string) => {
    const { ofAll, ofAddress } = sql.count.get(address, now() - DAY) as Record<string, number>;
    return ofAddress! >= WRONG_CODES.ofAddress || ofAll! >= WRONG_CODES.ofAll;
  };

  return {
    complete: (address, asker, code) => {
      if (!isGuessedAt(address)) return [code];
      const known = first.get(asker);
      first.delete(asker);
      if (known && known.at + PATIENCE > now()) return [known.code, code];
      first.set(asker, { code, at: now() });
      for (const [oldest, { at }] of first) {
        if (at + PATIENCE > now() && first.size <= MOST_WAITING) break;
        first.delete(oldest);
      }
      throw new Refusal(409, 'Par prudence, saisissez maintenant le second code du même e-mail.');
    },
    beginAnew: (asker) => void first.delete(asker),
    noteWrong: (address) => {
      sql.forget.run(now() - DAY);
      sql.note.run(address, now());
    },
  };
}
