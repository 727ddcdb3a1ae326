/*
 * Condenses a stats report into one flat sample. Counters are summed over the audio streams of
 * each direction, and rates come from comparing them with the sample passed in as the former one.
 * The caller keeps that sample, as nothing is stored here.
 */
import { audioStats, numberOr, type Stat, type StatsReport, statOf } from './stats';

/** What has gone over one connection, and what the microphone has given it. */
export interface MediaSample {
  at: number;
  txPackets?: number;
  txBytes?: number;
  rxPackets?: number;
  rxBytes?: number;
  outboundKbps?: number;
  inboundKbps?: number;
  sourceDuration?: number;
  sourceEnergy?: number;
  sourceLevel?: number;
  codec: string;
  clockRate?: number;
}

/**
 * No entries gives undefined rather than 0, so a missing stream differs from a silent one.
 */
const sum = (entries: readonly Stat[], counter: string): number | undefined =>
  entries.length ? entries.reduce((total, entry) => total + numberOr(entry[counter], 0), 0) : undefined;

/**
 * Bytes per millisecond times 8 are kilobits per second, kept to one decimal: 4012 bytes in 1000
 * ms give 320.96, rounded to 321, thus 32.1. A counter that has fallen, or no elapsed time, gives
 * no rate.
 */
function rate(before: number | undefined, now: number | undefined, elapsed: number): number | undefined {
  if (before === undefined || now === undefined || now < before || !(elapsed > 0)) return undefined;
  return Math.round(((now - before) * 80) / elapsed) / 10;
}

/** The entry that one of the streams names. */
const named = (report: StatsReport, streams: readonly Stat[], reference: string): Stat | undefined =>
  statOf(report, streams.find((entry) => entry[reference])?.[reference]);

export function voiceStats(
  report: StatsReport,
  before: MediaSample | undefined,
  now = Date.now(),
): MediaSample {
  const outbound = audioStats(report, 'outbound-rtp');
  const inbound = audioStats(report, 'inbound-rtp');
  // Prefers the source that an outbound stream refers to, and otherwise takes the first one
  // listed.
  const source = named(report, outbound, 'mediaSourceId') ?? audioStats(report, 'media-source')[0];
  const codec = named(report, outbound, 'codecId');
  const txBytes = sum(outbound, 'bytesSent');
  const rxBytes = sum(inbound, 'bytesReceived');
  const elapsed = before ? now - before.at : 0;
  return {
    at: now,
    txPackets: sum(outbound, 'packetsSent'),
    txBytes,
    rxPackets: sum(inbound, 'packetsReceived'),
    rxBytes,
    outboundKbps: rate(before?.txBytes, txBytes, elapsed),
    inboundKbps: rate(before?.rxBytes, rxBytes, elapsed),
    sourceDuration: numberOr(source?.totalSamplesDuration, undefined),
    sourceEnergy: numberOr(source?.totalAudioEnergy, undefined),
    sourceLevel: numberOr(source?.audioLevel, undefined),
    codec: String(codec?.mimeType ?? ''),
    clockRate: numberOr(codec?.clockRate, undefined),
  };
}
