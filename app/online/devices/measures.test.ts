/*
 * Feeds `safeDiagnostic()` values that are too long, too large, of the wrong type or unknown to
 * it, and checks that they are cut, replaced or dropped.
 */
import { expect, it } from 'vitest';
import { safeDiagnostic } from './measures';

it('lets nothing through but bounded measures', () => {
  // Placed in known and unknown fields and in the peers, so one search of the JSON covers them
  // together.
  const secret = 'a=candidate:1 192.168.1.7';
  const peer = { state: secret, codec: secret, inboundKbps: 1e9, outboundKbps: 32, id: secret };
  const diagnostic = safeDiagnostic({
    at: 5,
    version: `2.12.0-beta ${'1'.repeat(40)}`,
    platform: secret,
    connected: 'yes',
    latencyMs: 61_000.4,
    microphone: secret,
    token: secret,
    voice: {
      joined: true,
      quality: '<b>Bonne</b>\u0007'.padEnd(200, '.'),
      connections: 25,
      peers: Array.from({ length: 25 }, () => peer),
      network: secret,
    },
  });
  expect(JSON.stringify(diagnostic)).not.toContain('192.168');
  // Of the version only digits and dots stay, and 20 characters at most: 6 for 2.12.0 and 14 of
  // the forty ones.
  expect(diagnostic).toMatchObject({
    at: 5,
    version: `2.12.0${'1'.repeat(14)}`,
    platform: 'web',
    connected: false,
    latencyMs: 60_000,
    microphone: 'unsupported',
  });
  const { voice } = diagnostic;
  expect(voice.quality).toMatch(/^bBonne\/b\.+$/);
  expect([voice.quality.length, voice.connections, voice.peers.length]).toEqual([80, 20, 20]);
  expect(voice.peers[0]).toMatchObject({ inboundKbps: null, outboundKbps: 32 });
  expect(safeDiagnostic({ latencyMs: Number.NaN }).latencyMs).toBeNull();
});
