import type { ResourceUrls } from '../contract';

const FAMILIES: Record<string, string> = {
  cinzel: 'Cinzel',
  inter: 'Inter',
  'space-grotesk': 'Space Grotesk',
};

const loading = new Map<string, Promise<unknown>>();

/** Hands the downloaded fonts to the page, each once. A back drawn in other letters would be kept for good. */
export async function loadFonts(urls: ResourceUrls, page: Document | undefined) {
  const fonts = page?.fonts;
  if (!fonts) return;
  await Promise.all(
    Object.entries(urls).map(([path, url]) => {
      const [, name, weight] = /^fonts\/(.+)-(\d+)\.ttf$/.exec(path) ?? [];
      const family = FAMILIES[name ?? ''];
      if (!family || !weight) return undefined;
      if (!loading.has(path)) {
        const face = new FontFace(family, `url("${url}")`, { weight });
        fonts.add(face);
        loading.set(
          path,
          face.load().catch((error) => {
            fonts.delete(face);
            loading.delete(path);
            throw error;
          }),
        );
      }
      return loading.get(path);
    }),
  );
}
