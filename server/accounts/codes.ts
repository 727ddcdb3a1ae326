import { createHash, randomInt, timingSafeEqual } from 'node:crypto';
import type { Store } from '../core/database';
import { Refusal } from '../core/http';
import { rateLimit } from '../core/rate-limit';
import type { Timers } from '../core/timers';

const MINUTE = 60_000;
const CODE_LIFE = 10 * MINUTE;
const MOST_TRIES = 5;
const PAUSE = MINUTE;
const MOST_AN_HOUR = 8;

/** What a code proves: the current address, a new one, or the right to choose a new password. */
export type Purpose = 'verify' | 'change' | 'reset';

export interface Codes {
  /** Makes the player's one valid code for this purpose. It proves something of this address and of no other. */
  issue(playerId: string, purpose: Purpose, address: string): string;
  /** Whether the code is right. It counts once, and few wrong ones are taken. */
  redeem(playerId: string, purpose: Purpose, address: string, code: string): boolean;
  /** From when on the address may be sent another code; 0 when it may now. */
  resendAt(purpose: Purpose, address: string): number;
  /** Notes that the address is sent a code, or refuses because it has been sent one just now. */
  claimSending(purpose: Purpose, address: string): { resendAt: number; resendAfterSeconds: number };
}

const digest = (...parts: string[]) => createHash('sha256').update(parts.join('\n')).digest();

export function createCodes(store: Store, timers: Pick<Timers, 'now'>): Codes {
  const { now } = timers;
  const sql = {
    save: store.prepare(`
      REPLACE INTO account_codes (player_id, purpose, digest, tries, expires_at) VALUES (?, ?, ?, 0, ?)`),
    read: store.prepare(
      'SELECT digest, tries, expires_at FROM account_codes WHERE player_id = ? AND purpose = ?',
    ),
    countTry: store.prepare('UPDATE account_codes SET tries = tries + 1 WHERE player_id = ? AND purpose = ?'),
    remove: store.prepare('DELETE FROM account_codes WHERE player_id = ? AND purpose = ?'),
  };
  /** When each address was last sent something, the oldest first. */
  const sent = new Map<string, number>();
  const hourly = rateLimit(timers, MOST_AN_HOUR, 60 * MINUTE);

  const keyOf = (purpose: Purpose, address: string) => `${purpose}:${address.toLowerCase()}`;
  const resendAt = (purpose: Purpose, address: string) => {
    const at = (sent.get(keyOf(purpose, address)) ?? 0) + PAUSE;
    return at > now() ? at : 0;
  };

  return {
    issue: (playerId, purpose, address) => {
      const code = String(randomInt(1_000_000)).padStart(6, '0');
      sql.save.run(playerId, purpose, digest(playerId, purpose, address, code), now() + CODE_LIFE);
      return code;
    },
    redeem: (playerId, purpose, address, code) => {
      const row = sql.read.get(playerId, purpose) as
        | { digest: Buffer; tries: number; expires_at: number }
        | undefined;
      if (!row || row.expires_at <= now() || row.tries >= MOST_TRIES) return false;
      const isRight = timingSafeEqual(row.digest, digest(playerId, purpose, address, code));
      (isRight ? sql.remove : sql.countTry).run(playerId, purpose);
      return isRight;
    },
    resendAt,
    claimSending: (purpose, address) => {
      const key = keyOf(purpose, address);
      const wait = Math.max(resendAt(purpose, address) - now(), hourly.isSpent(key) ? hourly.wait() : 0);
      if (wait > 0) {
        const sentence = 'Un code vient d’être envoyé. Patientez avant d’en demander un autre.';
        throw new Refusal(429, sentence, { retryAfterSeconds: Math.ceil(wait / 1000) });
      }
      hourly.spend(key);
      for (const [old, at] of sent) {
        if (at + PAUSE > now()) break;
        sent.delete(old);
      }
      sent.set(key, now());
      return { resendAt: now() + PAUSE, resendAfterSeconds: PAUSE / 1000 };
    },
  };
}
