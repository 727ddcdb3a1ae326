/*
 * Plays and fills in forms with the keyboard, and follows where the focus goes after each step.
 * `open` sets up a duel from a prepared game and ends with one Tab from the heading of the round,
 * so its tests start on the first control that the page offers. The last test works on the
 * registration form instead.
 */
import type { Page } from '@playwright/test';
import { localGame } from '../shared/game/fixtures';
import type { Settings } from '../shared/protocol/settings';
import { asReturningPlayer, expect, test } from './game-server';

/** Opens a duel where it is the player's turn on a 7 of clubs. */
async function open(page: Page, hand: string): Promise<void> {
  const offline = localGame({ hands: [hand, '4h 6h'], top: '7c' });
  await asReturningPlayer(page, { offline, offlineId: 'local', settings: { motion: false } as Settings });
  await page.goto('/');
  // Until the whole table can be seen, a press chooses no card.
  await expect(page.getByRole('region', { name: 'Votre main' })).toBeVisible();
  // The preparation has to be gone and the heading focused before Tab is pressed; an earlier Tab
  // would start from somewhere else.
  await expect(page.locator('.table-preparation')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'Manche 1' })).toBeFocused();
  await page.keyboard.press('Tab');
}
const control = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('the keyboard finds a card to play, the command and the question one after the other', async ({
  page,
}) => {
  await open(page, '9d Jc 3d');
  // The jack is the only club in the hand and stands second. The focus passes over the 9 of
  // diamonds, which does not fit the 7 of clubs.
  await expect(control(page, 'Valet ♣')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(control(page, 'Poser 1 carte(s)')).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(control(page, 'Poser 1 carte(s)')).toBeFocused();
  await page.keyboard.press('Enter');
  // A jack asks for a suit. The question takes the focus by itself, so a second Enter answers with
  // hearts.
  await expect(control(page, 'Cœur')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.locator('.hand-card')).toHaveCount(2);
  await expect(page.locator('.hand-card:focus'), 'the focus stays in sight').toBeVisible();
});

test('the result of a game takes the focus, and the way on is next to it', async ({ page }) => {
  // The single card fits the pile, so playing it empties the hand and ends the game.
  await open(page, '9c');
  await expect(control(page, '9 ♣')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(control(page, 'Poser 1 carte(s)')).toBeVisible();
  for (const key of ['Tab', 'Enter']) await page.keyboard.press(key);
  await expect(page.getByRole('heading', { name: 'Vous remportez la partie !' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(control(page, 'Nouvelle partie')).toBeFocused();
});

test('a form says in French what it lacks, field by field', async ({ page }) => {
  await asReturningPlayer(page);
  // Listening starts before the page is opened, since the answer might otherwise come before
  // anybody waits for it.
  const library = page.waitForResponse('**/v1/object-library');
  await page.goto('/?account=register');
  const email = page.getByRole('textbox', { name: /^Adresse e-.?mail/ });
  await email.fill('awa');
  await page.getByRole('textbox', { name: 'Pseudonyme public' }).fill('');
  await page.getByRole('main').getByRole('button', { name: 'Créer mon compte' }).click();
  // Two fields are wrong: the name is empty and the address has no @. The focus goes to the name,
  // while the address keeps its own message.
  await expect(page.getByRole('textbox', { name: 'Pseudonyme public' })).toBeFocused();
  await expect(email).toHaveAccessibleDescription(/Écrivez une adresse e-.?mail complète/);
  await library;
  // Reports a changed library only after the real one has arrived, so that the message must
  // outlive this event by itself.
  await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-library-changed', { detail: {} })));
  await expect(email, 'the page is not drawn anew in mid-typing').toHaveAccessibleDescription(/complète/);
  await email.fill('awa@exemple.fr');
  await expect(page.getByText(/Écrivez une adresse e-.?mail complète/)).toHaveCount(0);
});
