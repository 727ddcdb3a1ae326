/*
 * Opens, watches and replaces the connections that carry live voice, one for each other
 * participant. syncPeers compares the participants with the peers and calls createPeer or drops
 * what is left over; from then on the browser's events drive offers, state changes and repairs. A
 * repair waits on a single timer per peer, then repairPeerConnection puts a new peer in the old
 * one's place. Handlers and timers outlive the peer they belong to, so they check isCurrent before
 * they act.
 */
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { policy, talk } from '../talk/state';
import { showConversation } from '../talk/view';
import { createVoiceRepairBudget, voiceConnectionId } from './link';
import { applyPeerLevel, mayHear, resumePlayback } from './listening';
import { openConnection } from './open-connection';
import { followPath, isTrouble, troubleWith } from './paths';
import { addPeer, isCurrent, onPeer, type Peer, peers, removePeer, retireConnection } from './peers';
import { createVoicePlayback } from './playback';
import { preferVoiceCodec, setVoiceLocalDescription } from './quality';
import { sendSignal } from './signal';
import { canListenNow, participants, voice } from './state';
import { configureSender, setPeerTrack } from './tracks';

/**
 * Kept by participant id and not on the peer, so it carries on when a repair replaces the peer.
 * syncPeers forgets it once the participant is gone.
 */
export const repairBudget = createVoiceRepairBudget();

const REPAIR_PAUSE = 1200;
const FAILED_PAUSE = 1600;
/** A connection that is lost for a moment comes back by itself. */
const LOST_PAUSE = 2500;
/** The other side greets a newcomer at once, unless it has not noticed that anybody was away. */
const GREETING_PAUSE = 4000;

interface Options {
  /**
   * Lets the polite side make the first offer all the same.
   */
  forceOffer?: boolean;
  /**
   * Handed on to the replacement at a repair; there the polite side then offers by itself instead
   * of asking for a reset.
   */
  legacy?: boolean;
  /**
   * Without one, the side that offers makes a new id and the side that waits has none yet.
   */
  connectionId?: string;
}

export const microphoneTrack = (): MediaStreamTrack | undefined => voice.microphone?.getAudioTracks()[0];

const isAudioReceiver = ({ track }: RTCRtpReceiver) => track.kind === 'audio' && track.readyState === 'live';

/** The connection to a participant; the existing one where there is one. */
export function createPeer(id: string, options: Options = {}): Peer | undefined {
  if (peers.has(id)) return peers.get(id);
  if (!voice.isJoined || !talk.code) return undefined;
  // Both sides compare the same two ids, so just one of them is polite. Between "a" and "b", the
  // page of "b" is polite and waits, while "a" offers.
  const polite = currentIdentity() > id;
  const { forceOffer = false, legacy = false } = options;
  const offers = !polite || forceOffer;
  const iceServers = state.online.room?.voice?.iceServers ?? [];
  const pc = openConnection({ iceServers, bundlePolicy: 'max-bundle' });
  const audio = new Audio();
  audio.autoplay = true;
  audio.setAttribute('playsinline', '');
  audio.dataset.remoteVoice = id;
  document.getElementById('remote-audio')?.append(audio);
  const now = Date.now();
  const peer: Peer = {
    id,
    pc,
    audio,
    playback: createVoicePlayback(audio, {
      // Asked for anew each time, because the noted track may have ended; a live audio track of
      // another receiver then takes its place.
      getTrack: () =>
        peer.remoteTrack?.readyState === 'live'
          ? peer.remoteTrack
          : pc.getReceivers().find(isAudioReceiver)?.track,
      enabled: () => isCurrent(peer) && canListenNow() && mayHear(id),
      onBlocked: (blocked) => {
        peer.isBlocked = blocked;
        noteBlocked();
      },
    }),
    polite,
    forceOffer,
    legacy,
    connectionId: options.connectionId ?? (offers ? voiceConnectionId() : undefined),
    createdAt: now,
    transportAt: now,
    makingOffer: false,
    ignoreOffer: false,
    candidates: [],
    futureCandidates: [],
    sender: undefined,
    remoteTrack: undefined,
    trackQueue: Promise.resolve(),
    reconnectTimer: undefined,
    repairTimer: undefined,
    lastRecovery: undefined,
    isBlocked: false,
    notePath: followPath({ id, pc }),
    retired: false,
  };
  follow(peer);
  addPeer(peer);
  if (offers) {
    // Adding the transceiver makes the browser fire negotiationneeded, which leads to the first
    // offer. The peer has to be followed and registered by then, as offer gives up on one that is
    // not current.
    const transceiver = pc.addTransceiver('audio', { direction: 'sendrecv' });
    preferVoiceCodec(transceiver);
    takeSender(peer, transceiver.sender);
  } else peer.reconnectTimer = setTimeout(() => askForOffer(peer), GREETING_PAUSE);
  return peer;
}

function askForOffer(peer: Peer): void {
  // A remote description means that the other side's offer has come, so there is nothing left to
  // ask for.
  if (!isCurrent(peer) || peer.pc.remoteDescription) return;
  sendSignal(peer, { reset: true }).catch(() => queuePeerRepair(peer, 'signal'));
}

/** From then on the microphone goes out by this sender, if it is open. */
export function takeSender(peer: Peer, sender: RTCRtpSender): void {
  peer.sender = sender;
  void setPeerTrack(peer, microphoneTrack());
}

function noteBlocked(): void {
  // One blocked peer is enough to set the shared flag. The page is redrawn only when the flag
  // changes, not for each peer.
  const isBlocked = [...peers.values()].some((peer) => peer.isBlocked);
  if (isBlocked === voice.isBlocked) return;
  voice.isBlocked = isBlocked;
  showConversation();
}

function follow(peer: Peer): void {
  const { pc } = peer;
  pc.addEventListener('icecandidate', ({ candidate }) => {
    // The browser also reports the end of its search, with a null or empty candidate; that is not
    // sent.
    if (!candidate?.candidate || !isCurrent(peer)) return;
    sendSignal(peer, { candidate }).catch(() => queuePeerRepair(peer, 'signal'));
  });
  pc.addEventListener('track', ({ track }) => {
    if (!isCurrent(peer) || track.kind !== 'audio') return;
    peer.remoteTrack = track;
    applyPeerLevel(peer);
    void peer.playback.resume();
  });
  pc.addEventListener('negotiationneeded', () => void offer(peer));
  pc.addEventListener('connectionstatechange', () => {
    if (isCurrent(peer)) followState(peer);
  });
}

/** A polite side never makes the first offer: two first offers at once leave connections that carry one way only. */
async function offer(peer: Peer): Promise<void> {
  const { pc, polite, forceOffer } = peer;
  // Once a remote description is there, the first round is over and the polite side may offer too,
  // for example after restartIce.
  const mayOffer = !polite || forceOffer || pc.remoteDescription !== null;
  if (!isCurrent(peer) || peer.makingOffer || pc.signalingState !== 'stable' || !mayOffer) return;
  // Stays set until the offer has been sent, so a second event meanwhile starts no other one. It
  // is cleared on failure as well, or this peer could never offer again.
  peer.makingOffer = true;
  try {
    await setVoiceLocalDescription(pc);
    await sendSignal(peer, { description: pc.localDescription! });
  } catch {
    reconnect(peer, 'negotiation');
  } finally {
    peer.makingOffer = false;
  }
}

function followState(peer: Peer): void {
  const { pc } = peer;
  peer.transportAt = Date.now();
  if (pc.connectionState === 'connected') {
    // A repair may have been queued while the connection was down. Left running, it would tear
    // down the one that has just come back.
    clearTimeout(peer.reconnectTimer);
    clearTimeout(peer.repairTimer);
    peer.repairTimer = undefined;
    voice.error = '';
    for (const sender of pc.getSenders()) void configureSender(sender);
    resumePlayback();
  } else if (pc.connectionState === 'disconnected') {
    clearTimeout(peer.reconnectTimer);
    // Only a connection still lost after the pause is restarted. restartIce brings about
    // negotiationneeded, so the new offer takes the usual way through offer.
    peer.reconnectTimer = setTimeout(() => {
      if (isCurrent(peer) && pc.connectionState === 'disconnected') pc.restartIce();
    }, LOST_PAUSE);
  } else if (pc.connectionState === 'failed') {
    peer.notePath();
    reconnect(peer, 'failed', FAILED_PAUSE);
  }
  showConnections();
}

function showConnections(): void {
  // With no peers left, 0 of 0 counts as fully connected, so an old message about trouble goes
  // then too.
  voice.connected = [...peers.values()].filter(({ pc }) => pc.connectionState === 'connected').length;
  // Whoever was to be reconnected may have left meanwhile.
  if (voice.connected === peers.size && isTrouble(voice.error)) voice.error = '';
  showConversation();
}
onPeer('removed', showConnections);
// The removed peer may have been the last blocked one, so the flag is worked out again.
onPeer('removed', noteBlocked);

/** The connection does not work as it is: the player is told, and it is built anew in a moment. */
export function reconnect(peer: Peer, reason: string, pause?: number): void {
  if (!isCurrent(peer)) return;
  voice.error = troubleWith(peer.id);
  queuePeerRepair(peer, reason, pause);
  showConversation();
}

function queuePeerRepair(peer: Peer, reason: string, pause: number = REPAIR_PAUSE): void {
  // The first request keeps its time and its reason: after a "signal" repair due in 1200 ms, a
  // "failed" one asking for 1600 ms is dropped.
  if (peer.repairTimer !== undefined || !isCurrent(peer)) return;
  peer.repairTimer = setTimeout(() => {
    // Cleared before the attempt, so that another repair can be queued if this one is refused.
    peer.repairTimer = undefined;
    if (isCurrent(peer)) repairPeerConnection(peer, reason);
  }, pause);
}

/** Replaces the connection by a new one; false when it is not time for that. */
export function repairPeerConnection(peer: Peer, reason: string): boolean {
  const { id, polite, legacy, connectionId } = peer;
  const isListed = participants().some((one) => one.id === id);
  if (!isCurrent(peer) || document.hidden || !policy().live || !isListed) return false;
  // Asked last, so a repair refused for another reason, such as a hidden page, uses up nothing of
  // the budget.
  if (!repairBudget.reserve(id)) return false;
  retireConnection(id, connectionId);
  // Has to come before createPeer, which would otherwise hand back the old peer.
  removePeer(id);
  const forceOffer = legacy && polite;
  const replacement = createPeer(id, { forceOffer, legacy });
  if (!replacement) return false;
  replacement.lastRecovery = { kind: reason, at: Date.now() };
  // Set again because removing the old peer runs showConnections, which may have cleared the
  // message.
  voice.error = troubleWith(id);
  showConversation();
  if (polite && !forceOffer) {
    // This is the id of the connection being replaced; the polite side's new peer has none until
    // an offer brings one.
    const request = { reset: true, ...(connectionId && { connectionId }) } as const;
    sendSignal(replacement, request).catch(() => queuePeerRepair(replacement, 'signal'));
  }
  return true;
}

/** Connects to everybody who takes part, and to nobody else. */
export function syncPeers(): void {
  if (!voice.isJoined) return;
  const wanted = participants().filter(({ id }) => id !== currentIdentity());
  // Goes through a copy, since removePeer changes the peers during the loop.
  for (const peer of [...peers.values()]) {
    if (wanted.some(({ id }) => id === peer.id)) continue;
    retireConnection(peer.id, peer.connectionId);
    repairBudget.forget(peer.id);
    removePeer(peer.id);
  }
  // Existing peers are simply returned, so running this again opens no second connection.
  for (const { id } of wanted) createPeer(id);
}
