/*
 * Starts the development server on a free port with a data folder of its own, then touches source
 * files one by one and waits for the page to load anew each time. A mark on the body tells the old
 * document from the new one.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, utimesSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from '@playwright/test';

test('npm run dev opens the page anew after each change, also of the server', async ({ page }) => {
  // The server starts four times.
  test.slow();
  const chosen = createServer().listen(0);
  await once(chosen, 'listening');
  const { port } = chosen.address() as AddressInfo;
  chosen.close();
  const data = mkdtempSync(join(tmpdir(), 'korvane-test-'));
  const env = { ...process.env, PORT: `${port}`, KORVANE_DATA: data };
  // Detached, npm leads a process group, so the negative pid below also ends the processes it has
  // started.
  const server = spawn('npm', ['run', 'dev'], { env, detached: true, stdio: 'ignore' });
  try {
    await expect(() => page.goto(`http://localhost:${port}/`)).toPass();
    // A marked body never matches, so only a freshly loaded document can satisfy this.
    const opened = page.locator('body:not([data-former]) #app > :not(.boot-screen)').first();
    await expect(opened).toBeVisible();
    for (const file of ['shared/version.ts', 'server/app.ts', 'app/main.ts', 'shared/version.ts']) {
      await page.evaluate(() => document.body.setAttribute('data-former', ''));
      utimesSync(file, new Date(), new Date());
      await expect(opened, `after a change in ${file}`).toBeVisible({ timeout: 60_000 });
    }
  } finally {
    process.kill(-server.pid!);
    await once(server, 'exit');
    rmSync(data, { recursive: true, force: true });
  }
});
