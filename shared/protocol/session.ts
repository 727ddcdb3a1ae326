/** One server session as the game server returns it, with the two flags that only the page sets. */
export interface Session {
  id: string;
  token: string;
  recoveryToken?: string;
  /** Milliseconds since the epoch. */
  expiresAt?: number;
  account?: true;
  details?: AccountDetails;
  expired?: boolean;
  revoked?: boolean;
}

/** A device on which a player is signed in. */
export interface DeviceSession {
  id: string;
  platform: 'android' | 'web';
  /** Words by which its owner recognises it. */
  device: string | null;
  /** Milliseconds since the epoch. */
  createdAt: number;
  lastSeen: number;
  expiresAt: number;
}

/** What the server tells about a registered account. */
export interface AccountDetails {
  email?: string;
  emailVerified?: boolean;
  /** A new address that replaces the present one once its code has been typed. */
  pendingEmail?: string;
  /** The server can send mails. */
  mailConfigured?: boolean;
  /** The name for signing in that the server has given. */
  username?: string;
  /** From when on a new code may be asked for, for the present address and for the new one. */
  verificationChallenge?: { resendAt: number };
  emailChangeChallenge?: { resendAt: number };
  verificationRequired?: boolean;
}

export interface Profile {
  name: string;
  /** The id of a portrait, or `photo`. */
  avatar: string;
  /** The player's photo as a data address. */
  avatarPhoto?: string;
  bio?: string;
  languages?: string;
  /** Who may see or do what, by the question's key. */
  privacy?: Record<string, string>;
  [field: string]: unknown;
}

export interface Health {
  service: string;
  paymentsConfigured: boolean;
  /** The server counts page views. */
  trafficTimeline?: boolean;
  /** A request that comes again with the same id gets its first answer. */
  answersOnce?: boolean;
}

/** The header with the id of a request that changes something. */
export const REQUEST_ID = 'X-KV-Request';

/** What a player may use. */
export interface Rights {
  entitlements?: string[];
  deckCount?: number;
  inventoryOverrides?: unknown;
  inventoryRevision?: unknown;
  catalogPublication?: unknown;
}

/** Reply of `GET /v1/me`. */
export interface Me extends Rights {
  id: string;
  name: string;
  account?: AccountDetails;
  recoveryToken?: string;
}
