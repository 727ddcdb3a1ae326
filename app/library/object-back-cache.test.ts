// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { objectDefinitions } from '../../shared/object-library';
import type { Availability, LibraryItem } from '../../shared/object-registry';
import { memoryCaches } from './fixtures';
import { createObjectBackCache } from './object-back-cache';

// Vitest hoists this above the imports, so the definitions are already built from the fixtures.
vi.mock('../../shared/object-registry-data', () => import('../../shared/object-registry-fixtures'));

const BACK = 'atelier-cards-25';
const salon = (exposure = 1) => ({ cardBack: BACK, modelSettings: { [BACK]: { exposure } } });

/** A PNG as far as anybody looks: the signature and the header with its two sides. */
function png(width = 10, height = 10, bytes = 40): Blob {
  const data = new Uint8Array(bytes);
  data.set([137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82]);
  const view = new DataView(data.buffer);
  // The width takes bytes 16 to 19 and the height bytes 20 to 23, so both fit only from 24 bytes
  // on.
  if (bytes >= 24) {
    view.setUint32(16, width);
    view.setUint32(20, height);
  }
  return new Blob([data], { type: 'image/png' });
}

let device: CacheStorage;
let availability: Availability;
/**
 * A counter instead of the time: no two uses share a moment, so the order of eviction is certain.
 */
let clock = 0;
const announced = vi.fn();
const released = vi.fn();
const paint = vi.fn((give: (picture: Blob | null) => void) => give(png()));

/** The cache as a freshly loaded page makes it; only the device remembers. */
function openPage(limits: { maxEntries?: number; maxBytes?: number } = {}) {
  // Each page numbers its URLs from one, so `blob:1` on a second page is a new URL and no leftover
  // of the first.
  let urls = 0;
  const definition = objectDefinitions().find(({ id }) => id === BACK)!;
  return createObjectBackCache({
    // `availability` is read at each call, which lets a test withdraw the back while the page is
    // open.
    model: (id) => (id === BACK ? ({ ...definition, availability } as LibraryItem) : null),
    tools: () => definition.configSchema,
    context: () => ({ server: 'https://jeu.test' }),
    prepare: async () => ({ urls: {} }),
    module: async () => ({ createBackTexture: () => ({ image: { toBlob: paint } }) }),
    three: async () => ({}),
    cacheStorage: device,
    url: { createObjectURL: () => `blob:${++urls}`, revokeObjectURL: released },
    announce: announced,
    now: () => ++clock,
    ...limits,
  });
}

beforeEach(() => {
  device = memoryCaches();
  availability = 'free';
  // Clears the recorded calls but leaves `paint` its implementation.
  vi.clearAllMocks();
});

test('a back is drawn once, and is there after a reload', async () => {
  const page = openPage();
  expect(page.peek(salon())).toBeNull();
  // The second call comes while the first is still at work and gets the same task, hence one
  // drawing and one announcement.
  expect(await Promise.all([page.ensure(salon()), page.ensure(salon())])).toEqual(['blob:1', 'blob:1']);
  expect(page.peek(salon())).toBe('blob:1');
  expect(announced).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: BACK, url: 'blob:1' }));

  expect(await openPage().ensure(salon())).toBe('blob:1');
  expect(paint).toHaveBeenCalledTimes(1);
  // Another exposure gives another key, so neither memory nor device has the picture.
  await page.ensure(salon(1.5));
  expect(paint).toHaveBeenCalledTimes(2);
});

test('a device copy that was altered is drawn again', async () => {
  await openPage().ensure(salon());
  const cache = await device.open('korvane-object-backs-v1');
  const [address] = (await cache.keys()) as unknown as string[];
  const { headers } = (await cache.match(address!))!;
  // The picture is now 11 wide, but the header still holds the digest of the one that was 10 wide,
  // so the two no longer agree.
  await cache.put(address!, new Response(png(11), { headers }));
  await openPage().ensure(salon());
  expect(paint).toHaveBeenCalledTimes(2);
});

test('a back that is no longer wanted is neither stored nor shown', async () => {
  const changing: { cardBack: string } = salon();
  paint.mockImplementationOnce((give) => {
    // The salon changes while the canvas is being encoded, after `ensure` has taken its key; the
    // first check in `keep` then stops before the device is written.
    changing.cardBack = 'back-jade';
    give(png());
  });
  expect(await openPage().ensure(changing)).toBeNull();
  expect(await (await device.open('korvane-object-backs-v1')).keys()).toEqual([]);
  expect(announced).not.toHaveBeenCalled();
});

test.each(['back-jade', 'tier_3_epic', 'atelier-cards-5'])('%s is a picture or nothing', async (cardBack) => {
  // The last id has one digit where two are required.
  expect(await openPage().ensure({ cardBack })).toBeNull();
});

test('a withdrawn back leaves the memory', async () => {
  const page = openPage();
  await page.ensure(salon());
  availability = 'blocked';
  page.purge();
  expect(released).toHaveBeenCalledWith('blob:1');
  expect(await page.ensure(salon())).toBeNull();
});

test('the back that was not used for longest makes room', async () => {
  const page = openPage({ maxEntries: 2 });
  for (const exposure of [0.5, 0.6]) await page.ensure(salon(exposure));
  // Looking counts as use: 0.5 becomes more recent than 0.6, so 0.6 goes when 0.7 arrives.
  page.peek(salon(0.5));
  await page.ensure(salon(0.7));
  expect([0.5, 0.6, 0.7].map((exposure) => page.peek(salon(exposure)))).toEqual(['blob:1', null, 'blob:3']);
  // One picture has 40 bytes and exceeds the limit of 10 alone, yet the newest entry is never
  // evicted.
  const small = openPage({ maxBytes: 10 });
  expect(await small.ensure(salon())).toBe(small.peek(salon()));
});

// A picture of 40 bytes passes in the other tests, so the first row fails for its length and the
// second for its type alone.
test.each([
  [png(10, 10, 32), 'Le dos de carte reçu est invalide.'],
  [new Blob([await png().arrayBuffer()], { type: 'image/webp' }), 'Le dos de carte reçu est invalide.'],
  ['data:image/png;base64,????', 'Le dos de carte reçu est invalide.'],
  ['data:image/png;base64,iVBORw0KG', 'Le dos de carte reçu est invalide.'],
  [new Blob(['x'.repeat(40)], { type: 'image/png' }), 'Le dos de carte reçu n’est pas une image PNG.'],
  [png(8193), 'Les dimensions du dos de carte sont invalides.'],
])('a picture that is no card back is refused (%#)', async (picture, message) => {
  await expect(openPage().accept(BACK, {}, picture)).rejects.toThrow(message);
});
