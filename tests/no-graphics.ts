import type { Page } from '@playwright/test';

const hide = () => {
  HTMLCanvasElement.prototype.getContext = new Proxy(HTMLCanvasElement.prototype.getContext, {
    apply: (get, canvas, [kind, ...options]) =>
      String(kind).startsWith('webgl') ? null : Reflect.apply(get, canvas, [kind, ...options]),
  });
};

/** A device that can't draw in 3D; it also leaves the machine's time to whatever else is looked at. */
export async function withoutGraphics(page: Page): Promise<void> {
  await page.addInitScript(hide);
  await page.evaluate(hide);
}
