/*
 * Turns the drawings in PICTURES into files under public. SVG entries are written as text, while
 * the others are rendered at their own size in one shared browser page. A picture with a colour
 * limit comes back as raw pixels for flatPicture; the rest come back already encoded by the
 * canvas.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, extname } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { findChromium } from '../chromium';
import { flatPicture } from './few-colours';
import { PICTURES, type Picture } from './pictures';

/**
 * Draws every committed picture anew. Names given on the command line limit the work to the files whose path
 * contains one of them.
 */
async function photograph(
  page: Page,
  { drawing, file, width, height, quality = 0.95, colours }: Picture,
): Promise<Buffer> {
  // The empty type tells the code in the page to return raw pixels. Otherwise a name ending in
  // .webp gives image/webp.
  const type = colours ? '' : `image/${extname(file).slice(1)}`;
  const address = await page.evaluate(
    async ({ drawing, type, width, height, quality }) => {
      const image = new Image();
      image.src = URL.createObjectURL(new Blob([drawing], { type: 'image/svg+xml' }));
      await image.decode();
      const canvas = document.createElement('canvas');
      canvas.width = width;
      canvas.height = height;
      const pen = canvas.getContext('2d');
      pen!.drawImage(image, 0, 0, width, height);
      if (type) return canvas.toDataURL(type, quality);
      const { data } = pen!.getImageData(0, 0, width, height);
      // 30,000 is a multiple of three, so each full piece becomes 40,000 base64 characters without
      // padding and the pieces can simply be joined. Splitting also keeps the spread within the
      // engine's limit on arguments. A 250 by 350 picture has 350,000 bytes, hence 12 pieces.
      const pieces = Array.from({ length: Math.ceil(data.length / 30_000) }, (_, i) =>
        btoa(String.fromCharCode(...data.subarray(i * 30_000, (i + 1) * 30_000))),
      );
      // The leading comma imitates a data URL, so that cutting after the first comma works for
      // both kinds of answer.
      return `,${pieces.join('')}`;
    },
    { drawing, type, width, height, quality },
  );
  const content = Buffer.from(address.slice(address.indexOf(',') + 1), 'base64');
  return colours ? flatPicture(file, content, { width, height }, colours) : content;
}

const wanted = process.argv.slice(2);
const pictures = PICTURES.filter(({ file }) => !wanted.length || wanted.some((part) => file.includes(part)));
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
let total = 0;
for (const picture of pictures) {
  const file = `public/${picture.file}`;
  const content = file.endsWith('.svg') ? `${picture.drawing}\n` : await photograph(page, picture);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
  total += content.length;
}
await browser.close();
console.log(`${pictures.length} pictures, ${Math.round(total / 1024)} KB`);
