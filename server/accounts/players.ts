/*
 * Keeps the row that guests and accounts both have in the players table. A rename touches the
 * accounts first where there is one, because only accounts own names; guests may share theirs.
 */
import { z } from 'zod';
import { cleanPlayerName } from '../../shared/player-name';
import type { Store } from '../core/database';
import type { Timers } from '../core/timers';
import { type Accounts, nameKey } from './records';

/**
 * Any string passes: one that has nothing left after cleaning becomes 'Joueur'.
 */
export const playerName = z.string().transform((name) => cleanPlayerName(name) || 'Joueur');

export interface Players {
  add(id: string, name: string): void;
  /** Gives the player the name, unless another account owns it. Returns the name that the player bears now. */
  rename(playerId: string, name: string): string;
  remove(playerId: string): void;
}

/** Guests and accounts alike. */
export function playerRecords(store: Store, accounts: Accounts, { now }: Pick<Timers, 'now'>): Players {
  const sql = {
    add: store.prepare('INSERT INTO players (id, name, name_key, created_at) VALUES (?, ?, ?, ?)'),
    name: store.prepare('SELECT name FROM players WHERE id = ?').pluck(),
    rename: store.prepare('UPDATE players SET name = ?, name_key = ? WHERE id = ?'),
    remove: store.prepare('DELETE FROM players WHERE id = ?'),
  };
  return {
    add: (id, name) => void sql.add.run(id, name, nameKey(name), now()),
    rename: (playerId, name) => {
      if (accounts.of(playerId)) {
        // A taken name is no error here: the caller gets the old name back and nothing is written.
        if (!accounts.isNameFree(name, playerId)) return sql.name.get(playerId) as string;
        accounts.rename(playerId, name);
      }
      // The key is written together with the name, since it is derived from it and would otherwise
      // find the player under the old one.
      sql.rename.run(name, nameKey(name), playerId);
      return name;
    },
    remove: (playerId) => void sql.remove.run(playerId),
  };
}
