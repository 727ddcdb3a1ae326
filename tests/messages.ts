import type { Page } from '@playwright/test';

/** Messages of the page go after four seconds, and a busy machine may look too late: so the page keeps them. */
export const keepMessages = (page: Page) =>
  page.addInitScript(() => {
    const kept: string[] = [];
    Object.assign(window, { keptMessages: kept });
    const follow = () =>
      new MutationObserver((changes) => {
        for (const { addedNodes } of changes)
          for (const { textContent } of addedNodes) kept.push(textContent!);
      }).observe(document.getElementById('toast-root')!, { childList: true });
    document.addEventListener('readystatechange', follow, { once: true });
  });

type Keeper = { keptMessages: string[] };

/** The messages that no test has asked for yet. */
export const messagesOf = (page: Page) => page.evaluate(() => (window as unknown as Keeper).keptMessages);

/** Waits for a message that no test has asked for yet. */
export const isTold = (page: Page, message: string) =>
  page.waitForFunction((text) => {
    const { keptMessages } = window as unknown as Keeper;
    const place = keptMessages.findIndex((kept) => kept.replace(/\s/g, ' ').includes(text));
    return keptMessages.splice(0, place + 1).length > 0;
  }, message);
