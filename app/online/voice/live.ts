import { on } from '../../core/events';
import { holdPageWhile } from '../../core/hold-page';
import { currentIdentity } from '../../core/server';
import { talk } from '../talk/state';
import { resetVoiceHealth } from './inspect';
import { followVoices, joinByItself, leaveLive, suspendVoiceNetwork } from './join';
import { applyLevels, resumePlayback } from './listening';
import { muteMicrophone, reviveMicrophone } from './microphone';
import { queueSignal } from './signals';
import { isActivating, isListening, participants, voice } from './state';
import './monitor';

// What the conversation calls of live voice.
export { resumePlayback, toggleListening } from './listening';
export { toggleMicrophone } from './microphone';
export { applyLevels, followVoices, joinByItself, leaveLive, muteMicrophone };

/** The player is back: whatever the system has stopped meanwhile goes on. */
export function resumeVoice(): void {
  resetVoiceHealth();
  resumePlayback();
  reviveMicrophone();
}

const areOthersHeard = () =>
  voice.isJoined &&
  isListening() &&
  participants().some(({ id, muted }) => !muted && id !== currentIdentity());
holdPageWhile(() => !voice.isMuted || isActivating() || areOthersHeard());

on('korvane-social', (message) => {
  if (message.type === 'voice-signal') queueSignal(message.from, message.signal);
});
on('korvane-disconnected', suspendVoiceNetwork);
on('korvane-audio-route', () => {
  resetVoiceHealth();
  resumePlayback(true);
});
// Browsers let voices begin with a press; it never touches the microphone.
document.addEventListener('pointerdown', () => {
  if (talk.code && voice.isBlocked) resumePlayback();
});
