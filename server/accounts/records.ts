import type { Store } from '../core/database';
import { looksOf } from './looks';

export interface Account {
  playerId: string;
  /** The name for signing in that the server has given. */
  username: string;
  email: string;
  emailVerified: boolean;
  /** A new address that waits for its code. */
  pendingEmail: string | null;
  /** The password's digest. */
  password: string;
}

/** How names are looked for: without regard to accents and capitals. */
export const nameKey = (name: string): string =>
  name.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().replace(/\s+/g, ' ').trim();

export interface Accounts {
  of(playerId: string): Account | undefined;
  /** The account with this address or sign-in name. */
  find(identifier: string): Account | undefined;
  /** Whether no account but the asking player's own bears the name, or one that can be taken for it. */
  isNameFree(name: string, playerId?: string): boolean;
  add(account: Omit<Account, 'emailVerified' | 'pendingEmail'>, name: string): void;
  /** Gives the account the name; the caller has made sure that it is free. */
  rename(playerId: string, name: string): void;
  change(playerId: string, change: Partial<Omit<Account, 'playerId' | 'username'>>): void;
}

export function accountRecords(store: Store): Accounts {
  const fields = `player_id AS playerId, username, email, email_verified AS emailVerified,
    pending_email AS pendingEmail, password`;
  const sql = {
    of: store.prepare(`SELECT ${fields} FROM accounts WHERE player_id = ?`),
    find: store.prepare(`SELECT ${fields} FROM accounts WHERE email = ? OR username = ?`),
    ownerOfLook: store
      .prepare('SELECT 1 FROM account_looks WHERE look IN (?, ?) AND player_id IS NOT ?')
      .pluck(),
    addLook: store.prepare('INSERT OR IGNORE INTO account_looks (player_id, look) VALUES (?, ?)'),
    forgetLooks: store.prepare('DELETE FROM account_looks WHERE player_id = ?'),
    withoutLook: store.prepare(`
      SELECT player_id AS playerId, name FROM accounts JOIN players ON id = player_id
      WHERE NOT EXISTS (SELECT 1 FROM account_looks WHERE account_looks.player_id = id)`),
    add: store.prepare(
      'INSERT INTO accounts (player_id, username, name_key, email, password) VALUES (?, ?, ?, ?, ?)',
    ),
    rename: store.prepare('UPDATE accounts SET name_key = ? WHERE player_id = ?'),
    change: store.prepare(
      'UPDATE accounts SET email = ?, email_verified = ?, pending_email = ?, password = ? WHERE player_id = ?',
    ),
  };
  const read = (row: unknown): Account | undefined => {
    const account = row as Account | undefined;
    return account && { ...account, emailVerified: !!account.emailVerified };
  };
  const of = (playerId: string) => read(sql.of.get(playerId));
  const noteLooks = (playerId: string, name: string) => {
    sql.forgetLooks.run(playerId);
    for (const look of looksOf(name)) sql.addLook.run(playerId, look);
  };
  // Accounts of earlier versions.
  for (const { playerId, name } of sql.withoutLook.all() as { playerId: string; name: string }[])
    noteLooks(playerId, name);

  return {
    of,
    find: (identifier) => read(sql.find.get(identifier, identifier.toLowerCase())),
    isNameFree: (name, playerId) => !sql.ownerOfLook.get(...looksOf(name), playerId ?? null),
    add: store.transaction(({ playerId, username, email, password }, name) => {
      sql.add.run(playerId, username, nameKey(name), email, password);
      noteLooks(playerId, name);
    }),
    rename: store.transaction((playerId, name) => {
      sql.rename.run(nameKey(name), playerId);
      noteLooks(playerId, name);
    }),
    change: (playerId, change) => {
      const account = of(playerId);
      // It may have been deleted while its new password was worked out.
      if (!account) return;
      const { email, emailVerified, pendingEmail, password } = { ...account, ...change };
      sql.change.run(email, Number(emailVerified), pendingEmail, password, playerId);
    },
  };
}
