import { api } from '../../core/api';
import { talk } from '../talk/state';
import type { Peer } from './peers';

const RECONNECTING = 'Reconnexion vocale en cours…';
const NO_PATH = 'Vos réseaux ne laissent pas passer toutes les voix. Écrivez-vous !';

/** The participants whose devices this one has found no way to. */
const unreached = new Set<string>();

const isRelay = ({ candidate }: RTCIceCandidate) => / typ relay\b/.test(candidate);

/** Follows whether the connection comes about, and whether a relay has taken this side of it. */
export function followPath({ id, pc }: Pick<Peer, 'id' | 'pc'>): () => void {
  let isRelayed = false;
  let hasConnected = false;
  pc.addEventListener('icecandidate', ({ candidate }) => {
    if (candidate && isRelay(candidate)) isRelayed = true;
  });
  pc.addEventListener('connectionstatechange', () => {
    if (pc.connectionState !== 'connected') return;
    hasConnected = true;
    unreached.delete(id);
  });
  return () => {
    // Without an answer the other side was not there.
    if (isRelayed || hasConnected || !pc.remoteDescription || unreached.has(id)) return;
    unreached.add(id);
    api(`/v1/rooms/${talk.code}/voice/unreached`, 'POST').catch(() => {});
  };
}

/** What the player reads while a connection is being built anew. */
export const troubleWith = (id: string): string => (unreached.has(id) ? NO_PATH : RECONNECTING);

export const isTrouble = (text: string): boolean => text === RECONNECTING || text === NO_PATH;
