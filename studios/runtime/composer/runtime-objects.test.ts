/*
 * Checks what guards the loading and steering of prepared objects: which addresses code may come
 * from, how modules are shared between requests, and how settings and commands are held to what
 * the server allows. The tests share one model and one page address, and the later ones a small
 * schema of three settings.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import type { CollectionRuntime } from '../../../objects/contract';
import type { LibraryItem, ObjectTool } from '../../../shared/object-registry';
import type { PreparedLibrary } from '../../../shared/protocol/studio';
import { libraryCommandAllowed, normalizeLibrarySettings } from './library-settings';
import { createModuleLoader, runtimeUrl } from './runtime-objects';

const PAGE = 'https://korvane.test/studios/signature.html';
beforeAll(() => {
  vi.stubGlobal('location', { href: PAGE });
  vi.stubGlobal('document', {});
});

/**
 * Sixty-four lowercase hexadecimal digits; the same ones in capitals, or with a path behind them,
 * are refused below.
 */
const digits = 'a1'.repeat(32);
const model = {
  id: 'atelier-tables-01',
  collection: 'atelier-tables',
  resourceRefs: ['runtime/atelier-tables.js'],
} as LibraryItem;
const libraryWith = (url?: string) =>
  ({ resourceUrls: url ? { 'runtime/atelier-tables.js': url } : {} }) as unknown as PreparedLibrary;

// A blob address carries the origin that made it, so it passes for the page's own origin and fails
// for another.
test.each([
  ['blob:https://korvane.test/1234', true],
  [`/v1/object-library/resources/${digits}`, true],
  [`https://elsewhere.test/v1/object-library/resources/${digits}`, false],
  ['blob:https://elsewhere.test/1234', false],
  [`/v1/object-library/resources/${digits.toUpperCase()}`, false],
  [`/v1/object-library/resources/${digits}/more`, false],
  ['/v1/uploads/picture.png', false],
  ['data:text/javascript,alert(1)', false],
])('code from %s runs in the page: %s', (url, runs) => {
  // Wrapped in a function so that expect can catch what it throws.
  const find = () => runtimeUrl(model, libraryWith(url), PAGE);
  if (runs) expect(find()).toBe(new URL(url, PAGE).href);
  else expect(find).toThrow('La ressource du modèle ne provient pas du téléchargement contrôlé.');
});

test('a module is loaded once, again after a failure, and only if it draws the model', async () => {
  const runtime = {
    COLLECTION_ID: 'atelier-tables',
    createCollectionObject() {},
  } as unknown as CollectionRuntime;
  // Only the first call fails; later ones deliver the module.
  const load = vi.fn(async () => runtime).mockRejectedValueOnce(new Error('Coupé'));
  const moduleFor = createModuleLoader(load);
  const library = libraryWith('blob:https://korvane.test/1');
  const wanted = () => true;
  await expect(moduleFor(model, library, wanted)).rejects.toThrow('Coupé');
  // Both requests share one load, which makes two calls with the failed one. The second gets
  // undefined because its caller no longer wants the result.
  const both = await Promise.all([moduleFor(model, library, wanted), moduleFor(model, library, () => false)]);
  expect(both).toEqual([runtime, undefined]);
  expect(load).toHaveBeenCalledTimes(2);

  // The address is the one already loaded, but its module reports atelier-tables while this model
  // belongs to atelier-seats.
  const other = { ...model, collection: 'atelier-seats', resourceRefs: ['runtime/atelier-seats.js'] };
  const misled = { resourceUrls: { 'runtime/atelier-seats.js': 'blob:https://korvane.test/1' } } as never;
  await expect(moduleFor(other, misled, wanted)).rejects.toThrow(
    'Le moteur reçu ne correspond pas à cet objet.',
  );
  await expect(moduleFor(model, libraryWith(), wanted)).rejects.toThrow(
    'Les ressources du modèle ne sont pas téléchargées.',
  );
});

const tool = (fields: Partial<ObjectTool>): ObjectTool => ({
  type: 'number',
  label: '',
  scope: 'object',
  default: 1,
  ...fields,
});
const choices = [1, 2, 3].map((value) => ({ value, label: `${value}` }));
const configSchema = {
  exposure: tool({ min: 0, max: 2 }),
  autoRotate: tool({ type: 'boolean', default: false }),
  compareLeft: tool({ type: 'choice', default: 1, choices }),
};

// With 5 asked for, a schema maximum of 2 and a server maximum of 1.5, the lower limit wins. A
// locked setting returns to its default of 1 although 2 would be in range.
test.each([
  [
    'is kept within what the server allows',
    { exposure: 5 },
    { exposure: tool({ max: 1.5 }) },
    { exposure: 1.5 },
  ],
  ['is left alone when locked', { exposure: 2 }, { exposure: tool({ allowed: false }) }, { exposure: 1 }],
  ['is dropped when it is no setting', { unheardOf: 3 }, {}, { exposure: 1 }],
  ['names only decks that the player has', { compareLeft: 3 }, {}, { compareLeft: 2 }],
])('a value %s', (_, input, tools, expected) => {
  const settings = normalizeLibrarySettings({ configSchema, tools }, input as never, ['atelier-cards-02']);
  expect(settings).toMatchObject(expected);
  // Compares the order too: the result has the schema's keys, with missing ones filled in and
  // unknown ones gone.
  expect(Object.keys(settings)).toEqual(Object.keys(configSchema));
});

// Empty tools restrict nothing, but once they name something, a command has to be among them by
// its key, here turn, not by its action. The last row is refused because the action would change
// autoRotate, which is locked.
test.each([
  ['listed', {}, true],
  ['named by the server', { turn: tool({}) }, true],
  ['left out by the server', { exposure: tool({}) }, false],
  ['locked', { turn: tool({ allowed: false }) }, false],
  ['changing a locked setting', { turn: tool({}), autoRotate: tool({ allowed: false }) }, false],
])('a command that is %s runs: %s', (_, tools, allowed) => {
  const turn = { key: 'turn', label: '', action: 'toggleAutoRotate', scope: 'host' as const };
  const commands = { configSchema, presentationCommands: [turn], tools };
  expect(libraryCommandAllowed(commands, 'toggleAutoRotate')).toBe(allowed);
});
