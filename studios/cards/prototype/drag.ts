interface Drag {
  press(x: number, y: number): void;
  /** By how many pixels the pointer went on. */
  move(dx: number, dy: number): void;
  release(): void;
}

/**
 * Hears drags that begin on the picture in a container; what lies over the picture acts alone. A drag goes on outside
 * of it, and ends when a second finger comes or the page begins to scroll.
 */
export function onDrag(container: HTMLElement, { press, move, release }: Drag): void {
  let last: PointerEvent | undefined;

  function end(): void {
    if (!last) return;
    last = undefined;
    release();
  }

  container.addEventListener('pointerdown', (event) => {
    if (!event.isPrimary) end();
    else if (event.target instanceof HTMLCanvasElement) {
      last = event;
      press(event.clientX, event.clientY);
    }
  });
  addEventListener('pointermove', (event) => {
    if (event.pointerId !== last?.pointerId) return;
    const { clientX, clientY } = last;
    last = event;
    move(event.clientX - clientX, event.clientY - clientY);
  });
  for (const type of ['pointerup', 'pointercancel'] as const)
    addEventListener(type, (event) => {
      if (event.pointerId === last?.pointerId) end();
    });
}
