import { clamp, isFiniteNumber } from '../../../shared/values';

const MICROPHONE = ['granted', 'denied', 'prompt'] as const;
export type Microphone = (typeof MICROPHONE)[number] | 'unsupported';

/** What a player may send with a request for help: nothing in it says who or where anybody is. */
export interface Diagnostic {
  at: number;
  version: string;
  platform: 'android' | 'web';
  connected: boolean;
  latencyMs: number | null;
  microphone: Microphone;
}

/** Makes a record of whatever was measured, and lets nothing else through. */
export function safeDiagnostic(measured: Partial<Record<keyof Diagnostic, unknown>>): Diagnostic {
  const { at, latencyMs: latency } = measured;
  return {
    at: isFiniteNumber(at) ? at : Date.now(),
    version: String(measured.version ?? '')
      .replace(/[^\d.]/g, '')
      .slice(0, 20),
    platform: measured.platform === 'android' ? 'android' : 'web',
    connected: measured.connected === true,
    latencyMs: isFiniteNumber(latency) ? clamp(Math.round(latency), 0, 60_000) : null,
    microphone: MICROPHONE.find((state) => state === measured.microphone) ?? 'unsupported',
  };
}
