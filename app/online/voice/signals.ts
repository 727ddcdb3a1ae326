/*
 * Takes in the voice signals of the other participants and drives the negotiation of each
 * connection. queueSignal holds back what comes while joining and otherwise chains signals by
 * sender; receiveSignal then checks the sender, finds the connection meant and passes on the
 * description or candidate. An offer with a new connection id may replace the peer. Signals wait
 * in several places, so visit and peer are checked again after waiting.
 */
import type { IceCandidate, VoiceSignal } from '../../../shared/protocol/talk';
import { unchanged } from '../../core/stale';
import { policy, talk } from '../talk/state';
import { createPeer, reconnect, repairPeerConnection, takeSender } from './connect';
import { candidateMatchesDescription, validVoiceConnectionId } from './link';
import { isCurrent, isRetired, type Peer, removePeer, retireConnection } from './peers';
import { preferVoiceCodec, setVoiceLocalDescription } from './quality';
import { sendSignal } from './signal';
import { participants, voice } from './state';

const MOST_CANDIDATES = 100;
const MOST_EARLY = 300;

/** The last signal of each sender that is being handled: one follows the other, in the order of their arrival. */
const queues = new Map<string, Promise<void>>();
/** The others may greet a newcomer before the server has answered the newcomer's own request. */
let early: (() => void)[] = [];

export function forgetSignals(): void {
  queues.clear();
  early = [];
}

/**
 * The list is swapped out first, because a handler may put its signal back while joining still
 * goes on.
 */
export function takeEarlySignals(): void {
  const waiting = early;
  early = [];
  for (const handle of waiting) handle();
}

/** Every signal of the room's stream comes in here. */
export function queueSignal(from: string, signal: VoiceSignal): void {
  if (!talk.code || !policy().live) return;
  // A signal from before a change of room or voice visit is dropped when its turn comes.
  const isSameVisit = unchanged(() => [talk.code, voice.liveEpoch]);
  if (!voice.isJoined) {
    const handle = () => isSameVisit() && queueSignal(from, signal);
    if (voice.isJoining && early.length < MOST_EARLY) early.push(handle);
    return;
  }
  // A description is thus dealt with before the candidates that follow it. The catch lets the next
  // signal run after a failure.
  const handled = (queues.get(from) ?? Promise.resolve())
    .then(() => (isSameVisit() ? receiveSignal(from, signal) : undefined))
    .catch(() => {})
    .then(() => {
      // Only the last in the chain clears the entry; an earlier one would cut off those still
      // waiting.
      if (queues.get(from) === handled) queues.delete(from);
    });
  queues.set(from, handled);
}

async function receiveSignal(from: string, signal: VoiceSignal): Promise<void> {
  if (!voice.isJoined || !participants().some(({ id }) => id === from)) return;
  const known = createPeer(from);
  if (!known) return;
  const connectionId = validVoiceConnectionId(signal.connectionId) ? signal.connectionId : undefined;
  if ('reset' in signal) {
    // A reset without a valid id means whichever connection there is. Only the side that is not
    // polite acts on it.
    const isMeant = !connectionId || connectionId === known.connectionId;
    if (!known.polite && isMeant) repairPeerConnection(known, 'remote-request');
    return;
  }
  if (isRetired(from, connectionId)) return;
  const peer = peerOf(known, signal, connectionId);
  if (!peer) return;
  try {
    if ('candidate' in signal) await takeCandidate(peer, signal.candidate);
    else {
      // Lets peerOf accept later offers with a new id from this side, even where the local side is
      // not polite.
      if (!connectionId) peer.legacy = true;
      await takeDescription(peer, signal.description);
    }
  } catch {
    // Candidates of an offer that was ignored on purpose may fail too; that is no reason to
    // reconnect.
    if (!peer.ignoreOffer) reconnect(peer, 'signal');
  }
}

/** The connection that the signal is about; an offer may begin a new one. */
function peerOf(
  peer: Peer,
  signal: Exclude<VoiceSignal, { reset: true }>,
  connectionId: string | undefined,
): Peer | undefined {
  if (!connectionId || connectionId === peer.connectionId) return peer;
  if ('candidate' in signal) {
    const { candidate } = signal;
    // The offer with this id may still come; until then up to 100 candidates are kept, and further
    // ones are dropped.
    if (peer.futureCandidates.length < MOST_CANDIDATES)
      peer.futureCandidates.push({ connectionId, candidate });
    return undefined;
  }
  // An answer under a foreign id belongs to some other connection. The side that is not polite
  // takes new ids only from a legacy peer.
  if (signal.description.type !== 'offer' || (!peer.polite && !peer.legacy)) return undefined;
  // Picked out before the peer is removed, since its replacement starts with lists of its own.
  const waiting = peer.futureCandidates.filter((future) => future.connectionId === connectionId);
  let current: Peer | undefined = peer;
  // A connection that already has an id or a remote description is replaced, and its id retired so
  // that stragglers are ignored. An untouched one simply takes on the new id.
  if (peer.connectionId || peer.pc.remoteDescription) {
    retireConnection(peer.id, peer.connectionId);
    removePeer(peer.id);
    current = createPeer(peer.id, { connectionId });
  } else peer.connectionId = connectionId;
  if (!current) return undefined;
  current.candidates.push(...waiting.map(({ candidate }) => candidate));
  current.futureCandidates = [];
  return current;
}

async function takeDescription(peer: Peer, description: RTCSessionDescriptionInit): Promise<void> {
  const { pc } = peer;
  const isOffer = description.type === 'offer';
  const isReady = !peer.makingOffer && pc.signalingState === 'stable';
  // When both sides offer at once, one gives way: the polite side takes the offer, and
  // setRemoteDescription rolls its own back; the other side ignores what came in.
  peer.ignoreOffer = isOffer && !isReady && !peer.polite;
  if (peer.ignoreOffer) return;
  await pc.setRemoteDescription(description);
  // The peer may have been removed or replaced during the wait.
  if (!isCurrent(peer)) return;
  const candidates = peer.candidates;
  // These could not be added earlier: addIceCandidate fails without a remote description.
  peer.candidates = [];
  for (const candidate of candidates) await addCandidate(peer, candidate);
  if (!isOffer) return;
  const isAudio = ({ stopped, receiver }: RTCRtpTransceiver & { stopped?: boolean }) =>
    !stopped && receiver.track.kind === 'audio';
  const transceiver = pc.getTransceivers().find(isAudio);
  if (transceiver) {
    preferVoiceCodec(transceiver);
    transceiver.direction = 'sendrecv';
    takeSender(peer, transceiver.sender);
  }
  // With the offer applied, the signaling state is 'have-remote-offer', so this makes an answer.
  await setVoiceLocalDescription(pc);
  await sendSignal(peer, { description: pc.localDescription! });
}

async function addCandidate({ pc }: Peer, candidate: IceCandidate): Promise<void> {
  // A candidate that doesn't fit the present description is dropped without an error.
  if (candidateMatchesDescription(candidate, pc.remoteDescription)) await pc.addIceCandidate(candidate);
}

/** A candidate that overtakes its description waits for it, also while this side's own offer is unanswered. */
async function takeCandidate(peer: Peer, candidate: IceCandidate): Promise<void> {
  const { pc } = peer;
  // During an own offer, the remote description is still that of the round before, and the
  // candidate may belong to the coming answer.
  if (pc.remoteDescription && pc.signalingState !== 'have-local-offer') return addCandidate(peer, candidate);
  if (peer.candidates.length < MOST_CANDIDATES) peer.candidates.push(candidate);
}
