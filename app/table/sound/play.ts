import { askForMusic, finishCrossFade, pauseAmbience, playMusicAfter, syncAmbience } from './ambience';
import { gameSound, stopEffects } from './effects';
import { type AudioSettings, answerFirst, mixer, openGraph, setLevels } from './mixer';

export type { SoundKind } from './kinds';
export { gameSound, playMusicAfter, syncAmbience };

type Speak = (request: 'stopSpeech') => unknown;

let speak: Speak | undefined;
let areSpeakersAwake = false;
let hadMusic: boolean | undefined;

/** Settings come from outside, so that this folder needs nothing of the application. */
export function configureAudio(settings: AudioSettings, toShell?: Speak): void {
  const hasMusic = settings.sound && settings.ambience;
  if (hasMusic && hadMusic === false) askForMusic();
  hadMusic = hasMusic;
  mixer.settings = settings;
  speak = toShell;
  if (settings.sound) wakeSpeakers();
  setLevels();
  if (hasMusic) syncAmbience();
  else pauseAmbience();
}

/** Browsers start their sound when it is first needed, and the whole page would wait for that; for this it does not. */
function wakeSpeakers() {
  if (areSpeakersAwake) return;
  areSpeakersAwake = true;
  navigator.mediaDevices?.enumerateDevices().catch(() => {});
}

export function pauseAudio(): void {
  mixer.epoch++;
  finishCrossFade();
  pauseAmbience();
  stopEffects();
  openGraph()
    ?.context.suspend()
    .catch(() => {});
  stopGuide();
}

export function resumeAudio(): void {
  if (document.hidden || !mixer.unlocked || !mixer.settings.sound) return;
  const context = openGraph()?.context;
  if (context && context.state !== 'running') context.resume().catch(() => {});
  syncAmbience();
}

/** Cancels speech in progress, the browser's and the Android shell's. */
export function stopGuide(): void {
  globalThis.speechSynthesis?.cancel();
  new Promise((resolve) => resolve(speak?.('stopSpeech'))).catch(() => {});
}

/** Pages that an older version left in the browser's cache still import this name. */
export const speakGuide = stopGuide;

function unlock(event: Event) {
  if (event instanceof KeyboardEvent && (event.repeat || event.ctrlKey || event.metaKey || event.altKey))
    return;
  mixer.unlocked = true;
  resumeAudio();
  answerFirst(event.type === 'pointerdown');
}

for (const press of ['pointerdown', 'pointerup', 'keydown'])
  document.addEventListener(press, unlock, { capture: true, passive: true });
// This file arrives after the first screen; a press may have come before it.
mixer.unlocked = navigator.userActivation?.hasBeenActive ?? false;

document.addEventListener('visibilitychange', () => (document.hidden ? pauseAudio() : resumeAudio()));
window.addEventListener('pageshow', resumeAudio);
window.addEventListener('focus', resumeAudio);
window.addEventListener('korvane-capture', (event) => {
  mixer.capturing = Boolean((event as CustomEvent).detail);
  if (mixer.capturing) stopGuide();
  setLevels();
});
window.addEventListener('korvane-remote-speaking', (event) => {
  mixer.remoteSpeaking = Boolean((event as CustomEvent).detail);
  setLevels();
});
