/** Two lines of these letters are as high as one of the usual size. */
export const SMALL_LETTERS = '11px';

/** Whether a name needs smaller letters: its line is cut off, or has a second one. */
export function isLongName(name: Element): boolean {
  const text = document.createRange();
  text.selectNodeContents(name);
  return name.scrollWidth > name.clientWidth || text.getClientRects().length > 1;
}
