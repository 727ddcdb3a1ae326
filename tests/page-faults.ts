import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { WINDOWS } from './windows';

/** Waits until what enters, leaves or grows has come to rest; what moves for ever is let be. */
const stillness = (page: Page) =>
  page.waitForFunction(() =>
    document
      .getAnimations()
      .every(
        ({ playState, effect }) =>
          playState !== 'running' || effect?.getComputedTiming().endTime === Infinity,
      ),
  );

/** What a finger can't hit, what makes the page jump and what lies beyond the edge, in the words of a failing test. */
export async function layoutFaults(page: Page): Promise<string[]> {
  await stillness(page);
  return page.evaluate(() => {
    const controls = [...document.querySelectorAll<HTMLElement>('button, summary, input, .switch-row')];
    const small = controls.filter((control) => {
      const { width, height } = (control.closest('label') ?? control).getBoundingClientRect();
      return height > 0 && (width < 44 || height < 44);
    });
    const typed =
      'textarea, select, input:not([type="checkbox"], [type="radio"], [type="range"], [type="file"], [type="color"])';
    const fields = [...document.querySelectorAll<HTMLElement>(typed)];
    // iPhones enlarge the page for these, and leave it so.
    const zooming = fields.filter((field) => Number.parseFloat(getComputedStyle(field).fontSize) < 16);
    return [
      ...zooming.map((field) => `letters under 16 px: ${field.outerHTML.slice(0, 80)}`),
      ...small.map((control) => `small: ${control.outerHTML.slice(0, 80)}`),
      ...(document.documentElement.scrollWidth > innerWidth ? ['scrolls sideways'] : []),
    ];
  });
}

/** The same in all windows that people play in. */
export async function faultsInEveryWindow(page: Page, find = layoutFaults): Promise<string[]> {
  const faults: string[] = [];
  for (const [width, height] of WINDOWS) {
    await page.setViewportSize({ width, height });
    for (const fault of await find(page)) faults.push(`${width} × ${height}: ${fault}`);
  }
  return faults;
}

export async function accessibilityFaults(page: Page): Promise<string[]> {
  await stillness(page);
  const { violations } = await new AxeBuilder({ page }).analyze();
  return violations.map(({ id, nodes }) => `${id}: ${nodes[0]!.html}`);
}
