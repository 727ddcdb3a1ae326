import { maySpeak } from '../../../shared/conversation';
import { changeSetting } from '../../core/change-setting';
import { state } from '../../core/state';
import { setVoiceLevel } from '../../core/voice-level';
import { isTextOnly, roomPolicy, talk } from '../talk/state';
import { showConversation } from '../talk/view';
import { type Peer, peers } from './peers';
import { emitRemoteSpeech, monitorRemoteSpeech } from './speech';
import { isListening } from './state';

/** Who has been blocked by the host is silent here, whatever their device still sends. */
export const mayHear = (id: string): boolean => isListening() && !isTextOnly() && maySpeak(roomPolicy(), id);

export function applyPeerLevel({ id, audio }: Peer): void {
  setVoiceLevel(audio, state.settings.voiceChatVolume, mayHear(id));
  if (audio.muted) void monitorRemoteSpeech();
}

export function applyLevels(): void {
  for (const peer of peers.values()) applyPeerLevel(peer);
}

/** `rebind` attaches every voice anew: it would otherwise go on playing where nobody listens any more. */
export function resumePlayback(rebind = false): void {
  if (!talk.code || isTextOnly() || !isListening()) return;
  for (const peer of peers.values()) {
    applyPeerLevel(peer);
    void peer.playback.resume(rebind);
  }
}

/** Silences this device or lets it be heard again. It stays connected, and its microphone as it is. */
export function toggleListening(): void {
  if (isTextOnly()) return;
  const listens = !isListening();
  changeSetting('voiceListening', listens);
  if (!listens) emitRemoteSpeech(false);
  applyLevels();
  for (const audio of document.querySelectorAll<HTMLAudioElement>('.social-panel audio'))
    setVoiceLevel(audio, state.settings.voiceChatVolume, listens);
  if (listens) resumePlayback();
  showConversation();
}
