/**
 * Describes places on the table as points and edge-based boxes in pixels, with the few
 * measurements that the placement code shares.
 */
export interface Point {
  x: number;
  y: number;
}

export interface Rectangle {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/**
 * Offsets count from the offset parent and ignore transforms, so compare only boxes of elements
 * with the same one.
 */
export const boxOf = ({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement): Rectangle => ({
  left: offsetLeft,
  right: offsetLeft + offsetWidth,
  top: offsetTop,
  bottom: offsetTop + offsetHeight,
});

export const middleOf = ({ left, right, top, bottom }: Rectangle): Point => ({
  x: (left + right) / 2,
  y: (top + bottom) / 2,
});

/**
 * Boxes that merely touch don't overlap.
 */
export const overlaps = (a: Rectangle, b: Rectangle): boolean =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/** In square pixels. */
export const commonArea = (a: Rectangle, b: Rectangle) =>
  Math.max(0, Math.min(a.right, b.right) - Math.max(a.left, b.left)) *
  Math.max(0, Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top));
