import type { Relation } from './friends';
import type { DeviceSession } from './session';

/** A player as the search shows one: only what this player lets the searching one see. */
export interface FoundPlayer {
  id: string;
  name: string;
  avatar?: string;
  avatarRevision?: string;
  relation: Relation;
  /** Absent when the player does not share it. */
  presence?: { online: boolean };
  bio?: string;
  languages?: string;
  /** Whether the player takes game invitations from the searching one. */
  canInvite: boolean;
}

export interface FoundPlayers {
  players: FoundPlayer[];
  nextCursor?: string;
}

export interface GameInvitation {
  id: string;
  direction: 'incoming' | 'outgoing';
  state: 'pending' | 'accepted' | 'declined' | 'cancelled' | 'expired' | 'unavailable';
  sender: { name: string };
  target: { name: string };
  /** Absent once the room is closed. */
  room?: {
    name: string;
    members: number;
    capacity: number;
    rules: { cardsPerPlayer?: number };
    deckCount: number;
  };
  /** Milliseconds since the epoch. */
  expiresAt: number;
  createdAt: number;
}

export interface SocialNotice {
  id: string;
  type: 'friend-request' | 'friend-accepted' | 'game-invitation';
  /** There is still something to do or to see about it. */
  active: boolean;
  readAt?: number;
  createdAt: number;
  actor: { id: string; name: string };
  invitation?: GameInvitation;
}

export interface SocialNotices {
  unreadCount: number;
  notifications: SocialNotice[];
}

/** Reply of `GET /v1/me/sessions`. */
export interface SignedInDevices {
  sessions: (DeviceSession & { current: boolean })[];
}

/** One sign of life of a page, or its farewell. */
export interface PresenceReport {
  /** One page from its start to its end. */
  clientId: string;
  /** Rises with every report of the page. */
  sequence: number;
  platform: 'android' | 'web';
  active: boolean;
  trackVisit?: true;
  visitId?: string;
}

export interface PresenceReply {
  /** The visit has been counted. */
  accepted: boolean;
  /** The code of the room in which the player has a place in a running game; absent while that is as it was. */
  table?: string | null;
}
