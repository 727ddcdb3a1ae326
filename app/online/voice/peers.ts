import type { IceCandidate } from '../../../shared/protocol/talk';
import type { VoicePlayback } from './playback';
import { voice } from './state';

/** The connection to one other participant. */
export interface Peer {
  readonly id: string;
  readonly pc: RTCPeerConnection;
  readonly audio: HTMLAudioElement;
  playback: VoicePlayback;
  /** Of each pair, one side makes the first offer and insists on its own; the other is polite. */
  readonly polite: boolean;
  /** This side offers, although it is polite: the other one is of an older version that does not. */
  readonly forceOffer: boolean;
  /** The other side names no connections. */
  legacy: boolean;
  connectionId: string | undefined;
  readonly createdAt: number;
  /** When the connection's state last changed. */
  transportAt: number;
  makingOffer: boolean;
  ignoreOffer: boolean;
  /** Candidates that wait for the description that they belong to. */
  candidates: IceCandidate[];
  /** Candidates of a connection whose offer has not come yet. */
  futureCandidates: { connectionId: string; candidate: IceCandidate }[];
  sender: RTCRtpSender | undefined;
  remoteTrack: MediaStreamTrack | undefined;
  /** Changes of the microphone's track, one after the other. */
  trackQueue: Promise<unknown>;
  reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  repairTimer: ReturnType<typeof setTimeout> | undefined;
  lastRecovery: { kind: string; at: number } | undefined;
  /** This voice waits for the player to touch the page. */
  isBlocked: boolean;
  /** It has failed: notes whether that is for want of a way to the other device. */
  notePath: () => void;
  /** Closed: whatever still waits for something must not go on. */
  retired: boolean;
}

export const peers = new Map<string, Peer>();

export const isCurrent = (peer: Peer): boolean => voice.isJoined && peers.get(peer.id) === peer;

type Listener = (peer: Peer) => void;
const listeners = { created: [] as Listener[], removed: [] as Listener[] };

/** Whoever watches over connections hears of each one before it begins to negotiate, and of its end. */
export const onPeer = (moment: keyof typeof listeners, listener: Listener): void =>
  void listeners[moment].push(listener);

export function addPeer(peer: Peer): void {
  peers.set(peer.id, peer);
  for (const listener of listeners.created) listener(peer);
}

export function removePeer(id: string): void {
  const peer = peers.get(id);
  if (!peer) return;
  peer.retired = true;
  peers.delete(id);
  clearTimeout(peer.reconnectTimer);
  clearTimeout(peer.repairTimer);
  peer.playback.dispose();
  peer.pc.close();
  peer.audio.srcObject = null;
  peer.audio.remove();
  for (const listener of listeners.removed) listener(peer);
}

export function removeAllPeers(): void {
  for (const id of [...peers.keys()]) removePeer(id);
}

const MOST_RETIRED = 16;
const retired = new Map<string, Set<string>>();

/** What still arrives for a connection that was replaced must not disturb the new one. */
export function retireConnection(id: string, connectionId: string | undefined): void {
  if (!connectionId) return;
  const known = retired.get(id) ?? new Set();
  retired.set(id, known.add(connectionId));
  if (known.size > MOST_RETIRED) known.delete([...known][0]!);
}

export const isRetired = (id: string, connectionId: string | undefined): boolean =>
  connectionId !== undefined && retired.get(id)?.has(connectionId) === true;

export const forgetRetired = (): void => retired.clear();
