/**
 * What the models are painted with has to be there before the first of them is built. The page holds their pictures
 * under ids that begin with `tex`.
 */
export async function preparePictures(): Promise<void> {
  const pictures = Array.from(document.querySelectorAll<HTMLImageElement>('img[id^="tex"]'), (picture) =>
    picture.decode(),
  );
  await Promise.allSettled([...pictures, document.fonts.load('bold 26px Inter')]);
}
