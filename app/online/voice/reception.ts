/*
 * Turns WebRTC statistics into a verdict on reception that the player can read. receptionSample
 * compares each incoming audio stream with its previous reading and yields a sample only where
 * packets were expected in between. receptionQuality then takes the worst values of all samples
 * and maps them to a level with French texts. The caller owns the table of counters and must pass
 * the same one each time for one connection.
 */
import { audioStats, numberOr, type StatsReport, statOf } from './stats';

/** How one stream of audio has come through since the reading before. */
export interface ReceptionSample {
  /** Share of the packets that were lost, from 0 to 1. */
  loss: number;
  jitterMs: number;
  rttMs?: number;
  codec: string;
  clockRate?: number;
}

export interface Reception {
  level: 'unknown' | 'good' | 'fair' | 'weak';
  label: string;
  detail: string;
}

/**
 * Holds running totals by stream id, not differences.
 */
export type ReceptionCounters = Map<string, { received: number; lost: number; timestamp: number }>;

/**
 * Goes from the transport to its selected candidate pair. The statistics give seconds, the sample
 * milliseconds: 0.35 becomes 350.
 */
function roundTrip(report: StatsReport, transportId: unknown): number | undefined {
  const pair = statOf(report, statOf(report, transportId)?.selectedCandidatePairId);
  const seconds = numberOr(pair?.currentRoundTripTime, undefined);
  return seconds === undefined ? undefined : seconds * 1000;
}

/** The counters of the reading before are kept in the given table, one for each stream. */
export function receptionSample(report: StatsReport, counters: ReceptionCounters): ReceptionSample[] {
  return audioStats(report, 'inbound-rtp').flatMap((entry) => {
    const id = String(entry.id);
    const before = counters.get(id);
    const now = {
      received: numberOr(entry.packetsReceived, 0),
      lost: numberOr(entry.packetsLost, 0),
      timestamp: numberOr(entry.timestamp, 0),
    };
    // Stored before the checks below, so a reading that gives no sample still becomes the base for
    // the next; after a restart of the counters, one look is enough to measure again.
    counters.set(id, now);
    if (!before || now.timestamp <= before.timestamp) return [];
    const packets = now.received - before.received;
    // The running count of losses can fall, as when late packets arrive after all; that counts as
    // no loss.
    const missing = Math.max(0, now.lost - before.lost);
    // Fewer packets than before means that the counters began anew. With none received and none
    // lost, the share would divide by zero.
    if (packets < 0 || packets + missing === 0) return [];
    const codec = statOf(report, entry.codecId);
    return {
      loss: missing / (packets + missing),
      jitterMs: Math.max(0, numberOr(entry.jitter, 0)) * 1000,
      rttMs: roundTrip(report, entry.transportId),
      codec: String(codec?.mimeType ?? ''),
      clockRate: numberOr(codec?.clockRate, undefined),
    };
  });
}

const LABELS = { good: 'Bonne réception', fair: 'Réception variable', weak: 'Réception faible' };

/** What the player is told about the network; it says nothing about microphones. The worst stream counts. */
export function receptionQuality(samples: readonly ReceptionSample[]): Reception {
  if (!samples.length) {
    return {
      level: 'unknown',
      label: 'Réception en attente',
      detail: 'En attente de paquets audio pour mesurer la réception.',
    };
  }
  // Each measure takes its own maximum, so loss and jitter may come from different streams. The
  // return above keeps Math.max from an empty list, which would give -Infinity.
  const worst = (read: (sample: ReceptionSample) => number) => Math.max(...samples.map(read));
  const loss = worst((sample) => sample.loss);
  const jitter = worst(({ jitterMs }) => jitterMs);
  // An unknown round trip counts as 0: it cannot worsen the level, and the text leaves it out.
  const rtt = worst(({ rttMs = 0 }) => rttMs);
  const reaches = (most: { loss: number; jitter: number; rtt: number }) =>
    loss >= most.loss || jitter >= most.jitter || rtt >= most.rtt;
  // One measure at its limit is enough: 1 % loss and 85 ms of jitter are weak.
  const isWeak = reaches({ loss: 0.08, jitter: 80, rtt: 600 });
  const isFair = reaches({ loss: 0.02, jitter: 30, rtt: 300 });
  const level = isWeak ? 'weak' : isFair ? 'fair' : 'good';
  const way = rtt ? ` · aller-retour ${Math.round(rtt)} ms` : '';
  const detail = `Pertes ${(loss * 100).toFixed(1)} % · gigue ${Math.round(jitter)} ms${way}. Indication réseau, pas une certification de qualité sonore.`;
  return { level, label: LABELS[level], detail };
}
