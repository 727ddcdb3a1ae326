/** What a device can record a message in, the preferred way first. */
export const AUDIO_TYPES = ['audio/webm;codecs=opus', 'audio/mp4', 'audio/ogg;codecs=opus'] as const;
export type AudioType = (typeof AUDIO_TYPES)[number];

/** In milliseconds. */
export const LONGEST_RECORDING = 45_000;

/** One server that helps two devices find a way to each other, as a peer connection takes it. */
export interface IceServer {
  urls: string[];
  username?: string;
  credential?: string;
}

export interface VoiceParticipant {
  id: string;
  /** The microphone is off. */
  muted: boolean;
  /** The page that has the voice, of which nobody hears but the player's own pages. */
  page?: string;
}

/** Tells the room that the player takes part in live voice, and how the microphone stands, or takes part no more. */
export type VoicePresence = { page: string } & (
  | { joined: true; protocol: number; muted: boolean }
  | { joined: false }
);

/** Who takes part in live voice at a moment of the server's time. */
export interface VoiceList {
  participants: VoiceParticipant[];
  serverTime: number;
}

interface SessionDescription {
  type: 'offer' | 'answer';
  sdp: string;
}

export interface IceCandidate {
  candidate: string;
  sdpMid?: string | null;
  sdpMLineIndex?: number | null;
  usernameFragment?: string | null;
}

/** What two devices say to each other, by way of the server, to connect. */
export type VoiceSignal = (
  | { description: SessionDescription }
  | { candidate: IceCandidate }
  /** Asks the other one to build the connection anew. */
  | { reset: true }
) & {
  /** Tells one connection of a pair from the ones before it; clients of an older version send none. */
  connectionId?: string;
};

/** Says over the connection itself what has been sent on it, so that the other side can tell silence from loss. */
export interface VoiceHealthMessage {
  v: 1;
  seq: number;
  /** The microphone is really being sent. */
  active: boolean;
  /** Audio packets sent so far. */
  packets: number;
}
