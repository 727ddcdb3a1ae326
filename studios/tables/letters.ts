/** What the painted surfaces and the cards are lettered in. */
const FONTS = ['700 28px Cinzel', '500 22px Inter', '600 20px Inter', '700 26px Rajdhani'];

const arrival = Promise.all(FONTS.map((font) => document.fonts.load(font)));

/**
 * Draws at once, in whatever letters there are, and again when the page's own letters have come: a table never waits
 * for them.
 */
export function drawLettered(draw: () => void): void {
  const waiting = FONTS.some((font) => !document.fonts.check(font));
  draw();
  if (waiting) arrival.then(draw, () => {});
}
