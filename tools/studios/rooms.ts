import type { Page } from '@playwright/test';
import { NATURAL_DECORATIONS, NATURAL_EFFECTS, PRESETS } from '../../older/furnishing/presets';
import type { StudioConfiguration, StudioMessage } from '../../shared/protocol/studio';

const furnished = (wanted: string, timeOfDay: 'day' | 'night') => {
  const { interior, furniture, curtains, carpet } = PRESETS.find((preset) => preset.interior === wanted)!;
  return { interior, furniture, curtains, carpet, timeOfDay };
};

/** By name: the ready-made rooms that the older salon page offers, as the game furnishes them. */
export const ROOMS = new Map([
  ...PRESETS.map(({ interior }) => [interior, furnished(interior, 'day')] as const),
  ['night', furnished('walnut', 'night')],
]);

const SIZE = { width: 640, height: 360 };

/** Runs in a page around the frame, and plays the application. */
const show = (configuration: StudioConfiguration) =>
  new Promise<void>((shown) => {
    const frame = document.querySelector('iframe')!;
    addEventListener('message', ({ data }: MessageEvent<StudioMessage>) => {
      if (data.type === 'configured') shown();
      if (data.type === 'ready')
        frame.contentWindow!.postMessage(
          { source: 'korvane-app', action: 'configure', ...configuration },
          location.origin,
        );
    });
    frame.src = '/studios/signature.html?theme=casino';
  });

/** A picture of the whole room with its table. */
export async function photographRoom(page: Page, address: string, name: string): Promise<Buffer> {
  await page.setViewportSize(SIZE);
  const body =
    '<body style="margin: 0"><iframe style="position: fixed; width: 100%; height: 100%; border: 0">';
  await page.route(`${address}/room`, (route) => route.fulfill({ contentType: 'text/html', body }));
  await page.goto(`${address}/room`);
  await page.evaluate(show, {
    requestId: 1,
    theme: 'casino',
    mode: 'preview',
    view: 'room',
    effects: NATURAL_EFFECTS,
    decor: {
      ...ROOMS.get(name)!,
      exterior: 'none',
      decorations: NATURAL_DECORATIONS,
      decorModels: {},
      seats: 4,
    },
    reduceMotion: true,
    graphics: 'quality',
  } satisfies StudioConfiguration);
  // Plants and pictures of the materials come after the room.
  await page.waitForTimeout(8000);
  return page.screenshot();
}
