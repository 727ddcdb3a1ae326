/*
 * Opens the card studio in the given page, waits until `kvCardStudio` exists, then has
 * `photograph` pose one tier's deck there and returns the base64 PNG from `cutOut`. That function
 * must already be on the page's `window`.
 */
import type { Page } from '@playwright/test';
import type { CardStudio } from '../../studios/cards/studio';

/** Runs in the page. */
function photograph(tier: string): string {
  const { kvCardStudio, cutOut } = window as unknown as Window & CardStudio;
  const { renderer, scene, camera, show } = kvCardStudio;
  show({ tier, mode: 'deck', open: 0.8 });
  kvCardStudio.item.rotation.set(0.16, 0.36, 0);
  // With a pixel ratio of 1 the canvas is exactly 1200 by 1200 pixels, to which the aspect of 1
  // belongs.
  renderer.setPixelRatio(1);
  renderer.setSize(1200, 1200);
  camera.clearViewOffset();
  camera.aspect = 1;
  camera.updateProjectionMatrix();
  return cutOut(renderer, scene, camera);
}

/** The deck box of a tier with its cards. */
export async function photographDeck(page: Page, address: string, tier: string): Promise<string> {
  await page.goto(`${address}/studios/cards.html`);
  await page.waitForFunction(() => 'kvCardStudio' in window, null, { polling: 200 });
  return page.evaluate(photograph, tier);
}
