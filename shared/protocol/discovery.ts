import type { GameRules } from '../game/types';
import type { Discovery } from './room';

export type RoomLanguage = Discovery['language'];
export type RoomVoice = Discovery['voice'];

/** A player's search for people to play with, as the server holds it. */
export interface MatchmakingTicket {
  status: 'idle' | 'searching' | 'matched' | 'seated';
  /** The waiting room in which the search has ended. */
  roomCode?: string;
  /** Who would fit so far, the player included. */
  playersFound?: number;
  preferences?: { players: number; decks: number; language: RoomLanguage; voice: RoomVoice };
}

/** A room that the players outside may see. What would let them in without asking is not part of it. */
export interface DirectoryRow {
  roomId: string;
  /** Only for rooms that everybody may enter. */
  code?: string;
  name: string;
  members: number;
  capacity: number;
  mode: 'request' | 'public';
  hostName: string;
  bots: number;
  reserved: number;
  language: RoomLanguage;
  voice: RoomVoice;
  tableId: string;
  rules: GameRules;
  deckCount: number;
  state: 'open' | 'playing' | 'closed' | 'full' | 'host-away';
}

export interface DirectoryPage {
  rooms: DirectoryRow[];
  nextCursor?: string;
}

/** A player's request for a place, as that player sees it. */
export interface OwnRequest {
  id: string;
  roomId: string;
  roomName: string;
  state: 'pending' | 'accepted' | 'declined' | 'cancelled' | 'expired' | 'unavailable' | 'joined';
  /** When the host's time to answer ends, or the reservation. */
  expiresAt: number;
  /** Sent from another device of the player. */
  otherSession: boolean;
  reason?: string;
}

export interface OwnRequests {
  requests: OwnRequest[];
  /** The player has been told before, on whichever device, that the latest request has come to nothing. */
  isTold?: boolean;
  serverTime?: number;
}
