import { createHash, X509Certificate } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { request } from 'node:http';
import { createSecureServer } from 'node:http2';
import { type AddressInfo, connect, createServer } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import { openServer } from '../tests/game-server';
import { isAsked } from '../tests/table-play';
import { findChromium } from './chromium';

/** A line to the server that counts what passes in both directions, as whoever sells megabytes does. */
async function countedLine(target: number) {
  let bytes = 0;
  const line = createServer((near) => {
    const far = connect(target, '127.0.0.1');
    for (const [from, to] of [
      [near, far],
      [far, near],
    ] as const) {
      from.on('data', (data) => {
        bytes += data.length;
      });
      from.on('error', () => to.destroy());
      from.pipe(to);
    }
  });
  await new Promise<void>((ready) => line.listen(0, '127.0.0.1', ready));
  return { port: (line.address() as AddressInfo).port, bytes: () => bytes, close: () => line.close() };
}

const CERTIFICATE = readFileSync(new URL('../tests/certificate.pem', import.meta.url));
/** They belong to one connection, and HTTP/2 has none of them. */
const OF_THE_CONNECTION = ['connection', 'keep-alive', 'transfer-encoding'];

/** Stands before the server as nginx does before a real one, and speaks HTTP/2: its headers weigh little. */
async function openGateway(server: string) {
  const gateway = createSecureServer({ cert: CERTIFICATE, key: CERTIFICATE }, (asked, answer) => {
    const headers = Object.fromEntries(
      Object.entries(asked.headers).filter(([name]) => !name.startsWith(':')),
    );
    const passed = request(new URL(asked.url, server), { method: asked.method, headers }, (reply) => {
      for (const name of OF_THE_CONNECTION) delete reply.headers[name];
      answer.writeHead(reply.statusCode!, reply.headers);
      reply.pipe(answer);
    });
    passed.on('error', () => answer.stream.destroy());
    answer.on('close', () => passed.destroy());
    asked.pipe(passed);
  });
  await new Promise<void>((ready) => gateway.listen(0, '127.0.0.1', ready));
  return { port: (gateway.address() as AddressInfo).port, close: () => gateway.close() };
}

/** Browsers keep no file whose certificate they only put up with; this one they are told to trust. */
function trusted(): string {
  const { publicKey } = new X509Certificate(CERTIFICATE);
  const key = publicKey.export({ type: 'spki', format: 'der' });
  return createHash('sha256').update(key).digest('base64');
}

/** As on a device with a graphics card, whose games are played on the 3D table. */
function pretendGraphics(): void {
  const ask = WebGLRenderingContext.prototype.getParameter;
  WebGLRenderingContext.prototype.getParameter = function (name: number) {
    return name === 0x9246 ? 'Some graphics card' : ask.call(this, name);
  };
}

const STEP = 5000;
const STEPS = 60;

async function playFirstGame(page: Page): Promise<void> {
  await page.goto('/');
  // Nobody hurries: the game is on the device before the first press.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null, undefined, {
    timeout: 120_000,
  });
  for (const name of ['Continuer en invité', 'Plus tard', 'Un duel', 'Lancer la partie'])
    await page.getByRole('button', { name }).click();
  while (!(await isAsked(page))) await page.waitForTimeout(100);
}

/** The megabytes that a new player pays until they can lay down their first card, and within five minutes. */
export async function firstVisit({ in3d = false } = {}): Promise<{ firstCard: number; fiveMinutes: number }> {
  const server = await openServer(':memory:');
  const gateway = await openGateway(server.url);
  const line = await countedLine(gateway.port);
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      '--host-resolver-rules=MAP korvane.test 127.0.0.1',
      `--ignore-certificate-errors-spki-list=${trusted()}`,
    ],
  });
  try {
    const context = await browser.newContext({
      baseURL: `https://korvane.test:${line.port}/`,
      viewport: { width: 390, height: 844 },
    });
    const page = await context.newPage();
    if (in3d) await page.addInitScript(pretendGraphics);
    await page.clock.install();
    await playFirstGame(page);
    const firstCard = line.bytes() / 1e6;
    for (let step = 0; step < STEPS; step++) {
      await page.clock.runFor(STEP);
      // What the page has asked for meanwhile arrives in real time.
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    return { firstCard, fiveMinutes: line.bytes() / 1e6 };
  } finally {
    await browser.close();
    line.close();
    gateway.close();
    await server.stop();
  }
}
