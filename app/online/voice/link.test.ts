/*
 * Checks the rules for connecting anew with fixed times passed in, so that no clock or real
 * connection is needed.
 */
import { expect, it } from 'vitest';
import { candidateMatchesDescription, createVoiceRepairBudget, voiceTransportStalled } from './link';

it('lets two devices try to connect anew three times a minute, not at once', () => {
  const budget = createVoiceRepairBudget();
  // The tries at 0, 5 and 10 fill the minute. At 60 the first has dropped out, 61 comes too soon
  // after 60, and at 65 the try at 5 has dropped out as well.
  const tries = [0, 4, 5, 10, 15, 59, 60, 61, 65].filter((second) => budget.reserve('léo', second * 1000));
  expect(tries).toEqual([0, 5, 10, 60, 65]);
  expect(budget.reserve('zoé', 61_000)).toBe(true);
});

it.each<[RTCPeerConnectionState, number]>([
  ['connecting', 15_000],
  ['disconnected', 6500],
  ['failed', 1500],
  ['closed', 0],
  ['connected', Infinity],
])('gives a connection that is %s %i ms', (connectionState, patience) => {
  // Both times are 0, so one value serves whichever of the two a state is measured from.
  const peer = { pc: { connectionState }, createdAt: 0, transportAt: 0 };
  expect(voiceTransportStalled(peer, Math.min(patience, 1e9))).toBe(patience < Infinity);
  expect(voiceTransportStalled(peer, Math.min(patience, 1e9) - 1)).toBe(false);
});

it('takes the candidates of the current description alone', () => {
  const description = { type: 'offer', sdp: 'v=0\r\na=ice-ufrag:new1\r\na=ice-pwd:x\r\n' } as const;
  const matches = (candidate: string, usernameFragment?: string) =>
    candidateMatchesDescription({ candidate, usernameFragment }, description);
  // A candidate that names no fragment is accepted, since nothing contradicts it.
  expect([
    matches('candidate:1', 'new1'),
    matches('candidate:1', 'old1'),
    matches('candidate:1 1 udp 1 10.0.0.1 9 typ host ufrag new1 network-cost 10'),
    matches('candidate:1 1 udp 1 10.0.0.1 9 typ host ufrag old1'),
    matches('candidate:1'),
  ]).toEqual([true, false, true, false, true]);
});
