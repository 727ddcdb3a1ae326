import type { Rights, Session } from './session';

/** What an account keeps on its server, in the order in which it is written. */
export const SYNC_SECTIONS = ['profile', 'salon', 'preferences', 'presets', 'tutorial'] as const;
export type SectionName = (typeof SYNC_SECTIONS)[number];
export type SectionValue = Record<string, unknown>;
export type SectionValues = Record<SectionName, SectionValue>;

export interface SavedSection {
  /** Rises with every change. */
  revision: number;
  value: SectionValue;
}
export type SavedSections = Partial<Record<SectionName, SavedSection>>;

/** What a player has achieved online, on whatever device. */
export interface OfficialResults {
  totals: { completed: number; wins: number };
  hands: { completed: number };
  /** The latest games, newest first. */
  history: { won: boolean; date: number; players: number }[];
}

/** Reply of `GET` and `POST /v1/sync`. */
export interface SyncSnapshot extends Rights {
  sections: SavedSections;
  officialResults?: OfficialResults;
  /** Only in a refusal: what has changed on the server since the page last heard of it. */
  conflicts?: SectionName[];
}

/** Body of `POST /v1/sync`. */
export interface SyncChanges {
  changes: SavedSections;
}

/** When the next code may be asked for. */
export interface CodeReply {
  message: string;
  resendAt: number;
  resendAfterSeconds: number;
}

export interface VerifyReply {
  message: string;
  userId: string;
  /** The session is no longer valid. */
  requiresLogin: boolean;
}

export interface ResetReply {
  message: string;
  userId: string;
}

/** Reply to a registration: the account's session, and whether a code is on its way. */
export interface Registration extends Session {
  name: string;
  emailSent: boolean;
  mailConfigured: boolean;
}

export type SecurityReply = { message: string } & (
  | Session
  | (Omit<CodeReply, 'message'> & { pendingEmail: string })
);

export interface Availability {
  fields: Partial<Record<'name' | 'email', { available: boolean; message: string }>>;
}
