/*
 * While the player is in voice, looks after every peer each three seconds: it checks playback, has
 * stalled transports repaired and reads the statistics of connected ones. The samples of one pass
 * are merged into voice.reception, and the conversation is shown anew. The 'joined' event starts
 * the timer; 'left' stops it and clears the result.
 */
import { unchanged } from '../../core/stale';
import { showConversation } from '../talk/view';
import { repairPeerConnection } from './connect';
import { inspectVoicePeer } from './inspect';
import { onVoice } from './join';
import { voiceTransportStalled } from './link';
import { isCurrent, type Peer, peers } from './peers';
import { type ReceptionCounters, type ReceptionSample, receptionQuality, receptionSample } from './reception';
import { startSpeechMonitor, stopSpeechMonitor } from './speech';
import { participants, voice } from './state';
import { connectionStats } from './stats';

const PASS = 3000;

/**
 * Keyed by the peer object, so a replaced connection starts without an earlier reading, and the
 * entry can go with its peer.
 */
const counters = new WeakMap<Peer, ReceptionCounters>();
let timer: ReturnType<typeof setInterval> | undefined;
let isBusy = false;

async function lookAfter(peer: Peer, isSameVisit: () => boolean): Promise<ReceptionSample[]> {
  peer.playback.check();
  if (voiceTransportStalled(peer)) {
    peer.notePath();
    repairPeerConnection(peer, 'transport');
    return [];
  }
  if (peer.pc.connectionState !== 'connected') return [];
  const report = await connectionStats(peer.pc);
  // The statistics take time; by now the player may have left or this peer may have been replaced.
  if (!isSameVisit() || !isCurrent(peer)) return [];
  const known = counters.get(peer) ?? new Map();
  counters.set(peer, known);
  // A muted or absent participant gives no sample, but the inspection below still gets the report.
  const isOpen = participants().some(({ id, muted }) => id === peer.id && !muted);
  const samples = isOpen ? receptionSample(report, known) : [];
  inspectVoicePeer(peer, report);
  return samples;
}

/** Measures how the others are received, and mends what no longer works without being asked. */
async function monitorReception(): Promise<void> {
  // A slow pass makes later ticks skip instead of overlapping, which would mix up the shared
  // counters.
  if (isBusy || !voice.isJoined || document.hidden) return;
  isBusy = true;
  const isSameVisit = unchanged(() => [voice.liveEpoch]);
  try {
    const nothing = (): ReceptionSample[] => [];
    const samples = await Promise.all(
      [...peers.values()].map((peer) => lookAfter(peer, isSameVisit).catch(nothing)),
    );
    if (!isSameVisit()) return;
    voice.reception = receptionQuality(samples.flat());
    showConversation();
  } finally {
    isBusy = false;
  }
}

onVoice('joined', () => {
  // A second 'joined' without a 'left' between keeps the running timer.
  timer ??= setInterval(monitorReception, PASS);
  startSpeechMonitor();
});
onVoice('left', () => {
  clearInterval(timer);
  timer = undefined;
  voice.reception = undefined;
  stopSpeechMonitor();
});
