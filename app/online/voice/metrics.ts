/*
 * Rebuilds voice metrics of unknown shape under a fixed set of keys, so a field that is not named
 * here is dropped. Numbers have to lie in a range, texts have to be on a list, and lists are cut
 * to a greatest length. The capture and each peer pass through a function of their own before the
 * result is put together.
 */
import { asList, asRecord, isFiniteNumber, isRecord, type UnknownRecord } from '../../../shared/values';

const STATES = ['new', 'connecting', 'connected', 'disconnected', 'failed', 'closed'];
const CODECS = ['audio/opus', 'audio/PCMU', 'audio/PCMA', 'audio/G722', 'audio/CN'];
const RECOVERIES = ['capture', 'sender', 'receive'];
const MOST_PEERS = 20;
const MOST_ENCODINGS = 4;
const LATEST = 9e15;

/**
 * A number out of range becomes null and is not clamped: 40 channels with a limit of 32 give null,
 * while 0 and 32 themselves pass.
 */
const amount = (value: unknown, most: number): number | null =>
  isFiniteNumber(value) && value >= 0 && value <= most ? value : null;
const flag = (value: unknown): boolean | null => (typeof value === 'boolean' ? value : null);
const oneOf = (values: readonly string[], value: unknown, otherwise: string): string =>
  values.find((known) => known === value) ?? otherwise;

function safeSettings(settings: UnknownRecord) {
  const kept: Record<string, boolean | number | null> = {
    sampleRate: amount(settings.sampleRate, 384_000),
    channelCount: amount(settings.channelCount, 32),
    latency: amount(settings.latency, 60),
  };
  // A switch that is not a boolean is left out altogether, whereas the numbers above stay as null.
  for (const name of ['echoCancellation', 'noiseSuppression', 'autoGainControl']) {
    if (typeof settings[name] === 'boolean') kept[name] = settings[name];
  }
  return kept;
}

/**
 * Anything but a literal true counts as false here, a missing value included.
 */
const safeCapture = (capture: UnknownRecord) => ({
  readyState: oneOf(['live', 'ended'], capture.readyState, 'unknown'),
  enabled: capture.enabled === true,
  muted: capture.muted === true,
  settings: safeSettings(asRecord(capture.settings)),
});

function safePeer(peer: UnknownRecord) {
  const { kind, at } = asRecord(peer.recovery);
  // Cut to four before the values are checked; a bad limit turns into null and keeps its place
  // among the encodings.
  const limits = asList(asRecord(peer.sender).maxBitrate).slice(0, MOST_ENCODINGS);
  return {
    state: oneOf(STATES, peer.state, 'unknown'),
    sampledAt: amount(peer.sampledAt, LATEST),
    outboundKbps: amount(peer.outboundKbps, 10_000),
    inboundKbps: amount(peer.inboundKbps, 10_000),
    codec: oneOf(CODECS, peer.codec, ''),
    clockRate: amount(peer.clockRate, 384_000),
    recovery: RECOVERIES.includes(String(kind)) ? { kind: String(kind), at: amount(at, LATEST) } : null,
    bitrateControl: flag(peer.bitrateControl),
    sender: { maxBitrate: limits.map((limit) => amount(limit, 512_000)) },
  };
}

/** What of the voice's state may be shown and sent to the team: nothing that names a person, a device or a network. */
export function safeVoiceMetrics(value: unknown) {
  const { targetBitrate, capture, peers } = asRecord(value);
  return {
    targetBitrate: amount(targetBitrate, 512_000),
    capture: isRecord(capture) ? safeCapture(capture) : null,
    peers: asList(peers)
      .slice(0, MOST_PEERS)
      .map((peer) => safePeer(asRecord(peer))),
  };
}
