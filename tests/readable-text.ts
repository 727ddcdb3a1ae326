import type { Page } from '@playwright/test';

interface Line {
  text: string;
  colour: string;
  box: { x: number; y: number; width: number; height: number };
}

/** Every line of text on the page that can be used; a disabled control may be pale. */
const linesOfText = (page: Page): Promise<Line[]> =>
  page.evaluate(() => {
    const lines: Line[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let node = texts.nextNode(); node; node = texts.nextNode()) {
      const text = node.textContent!.trim();
      const parent = node.parentElement!;
      const control = parent.closest('button, select, label');
      if (!text || !parent.checkVisibility({ opacityProperty: true }) || parent.closest('option, .skip-link'))
        continue;
      if (control?.matches(':disabled, :has(:disabled)')) continue;
      const range = document.createRange();
      range.selectNodeContents(node);
      const { color: colour } = getComputedStyle(parent);
      for (const { x, y, width, height } of range.getClientRects()) {
        if (width > 1) lines.push({ text, colour, box: { x, y, width, height } });
      }
    }
    return lines;
  });

interface Pixels {
  data: number[];
  width: number;
  height: number;
}

/** A screenshot as red, green, blue and opacity of each pixel; the browser has a decoder. */
export const pixelsOf = (page: Page, picture: Buffer): Promise<Pixels> =>
  page.evaluate(async (text) => {
    const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
    const bitmap = await createImageBitmap(new Blob([bytes]));
    const { width, height } = bitmap;
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(bitmap, 0, 0);
    return { data: [...context.getImageData(0, 0, width, height).data], width, height };
  }, picture.toString('base64'));

/**
 * Texts whose contrast with what really lies behind them (pictures, glass, gradients) is below 4.5, measured in
 * the painted page. The window must be as high as the page.
 */
export async function unreadableTexts(page: Page): Promise<string[]> {
  const lines = await linesOfText(page);
  const hidden = await page.addStyleTag({
    content: '* { -webkit-text-fill-color: transparent !important; text-shadow: none !important }',
  });
  const picture = (await page.screenshot({ scale: 'css', animations: 'disabled' })).toString('base64');
  await hidden.evaluate((style) => (style as Element).remove());
  return page.evaluate(
    async ({ lines, picture }) => {
      const bytes = Uint8Array.from(atob(picture), (character) => character.charCodeAt(0));
      const bitmap = await createImageBitmap(new Blob([bytes]));
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
      const context = canvas.getContext('2d', { willReadFrequently: true })!;
      context.drawImage(bitmap, 0, 0);

      const light = (values: ArrayLike<number>) => {
        const [red, green, blue] = [0, 1, 2].map((index) => {
          const share = values[index]! / 255;
          return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
        });
        return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
      };
      const contrast = (one: number, other: number) =>
        (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);

      return lines.flatMap(({ text, colour, box: { x, y, width, height } }) => {
        const ink = light(colour.match(/[\d.]+/g)!.map(Number));
        // The line's box is higher than its letters.
        const { data } = context.getImageData(
          x,
          y + height * 0.2,
          Math.max(1, width),
          Math.max(1, height * 0.6),
        );
        const ratios: number[] = [];
        for (let pixel = 0; pixel < data.length; pixel += 4) {
          ratios.push(contrast(ink, light(data.subarray(pixel, pixel + 3))));
        }
        // A thin line that crosses the text is no background.
        const worst = ratios.sort((a, b) => a - b)[Math.floor(ratios.length / 20)]!;
        return worst < 4.5 ? [`${worst.toFixed(2)} ${text}`] : [];
      });
    },
    { lines, picture },
  );
}
