import { page } from '../page';

declare module '../page' {
  interface StudioRuntime {
    /**
     * Lets the wheel and vertical swipes over a canvas scroll the application's page. `end` is called when a touch
     * turns out to be such a swipe; while `advanced` answers true everything belongs to the model.
     */
    kvBindPageScroll(
      canvas: HTMLCanvasElement,
      send: (type: 'page-scroll', fields: { deltaX: number; deltaY: number }) => void,
      end?: () => void,
      advanced?: () => boolean,
    ): void;
  }
}

/** As far as a finger must travel before it is clear where it wants to go. */
const DECISION = 8;

interface Swipe {
  x: number;
  y: number;
  last: number;
  axis?: 'page' | 'model';
}

/** The model's own controls don't hear of it. */
function keep(event: Event) {
  event.preventDefault();
  event.stopImmediatePropagation();
}

page.kvBindPageScroll = (canvas, send, end = () => {}, advanced = () => false) => {
  let swipe: Swipe | undefined;

  canvas.addEventListener(
    'wheel',
    (event) => {
      // With a held key, and with two fingers on a trackpad, the wheel zooms.
      if (advanced() || event.ctrlKey || event.metaKey) return;
      keep(event);
      send('page-scroll', { deltaX: event.deltaX, deltaY: event.deltaY });
    },
    { capture: true, passive: false },
  );

  canvas.addEventListener(
    'touchstart',
    ({ touches }) => {
      const [touch] = touches;
      swipe =
        touches.length === 1 ? { x: touch!.clientX, y: touch!.clientY, last: touch!.clientY } : undefined;
    },
    { capture: true, passive: true },
  );

  canvas.addEventListener(
    'touchmove',
    (event) => {
      if (!swipe || event.touches.length !== 1 || advanced()) return;
      const { clientX, clientY } = event.touches[0]!;
      const sideways = Math.abs(clientX - swipe.x);
      const upwards = Math.abs(clientY - swipe.y);
      if (!swipe.axis && Math.max(sideways, upwards) >= DECISION)
        swipe.axis = upwards > sideways ? 'page' : 'model';
      if (swipe.axis !== 'model') keep(event);
      if (swipe.axis === 'page') {
        end();
        send('page-scroll', { deltaX: 0, deltaY: swipe.last - clientY });
      }
      swipe.last = clientY;
    },
    { capture: true, passive: false },
  );

  for (const type of ['touchend', 'touchcancel'])
    canvas.addEventListener(type, () => (swipe = undefined), { capture: true, passive: true });
};
