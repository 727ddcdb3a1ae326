/*
 * Changes settings and checks the controls, the attributes and styles on the page, and what is
 * left after a reload; then measures each look for legibility and follows an invitation from its
 * link to its QR code. Buttons, switches and sliders are found by their French labels, through
 * small helpers shared by the tests. The invitation is opened under the official address while the
 * local game server answers, because the link and the QR code carry that address.
 */
import type { Page } from '@playwright/test';
import jsQR from 'jsqr';
import { player } from '../server/test-kit';
import { KORVANE_SERVER } from '../shared/official-origins';
import { asReturningPlayer, expect, test } from './game-server';
import { accessibilityFaults, faultsInEveryWindow, layoutFaults } from './page-faults';
import { pixelsOf, unreadableTexts } from './readable-text';

/**
 * Part of a label is enough here, in upper or lower case, so a name must not fit two buttons on
 * the screen.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).click();
const toggle = (page: Page, name: string) => page.getByRole('switch', { name });
const slider = (page: Page, name: string) => page.getByRole('slider', { name });
const openGroups = (page: Page) =>
  page.evaluate(() => {
    // Closed groups hide their content, which could then not be clicked or measured.
    for (const group of document.querySelectorAll('details')) group.open = true;
  });

async function choose(page: Page, field: string, option: string): Promise<void> {
  // The label of a list ends with its present choice, as in 'Qualité du décor 3D : Économie'.
  // Stopping after the colon finds the list whatever is chosen.
  await page.getByRole('combobox', { name: `${field} : ` }).click();
  await page.getByRole('option', { name: option }).click();
}

test('settings act at once, survive a reload, and leave opened groups open', async ({ page }) => {
  await asReturningPlayer(page);
  await page.goto('/#settings');
  const music = page.locator('[data-navigation-disclosure="settings-music"]');
  await expect(music).toBeVisible();
  // The page may be drawn anew in the same moment.
  await page.evaluate(() => {
    // Both steps run in one go. The browser reports an opened group by a later event, so the new
    // drawing comes before the page can have heard of it.
    document.querySelector<HTMLElement>('[data-navigation-disclosure="settings-music"] > summary')!.click();
    dispatchEvent(new CustomEvent('korvane-refresh'));
  });
  await toggle(page, 'Musique du salon').click();
  await expect(slider(page, 'Volume de la musique')).toBeDisabled();
  await expect(slider(page, 'Volume des effets')).toBeEnabled();
  // The main switch reaches further than the one for music: it also disables the effects and the
  // music switch itself, but leaves the conversations alone.
  await toggle(page, 'Effets et musique').click();
  await expect(slider(page, 'Volume des effets')).toBeDisabled();
  await expect(toggle(page, 'Musique du salon')).toBeDisabled();
  await expect(slider(page, 'Volume des conversations')).toBeEnabled();
  await expect(music).toHaveAttribute('open');

  const glass = () =>
    page.evaluate(() => [
      document.body.dataset.appearance,
      document.body.dataset.highContrast,
      document.documentElement.style.getPropertyValue('--glass-opacity'),
    ]);
  expect(await glass()).toEqual(['classic', 'false', '0.16']);
  await press(page, 'Liquid Glass');
  await slider(page, 'Transparence').press('Home');
  // Home puts the slider at its lowest, 60, and the opacity is what remains: 1 - 0.60 = 0.4.
  expect(await glass()).toEqual(['glass', 'false', '0.4']);
  await expect(page.getByText('60 %')).toBeVisible();
  const panel = page.locator('.panel');
  const { x, y, width } = (await panel.boundingBox())!;
  // A quarter of the way across the panel must give 25%, with room for decimals from rounding.
  await page.mouse.move(x + width / 4, y + 10);
  await expect(panel, 'the light follows the mouse').toHaveAttribute('style', /--glass-x: 25(\.\d+)?%/);
  await choose(page, 'Qualité du décor 3D', 'Économie');
  await page.getByText('Lisibilité et aide').click();
  await toggle(page, 'Contraste renforcé').click();
  // Contrast raises the opacity to 0.9 without moving the slider, which still reads 60 after the
  // reload.
  expect(await glass()).toEqual(['glass', 'true', '0.9']);

  await page.reload();
  await expect(slider(page, 'Transparence')).toHaveValue('60');
  expect(await glass()).toEqual(['glass', 'true', '0.9']);
  await expect(toggle(page, 'Effets et musique')).not.toBeChecked();
  await expect(page.getByRole('combobox', { name: 'Qualité du décor 3D : Économie' })).toBeVisible();
  await expect(music, 'a new page starts with closed groups').not.toHaveAttribute('open');
});

test('every look can be read and reached', async ({ page }) => {
  // Seven looks at two widths make fourteen measurements, so the test gets three times the usual
  // time.
  test.slow();
  await asReturningPlayer(page);
  await page.goto('/#settings');
  await expect(page.getByRole('heading', { name: 'Affichage' })).toBeVisible();
  await openGroups(page);
  const contrast = toggle(page, 'Contraste renforcé');
  // Each step starts from the look before it, so the order matters: the first click on contrast
  // turns it on, the second turns it off again once the glass is chosen.
  const looks: [look: string, choose: () => Promise<void>][] = [
    ['classic', async () => {}],
    ['classic with contrast', () => contrast.click()],
    ['glass with contrast', () => press(page, 'Liquid Glass')],
    ['glass', () => contrast.click()],
    ['clearest glass', () => slider(page, 'Transparence').press('End')],
    ['clearest glass without blur', () => choose(page, 'Effet de verre', 'Allégé')],
    ['densest glass', () => slider(page, 'Transparence').press('Home')],
  ];
  for (const [look, change] of looks) {
    await change();
    for (const width of [1440, 360]) {
      // The whole page at once, as the room behind the glass fills the window.
      await page.setViewportSize({ width, height: 3600 });
      // A soft check notes the failure and goes on, so one run names all the looks that can't be
      // read.
      expect.soft(await unreadableTexts(page), `${look} at ${width}`).toEqual([]);
    }
  }
  await press(page, 'Classique');
  expect.soft(await faultsInEveryWindow(page)).toEqual([]);
  expect(await accessibilityFaults(page)).toEqual([]);
});

/** The page as the public address serves it; a room's event stream never ends, so it is left out. */
async function openPublicly(page: Page, server: string, path: string): Promise<void> {
  // Must be laid before the page opens. The path and query are kept and only the origin is
  // exchanged: '/?join=abc123' is fetched from the local server, while the page believes itself at
  // the public address.
  await page.route(`${KORVANE_SERVER}/**`, async (route) => {
    const { pathname, search } = new URL(route.request().url());
    if (pathname.endsWith('/events')) return route.abort();
    return route.fulfill({ response: await route.fetch({ url: new URL(pathname + search, server).href }) });
  });
  await page.goto(KORVANE_SERVER + path);
}

test('an invitation is asked about, goes when its room is gone, and is passed on as a QR code', async ({
  page,
  game,
  context,
}) => {
  await asReturningPlayer(page);
  await openPublicly(page, game.url, '/?join=abc123');
  await expect(page.getByText('Invitation au salon ABC123')).toBeVisible();
  await press(page, 'Voir l’invitation');
  await press(page, 'Rejoindre ce salon');
  const dialog = page.getByRole('dialog');
  await expect(page.getByText(/introuvable/)).toBeVisible();
  await expect(page.getByText('Invitation au salon')).toHaveCount(0);
  await expect(page, 'nor does a reload bring it back').toHaveURL(/\/#home$/);

  // A second player, outside the browser, opens the room, so this time the server knows the code.
  const leo = await player(game.url.slice(0, -1), 'Léo');
  const { code } = (await leo.post('/v1/rooms')).data;
  await page.goto(`${KORVANE_SERVER}/?join=${code}`);
  await press(page, 'Voir l’invitation');
  await press(page, 'Rejoindre ce salon');
  await expect(page).toHaveURL(/\/#online$/);
  await press(page, 'Lien et QR code');
  const link = `${KORVANE_SERVER}/?join=${code}`;
  await expect(dialog.getByLabel('Lien d’invitation')).toHaveValue(link);
  expect([...(await layoutFaults(page)), ...(await accessibilityFaults(page))]).toEqual([]);
  const picture = await dialog.getByRole('img', { name: 'QR code pour rejoindre ce salon' }).screenshot();
  const { data, width, height } = await pixelsOf(page, picture);
  // The picture is decoded as a phone would do it, from its pixels. When no code is found the
  // result is null, and the comparison fails instead of the access.
  expect(jsQR(Uint8ClampedArray.from(data), width, height)?.data).toBe(link);

  // Without this permission the test could not read the clipboard back.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await press(page, 'Copier le lien');
  await expect(page.getByText('Lien copié.')).toBeVisible();
  // This browser has no sheet to share with.
  await press(page, 'Partager l’invitation');
  await expect(page.getByText('Lien copié, prêt à partager.')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(link);
});
