import { once } from 'node:events';
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readlinkSync,
  renameSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliDecompressSync, gunzipSync } from 'node:zlib';
import { expect, it, vi } from 'vitest';
import { compressFiles } from '../../tools/compressed-files';
import { createApi } from '../core/api';
import { listenerOf } from '../core/entrance';
import { registerPages } from './pages';

vi.mock('node:os', async (original) => ({
  ...(await original<typeof import('node:os')>()),
  networkInterfaces: () => ({ eth0: [{ family: 'IPv4', internal: false, address: '192.168.1.20' }] }),
}));

it('serves the files of the folder and nothing else', async () => {
  const root = mkdtempSync(join(tmpdir(), 'korvane-pages-'));
  mkdirSync(join(root, 'dist/assets'), { recursive: true });
  writeFileSync(join(root, 'secret.txt'), 'secret');
  const policy = `<meta\n  http-equiv="Content-Security-Policy"\n  content="default-src 'self'; script-src 'self'"\n/>`;
  writeFileSync(join(root, 'dist/index.html'), `<title>Korvane</title>${policy}`);
  writeFileSync(join(root, 'dist/migration-status.html'), '');
  writeFileSync(join(root, 'dist/model-review.html'), '');
  writeFileSync(join(root, 'dist/assets/tap.wav'), '0123456789');
  const api = createApi();
  registerPages({ api }, join(root, 'dist'));
  const server = createServer(listenerOf(api));
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const { port } = server.address() as AddressInfo;
  const origin = `http://127.0.0.1:${port}`;

  const page = await fetch(`${origin}/?join=ABC123`);
  expect(await page.text()).toMatch(/^<title>Korvane<\/title>\s*<meta name="korvane-game-server" /);

  const addressTold = async (headers?: Record<string, string>) =>
    /content="([^"]*)"/.exec(await (await fetch(`${origin}/`, { headers })).text())?.[1];
  expect(await addressTold()).toBe(`http://192.168.1.20:${port}`);
  expect(await addressTold({ 'X-Forwarded-For': '203.0.113.1' }), 'this network is not for outside').toBe('');

  expect(page.headers.get('content-security-policy')).toBe(
    "default-src 'self'; script-src 'self'; frame-ancestors 'self'",
  );
  const policyOf = async (name: string) =>
    (await fetch(`${origin}/${name}.html`)).headers.get('content-security-policy');
  expect(await policyOf('migration-status')).toMatch(/frame-ancestors 'self' https:/);
  expect(await policyOf('model-review')).toContain("script-src 'wasm-unsafe-eval' 'self';");

  const sound = await fetch(`${origin}/assets/tap.wav`);
  const known = { 'If-None-Match': sound.headers.get('etag')! };
  expect((await fetch(`${origin}/assets/tap.wav`, { headers: known })).status).toBe(304);

  const part = await fetch(`${origin}/assets/tap.wav`, { headers: { Range: 'bytes=2-4' } });
  expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([
    206,
    'bytes 2-4/10',
    '234',
  ]);

  writeFileSync(join(root, 'dist/sw.js'), '// A new build');
  expect((await fetch(`${origin}/`)).status).toBe(200);
  expect(await (await fetch(`${origin}/sw.js`)).text()).toBe('// A new build');

  // A browser tidies such paths before it sends them, so they go over a bare socket.
  for (const path of [
    '/../secret.txt',
    '/..%2fsecret.txt',
    '/assets/..%5c..%5csecret.txt',
    '//../secret.txt',
  ]) {
    const answer = await new Promise<string>((resolve) => {
      const socket = connect(port, '127.0.0.1', () =>
        socket.write(`GET ${path} HTTP/1.1\r\nHost: x\r\n\r\n`),
      );
      socket.once('data', (data) => {
        resolve(String(data));
        socket.destroy();
      });
    });
    expect(answer).toMatch(/^HTTP\/1.1 4/);
    expect(answer).toContain('"error"');
  }
  server.closeAllConnections();
  server.close();
});

it('sends a file as small as the browser takes it, and only once', async () => {
  const dist = mkdtempSync(join(tmpdir(), 'korvane-pages-'));
  const script = 'export const joy = "zobra";\n'.repeat(40);
  writeFileSync(join(dist, 'joy.js'), script);
  await compressFiles(dist);
  const api = createApi();
  registerPages({ api }, dist);
  const ask = (headers: Record<string, string>) => api.request('/joy.js', { headers });
  const asIs = (content: Buffer) => content;
  const tags: string[] = [];
  for (const [takes, coding, unpack] of [
    ['gzip, deflate, br, zstd', 'br', brotliDecompressSync],
    ['gzip, br;q=0', 'gzip', gunzipSync],
    ['identity', null, asIs],
  ] as const) {
    const answer = await ask({ 'Accept-Encoding': takes });
    expect([answer.headers.get('content-encoding'), answer.headers.get('vary')]).toEqual([
      coding,
      'Accept-Encoding',
    ]);
    expect(unpack(Buffer.from(await answer.arrayBuffer())).toString()).toBe(script);
    const tag = answer.headers.get('etag')!;
    expect(tags).not.toContain(tag);
    tags.push(tag);
    expect((await ask({ 'Accept-Encoding': takes, 'If-None-Match': `"old", W/${tag}` })).status).toBe(304);
  }

  // The next build writes every file anew: one that says the same is still the same.
  writeFileSync(join(dist, 'joy.js'), script);
  writeFileSync(join(dist, 'more.js'), '');
  expect((await ask({ 'Accept-Encoding': 'br', 'If-None-Match': tags[0]! })).status).toBe(304);
});

it('sends each file as it was when its length was told, also while a new build takes its place', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-pages-'));
  const build = (name: string, content: string) => {
    mkdirSync(join(folder, name));
    writeFileSync(join(folder, name, 'joy.wasm'), content);
  };
  const former = 'a'.repeat(200_000);
  build('dist', former);
  build('next', 'b'.repeat(100_000));
  const api = createApi();
  registerPages({ api }, join(folder, 'dist'));
  const answer = await api.request('/joy.wasm');
  renameSync(join(folder, 'dist'), join(folder, 'former'));
  renameSync(join(folder, 'next'), join(folder, 'dist'));
  expect(answer.headers.get('content-length')).toBe(`${former.length}`);
  expect((await answer.text()) === former).toBe(true);
  expect((await api.request('/joy.wasm')).headers.get('content-length')).toBe('100000');
});

it('keeps no whole file in memory for those who take little of it, or take it slowly', async () => {
  const dist = mkdtempSync(join(tmpdir(), 'korvane-pages-'));
  const megabyte = 1024 * 1024;
  writeFileSync(join(dist, 'music.wav'), '');
  truncateSync(join(dist, 'music.wav'), 10 * megabyte);
  const api = createApi();
  registerPages({ api }, dist);
  const taken = () => process.memoryUsage().arrayBuffers;
  // Whoever asks first has the file looked through.
  await api.request('/music.wav', { method: 'HEAD' });
  for (const Range of ['bytes=0-0', 'none']) {
    const before = taken();
    const answers = await Promise.all(
      Array.from({ length: 20 }, () => api.request('/music.wav', { headers: { Range } })),
    );
    const readers = answers.map((answer) => answer.body!.getReader());
    const beginnings = await Promise.all(readers.map((reader) => reader.read()));
    expect(beginnings.every(({ value }) => value!.length > 0)).toBe(true);
    expect(taken() - before).toBeLessThan(20 * megabyte);
    for (const reader of readers) await reader.cancel();
  }
});

it('leaves no file open for a browser that has gone before it was sent', async () => {
  const dist = mkdtempSync(join(tmpdir(), 'korvane-pages-'));
  writeFileSync(join(dist, 'music.wav'), 'x'.repeat(100_000));
  const api = createApi();
  let isAnswered = false;
  api.use(async ({ env }, next) => {
    const gone = once(env.outgoing!, 'close');
    env.incoming!.socket.destroy();
    await gone;
    await next();
    isAnswered = true;
  });
  registerPages({ api }, dist);
  const server = createServer(listenerOf(api));
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const { port } = server.address() as AddressInfo;
  await expect(fetch(`http://127.0.0.1:${port}/music.wav`)).rejects.toThrow();
  const isOpen = (descriptor: string) => {
    try {
      return readlinkSync(`/proc/self/fd/${descriptor}`).startsWith(dist);
    } catch {
      return false;
    }
  };
  await vi.waitUntil(() => isAnswered && !readdirSync('/proc/self/fd').some(isOpen), 10_000);
  server.close();
});

it('lets others be heard between the pieces that many take at once', async () => {
  const dist = mkdtempSync(join(tmpdir(), 'korvane-pages-'));
  writeFileSync(join(dist, 'joy.js'), 'export const joy = "zobra";');
  const api = createApi();
  registerPages({ api }, dist);
  const ask = () => api.request('/joy.js', { headers: { 'Accept-Encoding': 'gzip' } });
  const answers = await Promise.all(Array.from({ length: 100 }, ask));
  let taken = 0;
  for (const answer of answers) void answer.arrayBuffer().then(() => taken++);
  for (let before = 0; before < 100; before = taken) {
    await new Promise((round) => setImmediate(round));
    expect(taken - before).toBeLessThan(20);
  }
});
