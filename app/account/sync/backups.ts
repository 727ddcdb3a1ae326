import type { SectionValues } from '../../../shared/protocol/account';
import { asList, asRecord, isRecord } from '../../../shared/values';
import { accountSession } from '../../core/account-session';
import { state } from '../../core/state';
import { syncValues } from './values';

const BACKUPS_KEY = 'korvane.account-backups.v1';
const MOST_BACKUPS = 3;
const GUEST = 'guest';

export interface Backup {
  /** An account, or `guest`. */
  owner: string;
  server: string;
  date: number;
  values: SectionValues;
}

function readBackups(): Backup[] {
  try {
    const saved = asList(JSON.parse(localStorage.getItem(BACKUPS_KEY) ?? '[]'));
    return saved.filter((entry) => isRecord(asRecord(entry).values)) as Backup[];
  } catch {
    return [];
  }
}

const currentOwner = () => accountSession()?.id ?? GUEST;
const isOf = (who: string) => (backup: Backup) => backup.owner === who && backup.server === state.server;

/** Keeps what this device holds, before something else takes its place. The oldest copies give way. */
export function backUp(): void {
  const owner = currentOwner();
  const mine: Backup = { owner, server: state.server, date: Date.now(), values: syncValues() };
  const others = readBackups().filter((backup) => !isOf(owner)(backup));
  for (let count = MOST_BACKUPS; count > 0; count--) {
    try {
      localStorage.setItem(BACKUPS_KEY, JSON.stringify([mine, ...others].slice(0, count)));
      return;
    } catch {
      // No room for as many.
    }
  }
  throw new Error('Libérez de l’espace sur cet appareil avant de changer de compte.');
}

/** Whoever is deleted from the server leaves no copies here either. */
export function forgetBackups(): void {
  const isGone = [isOf(currentOwner()), isOf(GUEST)];
  const others = readBackups().filter((backup) => !isGone.some((is) => is(backup)));
  try {
    localStorage.setItem(BACKUPS_KEY, JSON.stringify(others));
  } catch {
    // A device that keeps nothing has no copies.
  }
}

/** What the account that is signed in last had on this device. */
export const accountBackup = (): Backup | undefined =>
  accountSession() && readBackups().find(isOf(currentOwner()));

/** What this device held before somebody signed in. */
export const guestBackup = (): SectionValues | undefined => readBackups().find(isOf(GUEST))?.values;
