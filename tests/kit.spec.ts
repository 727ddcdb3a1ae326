/*
 * Tries the building blocks of the interface on a page of their own, served by Vite without any
 * game server. One server starts before the tests and is closed after them, while the page is
 * loaded afresh for each test. Tests steer it through globals such as `redraw`, `wait` and
 * `state`, named in strings that the type checker does not see: a renamed global shows up only
 * when a test runs.
 */
import { expect, type Page, test } from '@playwright/test';
import { createServer, type ViteDevServer } from 'vite';
import { accessibilityFaults, faultsInEveryWindow } from './page-faults';

let server: ViteDevServer;
let address: string;

test.beforeAll(async () => {
  // Port 0 takes any free port, so parallel runs do not collide. Hot reloading is off, because a
  // reload in the middle of a test would lose its state.
  server = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  await server.listen();
  // The addresses are known only once the server listens, hence the order.
  address = `${server.resolvedUrls!.local[0]}tests/pages/kit.html`;
});
test.afterAll(() => server.close());

test.beforeEach(async ({ page }) => {
  await page.goto(address);
  // Widths and positions are measured below, and they would shift if a font arrived later.
  await page.evaluate(() => document.fonts.ready);
});

/**
 * The present choice follows the colon, so the pattern fixes only the beginning of the name.
 */
const level = (page: Page, name = 'Difficulté des robots') =>
  page.getByRole('combobox', { name: new RegExp(`^${name} : `) });
/**
 * Empties the list while reading it. Each call gives only the events since the last one, and an
 * empty string when there were none.
 */
const heard = (page: Page) =>
  page.evaluate(() => (window as unknown as { heard: string[] }).heard.splice(0).join(', '));

test('a themed select is worked with the keyboard alone', async ({ page }) => {
  const trigger = level(page);
  await expect(trigger).toHaveAccessibleName('Difficulté des robots : Équilibré');
  await trigger.focus();
  // The first arrow only opens the list, with the focus on the present choice. It does not move on
  // to the next one.
  await page.keyboard.press('ArrowDown');
  await expect(trigger).toHaveAttribute('aria-expanded', 'true');
  const option = (name: string) => page.getByRole('option', { name });
  await expect(option('Équilibré')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(trigger).toBeFocused();
  expect(await heard(page), 'the same choice again changes nothing').toBe('');

  // End goes to the last choice, and one step down from there wraps to "Détente". The step back up
  // returns to "Stratège", which Enter takes: `input` comes first, then `change`.
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('End');
  await page.keyboard.press('ArrowDown');
  await expect(option('Détente'), 'the list is a ring').toBeFocused();
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  expect(await heard(page)).toBe('input level=hard, change level=hard');
  await expect(trigger).toHaveAccessibleName('Difficulté des robots : Stratège');
  await expect(trigger).toBeFocused();

  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('listbox')).toHaveCount(0);
  await expect(trigger).toBeFocused();
  await page.keyboard.press('Enter');
  // Tab out of the open list moves on to the control after the trigger and does not stay caught in
  // the list.
  await page.keyboard.press('Tab');
  await expect(page.getByRole('switch', { name: 'Effets' })).toBeFocused();

  await trigger.focus();
  await page.evaluate('redraw()');
  await expect(trigger, 'a new drawing keeps the focus').toBeFocused();

  await page.getByText('Difficulté des robots').click();
  await expect(trigger, 'the label leads to the visible control').toBeFocused();
  // Disables the select element itself; the button shown in its place has to follow.
  await page.locator('select[name=level]').evaluate((select: HTMLSelectElement) => {
    select.disabled = true;
  });
  await expect(trigger).toBeDisabled();
});

test('the menu opens where it can be read and reached', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.evaluate(() => {
    document.body.dataset.appearance = 'glass';
    document.body.dataset.glassQuality = 'full';
  });
  const menu = page.getByRole('listbox');
  const dialog = page.getByRole('dialog');
  // The dialog is still arriving when its list opens, as under a quick hand.
  await page.addStyleTag({
    content: '.modal { --rise: 40px; animation-duration: 100s } .themed-select-menu { --rise: 0px }',
  });
  await level(page, 'Ambiance').focus();
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('listbox'), 'inside the dialog, for its focus trap').toBeVisible();
  const [under, trigger] = [await menu.boundingBox(), await level(page, 'Ambiance').boundingBox()];
  expect(Math.abs(under!.x - trigger!.x)).toBeLessThan(2);
  // The menu begins 5 pixels below the button, give or take 2. A button at 300 with a height of 44
  // puts it at 349.
  expect(Math.abs(under!.y - trigger!.y - trigger!.height - 5)).toBeLessThan(2);
  await page.keyboard.press('Escape');

  const narrow = level(page, 'Rythme');
  // Brings the button to the lower edge, where no room is left beneath it. The focus must not
  // scroll, or it could undo this position.
  await narrow.evaluate((trigger) => trigger.scrollIntoView({ block: 'end' }));
  await narrow.evaluate((trigger) => trigger.focus({ preventScroll: true }));
  await page.keyboard.press('Enter');
  const [above, button] = [await menu.boundingBox(), await narrow.boundingBox()];
  expect(above!.width).toBeGreaterThanOrEqual(200);
  expect(above!.y + above!.height).toBeLessThan(button!.y);

  const route = page.locator('.bottom-nav button').first();
  await route.evaluate((tab) => tab.addEventListener('click', () => tab.setAttribute('data-hit', '')));
  const tab = await route.boundingBox();
  // Clicks at a point, because a click through the locator would first wait until nothing covers
  // the tab. The press has to land while the menu is open, and close it without reaching the tab.
  await page.mouse.click(tab!.x + 20, tab!.y + 20);
  await expect(menu).toHaveCount(0);
  await expect(route, 'the press only closes the menu').not.toHaveAttribute('data-hit');
  await route.click();
  await expect(route).toHaveAttribute('data-hit');
});

test('the pressed button says what it waits for and keeps its width', async ({ page }) => {
  const button = page.locator('[data-action=later]');
  await button.focus();
  const { width } = (await button.boundingBox())!;
  // `void` drops the promise, so the call returns at once and the button can be looked at while it
  // waits.
  await page.evaluate('void wait(1500)');
  await expect(button).toHaveText('Retour au salon…');
  expect((await button.boundingBox())!.width).toBe(width);
  await expect(button).toHaveText('Plus tard');
  await expect(button).toBeFocused();
});

for (const [theme, marks] of Object.entries({
  classic: { appearance: 'classic' },
  glass: { appearance: 'glass', glassQuality: 'light' },
  contrast: { appearance: 'classic', highContrast: 'true' },
})) {
  test(`${theme}: readable, reachable, and nothing is cut off`, async ({ page }) => {
    await page.evaluate((data) => Object.assign(document.body.dataset, data), marks);
    await page.getByText('Règles').click();
    expect(await faultsInEveryWindow(page)).toEqual([]);
    expect(await accessibilityFaults(page)).toEqual([]);
    // Styles may show the ring only to those who use the keyboard, so a real key moves the focus.
    await page.keyboard.press('Tab');
    const ring = await page.evaluate(() => getComputedStyle(document.activeElement!).outline);
    expect(ring).toContain('solid 3px');
  });
}

test('the frame: menu of narrow screens, duel, unread notices', async ({ page }) => {
  const toggle = page.getByRole('button', { name: 'Ouvrir le menu' });
  const menu = page.getByRole('navigation', { name: 'Menu de l’application' });
  await toggle.click();
  await expect(menu).toBeVisible();
  // A press beside the menu closes it, and the button has to report the closed state as well.
  await page.mouse.click(380, 700);
  await expect(menu).toBeHidden();
  await expect(toggle).toHaveAttribute('aria-expanded', 'false');
  await toggle.click();
  await menu.getByText('Duel').click();
  expect(await page.evaluate('state.setup.players')).toBe(2);

  const bell = page.locator('.notification-entry');
  const count = (kind: string, value: number) => page.evaluate(`setNotificationCount('${kind}', ${value})`);
  // The kinds are added up: 118 and 2 make 120. The name tells the full number, while the visible
  // sign stops at "99+".
  await count('social', 118);
  await count('announcements', 2);
  await expect(bell).toHaveAccessibleName('Notifications, 120 non lues');
  await expect(bell).toHaveText('99+');
  // Puts another account in place of the present one. Had the 118 of the first been kept, the bell
  // would show 120 again and not 2.
  await page.evaluate("state.auths[state.server] = { id: 'another', token: 't' }");
  await count('announcements', 2);
  await expect(bell, 'the other account starts from nothing').toHaveText('2');
  // A count below zero leaves neither a number in the name nor a sign on the bell.
  await count('announcements', -1);
  await expect(bell).toHaveAccessibleName('Notifications');
  await expect(bell).toHaveText('');
});
