import { state } from '../../core/state';
import { html, icon, type Markup } from '../../kit';
import { isActivating, isListening, voice } from '../voice/state';
import { maySpeakNow, talk } from './state';

/** Whether the microphone can't be opened now. An open one can always be closed. */
const isMicrophoneOff = (): boolean =>
  voice.isMuted &&
  (isActivating() ||
    voice.isJoining ||
    Boolean(talk.recording) ||
    !maySpeakNow() ||
    state.online.connection !== 'connected');

/** Says what a press does; its colour and its icon say how the microphone stands. */
export function microphoneButton(className: string, withText = false): Markup {
  const label = voice.isMuted ? 'Activer mon micro' : 'Couper mon micro';
  return html`<button type="button" class="${className} microphone${!voice.isMuted && ' live'}" data-social="mute-live" title="${label}" aria-label="${label}" aria-pressed="${String(!voice.isMuted)}"${
    isMicrophoneOff() && html` disabled`
  }>${icon(voice.isMuted ? 'mic' : 'mic-off')}${withText && html`<span>${label}</span>`}</button>`;
}

export function listeningButton(className: string, disabled = false): Markup {
  const listens = isListening();
  const label = `${listens ? 'Couper' : 'Rétablir'} l’écoute vocale sur cet appareil`;
  return html`<button type="button" class="${className}" data-social="toggle-listening" title="${label}" aria-label="${label}" aria-pressed="${String(!listens)}"${
    disabled && html` disabled`
  }>${icon(listens ? 'volume' : 'mute')}</button>`;
}

/** Only there while the browser holds the others' voices back. */
export const resumeButton = (className: string, label: string): Markup | false =>
  voice.isBlocked &&
  html`<button type="button" class="${className}" data-social="resume-audio" title="Reprendre le son" aria-label="${label}">${icon('play')}</button>`;
