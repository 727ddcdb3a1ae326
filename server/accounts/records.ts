import type { Store } from '../core/database';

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

/** Names that look alike are one name: nobody passes for somebody else by an accent or a capital. */
export const nameKey = (name: string): string =>
  name.normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().replace(/\s+/g, ' ').trim();

export interface Accounts {
  of(playerId: string): Account | undefined;
  /** The account with this address or sign-in name. */
  find(identifier: string): Account | undefined;
  /** Whether no account but the asking player's own bears the name. */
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
    ownerOfName: store.prepare('SELECT player_id FROM accounts WHERE name_key = ?').pluck(),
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

  return {
    of,
    find: (identifier) => read(sql.find.get(identifier, identifier.toLowerCase())),
    isNameFree: (name, playerId) => {
      const owner = sql.ownerOfName.get(nameKey(name));
      return owner === undefined || owner === playerId;
    },
    add: ({ playerId, username, email, password }, name) =>
      void sql.add.run(playerId, username, nameKey(name), email, password),
    rename: (playerId, name) => void sql.rename.run(nameKey(name), playerId),
    change: (playerId, change) => {
      const account = of(playerId);
      // It may have been deleted while its new password was worked out.
      if (!account) return;
      const { email, emailVerified, pendingEmail, password } = { ...account, ...change };
      sql.change.run(email, Number(emailVerified), pendingEmail, password, playerId);
    },
  };
}
