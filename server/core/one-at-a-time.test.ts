/*
 * Sends raw bytes over TCP to see when the server stops reading from a connection that does not
 * wait for its answers, and that patient clients are not cut off. Each test opens a server of its
 * own on a free port and talks to it through one socket. Where it matters how much was read, the
 * number of requests that Node has begun to handle tells it.
 */
import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import { once } from 'node:events';
import type { RequestListener } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { setTimeout } from 'node:timers/promises';
import { expect, it, onTestFinished } from 'vitest';
import { createSocket } from '../socket';
import { createApi } from './api';
import { listenerOf } from './entrance';
import { sendPieces } from './sending';

async function open(
  listener: RequestListener = (_, answer) => void setImmediate(() => answer.end('Joue !')),
) {
  const server = createSocket().on('request', listener);
  await once(server.listen(0, '127.0.0.1'), 'listening');
  let taken = 0;
  const count = () => taken++;
  // Counted on Node's own channel, because the listener never hears of a request that Node turns
  // down by itself. The channel belongs to the whole process, so each test has to unsubscribe.
  subscribe('http.server.request.start', count);
  onTestFinished(() => {
    unsubscribe('http.server.request.start', count);
    server.closeAllConnections();
    server.close();
  });
  const socket = connect((server.address() as AddressInfo).port, '127.0.0.1');
  return { socket, taken: () => taken };
}

it.each([
  ['requests', 'GET / HTTP/1.1\r\nHost: x\r\n\r\n'],
  ['requests that Node turns down by itself', 'GET / HTTP/1.1\r\n\r\n'],
  ['requests that expect something', 'GET / HTTP/1.1\r\nHost: x\r\nExpect: x\r\n\r\n'],
])('reads no further when a connection brings %s without end', async (_, text) => {
  const { socket, taken } = await open();
  socket.write(text.repeat(1000));
  // Unless somebody reads the answers, the socket does not get to its `close`.
  await once(socket.resume(), 'close');
  // When the first answer has already ended, a second request may still come in during its last
  // moments; a third one meets the same answer and ends the connection.
  expect(taken()).toBeLessThan(3);
});

it('takes no request in pieces of which nobody knows how many come', async () => {
  const { socket, taken } = await open();
  socket.write(`POST / HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n${'1\r\nx\r\n'.repeat(9)}`);
  expect(String(await once(socket, 'data'))).toMatch(/^HTTP\/1.1 411 /);
  // The guard answers before it calls Node's own handler, so no request has started.
  expect(taken()).toBe(0);
});

it('answers one request after the other over the same connection', async () => {
  const { socket } = await open();
  for (let time = 0; time < 100; time++) {
    socket.write('GET / HTTP/1.1\r\nHost: x\r\n\r\n');
    expect(String(await once(socket, 'data'))).toContain('Joue !');
  }
});

it('answers whoever asks for the next thing as soon as the last byte of a long answer is there', async () => {
  const size = 100_000;
  async function* pieces() {
    for (const _ of 'ab') yield Buffer.alloc(size / 2);
    // A file says only a moment later that nothing more comes.
    await setTimeout(20);
  }
  const api = createApi();
  api.get('/pieces', (c) => sendPieces(c, pieces(), size));
  const { socket } = await open(listenerOf(api));
  // Should the connection be cut, no more data would come: the signal, one for all nine rounds,
  // turns endless waiting into a failure.
  const signal = AbortSignal.timeout(5000);
  for (let time = 0; time < 9; time++) {
    socket.write('GET /pieces HTTP/1.1\r\nHost: x\r\n\r\n');
    let answer = '';
    // The head, the 4 characters that end it and the body must all be there. As long as the head
    // is incomplete, `indexOf` gives -1 and the sum of 100 003 keeps the loop going. Zero bytes
    // decode to one character each, so the length counts bytes.
    while (answer.length < answer.indexOf('\r\n\r\n') + 4 + size)
      answer += await once(socket, 'data', { signal });
  }
});
