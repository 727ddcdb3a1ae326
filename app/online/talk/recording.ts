/*
 * Records a voice message, lets the player hear it and sends it. talk.recording holds the stage:
 * undefined, 'starting' while the microphone opens, 'running' while the recorder works, and
 * 'ready' once a message waits. The stop handler in record is the one place that turns slices into
 * audio, however the recording came to its end; stopRecording waits for it, and sendRecording
 * relies on that. cancelRecording leads back to undefined from whichever stage.
 */
import { fetchInTurn } from '../../../shared/protocol/crowd';
import type { ChatMessage } from '../../../shared/protocol/room';
import { AUDIO_TYPES, LONGEST_RECORDING } from '../../../shared/protocol/talk';
import { holdPageWhile } from '../../core/hold-page';
import { idHeader } from '../../core/repeats';
import { currentSession, serverUrl } from '../../core/server';
import { UnheardError } from '../../core/server-errors';
import { unchanged } from '../../core/stale';
import { toast } from '../../core/toast';
import { uuid } from '../../core/uuid';
import { fetchWatched } from '../../core/watched-stream';
import { CANCELLED, closeMicrophone, letThrough, openMicrophone } from '../voice/capture';
import { muteMicrophone } from '../voice/microphone';
import { VOICE_RECORDING_BITRATE } from '../voice/quality';
import { isListening, voice } from '../voice/state';
import { say } from './messages';
import { policy, talk } from './state';
import { showConversation } from './view';

const SHORTEST = 250;
/**
 * Counts the bytes of all slices together. Going beyond it stops the recorder but keeps the
 * message.
 */
const MOST_BYTES = 1_900_000;
const SLICE = 500;
const TICK = 250;

/**
 * ended resolves after the stop handler has done its work, so whoever awaits it finds audio and
 * talk.recording settled.
 */
interface Run {
  recorder: MediaRecorder;
  isDiscarded: boolean;
  ended: Promise<void>;
}

let run: Run | undefined;
/**
 * The finished message, kept after a failed sending so that it can be sent again.
 */
let audio: Blob | undefined;
/** However often the finished message is sent, it is said once. */
let requestId = '';
let preview: HTMLAudioElement | undefined;

holdPageWhile(() => talk.recording !== undefined);

/**
 * Asked before the start, again once the microphone is open, and before sending, since the host
 * may change the policy in between.
 */
function checkAllowed(): void {
  if (!policy().recorded) throw new Error('L’hôte a désactivé les messages vocaux.');
}

/** The record button: begins a message, or finishes the running one. */
export async function startRecording(): Promise<void> {
  if (talk.recording === 'running') return stopRecording();
  // Nothing begins while a microphone is still opening or a finished message waits to be sent or
  // discarded.
  if (talk.recording) return;
  checkAllowed();
  if (!('MediaRecorder' in window)) {
    throw new Error('L’enregistrement audio n’est pas disponible sur cet appareil.');
  }
  talk.recording = 'starting';
  voice.error = '';
  showConversation();
  // Turns false once the room or the media epoch has changed, which means that this request is out
  // of date.
  const isWanted = unchanged(() => [talk.code, voice.mediaEpoch]);
  let microphone: MediaStream | undefined;
  try {
    if (!voice.isMuted) await muteMicrophone();
    // The room hears of the closed microphone first; the player may have closed the conversation meanwhile.
    if (!isWanted()) throw new Error(CANCELLED);
    microphone = await openMicrophone();
    // Opening the microphone may take as long as the player needs to answer the browser's
    // question.
    checkAllowed();
    const type = AUDIO_TYPES.find((one) => MediaRecorder.isTypeSupported(one));
    if (!type) throw new Error('Aucun format d’enregistrement compatible.');
    run = record(microphone, type);
    talk.recording = 'running';
  } catch (error) {
    // Whatever failed after the opening, the microphone must not stay on.
    closeMicrophone(microphone);
    // The player has asked again meanwhile, perhaps in another room.
    if (!isWanted() && talk.recording) return;
    talk.recording = undefined;
    throw error;
  } finally {
    showConversation();
  }
}

function record(microphone: MediaStream, mimeType: string): Run {
  const isSameRoom = unchanged(() => [talk.code]);
  const slices: Blob[] = [];
  const recorder = new MediaRecorder(microphone, { mimeType, audioBitsPerSecond: VOICE_RECORDING_BITRATE });
  const stop = () => recorder.state === 'recording' && recorder.stop();
  const tick = setInterval(() => {
    // Checked once per tick, so a recording may run slightly over; the length is capped in the
    // stop handler.
    if (Date.now() - talk.recordingSince >= LONGEST_RECORDING) stop();
    showConversation();
  }, TICK);

  recorder.addEventListener('dataavailable', ({ data }) => {
    if (data.size) slices.push(data);
    if (slices.reduce((size, slice) => size + slice.size, 0) > MOST_BYTES) stop();
  });
  // A recorder that was cancelled or replaced is no longer the current run, and its errors don't
  // concern the player.
  recorder.addEventListener('error', () => {
    if (run !== mine) return;
    cancelRecording();
    toast('L’enregistrement a été interrompu. Réessayez.', 'error');
  });
  const ended = new Promise<void>((resolve) => {
    // Runs for every end: the button, the limits, a cancellation, or the browser stopping by
    // itself. The recorder delivers its last data before this event, so the slices are complete
    // here.
    recorder.addEventListener('stop', () => {
      clearInterval(tick);
      closeMicrophone(microphone);
      if (run === mine) run = undefined;
      const length = Math.min(LONGEST_RECORDING, Date.now() - talk.recordingSince);
      // A press of 200 ms is below SHORTEST: no audio is made and the stage goes back to
      // undefined. A recording of 300 ms is kept, unless it was discarded or the room has changed.
      const isKept = !mine.isDiscarded && isSameRoom() && length >= SHORTEST;
      if (isKept) {
        audio = new Blob(slices, { type: mimeType });
        // Made once per recording and not per sending, so each new attempt carries the same id.
        requestId = uuid();
        talk.recordingLength = length;
      }
      // What was discarded may have made place for a new recording already.
      if (!mine.isDiscarded) talk.recording = isKept ? 'ready' : undefined;
      showConversation();
      resolve();
    });
  });
  // The handlers above refer to mine before this line, which works because none of them runs until
  // record has returned.
  const mine: Run = { recorder, isDiscarded: false, ended };
  letThrough(microphone, true);
  talk.recordingSince = Date.now();
  recorder.start(SLICE);
  return mine;
}

export async function stopRecording(): Promise<void> {
  const current = run;
  if (current?.recorder.state === 'recording') current.recorder.stop();
  // The recorder's stop event comes later than stop() itself; without waiting, sendRecording would
  // find no audio yet.
  await current?.ended;
}

/** Nothing remains of a running or finished recording. */
export function cancelRecording(): void {
  if (run) {
    // Must be set before stop(), because the stop handler reads it to decide whether the audio is
    // kept.
    run.isDiscarded = true;
    closeMicrophone(run.recorder.stream);
    if (run.recorder.state !== 'inactive') run.recorder.stop();
    // Cleared without waiting for the stop event, so a new recording can begin at once. The old
    // handler then leaves it alone, since run is no longer its own.
    run = undefined;
  }
  if (preview) {
    preview.pause();
    // The address keeps the recording in memory until it is revoked.
    URL.revokeObjectURL(preview.src);
  }
  preview = undefined;
  audio = undefined;
  talk.recording = undefined;
  showConversation();
}

/** Lets the player hear the message before the others do. */
export async function previewRecording(): Promise<void> {
  if (!audio) return;
  // One player serves the whole life of the recording, so a second press pauses it and a third
  // goes on from there.
  preview ??= new Audio(URL.createObjectURL(audio));
  preview.muted = !isListening();
  if (preview.paused) await preview.play();
  else preview.pause();
}

/** The send button, while there is a recording: finishes it where that is still to be done, and sends it. */
export async function sendRecording(): Promise<void> {
  await stopRecording();
  // Held on to, because audio may be replaced or cleared while the message is on its way.
  const recorded = audio;
  if (!recorded) return;
  checkAllowed();
  // The same whole number goes into the header and into isIt, which recognises the message by it:
  // 1834.6 becomes 1835 in both places.
  const length = Math.round(talk.recordingLength);
  await say({
    send: () => upload(recorded, length),
    isIt: ({ durationMs }) => durationMs === length,
    // Discards the recording only if it is still the one that was sent; a newer one stays.
    letGo: () => recorded === audio && cancelRecording(),
  });
}

async function upload(body: Blob, length: number): Promise<ChatMessage> {
  const failed = 'Le vocal n’a pas pu être envoyé.';
  const address = `${serverUrl()}/v1/rooms/${talk.code}/chat/voice`;
  const headers = {
    ...idHeader(serverUrl(), requestId),
    Authorization: `Bearer ${currentSession()?.token}`,
    'Content-Type': body.type,
    'X-Audio-Duration': String(length),
  };
  const isSameRoom = unchanged(() => [talk.code]);
  const send = () => fetchWatched(address, { method: 'POST', headers, body });
  // Without an answer nobody knows whether the message arrived. UnheardError says so, and say then
  // looks for it in the conversation.
  const response = await fetchInTurn(send, isSameRoom).catch(() => {
    throw new UnheardError(`${failed} Vérifiez votre connexion, puis réessayez.`);
  });
  // An answer that can't be read leaves the same doubt as none.
  const reply = await response.json().catch(() => {
    throw new UnheardError(failed);
  });
  // Here the server has clearly refused, so an ordinary error is enough, with the server's own
  // words where it gives some.
  if (!response.ok) throw new Error(reply.error || failed);
  return reply;
}
