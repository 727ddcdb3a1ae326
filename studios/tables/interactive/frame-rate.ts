/*
 * Counts frames on the shared page object and, once at least 500 ms have gone by, shows their
 * rate: 29 frames in 500 ms give 58 FPS.
 */
import { interactive as page } from '../../page';
import { write } from '../panels';

page.frameCount = 0;
page.lastFpsTime = performance.now();

/** The badge follows twice a second. */
export function countFrame(): void {
  page.frameCount++;
  const now = performance.now();
  const passed = now - page.lastFpsTime;
  if (passed < 500) return;
  write('fps-counter', `${Math.min(60, Math.round((page.frameCount * 1000) / passed))} FPS`);
  page.frameCount = 0;
  page.lastFpsTime = now;
}
