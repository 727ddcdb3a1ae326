import type { SavedSections, SectionName, SectionValue } from '../../shared/protocol/account';
import type { Store } from '../core/database';

interface Row {
  name: SectionName;
  revision: number;
  value: string;
}

export interface Sections {
  /** What the account has saved; nothing for a guest. */
  of(playerId: string): SavedSections;
  save(playerId: string, name: SectionName, revision: number, value: SectionValue): void;
}

/** The choices that an account takes from one device to the next, section by section. */
export function accountSections(store: Store): Sections {
  const read = store.prepare('SELECT name, revision, value FROM account_sections WHERE player_id = ?');
  const write = store.prepare(
    'REPLACE INTO account_sections (player_id, name, revision, value) VALUES (?, ?, ?, ?)',
  );
  return {
    of: (playerId) =>
      Object.fromEntries(
        (read.all(playerId) as Row[]).map(({ name, revision, value }) => [
          name,
          { revision, value: JSON.parse(value) },
        ]),
      ),
    save: (playerId, name, revision, value) =>
      void write.run(playerId, name, revision, JSON.stringify(value)),
  };
}
