/*
 * Builds the diagnostic from unchecked input by naming the fields it keeps, so an unknown one at
 * the top level is not copied. What does not fit is cut, clamped or replaced by a fallback, and
 * `safeVoiceMetrics()` supplies the rest of the voice part.
 */
import { asRecord, clamp, isFiniteNumber } from '../../../shared/values';
import { safeVoiceMetrics } from '../voice/metrics';

const MICROPHONE = ['granted', 'denied', 'prompt'] as const;
export type Microphone = (typeof MICROPHONE)[number] | 'unsupported';

const MOST_CONNECTIONS = 20;

/**
 * `joined` needs a real true, whereas `muted` and `listening` hold unless the input says false.
 * The metrics are spread first, so the fields after them win.
 */
function safeVoice(value: unknown) {
  const { joined, muted, listening, quality, connections, playbackBlocked } = asRecord(value);
  return {
    ...safeVoiceMetrics(value),
    joined: joined === true,
    muted: muted !== false,
    listening: listening !== false,
    quality: String(quality ?? '')
      .replace(/[<>\u0000-\u001f\u007f]/g, '')
      .slice(0, 80),
    connections: Number.isSafeInteger(connections) ? clamp(connections as number, 0, MOST_CONNECTIONS) : 0,
    playbackBlocked: playbackBlocked === true,
  };
}

/** What was measured, as far as it may be shown and sent to the team: nothing says who or where anybody is. */
export function safeDiagnostic(measured: Record<string, unknown>) {
  // A latency of 61000.4 is rounded to 61000 and clamped to 60000; NaN becomes null.
  const { at, latencyMs, microphone, version } = measured;
  return {
    at: isFiniteNumber(at) ? at : Date.now(),
    version: String(version ?? '')
      .replace(/[^\d.]/g, '')
      .slice(0, 20),
    platform: measured.platform === 'android' ? ('android' as const) : ('web' as const),
    connected: measured.connected === true,
    latencyMs: isFiniteNumber(latencyMs) ? clamp(Math.round(latencyMs), 0, 60_000) : null,
    microphone: MICROPHONE.find((state) => state === microphone) ?? ('unsupported' as const),
    voice: safeVoice(measured.voice),
  };
}

export type Diagnostic = ReturnType<typeof safeDiagnostic>;
