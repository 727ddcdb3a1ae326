/*
 * Posts a description, a candidate or a wish for a reset to the server, addressed to one peer.
 * Outside a room, or once the peer is no longer the current one, it sends nothing and resolves
 * quietly.
 */
import type { IceCandidate, VoiceSignal } from '../../../shared/protocol/talk';
import { api } from '../../core/api';
import { talk } from '../talk/state';
import { isCurrent, type Peer } from './peers';

type Content =
  | { description: RTCSessionDescription | RTCSessionDescriptionInit }
  | { candidate: RTCIceCandidate | IceCandidate }
  | { reset: true; connectionId?: string };

/** Says something to the other side of a connection, by way of the server. */
export async function sendSignal(peer: Peer, content: Content): Promise<void> {
  if (!talk.code || !isCurrent(peer)) return;
  const { connectionId } = peer;
  // Without an id the field is left out altogether.
  const signal = { ...content, ...(connectionId && { connectionId }) } as VoiceSignal;
  await api(`/v1/rooms/${talk.code}/voice/signal`, 'POST', { targetId: peer.id, signal });
}
