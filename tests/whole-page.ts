import type { Page } from '@playwright/test';

const QUIET = 1000;

/**
 * Follows the files of a page; the returned function waits until all of them have arrived. Questions to the game
 * server don't count: some of them are asked again and again.
 */
export function filesOf(page: Page): () => Promise<void> {
  const under = new Set<string>();
  let last = Date.now();
  const isFile = (url: string) => !/\/(v1\/|health$)/.test(new URL(url).pathname);
  const end = (url: string) => {
    if (under.delete(url)) last = Date.now();
  };
  page.on('request', (request) => {
    if (isFile(request.url())) under.add(request.url());
  });
  page.on('requestfinished', (request) => end(request.url()));
  page.on('requestfailed', (request) => end(request.url()));
  return async () => {
    while (under.size || Date.now() - last < QUIET) await page.waitForTimeout(100);
  };
}
