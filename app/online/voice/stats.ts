/*
 * Reads the statistics of a WebRTC connection while allowing for browsers that report different
 * fields: one call fetches the report, and small helpers pick entries out of it and replace
 * counters that aren't finite numbers.
 */
import { isFiniteNumber } from '../../../shared/values';

/** One entry of a connection's statistics. Which counters it has depends on the browser. */
export type Stat = Readonly<Record<string, unknown>>;
export type StatsReport = Pick<ReadonlyMap<string, Stat>, 'get' | 'forEach'>;

export function audioStats(report: StatsReport, type: string): Stat[] {
  const found: Stat[] = [];
  report.forEach((entry) => {
    // The medium may stand under kind or under mediaType, so either is enough.
    if (entry.type === type && (entry.kind === 'audio' || entry.mediaType === 'audio')) found.push(entry);
  });
  return found;
}

export const numberOr = <T>(value: unknown, otherwise: T): number | T =>
  isFiniteNumber(value) ? value : otherwise;

/**
 * Takes an unchecked reference from another entry; a missing one becomes the key "undefined",
 * which ordinarily finds nothing.
 */
export const statOf = (report: StatsReport, id: unknown): Stat | undefined => report.get(String(id));

export const connectionStats = async (connection: RTCPeerConnection): Promise<StatsReport> =>
  (await connection.getStats()) as unknown as StatsReport;
