/*
 * Keeps a watch on each voice connection and starts a repair when sound stops flowing. A watch is
 * made when a peer is created and gets a data channel that carries packet counts between the two
 * ends. Inspecting a peer turns its stats report into a sample, has the watch's health judge it,
 * sends the other side the current count and starts the repair that was named, if there is one.
 * The steps share the watch and find it through the peer, so a peer without one is left alone.
 */
import { maySpeak } from '../../../shared/conversation';
import type { VoiceHealthMessage } from '../../../shared/protocol/talk';
import { unchanged } from '../../core/stale';
import { maySpeakNow, roomPolicy, talk } from '../talk/state';
import { showConversation } from '../talk/view';
import { microphoneTrack, repairPeerConnection } from './connect';
import { createVoiceHealth, isSending, type RepairKind, type VoiceHealth } from './health';
import { type MediaSample, voiceStats } from './measure';
import { onRenewal, repairMicrophone } from './microphone';
import { isCurrent, onPeer, type Peer, peers } from './peers';
import { isListening, participants, voice } from './state';
import type { StatsReport } from './stats';
import { configureSender, senderControl, setPeerTrack } from './tracks';

const CHANNEL = 'korvane-voice-health-v1';
const LONGEST_MESSAGE = 240;
const MOST_BUFFERED = 2048;
const BITRATE_RETRY = 30_000;

/** What is known of the health of one connection. */
interface Watch {
  health: VoiceHealth;
  channel?: RTCDataChannel;
  /** Number of the last health message that was sent. */
  sequence: number;
  measurement?: MediaSample;
  isRecovering: boolean;
  receiveRepairs: number;
}
/**
 * Keyed weakly by the peer, so a watch can be collected together with its peer.
 */
const watches = new WeakMap<Peer, Watch>();

export const measurementOf = (peer: Peer): MediaSample | undefined => watches.get(peer)?.measurement;

onPeer('created', (peer) => {
  const watch: Watch = { health: createVoiceHealth(), sequence: 0, isRecovering: false, receiveRepairs: 0 };
  watches.set(peer, watch);
  peer.pc.addEventListener('datachannel', ({ channel }) => attachVoiceHealthChannel(peer, watch, channel));
  // One end opens the channel: the impolite one, or a polite one that has to make the offer. The
  // other gets it through the listener above, which is therefore added before this return.
  if (peer.polite && !peer.forceOffer) return;
  attachVoiceHealthChannel(
    peer,
    watch,
    peer.pc.createDataChannel(CHANNEL, { ordered: false, maxRetransmits: 0 }),
  );
});

onPeer('removed', (peer) => watches.get(peer)?.channel?.close());

function attachVoiceHealthChannel(peer: Peer, watch: Watch, channel: RTCDataChannel): void {
  // The first channel with the right label stays; a later one is closed, so a watch never holds
  // two.
  if (channel.label !== CHANNEL || watch.channel) {
    channel.close();
    return;
  }
  watch.channel = channel;
  channel.addEventListener('message', ({ data }) => {
    if (!isCurrent(peer) || typeof data !== 'string' || data.length > LONGEST_MESSAGE) return;
    try {
      watch.health.observeRemote(JSON.parse(data));
    } catch {
      // Other versions may say what this one does not understand.
    }
  });
}

/** After a change of devices everything is observed from the beginning. */
export function resetVoiceHealth(): void {
  for (const peer of peers.values()) {
    const watch = watches.get(peer);
    // The channel and the sequence go on. Without a former measurement the next sample has no
    // rates, so counters from before and after the change are not compared.
    watch?.health.reset();
    if (watch) watch.measurement = undefined;
  }
}
onRenewal(resetVoiceHealth);

const isLive = () => !voice.isMuted && maySpeakNow() && isSending(microphoneTrack());

/** Looks for a loss that no error has told of, and begins to repair it. */
export function inspectVoicePeer(peer: Peer, report: StatsReport): void {
  const watch = watches.get(peer);
  if (!isCurrent(peer) || !watch) return;
  const sends = isLive();
  // The former sample is read here before the next line replaces it; rates are the difference
  // between the two.
  const sample = voiceStats(report, watch.measurement);
  watch.measurement = sample;
  const isOpen = participants().some(({ id, muted }) => id === peer.id && !muted);
  const kind = watch.health.sample(sample, {
    connected: peer.pc.connectionState === 'connected',
    sendEnabled: sends,
    receiveEnabled: isListening() && isOpen && maySpeak(roomPolicy(), peer.id),
    track: microphoneTrack(),
  });
  tellHealth(watch, sends, sample.txPackets);
  const control = senderControl(peer.sender);
  // An attempt that was not applied is repeated only after more than 30 seconds: tried at 0, it
  // still waits at 30000 ms and goes again at 30001.
  const isTried = control && (control.applied || Date.now() - control.at <= BITRATE_RETRY);
  if (sends && peer.sender && !isTried) void configureSender(peer.sender);
  if (kind) void recoverVoicePeer(peer, watch, kind);
}

/**
 * Skips the message while the channel is not open, has 2048 bytes or more waiting, or nothing
 * outbound was measured. The number rises only for messages that are attempted.
 */
function tellHealth(watch: Watch, active: boolean, packets: number | undefined): void {
  const { channel } = watch;
  if (channel?.readyState !== 'open' || channel.bufferedAmount >= MOST_BUFFERED || packets === undefined)
    return;
  const message: VoiceHealthMessage = { v: 1, seq: ++watch.sequence, active, packets };
  try {
    channel.send(JSON.stringify(message));
  } catch {
    // The next one says the same and more.
  }
}

async function recoverVoicePeer(peer: Peer, watch: Watch, kind: RepairKind): Promise<void> {
  if (watch.isRecovering || !isCurrent(peer) || document.hidden) return;
  watch.isRecovering = true;
  const note = () => {
    peer.lastRecovery = { kind, at: Date.now() };
  };
  try {
    // The returns below still pass through the finally block, so the watch is free for the next
    // repair. The recovery is noted only once the repair is allowed.
    if (kind === 'receive') {
      if (!isListening() || !maySpeak(roomPolicy(), peer.id)) return;
      note();
      recoverReception(peer, watch);
    } else if (!voice.isMuted && maySpeakNow()) {
      note();
      await (kind === 'capture' ? repairMicrophone() : renewSender(peer));
    }
  } catch {
    if (isCurrent(peer)) voice.error = 'Reprise audio en cours…';
  } finally {
    watch.isRecovering = false;
    showConversation();
  }
}

/** Taking the track off and putting it back makes a sender that has fallen silent start again. */
async function renewSender(peer: Peer): Promise<void> {
  // The track and the state are taken before the wait. If the microphone, the room or the muting
  // changes while the track is off, the old track is not put back over the newer choice.
  const track = microphoneTrack();
  const isSame = unchanged(() => [voice.microphoneEpoch, talk.code, voice.isMuted, microphoneTrack()]);
  await setPeerTrack(peer, undefined);
  if (isSame()) await setPeerTrack(peer, track);
}

function recoverReception(peer: Peer, watch: Watch): void {
  void peer.playback.resume(true);
  peer.pc.restartIce();
  watch.receiveRepairs++;
  // The first repair resumes playback and restarts ICE; from the second on, the connection itself
  // is handed over for repair too. The count lasts as long as the watch.
  if (watch.receiveRepairs > 1) repairPeerConnection(peer, 'receive');
}
