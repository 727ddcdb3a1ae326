/** Nobody reads a new button and decides for it within this time, nor moves the finger so little in between. */
const SHORTEST_DECISION = 400;
const SAME_PLACE = 24;

let last = { request: '', time: Number.NEGATIVE_INFINITY, x: 0, y: 0 };

/**
 * The second tap of a double one belongs to the button that the first one hit. When the page has put another
 * button in its place meanwhile, that tap must not take back a hand and draw a card with it.
 */
export function isStrayTap(
  event: Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY' | 'detail' | 'pointerType'>,
  request: string,
): boolean {
  const { timeStamp: time, clientX: x, clientY: y, detail, pointerType } = event;
  const isNear = Math.hypot(x - last.x, y - last.y) < SAME_PLACE;
  // Phones count every tap as the first one, and some don't say that it was a finger. A key counts as none.
  const isRepeated = pointerType === 'mouse' ? detail > 1 : detail > 0 && isNear;
  const isStray = isRepeated && time - last.time < SHORTEST_DECISION && request !== last.request;
  last = { request: isStray ? last.request : request, time, x, y };
  return isStray;
}
