import { createHmac, randomInt, timingSafeEqual } from 'node:crypto';
import type { Store } from '../core/database';
import { growingPauses } from '../core/growing-pauses';
import { Refusal } from '../core/http';
import { PAUSES } from '../core/limits';
import type { Timers } from '../core/timers';
import { wrongCodes } from './wrong-codes';

const MINUTE = 60_000;
const CODE_LIFE = 10 * MINUTE;
/** Both codes of a mail count for as long as strangers can keep the next one back. */
const MAIL_LIFE = PAUSES.codesForStrangers.longest;
/** Whoever types codes under ever new names pushes out the oldest ones, and fills no memory. */
const MOST_TYPED = 10_000;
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
  /** Whoever names an address of their own, which may be a stranger's, shares in what may be sent there. */
  stranger?: { installation?: string; network: string };
}

export interface Pause {
  resendAt: number;
  resendAfterSeconds: number;
}

export interface Codes {
  /** Makes the asker's one valid code for this purpose and address, and the second one that stands in the same mail. */
  issue(playerId: string, purpose: Purpose, address: string, device?: string): [code: string, second: string];
  /**
   * Whether the code is right. It counts once, on the device that asked for it, and only until many wrong ones have been
   * tried. The second code counts after the first one, everywhere: nobody guesses both, so whoever reads the mail gets in,
   * whatever others have tried. Without an account everything goes the same way, and none is right.
   */
  redeem(
    playerId: string | undefined,
    purpose: Purpose,
    address: string,
    code: string,
    device?: string,
  ): boolean;
  /** From when on the address may be sent another code; 0 when it may now. */
  resendAt(purpose: Purpose, address: string, key: string): number;
  /** Notes that the address is sent a code, or refuses because it has been sent one just now. */
  claimSending(purpose: Purpose, address: string, asker: Asker): Pause;
  /** The code could not be sent after all: nobody waits for that. */
  excuseSending(purpose: Purpose, address: string, key: string): void;
}

interface Row {
  device: string;
  digest: Buffer;
  expiresAt: number;
}

const sixDigits = (number: number) => String(number).padStart(6, '0');

export function createCodes(store: Store, timers: Pick<Timers, 'now'>, secret: Buffer): Codes {
  const { now } = timers;
  const digest = (...parts: string[]) => createHmac('sha256', secret).update(parts.join('\n')).digest();
  const sql = {
    save: store.prepare(`
      REPLACE INTO account_codes (player_id, purpose, device, digest, expires_at) VALUES (?, ?, ?, ?, ?)`),
    read: store.prepare(`
      SELECT device, digest, expires_at AS expiresAt FROM account_codes
      WHERE player_id = ? AND purpose = ? AND expires_at > ?`),
    remove: store.prepare('DELETE FROM account_codes WHERE player_id = ? AND purpose = ?'),
    removeExpired: store.prepare('DELETE FROM account_codes WHERE player_id = ? AND expires_at <= ?'),
  };
  const wrong = wrongCodes(store, timers);
  /** What each asker has typed last. */
  const typed = new Map<string, string>();
  const replaceTyped = (asker: string, code: string): string => {
    const former = typed.get(asker) ?? '';
    typed.delete(asker);
    typed.set(asker, code);
    if (typed.size > MOST_TYPED) typed.delete(typed.keys().next().value!);
    return former;
  };
  const isFresh = (row: Row, device: string) =>
    row.device === device && row.expiresAt - MAIL_LIFE + CODE_LIFE > now();
  const secondOf = (kept: Buffer) => sixDigits(digest(kept.toString('hex')).readUInt32BE() % 1_000_000);
  const ofAsker = growingPauses(timers, PAUSES.codes);
  const ofStrangers = growingPauses(timers, PAUSES.codesForStrangers);
  const ofPlayer = growingPauses(timers, PAUSES.codesOfPlayer);

  const addressKey = (purpose: Purpose, address: string) => `${purpose}:${address.toLowerCase()}`;
  const askerKey = (purpose: Purpose, address: string, key: string) =>
    `${addressKey(purpose, address)} ${key}`;

  /** Whose share of what strangers may have sent to the address this one takes from, and how much of it. */
  const sharesOf = (address: string, { isOwner, stranger }: Asker): [key: string, weight: number][] => {
    if (isOwner) return [];
    if (!stranger) return [[address, 1]];
    // Somebody registers with an address that is not theirs, again and again: its owner, who does so for the first
    // time, gets her code all the same. Once there have been many, each further network gets one at a time.
    const { installation, network } = stranger;
    const isFlooded = ofStrangers.wait(address) > 0;
    return [
      [`${address} ${network}`, isFlooded ? PAUSES.codesForStrangers.free + 1 : 1],
      [`${address} ${network} ${installation}`, 2],
    ];
  };

  return {
    issue: (playerId, purpose, address, device = '') => {
      const code = sixDigits(randomInt(1_000_000));
      const kept = digest(playerId, purpose, address, code);
      sql.removeExpired.run(playerId, now());
      sql.save.run(playerId, purpose, device, kept, now() + MAIL_LIFE);
      return [code, secondOf(kept)];
    },
    redeem: (playerId = '', purpose, address, code, device = '') => {
      const digestOf = (digits: string) => digest(playerId, purpose, address, digits);
      const former = digestOf(replaceTyped(askerKey(purpose, address, device || playerId), code));
      const name = digest(address.toLowerCase()).toString('hex');
      const isOneEnough = !wrong.areMany(name);
      const rows = sql.read.all(playerId, purpose, now()) as Row[];
      const isRight =
        rows.some((row) => timingSafeEqual(row.digest, former) && code === secondOf(row.digest)) ||
        (isOneEnough &&
          rows.some((row) => timingSafeEqual(row.digest, digestOf(code)) && isFresh(row, device)));
      if (isRight) sql.remove.run(playerId, purpose);
      else if (isOneEnough) wrong.note(name);
      return isRight;
    },
    resendAt: (purpose, address, key) => {
      const wait = Math.max(ofAsker.wait(askerKey(purpose, address, key)), ofPlayer.wait(key));
      return wait && now() + wait;
    },
    excuseSending: (purpose, address, key) => ofAsker.excuse(askerKey(purpose, address, key)),
    claimSending: (purpose, address, asker) => {
      const { key, stranger } = asker;
      const own = askerKey(purpose, address, key);
      const all = addressKey(purpose, address);
      const shares = sharesOf(all, asker);
      const pause = () => Math.max(ofAsker.wait(own), stranger ? ofPlayer.wait(key) : 0);
      const wait = Math.max(pause(), ...shares.map(([share]) => ofStrangers.wait(share)));
      if (wait > 0) {
        const sentence = 'Un code vient d’être envoyé. Patientez avant d’en demander un autre.';
        throw new Refusal(429, sentence, { retryAfterSeconds: Math.ceil(wait / 1000) });
      }
      ofAsker.count(own);
      for (const [share, weight] of shares) ofStrangers.count(share, weight);
      if (stranger) {
        ofPlayer.count(key);
        ofStrangers.count(all);
      }
      return { resendAt: now() + pause(), resendAfterSeconds: pause() / 1000 };
    },
  };
}
