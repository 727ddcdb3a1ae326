import { clamp } from '../../../shared/values';
import type { PlacedLabel } from '../../table/place/layout';

/** What a label that had to leave its chair may be away from it without a thread between them. */
const NEAR = 9;
const DOT = 2.3;

const SVG = 'http://www.w3.org/2000/svg';

function shape(name: string, attributes: Record<string, string | number>): SVGElement {
  const element = document.createElementNS(SVG, name);
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, String(value));
  return element;
}

/** A thread leads from a label to its chair when the two had to part. */
export function drawThreads(arena: HTMLElement, labels: readonly PlacedLabel[]): void {
  let threads = arena.querySelector('.seat-label-guides');
  if (!threads) {
    threads = shape('svg', { class: 'seat-label-guides', 'aria-hidden': 'true' });
    arena.querySelector('.opponents')!.before(threads);
  }
  threads.setAttribute('viewBox', `0 0 ${arena.clientWidth} ${arena.clientHeight}`);
  threads.replaceChildren(
    ...labels.flatMap(({ anchorX, anchorY, x, y, width, height }) => {
      const end = { x: clamp(anchorX, x, x + width), y: clamp(anchorY, y, y + height) };
      if (Math.hypot(end.x - anchorX, end.y - anchorY) <= NEAR) return [];
      return [
        shape('line', { x1: anchorX, y1: anchorY, x2: end.x, y2: end.y }),
        shape('circle', { cx: anchorX, cy: anchorY, r: DOT }),
      ];
    }),
  );
}
