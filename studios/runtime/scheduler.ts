import { clamp } from '../../shared/values';
import { page } from '../page';

declare module '../page' {
  interface StudioRuntime {
    /** Pictures a second, from 15 to 60. */
    kvStudioFrameRate(rate: number): void;
    kvStudioRunning(running: boolean): void;
    /** Called after every picture of the page's own loop. */
    kvStudioAfterFrame(): void;
  }
}

/** A display refreshes a hair early now and then; that picture still counts. */
const TOLERANCE = 0.5;

/**
 * Takes over the pace of the page's own loop: so many pictures a second, none while the page is told to rest, and none
 * before the graphics card has finished the last one. Everybody else's frames come as the display gives them.
 */
export function paceFrames(): void {
  const displayFrame = window.requestAnimationFrame.bind(window);
  let running = true;
  let loop: FrameRequestCallback | undefined;
  let pending = 0;
  let last = 0;
  let interval = 1000 / 30;

  function schedule() {
    if (!pending && running && loop) pending = displayFrame(draw);
  }

  function draw(time: number) {
    pending = 0;
    if (!running) return;
    if (time - last < interval - TOLERANCE || page.kvStudioFrameReady?.() === false) return schedule();
    last = time;
    loop!(time);
    page.kvStudioAfterFrame?.();
  }

  window.requestAnimationFrame = (callback) => {
    if (callback !== page.animate) return displayFrame(callback);
    loop = callback;
    schedule();
    return pending;
  };

  page.kvStudioFrameRate = (rate) => {
    interval = 1000 / clamp(rate, 15, 60);
  };
  page.kvStudioRunning = (wanted) => {
    if (wanted === running) return;
    running = wanted;
    if (running) {
      last = 0;
      schedule();
    } else {
      cancelAnimationFrame(pending);
      pending = 0;
    }
  };
}
