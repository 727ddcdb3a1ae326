import { maySpeak } from '../../../shared/conversation';
import { canUseVoice } from '../../../shared/game';
import type { VoiceParticipant } from '../../../shared/protocol/talk';
import { isAway, participantOf, type RoomRecord } from '../record';
import type { TalkRules } from './rules';

/** Whoever only watches, or has withdrawn, writes. */
export const mayUseVoice = (room: RoomRecord, id: string): boolean => canUseVoice(room.game, id);

const isStillThere = (room: RoomRecord, id: string): boolean =>
  room.conversation.live && !!participantOf(room, id) && !isAway(room, id) && mayUseVoice(room, id);

/** After every change of the room: who has gone, or may not use live voice any more, takes no part in it. */
export function followVoices(room: RoomRecord): void {
  const staying = room.voices.filter(({ id }) => isStillThere(room, id));
  if (staying.length < room.voices.length) room.voices = staying;
}

/** A player has one voice. Whichever page opens it last has it, also on another device. */
export function joinVoices(room: RoomRecord, voice: VoiceParticipant): void {
  const isKnown = room.voices.some(({ id }) => id === voice.id);
  room.voices = isKnown
    ? room.voices.map((other) => (other.id === voice.id ? voice : other))
    : [...room.voices, voice];
}

export function leaveVoices(room: RoomRecord, id: string, page: string | undefined): void {
  room.voices = room.voices.filter((voice) => voice.id !== id || voice.page !== page);
}

/** Who takes part in live voice, as far as this member may know. A microphone that the host has blocked is off, whatever its device says. */
export const voicesFor = (
  room: RoomRecord,
  viewerId: string,
  { isBlocked, isMuted }: TalkRules,
): VoiceParticipant[] =>
  room.voices
    .filter(({ id }) => id === viewerId || !(isBlocked(viewerId, id) || isMuted(id)))
    .map(({ id, muted, page }) => ({
      id,
      muted: muted || !maySpeak(room.conversation, id),
      ...(id === viewerId && { page }),
    }));
