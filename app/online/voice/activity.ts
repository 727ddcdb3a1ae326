import { clamp } from '../../../shared/values';
import { audioStats, numberOr, type StatsReport } from './stats';

export type LevelCounters = Map<string, { energy: number; duration: number; packets?: number }>;

export const USUAL_NOISE = 0.003;

/** How loud the connection's voices are now, from 0 to 1. Where no new audio has come, old levels say nothing. */
export function receivedVoiceLevel(report: StatsReport, counters: LevelCounters): number {
  const levels = audioStats(report, 'inbound-rtp').map((entry) => {
    const id = String(entry.id);
    const before = counters.get(id);
    const now = {
      energy: numberOr(entry.totalAudioEnergy, 0),
      duration: numberOr(entry.totalSamplesDuration, 0),
      packets: numberOr(entry.packetsReceived, undefined),
    };
    counters.set(id, now);
    if (before && now.packets !== undefined && now.packets === before.packets) return 0;
    const energy = now.energy - (before?.energy ?? 0);
    const duration = now.duration - (before?.duration ?? 0);
    const average = duration > 0 && energy >= 0 ? Math.sqrt(energy / duration) : 0;
    return clamp(numberOr(entry.audioLevel, average), 0, 1);
  });
  return Math.max(0, ...levels);
}

/** Whether a level is speech, over what the microphone hears of the room all the time. */
export const audibleVoice = (level: number, noise: number = USUAL_NOISE): boolean =>
  level > Math.max(0.009, 2.5 * noise);
