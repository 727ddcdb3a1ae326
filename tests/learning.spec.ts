/*
 * Goes through the whole course using the app's own lists of lessons and exercises, so titles and
 * answers follow the content by themselves; only the number of 15 steps is written out here. The
 * first test walks from lessons to exercises in one sitting and finally compares the save with
 * what it put there. The second looks at a single lesson on a low, wide screen.
 */
import type { Page } from '@playwright/test';
import { LESSONS } from '../app/screens/learning/lessons';
import { PRACTICES } from '../app/screens/learning/situations';
import { createBotRoster } from '../shared/bots';
import { createGame } from '../shared/game';
import { asReturningPlayer, expect, test } from './game-server';
import { accessibilityFaults, layoutFaults } from './page-faults';

const press = (page: Page, name: string) => page.getByRole('button', { name }).click();
const title = (page: Page, name: string) => page.getByRole('heading', { level: 2, name, exact: true });

test('every lesson, every wrong answer before the right one, then every exercise', async ({ page }) => {
  const players = [{ id: 'you', name: 'Awa' }, ...createBotRoster(2)];
  // A finished game with a winner, not a running one. Learning must leave it and the statistics as
  // they are, which the last lines check.
  const offline = { ...createGame({ players, seed: 4 }), phase: 'tournamentOver' as const, winnerId: 'you' };
  const stats = { played: 3, won: 1, rounds: 7, history: [], seen: [] };
  await asReturningPlayer(page, { offline, offlineId: 'local', stats });
  await page.setViewportSize({ width: 360, height: 740 });
  await page.goto('/');
  await press(page, 'Apprendre avec Pimlo');

  const result = page.locator('#lesson-result');
  for (const [index, { title: name, cards, answer }] of LESSONS.entries()) {
    await expect(title(page, name)).toBeInViewport();
    await expect(page.getByText(`Étape ${index + 1} sur 15`)).toBeVisible();
    const next = page.locator('[data-action="lesson-next"]');
    await expect(next, 'the way on never scrolls away').toBeInViewport();
    // Compared with undefined, since 0 is a valid answer: the first card. Lessons without a
    // question skip this part and can be left at once.
    if (answer !== undefined) {
      const choices = page.getByRole('button', { name: /^Choisir / });
      await expect(choices).toHaveCount(cards.length);
      // Tries the wrong cards first. With three cards and answer 1 it presses 0, then 2, and only
      // then 1; a wrong try must neither open the way on nor lock the cards that remain.
      for (const place of [...cards.keys()].filter((place) => place !== answer)) {
        await choices.nth(place).click();
        await expect(result).toHaveText('Presque ! Regardez la règle et essayez une autre carte.');
        await expect(choices.nth(place)).toHaveClass(/wrong/);
        await expect(next).toBeDisabled();
      }
      await choices.nth(answer).click();
      await expect(result).toHaveText('Exactement ! Bien joué.');
    }
    expect(await layoutFaults(page), name).toEqual([]);
    await next.click();
  }
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Nouvelle partie');

  await page.goBack();
  await page.getByText('Choisir une étape').click();
  await expect(page.getByRole('list', { name: 'Étapes du didacticiel' }).getByText('✓')).toHaveCount(15);
  expect(await accessibilityFaults(page)).toEqual([]);
  await press(page, 'Essayer les situations de jeu');

  const status = page.locator('#practice-result');
  const card = (id: string) => page.locator(`[data-practice-card="${id}"]`);
  const attempt = page.getByRole('button', { name: 'Essayer ce coup' });
  for (const { title: name, hand, answer, target, explanation } of PRACTICES) {
    await expect(title(page, name)).toBeInViewport();
    await expect(attempt).toBeDisabled();
    // Holds a rule for the content too: an exercise solved by its last card alone would fail here.
    await card(hand.at(-1)!).click();
    await attempt.click();
    await expect(status, 'the last card is never the answer alone').toHaveClass(/error/);

    // Clears the wrong choice, which would otherwise be played along with the right cards.
    await press(page, 'Recommencer');
    for (const id of answer) await card(id).click();
    // Where somebody must receive the penalty, the right cards alone are refused with a message.
    // The choice of cards has to survive that refusal, since it is not made again.
    if (target) {
      await attempt.click();
      await expect(status).toHaveText('Choisissez un adversaire encore en jeu.');
      await page.getByRole('combobox', { name: 'Qui reçoit la pénalité ?' }).click();
      await page.getByRole('option', { name: 'Zivi' }).click();
    }
    await attempt.click();
    await expect(status).toHaveText(explanation);
    await expect(card(answer[0]!)).toBeDisabled();
    expect(await layoutFaults(page), name).toEqual([]);
    // The focus has moved to the way on, so Enter is enough to reach the next exercise, and from
    // the last one the first.
    await expect(page.getByRole('button', { name: 'Situation suivante' })).toBeFocused();
    await page.keyboard.press('Enter');
  }
  await expect(title(page, PRACTICES[0]!.title), 'the exercises are a ring').toBeVisible();
  expect(await accessibilityFaults(page)).toEqual([]);

  const saved = await page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!));
  // The saved game may have gained fields, but those it started with must be unchanged. The
  // statistics are compared as a whole.
  expect(saved.offline).toMatchObject(offline);
  expect(saved.stats).toEqual(stats);
});

test('on a phone on its side the way on stands below what Pimlo says and shows', async ({ page }) => {
  // Steps are counted from 0 in the save, so 2 opens the third lesson and "Continuer" leads to
  // `LESSONS[3]`.
  await asReturningPlayer(page, { tutorial: 2 });
  await page.setViewportSize({ width: 667, height: 375 });
  await page.goto('/#tutorial');
  // A tenth of the picture and of the bubble may be cut off; the button has to be visible as a
  // whole, before and after the step.
  await expect(page.locator('.lesson-felt')).toBeInViewport({ ratio: 0.9 });
  await expect(page.locator('.bubble')).toBeInViewport({ ratio: 0.9 });
  const next = page.getByRole('button', { name: 'Continuer' });
  await expect(next).toBeInViewport({ ratio: 1 });
  await next.click();
  await expect(title(page, LESSONS[3]!.title)).toBeInViewport();
  await expect(next).toBeInViewport({ ratio: 1 });
});
