import type { SavedSection, SavedSections, SectionName, SectionValue } from '../../shared/protocol/account';
import type { Store } from '../core/database';

interface Row {
  name: SectionName;
  revision: number;
  value: string;
}

export interface Sections {
  /** What the account has saved; nothing for a guest. */
  of(playerId: string): SavedSections;
  find(playerId: string, name: SectionName): SavedSection | undefined;
  /**
   * The record as JSON, and with it the account's sections. Those are handed on as they are stored: to read and write
   * them again would take long when they are large.
   */
  jsonWith(playerId: string, record: object): string;
  save(playerId: string, name: SectionName, revision: number, value: SectionValue): void;
  /** Whether this upload has been taken: its answer may have got lost, and other devices gone on from there. */
  hasTaken(playerId: string, upload: string): boolean;
  noteTaken(playerId: string, upload: string): void;
  /** How many characters the account's sections take. */
  sizeOf(playerId: string): number;
}

/** As many as a few devices send while one of them has no line. */
const MOST_UPLOADS = 30;

const sectionOf = ({ revision, value }: Row): SavedSection => ({ revision, value: JSON.parse(value) });

/** The choices that an account takes from one device to the next, section by section. */
export function accountSections(store: Store): Sections {
  const read = store.prepare('SELECT name, revision, value FROM account_sections WHERE player_id = ?');
  const find = store.prepare(
    'SELECT name, revision, value FROM account_sections WHERE player_id = ? AND name = ?',
  );
  const write = store.prepare(
    'REPLACE INTO account_sections (player_id, name, revision, value) VALUES (?, ?, ?, ?)',
  );
  const size = store
    .prepare('SELECT coalesce(sum(length(value)), 0) FROM account_sections WHERE player_id = ?')
    .pluck();
  const readUploads = store.prepare('SELECT uploads FROM accounts WHERE player_id = ?').pluck();
  const writeUploads = store.prepare('UPDATE accounts SET uploads = ? WHERE player_id = ?');
  const uploadsOf = (playerId: string): string[] => JSON.parse(readUploads.get(playerId) as string);
  const rowsOf = (playerId: string) => read.all(playerId) as Row[];
  return {
    of: (playerId) => Object.fromEntries(rowsOf(playerId).map((row) => [row.name, sectionOf(row)])),
    find: (playerId, name) => {
      const row = find.get(playerId, name) as Row | undefined;
      return row && sectionOf(row);
    },
    jsonWith: (playerId, record) => {
      const sections = rowsOf(playerId).map(
        ({ name, revision, value }) => `"${name}":{"revision":${revision},"value":${value}}`,
      );
      return `{"sections":{${sections}},${JSON.stringify(record).slice(1)}`;
    },
    save: (playerId, name, revision, value) =>
      void write.run(playerId, name, revision, JSON.stringify(value)),
    hasTaken: (playerId, upload) => uploadsOf(playerId).includes(upload),
    noteTaken(playerId, upload) {
      writeUploads.run(JSON.stringify([upload, ...uploadsOf(playerId)].slice(0, MOST_UPLOADS)), playerId);
    },
    sizeOf: (playerId) => size.get(playerId) as number,
  };
}
