/** No click lasts longer. Whoever holds the button down, or drags, sees the new page all the same. */
const LONGEST_CLICK = 500;

/**
 * A page drawn anew between the press and the release of a button swallows the click. News of the room comes
 * at any moment, and the press that leaves a field also changes it; the drawing then waits for the click.
 */
export function betweenClicks(draw: () => void): () => void {
  let pressedUntil = 0;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function drawWhenFree(): void {
    clearTimeout(waiting);
    const left = pressedUntil - Date.now();
    waiting = left > 0 ? setTimeout(drawWhenFree, left) : undefined;
    if (!waiting) draw();
  }
  const onPress = () => {
    pressedUntil = Date.now() + LONGEST_CLICK;
  };
  const onRelease = () => {
    pressedUntil = 0;
    if (!waiting) return;
    clearTimeout(waiting);
    // The click follows at once, and may make this drawing superfluous.
    waiting = setTimeout(drawWhenFree);
  };
  addEventListener('mousedown', onPress, true);
  addEventListener('mouseup', onRelease, true);
  return drawWhenFree;
}
