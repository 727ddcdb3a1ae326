import type { IceCandidate } from '../../../shared/protocol/talk';

interface Transport {
  pc: Pick<RTCPeerConnection, 'connectionState'>;
  createdAt: number;
  /** When the connection's state last changed. */
  transportAt: number;
}

/** How long a connection may stay in a state that should pass. */
const PATIENCE: Partial<Record<RTCPeerConnectionState, number>> = {
  closed: 0,
  failed: 1500,
  disconnected: 6500,
};
const LONGEST_START = 15_000;

/** Whether the connection has to be built anew. What it carries says nothing here: people are silent at times. */
export function voiceTransportStalled({ pc, createdAt, transportAt }: Transport, now = Date.now()): boolean {
  const { connectionState } = pc;
  if (connectionState === 'new' || connectionState === 'connecting') return now - createdAt >= LONGEST_START;
  return now - transportAt >= (PATIENCE[connectionState] ?? Infinity);
}

export interface RepairBudget {
  /** Whether this participant's connection may be built anew now; a granted attempt counts. */
  reserve(id: string, now?: number): boolean;
  forget(id: string): void;
  clear(): void;
}

/** Two devices that cannot reach each other must not try for ever. */
export function createVoiceRepairBudget(windowMs = 60_000, cooldownMs = 5000, limit = 3): RepairBudget {
  const attempts = new Map<string, number[]>();
  return {
    reserve: (id, now = Date.now()) => {
      const recent = (attempts.get(id) ?? []).filter((at) => at <= now && now - at < windowMs);
      const last = recent.at(-1) ?? -Infinity;
      const isGranted = recent.length < limit && now - last >= cooldownMs;
      attempts.set(id, isGranted ? [...recent, now] : recent);
      return isGranted;
    },
    forget: (id) => void attempts.delete(id),
    clear: () => attempts.clear(),
  };
}

export const voiceConnectionId = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join(
    '',
  );

export const validVoiceConnectionId = (value: unknown): value is string =>
  typeof value === 'string' && /^[0-9a-f]{32}$/.test(value);

/** A candidate of an earlier attempt to connect would lead the current one astray. */
export function candidateMatchesDescription(
  { usernameFragment, candidate }: IceCandidate,
  description: RTCSessionDescriptionInit | null,
): boolean {
  const fragment = usernameFragment || / ufrag (\S+)/.exec(candidate)?.[1];
  const known = [...(description?.sdp ?? '').matchAll(/^a=ice-ufrag:(.*?)\r?$/gm)].map(([, value]) => value);
  return !fragment || !known.length || known.includes(fragment);
}
