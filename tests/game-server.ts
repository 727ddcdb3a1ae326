import { writeFileSync } from 'node:fs';
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test as base, type Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { outbox } from '../server/accounts/mail';
import { createGameServer, type GameServer } from '../server/app';
import { registerObjectLibrary } from '../server/files/object-library';
import { registerPages } from '../server/files/pages';
import { ownProvider } from '../server/shop/payments';
import { createSocket } from '../server/socket';
import { hangUp } from '../server/test-kit';
import { findChromium } from '../tools/chromium';
import { pushedTime } from './pushed-time';

export { expect } from '@playwright/test';

export interface TestServer {
  url: string;
  /** Breaks every connection, as a killed server does. */
  stop(): Promise<void>;
  /** Comes back at the same address with what it had stored; with the pages of another folder, if one is named. */
  start(pages?: string): Promise<void>;
  /** Skips this much of the server's time: robots have thought, patience has ended. */
  pass(ms: number): void;
  /** The latest mail to this address. */
  mailTo(address: string): Promise<string>;
  /** Writes one of the files through which whoever runs the server speaks to the players. */
  publish(name: string, entries: unknown[]): void;
  /** What was handed to the browsers' push services, the latest last. */
  pushed: string[];
}

/** `partners` are those from outside on whom the server relies, like the store of the Android application. */
export async function openServer(
  data: string,
  partners: Omit<Parameters<typeof createGameServer>[0], 'data'> = {},
  isSecure = false,
): Promise<TestServer> {
  let running: { game: GameServer; socket: Server } | undefined;
  let port = 0;
  const timers = pushedTime();
  const pushed: string[] = [];
  const sendPush = async (_: unknown, message: string) => pushed.push(message) > 0;

  async function start(pages = process.env.KORVANE_TEST_PAGES!) {
    const game = createGameServer({
      ...{ data, pages, timers },
      sendPush,
      mail: outbox(join(data, 'outbox')),
      payments: ownProvider,
      ...partners,
    });
    registerObjectLibrary(game);
    registerPages(game, pages);
    const pem = join(import.meta.dirname, 'certificate.pem');
    const socket = createSocket(isSecure ? { certificate: pem, key: pem } : undefined);
    socket.on('request', game.answer);
    await new Promise<void>((ready) => socket.listen(port, '127.0.0.1', ready));
    port = (socket.address() as AddressInfo).port;
    running = { game, socket };
  }
  async function stop() {
    if (!running) return;
    const { game, socket } = running;
    running = undefined;
    await hangUp(socket);
    game.close();
  }

  await start();
  async function mailTo(address: string) {
    const folder = join(data, 'outbox');
    const files = (await readdir(folder)).sort().reverse();
    const mails = await Promise.all(files.map((file) => readFile(join(folder, file), 'utf8')));
    return mails.find((mail) => mail.startsWith(`À : ${address}\n`))!;
  }
  const publish = (name: string, entries: unknown[]) => {
    writeFileSync(join(data, 'published', `${name}.jsonc`), JSON.stringify(entries));
    timers.pass(2000);
  };
  const url = isSecure ? `https://korvane.test:${port}/` : `http://127.0.0.1:${port}/`;
  return { url, start, stop, pass: timers.pass, mailTo, publish, pushed };
}

/** `test` with a real game server of its own: `page.goto('/')` opens the game that it serves. */
export const test = base.extend<{ game: TestServer; isSecure: boolean }>({
  isSecure: [false, { option: true }],
  game: async ({ isSecure }, use) => {
    const data = await mkdtemp(join(tmpdir(), 'korvane-test-'));
    const server = await openServer(data, {}, isSecure);
    await use(server);
    await server.stop();
    await rm(data, { recursive: true, force: true });
  },
  baseURL: ({ game }, use) => use(game.url),
});

/** Workers run only where the connection is secure and the address is no loopback name: `test.use(secure)`. */
export const secure = {
  isSecure: true,
  ignoreHTTPSErrors: true,
  launchOptions: {
    executablePath: findChromium(),
    args: ['--ignore-certificate-errors', '--host-resolver-rules=MAP korvane.test 127.0.0.1'],
  },
};

/**
 * The page of somebody who has played before: no first run, and what `saved` says in the local save. It counts
 * for the first opening only; a reload finds what the page has saved itself.
 */
export const asReturningPlayer = (page: Page, saved: Partial<SavedState> = {}) =>
  page.addInitScript(
    (save) => {
      if (localStorage.getItem('korvane.v1')) return;
      const marker = { schema: 1, phase: 'complete', choice: '', origin: 'new', at: Date.now() };
      localStorage.setItem('korvane.onboarding.v1', JSON.stringify(marker));
      localStorage.setItem('korvane.v1', save);
    },
    JSON.stringify({ version: 1, profile: { name: 'Awa', avatar: 'gold' }, ...saved }),
  );
