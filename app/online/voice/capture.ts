import { emit } from '../../core/events';
import { askShell, native } from '../../core/native';
import { unchanged } from '../../core/stale';
import { VOICE_CAPTURE } from './quality';
import { voice } from './state';

const PLACE = native
  ? 'les paramètres Android de Korvane'
  : 'les autorisations de ce site dans votre navigateur';

const SENTENCES: Record<string, string> = {
  NotAllowedError: `Autorisez le microphone dans ${PLACE}.`,
  NotFoundError: 'Aucun microphone disponible sur cet appareil.',
};

/** Some systems lend the microphone to one program at a time. */
const IN_USE = 'S’il sert à une autre application, fermez-la.';

export const CANCELLED = 'Demande de micro annulée. Réessayez dans le salon.';

const open = new Set<MediaStream>();

/** The sound system gives way to an open microphone, and the Android shell shows that there is one. */
function captureState(): void {
  askShell('voiceCapture', open.size > 0);
  emit('korvane-capture', open.size > 0);
}

/** Opens a microphone. It is silent until whoever asked for it lets it be heard. */
export async function openMicrophone(): Promise<MediaStream> {
  const devices = navigator.mediaDevices;
  if (!isSecureContext || !devices?.getUserMedia) {
    throw new Error('Le microphone nécessite l’application Android ou une connexion HTTPS.');
  }
  const isWanted = unchanged(() => [voice.mediaEpoch]);
  let stream: MediaStream | undefined;
  let failure = '';
  try {
    stream = await devices.getUserMedia({ audio: VOICE_CAPTURE, video: false });
    letThrough(stream, false);
  } catch (error) {
    failure = SENTENCES[(error as Error).name] ?? `Microphone indisponible. Vérifiez ${PLACE}. ${IN_USE}`;
  }
  if (!isWanted() || document.hidden) {
    closeMicrophone(stream);
    throw new Error(CANCELLED);
  }
  if (!stream) throw new Error(failure);
  open.add(stream);
  captureState();
  return stream;
}

export function closeMicrophone(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
  if (stream && open.delete(stream)) captureState();
}

/** Whether what the microphone hears goes any further. */
export function letThrough(stream: MediaStream, isHeard: boolean): void {
  for (const track of stream.getAudioTracks()) track.enabled = isHeard;
}
