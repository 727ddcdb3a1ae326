/** What the people who run a server hold against a player. */
export interface Sanction {
  kind: 'warning' | 'mute' | 'ban';
  reason: string;
  /** Milliseconds since the epoch; absent when no end is set. */
  expiresAt?: number;
}
