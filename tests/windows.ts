/**
 * Windows that people play in, in pixels: what a browser leaves of the screens they own. Every test of arrangement goes
 * through them, so that a fault found in one of them is looked for everywhere.
 */
export const WINDOWS: readonly (readonly [width: number, height: number])[] = [
  // Phones held upright, with and without a browser's bars.
  [320, 568],
  [360, 640],
  [375, 553],
  [390, 844],
  [430, 740],
  // Phones held sideways: the bars take a quarter of a low screen.
  [640, 300],
  [667, 331],
  [667, 375],
  [800, 280],
  [844, 390],
  // Foldable phones, open.
  [673, 768],
  [720, 640],
  // Tablets, both ways.
  [768, 1024],
  [800, 600],
  [1024, 768],
  [1112, 760],
  // Small computers, and large ones.
  [1000, 540],
  [1024, 600],
  [1280, 720],
  [1440, 900],
  [1920, 1080],
];
