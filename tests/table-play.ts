import type { Locator, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { createBotRoster } from '../shared/bots';
import { createGame, type GameAction } from '../shared/game';

/** A table for four where it is the player's turn. */
export function tableInPlay(): Partial<SavedState> {
  const players = [{ id: 'you', name: 'Awa' }, ...createBotRoster(3)];
  const offline = { ...createGame({ players, seed: 4 }), currentPlayerId: 'you' };
  return { offline, offlineId: 'local' };
}

/** The ids of the player's own cards. */
export const hand = (page: Page) =>
  page.locator('.hand-card').evaluateAll((cards) => cards.map((card) => (card as HTMLElement).dataset.card));

/** A move is drawn in the task after the press; this one comes later still. */
const drawn = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => resolve();
        port2.postMessage(undefined);
      }),
  );

/** The player has something to do, and nothing moves on the table. */
export async function isAsked(page: Page): Promise<boolean> {
  await drawn(page);
  const asked = page.locator('.my-hand[data-turn="true"], .end-round:visible');
  const moving = page
    .locator('body')
    .locator(
      'xpath=self::*[@data-card-motion="true" or @data-announcement-pending="true" or @data-table-preparing="true"]',
    );
  return (await asked.count()) > 0 && !(await moving.count());
}

/** Makes this move with the table's own controls. */
export async function play(page: Page, move: GameAction): Promise<void> {
  const press = (name: RegExp) => page.locator('.hand-actions').getByRole('button', { name }).click();
  if (move.type === 'draw') return press(/^Piocher/);
  if (move.type !== 'play') return press(/^(Garder|Passer|Laisser)/);
  // In a long hand only the corner with the rank is free.
  for (const card of move.cardIds)
    await page.locator(`.hand-card[data-card="${card}"]`).click({ position: { x: 12, y: 20 } });
  await press(/^Poser/);
  const answer = page.locator(
    move.targetId ? `[data-target="${move.targetId}"]` : `[data-family="${move.suit}"]`,
  );
  if (await answer.isVisible()) await answer.click();
}

/** Lets time pass until the player has to do something; nothing moves on the table then. */
export async function waitForPlayer(page: Page): Promise<void> {
  for (let wait = 0; wait < 200; wait++) {
    if (await isAsked(page)) return;
    await page.clock.runFor(1000);
  }
  throw new Error('The table never came back to the player.');
}

/** Plays the first card that the table lights up, but no ace: two players play those together with another card. */
export async function takeTurn(
  page: Page,
  press = (control: Locator): Promise<void> => control.click(),
): Promise<void> {
  const playable = page.locator('.hand-card[aria-disabled="false"]:not([data-card$="-A"])');
  if (!(await playable.count())) {
    const other = /^(Piocher|Garder|Passer|Laisser)/;
    await press(page.locator('.hand-actions').getByRole('button', { name: other }));
    return;
  }
  await press(playable.first());
  await press(page.getByRole('button', { name: /^Poser/ }));
  const choice = page.locator('[data-family], [data-target]').first();
  if (await choice.isVisible()) await press(choice);
}
