/*
 * Polls the connections of the remote peers to find out whose voice is being heard now. A pass
 * measures all peers in parallel through isSpeaking, then publishes the result twice: as ids in
 * voice.speaking for the conversation view, and as an event telling whether anything at all is
 * heard, recordings included. Both go out only on a change, so a pass with the same result causes
 * no redraw. Noise estimate and counters stay with the peer between passes, because a level only
 * means something against what came before.
 */
import { maySpeak } from '../../../shared/conversation';
import { clamp } from '../../../shared/values';
import { emit } from '../../core/events';
import { unchanged } from '../../core/stale';
import { isTextOnly, roomPolicy } from '../talk/state';
import { showConversation } from '../talk/view';
import { audibleVoice, type LevelCounters, receivedVoiceLevel, USUAL_NOISE } from './activity';
import { isCurrent, onPeer, type Peer, peers } from './peers';
import { isListening, participants, voice } from './state';
import { connectionStats } from './stats';

/**
 * Milliseconds between two passes. It is shorter than BREATH so that one quiet pass doesn't end a
 * turn: heard at 0, a peer counts as speaking until 650, still at 400, no longer at 800.
 */
const PASS = 400;
/** Between two words somebody still speaks. */
const BREATH = 650;

interface Meter {
  counters: LevelCounters;
  noise: number;
  speakingUntil: number;
}
/**
 * Keyed weakly, so the meter disappears with its peer and a new connection starts from the usual
 * noise.
 */
const meters = new WeakMap<Peer, Meter>();

let timer: ReturnType<typeof setInterval> | undefined;
let isBusy = false;
let isHeard = false;

/** The sound system lowers everything else while somebody speaks. */
export function emitRemoteSpeech(heard: boolean): void {
  if (heard === isHeard) return;
  isHeard = heard;
  emit('korvane-remote-speaking', heard);
}

function showSpeaking(ids: readonly string[]): void {
  if (ids.join() === voice.speaking.join()) return;
  voice.speaking = ids;
  showConversation();
}

const isAudible = (audio: HTMLMediaElement) => !audio.muted && !audio.paused && audio.volume > 0;

const isRecordingHeard = () =>
  isListening() && [...document.querySelectorAll<HTMLAudioElement>('.social-panel audio')].some(isAudible);

const mayBeHeard = ({ id, pc, audio }: Peer) =>
  pc.connectionState === 'connected' &&
  isAudible(audio) &&
  maySpeak(roomPolicy(), id) &&
  participants().some((one) => one.id === id && !one.muted);

async function isSpeaking(peer: Peer): Promise<boolean> {
  if (!mayBeHeard(peer)) return false;
  const meter = meters.get(peer) ?? { counters: new Map(), noise: USUAL_NOISE, speakingUntil: 0 };
  meters.set(peer, meter);
  try {
    const level = receivedVoiceLevel(await connectionStats(peer.pc), meter.counters);
    // Asked again because the wait for the statistics leaves time for the peer to be replaced or
    // muted, or for listening to be switched off.
    if (!isCurrent(peer) || !isListening() || !mayBeHeard(peer)) return false;
    // Only a level that isn't voice moves the noise floor, and slowly: noise 0.004 with level
    // 0.002 gives 0.0038 + 0.0001 = 0.0039. The limits keep long silence or steady din from
    // pushing it out of range.
    if (audibleVoice(level, meter.noise)) meter.speakingUntil = Date.now() + BREATH;
    else meter.noise = clamp(0.95 * meter.noise + 0.05 * level, 0.001, 0.012);
    return Date.now() < meter.speakingUntil;
  } catch {
    // Failed statistics count as silence for this peer alone; a rejection would make Promise.all
    // drop the whole pass.
    return false;
  }
}

export async function monitorRemoteSpeech(): Promise<void> {
  // A tick that comes while a pass still waits for statistics is dropped, not queued.
  if (isBusy) return;
  const listens = () => isListening() && !document.hidden && !isTextOnly();
  if (!voice.isJoined || !listens()) {
    showSpeaking([]);
    emitRemoteSpeech(!document.hidden && isRecordingHeard());
    return;
  }
  isBusy = true;
  const isSameVisit = unchanged(() => [voice.liveEpoch]);
  try {
    const all = [...peers.values()];
    const heard = await Promise.all(all.map(isSpeaking));
    if (!isSameVisit()) return;
    // The indexes of heard match those of all, since Promise.all keeps the order. Listening is
    // checked again because the page may have been hidden meanwhile.
    const speaking = listens() ? all.filter((_, index) => heard[index]).map(({ id }) => id) : [];
    showSpeaking(speaking);
    emitRemoteSpeech(listens() && (speaking.length > 0 || isRecordingHeard()));
  } finally {
    isBusy = false;
  }
}

export function startSpeechMonitor(): void {
  timer ??= setInterval(monitorRemoteSpeech, PASS);
}

export function stopSpeechMonitor(): void {
  clearInterval(timer);
  timer = undefined;
  showSpeaking([]);
  emitRemoteSpeech(false);
}

onPeer('removed', () => {
  if (peers.size) void monitorRemoteSpeech();
  else emitRemoteSpeech(false);
});
