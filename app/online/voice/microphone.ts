import { unchanged } from '../../core/stale';
import { toast } from '../../core/toast';
import { maySpeakNow, talk } from '../talk/state';
import { showConversation } from '../talk/view';
import { closeMicrophone, letThrough, openMicrophone } from './capture';
import { isSending } from './health';
import { ensureListening, onVoice, reportMicrophone } from './join';
import { resumePlayback } from './listening';
import { peers } from './peers';
import { isActivating, voice } from './state';
import { setAllTracks } from './tracks';

const REPAIRING = 'Reprise du microphone…';
const INTERRUPTED = 'Micro interrompu. Touchez le micro pour le réactiver.';
const MOST_REPAIRS = 3;
/** The system may take the microphone for a moment, for a call that is refused for instance. */
const SYSTEM_PAUSE = 2500;

let repair: Promise<void> | undefined;
/** Repairs since the microphone last worked for certain. */
let repairs = 0;
let systemTimer: ReturnType<typeof setTimeout> | undefined;

type Listener = () => void;
const renewListeners: Listener[] = [];
/** The microphone is another one; what was measured of the old one is worth nothing. */
export const onRenewal = (listener: Listener): void => void renewListeners.push(listener);
const renewed = () => {
  for (const listener of renewListeners) listener();
};

const forgetRepairs = () => {
  clearTimeout(systemTimer);
  repairs = 0;
};
onVoice('left', () => clearTimeout(systemTimer));

/** The microphone button: silences an open microphone, or opens one. */
export async function toggleMicrophone(): Promise<void> {
  // This press may be what the browser has waited for to let the others be heard.
  resumePlayback();
  if (!voice.isMuted) return muteMicrophone();
  if (isActivating() || talk.recording) return;
  if (!maySpeakNow()) throw new Error('Votre microphone est bloqué par l’hôte.');
  voice.activation = ++voice.microphoneEpoch;
  voice.error = '';
  showConversation();
  const isLatest = unchanged(() => [voice.activation]);
  const isWanted = unchanged(() => [voice.microphoneEpoch]);
  let stream: MediaStream | undefined;
  const check = () => {
    if (isWanted() && voice.isJoined && maySpeakNow()) return;
    throw new Error('Votre microphone est bloqué ou la demande a été annulée.');
  };
  try {
    await ensureListening();
    if (!isWanted() || !voice.isJoined) throw new Error('La demande de micro a été annulée.');
    for (const { pc } of peers.values()) if (pc.connectionState === 'failed') pc.restartIce();
    stream = await openMicrophone();
    check();
    voice.microphone = stream;
    watchMicrophone(stream);
    forgetRepairs();
    await reportMicrophone(false);
    check();
    await setAllTracks(stream.getAudioTracks()[0]);
    check();
    letThrough(stream, true);
    voice.isMuted = false;
    renewed();
    resumePlayback();
  } catch (error) {
    closeMicrophone(stream);
    // The player has asked again meanwhile, perhaps in another room.
    if (!isLatest()) return;
    void muteMicrophone();
    voice.error = (error as Error).message;
    throw error;
  } finally {
    showConversation();
  }
}

/** Silences the microphone at once and gives it back to the system. */
export async function muteMicrophone(): Promise<void> {
  voice.microphoneEpoch++;
  const isSame = unchanged(() => [voice.microphoneEpoch, talk.code]);
  forgetRepairs();
  voice.isMuted = true;
  closeMicrophone(voice.microphone);
  voice.microphone = undefined;
  showConversation();
  await setAllTracks(undefined);
  if (isSame() && voice.isJoined) await reportMicrophone(true).catch(() => {});
}

/** A microphone can be unplugged, or taken by the system for a call. */
function watchMicrophone(stream: MediaStream): void {
  const [track] = stream.getAudioTracks();
  if (!track) return;
  const renew = () => {
    const isOurs = voice.microphone === stream && !voice.isMuted;
    if (isOurs && !document.hidden && maySpeakNow()) void repairMicrophone();
  };
  track.addEventListener('ended', renew);
  track.addEventListener('mute', () => {
    clearTimeout(systemTimer);
    systemTimer = setTimeout(() => track.muted && renew(), SYSTEM_PAUSE);
  });
  track.addEventListener('unmute', forgetRepairs);
}

export function repairMicrophone(): Promise<void> {
  repair ??= renewMicrophone().finally(() => {
    repair = undefined;
    if (voice.error === REPAIRING) voice.error = '';
    showConversation();
  });
  return repair;
}

/** A page that comes back into sight may find that its microphone has gone meanwhile. */
export function reviveMicrophone(): void {
  if (voice.isMuted || document.hidden || !voice.microphone) return;
  if (!isSending(voice.microphone.getAudioTracks()[0])) void repairMicrophone();
}

async function giveUp(): Promise<void> {
  const muted = muteMicrophone();
  voice.error = INTERRUPTED;
  showConversation();
  // Whoever believes to be heard has to know it at the table too.
  if (!talk.isOpen) toast(INTERRUPTED, 'error');
  await muted;
}

/** Puts a new capture in the place of one that no longer gives any sound, as often as it is worth trying. */
async function renewMicrophone(): Promise<void> {
  if (repairs >= MOST_REPAIRS) return giveUp();
  repairs++;
  const former = voice.microphone;
  const isSame = unchanged(() => [voice.microphoneEpoch, talk.code]);
  const isWanted = () => isSame() && !voice.isMuted && maySpeakNow();
  voice.error = REPAIRING;
  showConversation();
  let stream: MediaStream | undefined;
  try {
    stream = await openMicrophone();
    if (isWanted()) await setAllTracks(stream.getAudioTracks()[0]);
    if (!isWanted()) return closeMicrophone(stream);
    voice.microphone = stream;
    watchMicrophone(stream);
    letThrough(stream, true);
    closeMicrophone(former);
    renewed();
    if (voice.isJoined) await reportMicrophone(false);
  } catch {
    closeMicrophone(stream);
    if (isSame()) await giveUp();
  }
}
