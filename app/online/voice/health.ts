import type { VoiceHealthMessage } from '../../../shared/protocol/talk';
import { isRecord } from '../../../shared/values';
import type { MediaSample } from './measure';

/** What has stopped: the microphone gives no sound, nothing is sent, or nothing arrives. */
export type RepairKind = 'capture' | 'sender' | 'receive';

interface Context {
  connected: boolean;
  sendEnabled: boolean;
  receiveEnabled: boolean;
  track: MediaStreamTrack | undefined;
}

export interface VoiceHealth {
  /** What has to be repaired now, if anything. */
  sample(sample: MediaSample, context: Context): RepairKind | undefined;
  /** Takes what the other side says that it has sent; false when that is nothing new. */
  observeRemote(message: unknown, now?: number): boolean;
  reset(): void;
}

/** Between two samples further apart than this, anything may have happened. */
const LONGEST_GAP = 15_000;
const REMOTE_PROGRESS = 9000;
const REPAIR_WINDOW = 120_000;
const MOST_REPAIRS = 3;

const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 0;

const isHealthMessage = (value: unknown): value is VoiceHealthMessage =>
  isRecord(value) &&
  value.v === 1 &&
  isCount(value.seq) &&
  isCount(value.packets) &&
  typeof value.active === 'boolean';

export const isSending = (track: MediaStreamTrack | undefined): boolean =>
  track?.readyState === 'live' && track.enabled && !track.muted;

const change = (now: number | undefined, before: number | undefined): number | undefined =>
  now === undefined || before === undefined ? undefined : now - before;

/**
 * Notices voices that are lost without any error. Silence is no loss: the microphone counts as dead only when its
 * own clock stands still, and a missing voice only when the other side says that it is sending one.
 */
export function createVoiceHealth(graceMs = 10_000, stallMs = 10_000, cooldownMs = 20_000): VoiceHealth {
  let previous: MediaSample | undefined;
  let observedSince: number | undefined;
  let remote: VoiceHealthMessage | undefined;
  let remoteProgressAt = -Infinity;
  let hasClock = false;
  /** Since when each of them stands still. */
  let stalls = new Map<RepairKind, number>();
  let repairs: number[] = [];

  const reset = () => {
    previous = undefined;
    observedSince = undefined;
    remote = undefined;
    remoteProgressAt = -Infinity;
    hasClock = false;
    stalls = new Map();
  };

  const note = (kind: RepairKind, stands: boolean, since: number) => {
    if (!stands) stalls.delete(kind);
    else if (!stalls.has(kind)) stalls.set(kind, since);
  };

  const due = (now: number): RepairKind | undefined => {
    const lastRepair = repairs.at(-1) ?? -Infinity;
    if (now - observedSince! < graceMs || now - lastRepair < cooldownMs) return undefined;
    const kinds = ['capture', 'sender', 'receive'] as const;
    const kind = kinds.find((one) => now - (stalls.get(one) ?? Infinity) >= stallMs);
    repairs = repairs.filter((at) => now - at <= REPAIR_WINDOW);
    return repairs.length < MOST_REPAIRS ? kind : undefined;
  };

  return {
    sample: (sample, { connected, sendEnabled, receiveEnabled, track }) => {
      const before = previous;
      const now = sample.at;
      if (!connected) {
        reset();
        return undefined;
      }
      previous = sample;
      observedSince ??= now;
      if (!before || now - before.at > LONGEST_GAP || now <= before.at) {
        stalls.clear();
        observedSince = now;
        return undefined;
      }
      const live = sendEnabled && isSending(track);
      const clock = change(sample.sourceDuration, before.sourceDuration);
      const energy = change(sample.sourceEnergy, before.sourceEnergy);
      if (clock !== undefined && clock > 0) hasClock = true;
      const isHeard = (clock ?? 0) > 0 && (sample.sourceLevel ?? 0) > 0.01;
      const speaks = live && (energy === undefined ? isHeard : energy > 0.00001);
      const remoteSends = remote?.active === true && now - remoteProgressAt < REMOTE_PROGRESS;
      const stands = (counter: 'txPackets' | 'rxPackets') => change(sample[counter], before[counter]) === 0;
      note('capture', live && hasClock && clock === 0, before.at);
      note('sender', speaks && stands('txPackets'), before.at);
      note('receive', receiveEnabled && remoteSends && stands('rxPackets'), before.at);

      const kind = due(now);
      if (kind) {
        repairs.push(now);
        stalls.clear();
      }
      return kind;
    },
    observeRemote: (message, now = Date.now()) => {
      if (!isHealthMessage(message) || message.seq <= (remote?.seq ?? -1)) return false;
      if (!message.active) remoteProgressAt = -Infinity;
      else if (remote?.active && message.packets > remote.packets) remoteProgressAt = now;
      remote = message;
      return true;
    },
    reset,
  };
}
