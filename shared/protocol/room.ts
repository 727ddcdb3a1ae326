import type { BotPace } from '../bots';
import type { Difficulty, GameAction, GameRules, GameView, RoomClockFields } from '../game/types';
import type { Salon } from '../salon';
import type { IceServer, VoiceList, VoiceParticipant, VoiceSignal } from './talk';

export type { BotPace };

/** One person or robot of a room, as every member sees it. */
export interface Member {
  id: string;
  name: string;
  avatar?: string;
  avatarRevision?: string;
  bot?: boolean;
  /** A robot that stands in for this player. */
  temporaryBot?: boolean;
  connected: boolean;
  /** Server time until which a disconnected player may come back before a robot takes the seat. */
  reconnectUntil?: number;
  atTable?: boolean;
  spectating?: boolean;
}

export interface Discovery {
  kind: 'match' | 'public';
  name: string;
  capacity: number;
  ready: string[];
  revision: string | number;
  language: 'any' | 'fr' | 'en';
  voice: 'optional' | 'off';
  invitesOpen: boolean;
}

export type AdmissionMode = 'private' | 'request' | 'public';

export interface AdmissionRequest {
  id: string;
  user: { name: string };
  state: 'pending' | 'accepted';
  expiresAt: number;
}

export interface Admission {
  mode: AdmissionMode;
  open: boolean;
  requests: AdmissionRequest[];
}

export interface ChatMessage {
  id: string;
  kind: 'text' | 'voice';
  authorId: string;
  author: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  text?: string;
  durationMs?: number;
}

export interface Conversation {
  text: boolean;
  recorded: boolean;
  live: boolean;
  reactions: boolean;
  muteAll: boolean;
  mutedIds: string[];
}

export interface SalonProposal {
  ownerId: string;
  ownerName: string;
  revision: string;
  salon: Salon;
}

export interface RoomDecor {
  selected: SalonProposal;
  proposals: SalonProposal[];
  locked: boolean;
}

/** A room as one of its members sees it. The page never builds one, it only holds the latest. */
export interface Room extends RoomClockFields {
  /** What the room is called in requests; it never changes. */
  code: string;
  /** The code to hand out to newcomers, which changes when somebody is excluded. */
  inviteCode?: string;
  name?: string;
  capacity?: number;
  hostId: string;
  members: Member[];
  rules: GameRules;
  deckCount: number;
  pace?: BotPace;
  difficulty: Difficulty;
  game?: GameView | null;
  inLobby?: boolean;
  tournamentId?: string;
  canStartNextRound?: boolean;
  canJoinTable?: boolean;
  discovery?: Discovery;
  admission?: Admission;
  invitesOpen?: boolean;
  messages?: ChatMessage[];
  voice?: { allowed: boolean; iceServers?: IceServer[]; participants?: VoiceParticipant[] };
  conversation?: Conversation;
  decor?: RoomDecor;
}

/** One part of a record after the other; two places stand for those that the reader holds from the first up to the second. */
export type News = (object | undefined | [from: number, to: number])[][];

/** The page's stream has the room's record of this time, or a newer one, on its way already. */
export interface RecordOnItsWay {
  code: string;
  serverTime: number;
  isOnItsWay: true;
}

/** What the page asks of the room it is in. */
export type RoomMessage =
  /** `page` is the one that listens: its stream brings it the room, and the answer is a `RecordOnItsWay`. */
  | { type: 'action'; action: GameAction; page?: string }
  | { type: 'watchHand'; targetId: string }
  | { type: 'reclaimTurn' }
  /** `withdraws` is false when the player had no hand to give up. */
  | { type: 'leaveTable'; withdraws?: boolean }
  | { type: 'joinTable' }
  | { type: 'rematch-start' }
  | { type: 'return-lobby' }
  | { type: 'kick'; targetId: string }
  | { type: 'addBot' }
  | { type: 'start'; revision?: string | number }
  | { type: 'ready'; revision?: string | number; ready?: boolean }
  | { type: 'configureRoom'; capacity?: number; rules?: GameRules; deckCount?: number }
  | { type: 'configurePrivate'; name: string; capacity: number }
  | { type: 'difficulty'; difficulty: Difficulty }
  | { type: 'pace'; pace: BotPace }
  | { type: 'rules'; rules: GameRules }
  | { type: 'decks'; deckCount: number }
  | { type: 'leaveSalon' }
  | { type: 'leave' }
  | { type: 'proposeSalon'; salon: Salon }
  | { type: 'withdrawSalon' }
  | { type: 'chooseSalon'; ownerId: string; revision: string }
  | { type: 'conversation'; [change: string]: unknown };

export interface TableReaction {
  id: string;
  playerId: string;
  emoji: string;
}

/**
 * One frame of a room's event stream. What tells a part of the record says when that was so, by the room's own time: it
 * may arrive before or after a record that knows more.
 */
export type StreamMessage =
  /** With `news` the room is put together by `recordReader`. */
  | { type: 'room'; room: Room; news?: News }
  | { type: 'chat'; message: ChatMessage }
  | ({ type: 'voice-presence' } & VoiceList)
  | { type: 'voice-signal'; from: string; signal: VoiceSignal }
  | { type: 'conversation-policy'; hostId: string; conversation: Conversation; serverTime: number }
  /** `keepsSeat` says that the player's seat is kept for a while. */
  | { type: 'discovery-closed'; code: string; reason: string; keepsSeat?: boolean }
  /** Something holds against the player from now on, in the words of the server. */
  | { type: 'sanction'; sentence: string }
  /** What has happened in the room, in the words of the server. */
  | { type: 'news'; sentence: string }
  | { type: 'friends-updated' }
  | { type: 'social-updated' }
  | { type: 'reaction'; reaction: TableReaction };

/** Every stream message but the room record itself travels on as a window event. */
export type SocialMessage = Exclude<StreamMessage, { type: 'room' }>;
