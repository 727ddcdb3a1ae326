import { canUseVoice } from '../../../shared/game';
import type { VoiceParticipant } from '../../../shared/protocol/talk';
import { state } from '../../core/state';
import type { Reception } from './reception';

/** What the page knows and shows of live voice; everything that does something with it is loaded when needed. */
export const voice = {
  /** This device takes part in the room's live voice. */
  isJoined: false,
  isJoining: false,
  /** The local microphone isn't being sent. */
  isMuted: true,
  /** The request by which the microphone was last asked for, as `microphoneEpoch` counts them. */
  activation: -1,
  /** The capture of the live microphone; it outlives a lost connection. */
  microphone: undefined as MediaStream | undefined,
  /** What the player has to know, or has to do. */
  error: '',
  /** A remote voice waits for the player to touch the page. */
  isBlocked: false,
  connected: 0,
  reception: undefined as Reception | undefined,
  /** The participants who are being heard now. */
  speaking: [] as readonly string[],

  // Each counts what makes the work in progress worthless: closing the conversation for whoever waits for a
  // microphone, muting for whoever puts it on the connections, leaving for whoever talks with the server.
  mediaEpoch: 0,
  microphoneEpoch: 0,
  liveEpoch: 0,
};

/** Who takes part in live voice, as the room last said. */
export const participants = (): readonly VoiceParticipant[] => {
  const { game, voice: live } = state.online.room ?? {};
  return live?.participants?.filter(({ id }) => canUseVoice(game, id)) ?? [];
};

/** The microphone is being opened. Whatever closes a microphone ends that, too, also while the browser still asks. */
export const isActivating = (): boolean => voice.isMuted && voice.activation === voice.microphoneEpoch;

/** The player wants to hear the others on this device. */
export const isListening = (): boolean => state.settings.voiceListening !== false;

/** A page out of sight stays connected while its microphone is open. */
export const canListenNow = (): boolean =>
  !document.hidden || (voice.microphone !== undefined && !voice.isMuted);
