import { rm } from 'node:fs/promises';
import { build } from 'vite';

/** Browser tests look at the page as players get it: built once for the whole run, in a folder of its own. */
export default async function buildPages(): Promise<() => Promise<void>> {
  const folder = `.cache/pages-${process.pid}`;
  await build({ logLevel: 'warn', build: { outDir: folder, emptyOutDir: true } });
  process.env.KORVANE_TEST_PAGES = folder;
  return () => rm(folder, { recursive: true, force: true });
}
