import { findChromium } from '../tools/chromium';
import { expect, test } from './game-server';

// Without a graphics card a picture takes long: the stages are small here.
test.use({
  viewport: { width: 500, height: 700 },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
  },
});

test('a figure and a deck chosen on their stages come to the table of the prototype page', async ({
  page,
}) => {
  const faults: string[] = [];
  page.on('pageerror', ({ message }) => faults.push(message));
  await page.goto('studios/cards/original-prototype.html');
  const press = (selector: string) => page.locator(selector).dispatchEvent('click');
  const badge = page.locator('#badge3dAngle');
  await expect(badge).toHaveText('Pimlo | Angle Y: 0° | X: 3°');

  // Sofia stands on the far left. Whoever drags her turns her and nobody else.
  const stage = page.locator('#studio3dCanvasWrapper');
  // The page opens tabs by itself until somebody presses one.
  await page.locator('#navTabAvatars3d').click();
  await expect(stage).toBeVisible();
  await stage.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const { x, y, width, height } = (await stage.boundingBox())!;
  await page.mouse.move(x + 0.13 * width, y + 0.5 * height);
  await page.mouse.down();
  await page.mouse.move(x + 0.13 * width + 60, y + 0.5 * height);
  await page.mouse.up();
  await expect(badge).toHaveText('Sofia | Angle Y: 55° | X: 3°');
  // A control that lies over the others leaves them alone.
  await page.locator('.cam-preset-btn', { hasText: 'Droite' }).click();
  await expect(badge).toHaveText('Sofia | Angle Y: 90° | X: 7°');
  await press('#btnEquip3dAvatar');

  await press('#navTabCards3d');
  await press('[data-tier-id="tier_1_free"]');
  await press('#btnEquipCardTierOnTable');
  await expect(page.locator('#pimloSpeechText')).toContainText('Classique Ivoire & Émeraude');

  await press('#navTabGame');
  await expect(page.locator('#lblTableActiveAvatar3d')).toHaveText(
    'Sofia — Reine d’Émeraude • Glisse pour tourner 360°',
  );
  await expect(page.locator('#btnDrawCard')).toHaveCSS('border-color', 'rgb(226, 232, 240)');
  expect(faults).toEqual([]);
});
