import type { Rectangle } from '../../../shared/protocol/studio';
import { message, objectMessage, showsViewer, studio } from './studio-state';

const HEADER = 58;
/** These look out of the whole window; the rest of the page lies over them. */
const WHOLE_WINDOW = ['game', 'universe'];

/** The part of the window that the page last left free. */
let told = '';

export const forgetViewport = (): void => {
  told = '';
};

/** Where the screen leaves room for the 3D view. */
function freeArea(host: HTMLElement): HTMLElement {
  const selector = host.dataset.room3d === 'game' ? '.table-arena' : '[data-universe-viewport]';
  return document.querySelector<HTMLElement>(selector) ?? host;
}

/** The table stands upright in what is higher than wide, and on a phone already where very little is missing. */
const NEARLY_UPRIGHT = 0.9;

function viewportOf(host: HTMLElement): Rectangle {
  const { x, y, width, height } = freeArea(host).getBoundingClientRect();
  const missing = width + 1 - height;
  const isNearlyUpright = innerWidth < innerHeight && missing > 0 && height > NEARLY_UPRIGHT * width;
  return isNearlyUpright ? { x, y: y - missing / 2, width, height: width + 1 } : { x, y, width, height };
}

/** Lays the frame over its place on the screen. */
export function position(): void {
  const { holder, host } = studio;
  if (!holder) return;
  const isResting = !host?.isConnected || host.dataset.error === 'true';
  holder.toggleAttribute('data-resting', isResting);
  if (isResting) return;

  const { style } = holder;
  if (studio.isAdvanced) {
    style.cssText = `position:fixed;left:0;top:${HEADER}px;width:100vw;height:calc(var(--window-height) - ${HEADER}px);z-index:140`;
    return;
  }
  const mode = host!.dataset.room3d!;
  holder.dataset.mode = mode;
  if (!WHOLE_WINDOW.includes(mode)) {
    const { left, top, width, height } = host!.getBoundingClientRect();
    const { borderRadius } = getComputedStyle(host!);
    style.cssText = `position:absolute;left:${left + scrollX}px;top:${top + scrollY}px;width:${width}px;height:${height}px;border-radius:${borderRadius}`;
    return;
  }
  if (style.cssText) style.cssText = '';
  if (!studio.isLoaded) return;
  const viewport = viewportOf(host!);
  // Under the result of a round there is no table on small screens; the picture stays for the next one.
  if (!viewport.width || !viewport.height) return;
  const key = JSON.stringify([viewport, innerWidth, innerHeight]);
  if (key === told) return;
  told = key;
  if (showsViewer()) objectMessage({ type: 'viewport', viewport });
  else message('viewport', { viewport });
}
