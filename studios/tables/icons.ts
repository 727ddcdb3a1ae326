/** The pages' drawn signs, as strokes on a field of 24 by 24. */
const ICONS: Record<string, string> = {
  gem: 'M6 4h12l4 6-10 11L2 10zM2 10h20M9 10l3 11 3-11-3-6z',
  flame: 'M12 3c1 4 6 6 6 11a6 6 0 0 1-12 0c0-2 1-4 3-5 0 2 1 3 2 3 2-2 0-5 1-9z',
  chip: 'M7 7h10v10H7zM10 3v4M14 3v4M10 17v4M14 17v4M3 10h4M3 14h4M17 10h4M17 14h4',
  lotus: 'M12 19c-4-3-4-9 0-14 4 5 4 11 0 14zM12 19c-5 1-9-2-10-8 4 0 7 1 8 4M12 19c5 1 9-2 10-8-4 0-7 1-8 4',
  skull: 'M5 16a8 8 0 1 1 14 0l-3 1v4H8v-4zM9 11v1M15 11v1M12 14v2',
  layers: 'M12 3l10 5-10 5L2 8zM2 12l10 5 10-5M2 16l10 5 10-5',
  orbit: 'M20 12a8 8 0 1 1-3-6M20 3v5h-5',
  cards: 'M4 6l9-2 3 14-9 2zM15 5l5 1-3 13',
  flip: 'M4 9h13l-4-4M20 15H7l4 4',
  gather: 'M4 4l6 6M10 5v5H5M20 4l-6 6M14 5v5h5M12 14v6M8 17l4 3 4-3',
  sliders: 'M4 7h9M17 7h3M4 17h3M11 17h9M13 5v4M7 15v4',
  chevron: 'M6 15l6-6 6 6',
  spark: 'M12 3v6M12 15v6M3 12h6M15 12h6',
};

/**
 * Elements made without this namespace would be unknown HTML tags, and the browser would draw
 * nothing.
 */
const SVG = 'http://www.w3.org/2000/svg';

/** Draws the sign that an element asks for in `data-icon`. */
export function drawIcon(element: Element, name: string): void {
  const picture = document.createElementNS(SVG, 'svg');
  picture.setAttribute('viewBox', '0 0 24 24');
  // The sign is decoration, so screen readers pass over it; a button needs its name from
  // elsewhere.
  picture.setAttribute('aria-hidden', 'true');
  const line = document.createElementNS(SVG, 'path');
  // An unknown name gives an empty path, hence a blank sign and no error.
  line.setAttribute('d', ICONS[name] ?? '');
  picture.append(line);
  // Replaces whatever the element held, text included, so drawing again never stacks two signs.
  element.replaceChildren(picture);
}

/**
 * Reaches only elements in the document at the time of the call; those added later need `drawIcon`
 * or another run.
 */
export function drawIcons(): void {
  for (const element of document.querySelectorAll<HTMLElement>('[data-icon]'))
    drawIcon(element, element.dataset.icon!);
}
