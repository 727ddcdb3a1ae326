import { createHash, randomInt, timingSafeEqual } from 'node:crypto';
import type { Store } from '../core/database';
import { growingPauses } from '../core/growing-pauses';
import { Refusal } from '../core/http';
import { PAUSES } from '../core/limits';
import type { Timers } from '../core/timers';

const MINUTE = 60_000;
const CODE_LIFE = 10 * MINUTE;
const MOST_TRIES = 5;
/** What a code proves: the current address, a new one, or the right to choose a new password. */
export type Purpose = 'verify' | 'change' | 'reset';

/** Who asks for a code. It counts where it was asked for: nobody else can use it up or have it replaced. */
export interface Asker {
  /** Absent for somebody who is signed in. */
  device?: string;
  /** Whoever has to wait when this one asks too often. */
  key: string;
  /** Nobody else can ask in this one's place. */
  isOwner: boolean;
}

export interface Pause {
  resendAt: number;
  resendAfterSeconds: number;
}

export interface Codes {
  /** Makes the asker's one valid code for this purpose. It proves something of this address and of no other. */
  issue(playerId: string, purpose: Purpose, address: string, device?: string): string;
  /** Whether the code is right. It counts once, and few wrong ones are taken. */
  redeem(playerId: string, purpose: Purpose, address: string, code: string, device?: string): boolean;
  /** From when on the address may be sent another code; 0 when it may now. */
  resendAt(purpose: Purpose, address: string, key: string): number;
  /** Notes that the address is sent a code, or refuses because it has been sent one just now. */
  claimSending(purpose: Purpose, address: string, asker: Asker): Pause;
  /** The code could not be sent after all: nobody waits for that. */
  excuseSending(purpose: Purpose, address: string, key: string): void;
}

const digest = (...parts: string[]) => createHash('sha256').update(parts.join('\n')).digest();

export function createCodes(store: Store, timers: Pick<Timers, 'now'>): Codes {
  const { now } = timers;
  const sql = {
    save: store.prepare(`
      REPLACE INTO account_codes (player_id, purpose, device, digest, tries, expires_at)
      VALUES (?, ?, ?, ?, 0, ?)`),
    read: store.prepare(`
      SELECT digest, tries, expires_at FROM account_codes WHERE player_id = ? AND purpose = ? AND device = ?`),
    countTry: store.prepare(`
      UPDATE account_codes SET tries = tries + 1 WHERE player_id = ? AND purpose = ? AND device = ?`),
    remove: store.prepare('DELETE FROM account_codes WHERE player_id = ? AND purpose = ?'),
    removeExpired: store.prepare('DELETE FROM account_codes WHERE player_id = ? AND expires_at <= ?'),
  };
  // Five tries a code, and so few codes a day: whoever guesses needs many years.
  const ofAsker = growingPauses(timers, PAUSES.codes);
  const ofStrangers = growingPauses(timers, PAUSES.codesForStrangers);

  const addressKey = (purpose: Purpose, address: string) => `${purpose}:${address.toLowerCase()}`;
  const askerKey = (purpose: Purpose, address: string, key: string) =>
    `${addressKey(purpose, address)} ${key}`;

  return {
    issue: (playerId, purpose, address, device = '') => {
      const code = String(randomInt(1_000_000)).padStart(6, '0');
      sql.removeExpired.run(playerId, now());
      sql.save.run(playerId, purpose, device, digest(playerId, purpose, address, code), now() + CODE_LIFE);
      return code;
    },
    redeem: (playerId, purpose, address, code, device = '') => {
      const row = sql.read.get(playerId, purpose, device) as
        | { digest: Buffer; tries: number; expires_at: number }
        | undefined;
      if (!row || row.expires_at <= now() || row.tries >= MOST_TRIES) return false;
      const isRight = timingSafeEqual(row.digest, digest(playerId, purpose, address, code));
      if (isRight) sql.remove.run(playerId, purpose);
      else sql.countTry.run(playerId, purpose, device);
      return isRight;
    },
    resendAt: (purpose, address, key) => {
      const wait = ofAsker.wait(askerKey(purpose, address, key));
      return wait && now() + wait;
    },
    excuseSending: (purpose, address, key) => ofAsker.excuse(askerKey(purpose, address, key)),
    claimSending: (purpose, address, { key, isOwner }) => {
      const own = askerKey(purpose, address, key);
      const all = addressKey(purpose, address);
      const wait = Math.max(ofAsker.wait(own), isOwner ? 0 : ofStrangers.wait(all));
      if (wait > 0) {
        const sentence = 'Un code vient d’être envoyé. Patientez avant d’en demander un autre.';
        throw new Refusal(429, sentence, { retryAfterSeconds: Math.ceil(wait / 1000) });
      }
      ofAsker.count(own);
      if (!isOwner) ofStrangers.count(all);
      const pause = ofAsker.wait(own);
      return { resendAt: now() + pause, resendAfterSeconds: pause / 1000 };
    },
  };
}
