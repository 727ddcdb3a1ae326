/*
 * Starts one server for the tests below and checks over real connections how it meets requests
 * that are malformed, too large, slow, piled up or overtaken by a deletion. Ordinary requests go
 * through `fetch`; where the exact bytes or their timing matter, a bare socket writes them piece
 * by piece. The server and one player are created before the first test and shared, so the server
 * must still answer after each of them. The test that deletes players makes its own, which leaves
 * the shared one usable.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { player, serve, type TestPlayer } from '../test-kit';

let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;

beforeAll(async () => {
  server = await serve();
  ana = await player(server.origin, 'Ana');
});
afterAll(() => server.close());

/** Sends exactly these bytes and returns the head of the answer. */
const raw = (request: string) =>
  new Promise<string>((resolve, reject) => {
    const { hostname, port } = new URL(server.origin);
    const socket = connect(Number(port), hostname, () => socket.write(request));
    socket.on('data', (data) => {
      resolve(String(data));
      socket.destroy();
    });
    // After an answer this changes nothing, because the promise is already settled when `destroy`
    // brings the close. It matters when the server hangs up without a word: the result is then an
    // empty string instead of a wait without end.
    socket.on('close', () => resolve(''));
    socket.on('error', reject);
  });

const send = (method: string, path: string, body?: string, headers: Record<string, string> = {}) =>
  fetch(server.origin + path, { method, body, headers });

// The sizes pick the check that is met. 7,000 brackets each way make some 14,000 bytes, below the
// 16,000 of `SIZES.request`, so the nesting is refused with 400; 20,000 letters exceed that limit
// and give 413. For `/v1/sync` the text alone fills the 2 MB allowed, and the JSON around it goes
// beyond.
it.each([
  ['broken JSON', 'POST', '/v1/session', '{"name":', 400],
  ['a list for a record', 'POST', '/v1/session', '[1]', 400],
  ['null for a record', 'POST', '/v1/session', 'null', 400],
  ['a field of the wrong type', 'POST', '/v1/session', '{"name":7}', 400],
  ['a bottomless value', 'POST', '/v1/session', `{"name":"A","x":${'['.repeat(7e3)}${']'.repeat(7e3)}}`, 400],
  ['two megabytes too many', 'POST', '/v1/sync', `{"name":"${'x'.repeat(2 ** 21)}"}`, 413],
  ['more than the page sends there', 'POST', '/v1/session', `{"x":"${'x'.repeat(2e4)}"}`, 413],
  ['no token', 'GET', '/v1/me', undefined, 401],
  ['an unknown path', 'GET', '/v1/nothing', undefined, 404],
  ['a method that the path does not know', 'DELETE', '/v1/session', undefined, 404],
  ['a path that cannot be decoded', 'GET', '/%E0%A4%A', undefined, 404],
])('turns down %s with its status, a sentence and a code', async (_, method, path, body, status) => {
  const response = await send(method, path, body);
  expect(response.status).toBe(status);
  expect(await response.json()).toEqual({
    error: expect.stringMatching(/^[A-ZÀÉÊ].*\.$/),
    code: { 400: 'invalid', 401: 'not-recognised', 404: 'not-found', 413: 'too-large' }[status],
  });
});

it('lets a slow sender finish, and then tells that it was too much', async () => {
  const { hostname, port } = new URL(server.origin);
  const socket = connect(Number(port), hostname);
  const [piece, pieces] = ['x'.repeat(2 ** 20), 9];
  socket.write(`POST /v1/session HTTP/1.1\r\nHost: x\r\nContent-Length: ${pieces * piece.length}\r\n\r\n`);
  for (let sent = 0; sent < pieces; sent++) {
    await new Promise((written) => socket.write(piece, written));
    await new Promise((later) => setTimeout(later, 20));
  }
  // Nothing has listened for data until now, so an answer that came during the sending is still
  // buffered in the socket and not lost.
  const answer = await new Promise((read) => socket.once('data', read));
  expect(String(answer)).toMatch(/^HTTP\/1.1 413 .*trop lourd/s);
  socket.destroy();
});

/** Says so much of a request and returns what the server says to that; nothing when it closes the connection. */
function begin(head: string) {
  const { hostname, port } = new URL(server.origin);
  const socket = connect(Number(port), hostname, () => socket.write(head));
  // Settles at the first closing brace, which a JSON answer brings. Whatever closes before that
  // gives an empty string, also after an error, since a close follows it.
  const answer = new Promise<string>((resolve) => {
    let heard = '';
    socket.on('data', (data) => {
      heard += data;
      if (heard.includes('}')) resolve(heard);
    });
    socket.on('close', () => resolve(''));
    socket.on('error', () => {});
  });
  onTestFinished(() => void socket.destroy());
  return { socket, answer };
}

it('keeps room for large requests to players, and for no more of them than really arrive', async () => {
  const size = 2 ** 21;
  const head = (token: string) =>
    `POST /v1/sync HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer ${token}\r\nContent-Length: ${size}\r\n\r\n`;
  // Not a byte of the announced body is sent, so the 401 has to come from the head alone.
  expect(await begin(head('made-up')).answer).toMatch(/^HTTP\/1.1 401 /);
  const fill = async (content: string) => {
    const requests = [];
    for (let count = 0; count < 52; count++) {
      requests.push(begin(head(ana.session.token) + content));
      // Connecting one after the other keeps the order, so that the first entry is the oldest
      // request.
      await once(requests.at(-1)!.socket, 'connect');
    }
    return [requests[0]!, requests.at(-1)!] as const;
  };
  const [announced] = await fill('');
  // One byte short, each request stays unfinished and its content stays in memory. 52 of nearly 2
  // MB come to about 104 MB, above the 100 MB of `SIZES.underWay`, so the first is cut off. The 52
  // before them announced as much but sent nothing, and one of those can still finish.
  const [first, last] = await fill('{'.padEnd(size - 1));
  expect(await first.answer).toBe('');
  last.socket.write(' ');
  announced.socket.write('{'.padEnd(size));
  for (const { answer } of [last, announced]) expect(await answer).toMatch(/^HTTP\/1.1 403 /);
});

it('closes the line to whoever asks on and on without waiting for answers', async () => {
  const ask = 'GET /health HTTP/1.1\r\nHost: x\r\n\r\n';
  const patient = begin(ask);
  expect(await patient.answer).toContain('Korvane');
  patient.socket.write(ask);
  // The second question goes out after the first answer, on the same connection, which must still
  // be open.
  await once(patient.socket, 'data');
  expect(await begin(ask.repeat(100)).answer).toBe('');
});

it('does nothing for a player who was deleted while the request was on its way', async () => {
  const leave = (one: TestPlayer) => one.post('/v1/profile/delete', { confirm: 'SUPPRIMER' });
  const bo = await player(server.origin, 'Bo');
  const { hostname, port } = new URL(server.origin);
  const socket = connect(Number(port), hostname);
  const answer = () => new Promise((read) => socket.once('data', read)).then(String);
  const head = `Host: x\r\nAuthorization: Bearer ${bo.session.token}\r\nContent-Length: 2`;
  // The interim answer proves that the head has arrived while the body is still held back. The
  // deletion thus falls between the two.
  socket.write(`POST /v1/rooms HTTP/1.1\r\n${head}\r\nExpect: 100-continue\r\n\r\n`);
  expect(await answer(), 'the server has begun with the request').toContain('100 Continue');
  await leave(bo);
  socket.write('{}');
  expect(await answer()).toMatch(/^HTTP\/1.1 401 /);
  socket.destroy();

  const cleo = await player(server.origin, 'Cleo');
  const password = 'une nuit de cartes';
  const form = { name: 'Cleo', email: 'cleo@exemple.fr', password, confirmation: password, consent: true };
  // Both are sent without waiting for each other: the deletion must succeed and the registration
  // must find its player gone.
  const [registered, left] = await Promise.all([cleo.post('/v1/account/register', form), leave(cleo)]);
  expect([registered.status, left.status]).toEqual([401, 200]);
});

it('survives a thousand broken requests', async () => {
  const text = JSON.stringify({ type: 'action', action: { type: 'play', cardIds: ['0-hearts-A'] } });
  const headers = { Authorization: `Bearer ${ana.session.token}` };
  const paths = ['/v1/rooms', '/v1/rooms/%00%2F/join', '/v1/rooms/ABCDEF/message', '/v1/profile', '/v1/%'];
  const requests = Array.from({ length: 1000 }, (_, index) => async () => {
    const path = paths[index % paths.length];
    // Its answer is not checked, as a bare close will do too. Multiples of ten are also multiples
    // of five, so this is sent to the first path each time.
    if (index % 10 === 0) return raw(`GET ${path}\u0001 HTTP/1.1\r\nHost: \r\nContent-Length: x\r\n\r\n`);
    // Cuts and bends a sound message at another place each time.
    const at = index % text.length;
    // Two characters give way to the inserted piece: at index 1, `{"type"` becomes `{nullype"`.
    const body = `${text.slice(0, at)}${['', 'null', '}', '"', '[', '-1e999'][index % 6]}${text.slice(at + 2)}`;
    const response = await send('POST', path, body, headers);
    expect(response.status).toBeLessThan(500);
    await response.arrayBuffer();
  });
  // The entries are functions, so a request starts when its batch of fifty is taken out.
  while (requests.length) await Promise.all(requests.splice(0, 50).map((request) => request()));
  expect(await (await send('GET', '/health')).json()).toMatchObject({ service: 'Korvane' });
});

it('lets pages of other origins in', async () => {
  const response = await send('OPTIONS', '/v1/rooms', undefined, {
    Origin: 'https://appassets.example',
    'Access-Control-Request-Method': 'POST',
    'Access-Control-Request-Headers': 'authorization,content-type,x-kv-installation,x-audio-duration',
  });
  expect(response.headers.get('access-control-allow-origin')).toBe('*');
  const allowed = response.headers.get('access-control-allow-headers')?.toLowerCase();
  // Two of these names were not asked for above, so repeating the requested headers would not be
  // enough.
  for (const name of ['authorization', 'content-type', 'x-kv-version', 'if-none-match', 'x-audio-duration'])
    expect(allowed).toContain(name);
});
