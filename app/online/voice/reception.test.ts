/*
 * Feeds made-up statistics through the sampling and the verdict. Both tests keep one table of
 * counters across several looks, since the results depend on the difference between two readings.
 */
import { expect, it } from 'vitest';
import { receivedVoiceLevel } from './activity';
import { receptionQuality, receptionSample } from './reception';
import type { Stat } from './stats';

/**
 * The entries are linked by id: stream to transport to candidate pair. The 999 losses belong to
 * another type of entry and must not count.
 */
const report = (inbound: Stat) =>
  new Map<string, Stat>([
    ['in', { id: 'in', type: 'inbound-rtp', kind: 'audio', transportId: 'way', ...inbound }],
    ['far', { id: 'far', type: 'remote-inbound-rtp', kind: 'audio', packetsLost: 999 }],
    ['way', { id: 'way', type: 'transport', selectedCandidatePairId: 'pair' }],
    ['pair', { id: 'pair', type: 'candidate-pair', currentRoundTripTime: 0.35 }],
  ]);

it('judges the network by what has been lost since the last look', () => {
  const counters = new Map();
  const look = (packetsReceived: number, packetsLost: number, timestamp: number) =>
    receptionSample(report({ packetsReceived, packetsLost, timestamp, jitter: 0.02 }), counters);
  expect(receptionQuality(look(1000, 900, 1)).level).toBe('unknown');
  // 99 packets came and 1 was lost, so 1 of 100 is 1.0 %. That alone would be good; the 350 ms
  // round trip makes it fair.
  const samples = look(1099, 901, 2);
  expect(receptionQuality(samples)).toEqual({
    level: 'fair',
    label: 'Réception variable',
    detail:
      'Pertes 1.0 % · gigue 20 ms · aller-retour 350 ms. Indication réseau, pas une certification de qualité sonore.',
  });
  expect(look(1099, 901, 2)).toEqual([]);
  // 91 came and 10 were lost: 10 of 101 is about 9.9 %, above the 8 % for weak.
  expect(receptionQuality(look(1190, 911, 3)).level).toBe('weak');
});

it('hears nothing where no new audio has come, whatever the last level was', () => {
  const counters = new Map();
  const level = (packetsReceived: number) =>
    receivedVoiceLevel(report({ packetsReceived, audioLevel: 0.4 }), counters);
  expect([level(10), level(10), level(11)]).toEqual([0.4, 0, 0.4]);
});
