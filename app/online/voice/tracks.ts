import { unchanged } from '../../core/stale';
import { talk } from '../talk/state';
import { type Peer, peers } from './peers';
import { configureVoiceSender } from './quality';
import { voice } from './state';

/** Whether each sender took its bit rate, and when it was last asked to. */
const controls = new WeakMap<RTCRtpSender, { applied: boolean; at: number }>();

export const senderControl = (sender: RTCRtpSender | undefined) => sender && controls.get(sender);

export async function configureSender(sender: RTCRtpSender): Promise<boolean> {
  const applied = await configureVoiceSender(sender);
  controls.set(sender, { applied, at: Date.now() });
  return applied;
}

/**
 * Puts the microphone's track on the connection, or takes it off; false when that no longer counts. What was begun
 * before the player muted the microphone must never take effect after it.
 */
export function setPeerTrack(
  peer: Peer,
  track: MediaStreamTrack | undefined,
  isWanted: () => boolean = unchanged(() => [voice.microphoneEpoch]),
): Promise<boolean> {
  const isSameRoom = unchanged(() => [talk.code]);
  const change = async () => {
    const { sender } = peer;
    const counts = () =>
      !peer.retired && isWanted() && isSameRoom() && peer.sender === sender && track?.readyState !== 'ended';
    if (!sender || !counts()) return false;
    await sender.replaceTrack(track ?? null);
    if (!counts()) return false;
    if (track) await configureSender(sender);
    return true;
  };
  const result = peer.trackQueue.then(change);
  peer.trackQueue = result.catch(() => {});
  return result;
}

export const setAllTracks = (track: MediaStreamTrack | undefined): Promise<unknown> =>
  Promise.allSettled([...peers.values()].map((peer) => setPeerTrack(peer, track)));
