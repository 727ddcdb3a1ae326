/*
 * Collects the present state of live voice as plain data: the shared voice state, the microphone's
 * settings and one entry for each peer. voiceDiagnostic reads it afresh at each call and leaves
 * the details to the helpers above it. A reading that is not there becomes null, an empty string
 * or an empty list, so one missing part does not spoil the rest.
 */
import { VOICE_PROTOCOL } from '../../../shared/conversation';
import { isFiniteNumber } from '../../../shared/values';
import { microphoneTrack } from './connect';
import { measurementOf } from './inspect';
import { type Peer, peers } from './peers';
import { VOICE_BITRATE } from './quality';
import { receptionQuality } from './reception';
import { isListening, voice } from './state';
import { senderControl } from './tracks';

/**
 * Only these are passed on. Browsers also report device and group ids, which stay out because they
 * are not named here.
 */
const SETTINGS = [
  'sampleRate',
  'channelCount',
  'echoCancellation',
  'noiseSuppression',
  'autoGainControl',
  'latency',
] as const;

/** What the device has made of the microphone that was asked for. Its name is nobody's business. */
function captureSettings(track: MediaStreamTrack | undefined) {
  if (!track) return null;
  const { readyState, enabled, muted } = track;
  const given = track.getSettings() as Record<string, unknown>;
  // Browsers differ in what they report. A setting that is false is kept, while one that is
  // missing is left out.
  const isMeasure = (name: string) => typeof given[name] === 'boolean' || isFiniteNumber(given[name]);
  const settings = Object.fromEntries(SETTINGS.filter(isMeasure).map((name) => [name, given[name]]));
  return { readyState, enabled, muted, settings };
}

function senderSettings(sender: RTCRtpSender | undefined) {
  try {
    // Without a sender this throws, and the catch gives the same empty result as for a sender that
    // can't be read.
    const { encodings, codecs } = sender!.getParameters();
    const opus = codecs.find(({ mimeType }) => /^audio\/opus$/i.test(mimeType));
    // An encoding without a limit shows as null, which keeps one entry per encoding.
    return { maxBitrate: encodings.map(({ maxBitrate }) => maxBitrate ?? null), codec: opus?.mimeType ?? '' };
  } catch {
    return { maxBitrate: [], codec: '' };
  }
}

function peerDiagnostic(peer: Peer) {
  const sample = measurementOf(peer);
  return {
    state: peer.pc.connectionState,
    sampledAt: sample?.at ?? null,
    outboundKbps: sample?.outboundKbps ?? null,
    inboundKbps: sample?.inboundKbps ?? null,
    codec: sample?.codec ?? '',
    clockRate: sample?.clockRate ?? null,
    recovery: peer.lastRecovery ?? null,
    sender: senderSettings(peer.sender),
    bitrateControl: senderControl(peer.sender)?.applied ?? null,
  };
}

/** The state of live voice, for the connection diagnostic. */
export const voiceDiagnostic = () => ({
  joined: voice.isJoined,
  muted: voice.isMuted,
  listening: isListening(),
  connections: peers.size,
  reception: voice.reception ?? receptionQuality([]),
  playbackBlocked: voice.isBlocked,
  protocol: VOICE_PROTOCOL,
  targetBitrate: VOICE_BITRATE,
  capture: captureSettings(microphoneTrack()),
  peers: [...peers.values()].map(peerDiagnostic),
});
