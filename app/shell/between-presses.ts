/** No click lasts longer. Whoever holds the button down, or drags, sees the new page all the same. */
const LONGEST_PRESS = 500;

/**
 * A page drawn anew between the press and the release of a button swallows the click, and in the middle of a
 * Tab it loses the focus. News of the room comes at any moment, and the press that leaves a field also changes
 * it; the drawing then waits for the release.
 */
export function betweenPresses(draw: () => void): () => void {
  let pressedUntil = 0;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function drawWhenFree(): void {
    clearTimeout(waiting);
    const left = pressedUntil - Date.now();
    waiting = left > 0 ? setTimeout(drawWhenFree, left) : undefined;
    if (!waiting) draw();
  }
  const press = () => {
    pressedUntil = Date.now() + LONGEST_PRESS;
  };
  const release = () => {
    pressedUntil = 0;
    if (!waiting) return;
    clearTimeout(waiting);
    // The click follows at once, and may make this drawing superfluous.
    waiting = setTimeout(drawWhenFree);
  };
  addEventListener('mousedown', press, true);
  addEventListener('mouseup', release, true);
  addEventListener('keydown', ({ key }) => (key === 'Tab' ? press() : release()), true);
  addEventListener('keyup', release, true);
  return drawWhenFree;
}
