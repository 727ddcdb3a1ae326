import { fetchInTurn } from '../../../shared/protocol/crowd';
import { holdPageWhile } from '../../core/hold-page';
import { currentSession, serverUrl } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { setVoiceLevel } from '../../core/voice-level';
import { fetchWatched } from '../../core/watched-stream';
import { html, icon } from '../../kit';
import { element, fill } from '../../kit/fill';
import { monitorRemoteSpeech } from '../voice/speech';
import { isListening } from '../voice/state';
import { secondsOf } from './entries';
import { talk } from './state';

const NOT_HERE = 'Ce message vocal n’a pas pu être chargé. Vérifiez votre connexion.';

const DAMAGED = 'Ce message vocal est abîmé et ne peut pas être écouté en entier.';
const NO_OUTPUT =
  'Aucune sortie audio sur cet appareil. Branchez un casque ou un haut-parleur, puis réessayez.';
/** Firefox blames the recording for a device that can't make a sound. */
const WITHOUT_OUTPUT = /MediaSink/;

/** Local addresses of the messages that were fetched, by room and message. */
const fetched = new Map<string, string>();

const players = () => Array.from(document.querySelectorAll<HTMLAudioElement>('.social-panel audio'));
holdPageWhile(() => players().some(({ paused }) => !paused));

export function forgetAudio(): void {
  for (const audio of players()) audio.pause();
  for (const address of fetched.values()) forget(address);
}

function forget(address: string): void {
  URL.revokeObjectURL(address);
  for (const [key, known] of fetched) if (known === address) fetched.delete(key);
}

async function fetchAudio(id: string): Promise<string> {
  const key = `${talk.code}/${id}`;
  const known = fetched.get(key);
  if (known) return known;
  const address = `${serverUrl()}/v1/rooms/${talk.code}/audio/${id}`;
  const headers = { Authorization: `Bearer ${currentSession()?.token}` };
  const isSameRoom = unchanged(() => [talk.code]);
  const response = await fetchInTurn(() => fetchWatched(address, { headers }), isSameRoom).catch(() => {
    throw new Error(NOT_HERE);
  });
  if (!response.ok) throw new Error('Ce message vocal n’est plus disponible.');
  const recorded = await response.blob().catch(() => {
    throw new Error(NOT_HERE);
  });
  const audio = URL.createObjectURL(recorded);
  fetched.set(key, audio);
  return audio;
}

function show(button: HTMLElement, symbol: string, label: string): void {
  fill(button.querySelector('span')!, icon(symbol));
  button.ariaLabel = label;
}

function makePlayer(address: string, button: HTMLElement, lengthMs: number): HTMLAudioElement {
  const audio = element(html`<audio aria-label="Message vocal"></audio>`) as HTMLAudioElement;
  audio.src = address;
  // Browsers do not know how long their own recordings are before they have played them.
  const length = () => (Number.isFinite(audio.duration) ? audio.duration * 1000 : lengthMs);
  audio.addEventListener('timeupdate', () => {
    const played = audio.currentTime * 1000;
    button.querySelector('progress')!.value = length() ? Math.min(1, played / length()) : 0;
    button.querySelector('b')!.textContent = `${secondsOf(played)} / ${secondsOf(length())} s`;
  });
  audio.addEventListener('play', () => show(button, 'stop', 'Mettre le message vocal en pause'));
  audio.addEventListener(
    'pause',
    () => audio.isConnected && show(button, 'play', 'Reprendre le message vocal'),
  );
  audio.addEventListener('ended', () => show(button, 'play', 'Réécouter le message vocal'));
  audio.addEventListener('error', () => {
    const isGood = WITHOUT_OUTPUT.test(audio.error?.message ?? '');
    // The next press fetches it anew: it may have been damaged on its way here.
    if (!isGood) forget(address);
    audio.remove();
    show(button, 'play', 'Réessayer d’écouter le message vocal');
    toast(isGood ? NO_OUTPUT : DAMAGED, 'error');
  });
  for (const change of ['playing', 'pause', 'ended', 'error', 'volumechange']) {
    audio.addEventListener(change, () => void monitorRemoteSpeech());
  }
  return audio;
}

/** Of several messages on their way, the one that was pressed last plays. */
let latest = '';

/** Plays a recorded message, or pauses it; one at a time. */
export async function playMessage(button: HTMLButtonElement): Promise<void> {
  const id = button.dataset.messageId!;
  const message = state.online.room?.messages?.find((one) => one.id === id);
  if (!message || button.disabled) return;
  const hadFocus = document.activeElement === button;
  button.disabled = true;
  latest = id;
  try {
    const holder = button.nextElementSibling!;
    let audio = holder.querySelector('audio');
    if (!audio) {
      const address = await fetchAudio(id);
      // The player has left the room meanwhile, and nothing could stop the message any more.
      if (!holder.isConnected) return;
      audio = makePlayer(address, button, message.durationMs ?? 0);
      holder.append(audio);
    }
    setVoiceLevel(audio, state.settings.voiceChatVolume, isListening());
    if (!audio.paused) return audio.pause();
    if (latest !== id) return;
    for (const other of players()) other.pause();
    await audio.play().catch((error) => {
      // What is wrong with the recording itself is told where that is heard of, and a pause is no fault.
      if (!audio.error && error.name !== 'AbortError') throw error;
    });
  } finally {
    button.disabled = false;
    if (hadFocus && document.activeElement === document.body) button.focus({ preventScroll: true });
  }
}
