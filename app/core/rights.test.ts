// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ItemPublication } from '../../shared/object-registry';
import { OBJECT_MODELS } from '../../shared/object-registry-fixtures';
import { normalizeSalon } from '../../shared/salon';
import { fullStorage, memoryCaches } from '../library/fixtures';
import type { SavedState } from './state';

// Vitest moves this call above the imports, so the modules that openPage loads later also get the
// fixture objects instead of the real registry data.
vi.mock('../../shared/object-registry-data', () => import('../../shared/object-registry-fixtures'));

const SERVER = 'https://jeu.test';
const prepared = {
  table: 'atelier-tables-01',
  cardBack: 'atelier-cards-25',
  furniture: 'atelier-seats-06',
  seatStyles: { 'seat-1': 'atelier-seats-06' },
  decorations: ['plant'],
  decorModels: { plant: 'atelier-horizons-03' },
  modelSettings: { 'atelier-tables-01': { exposure: 0.7 } },
  decorLayout: {
    version: 1,
    items: { 'decor-plant': { modelId: 'atelier-horizons-03', u: 0.5, v: 0, rotation: 0 } },
  },
};

/**
 * Stands for a fresh page load. Resetting the modules empties what rights.ts remembers between
 * calls, and the imports must come after the reset so that they share one new state.
 */
async function openPage() {
  vi.resetModules();
  const { state } = await import('./state');
  const client = await import('../library/library');
  const rights = await import('./rights');
  const { change } = await import('./persist');
  const { currentSession, serverUrl } = await import('./server');
  // The defaults lie beneath the prepared choices. The clone keeps changes to the state from
  // reaching the shared fixture.
  Object.assign(state, {
    server: SERVER,
    auths: { [SERVER]: { id: 'me', token: 'one' } },
    entitlements: [],
    salon: { ...normalizeSalon({}), ...structuredClone(prepared) },
  });
  Object.assign(state.page, { route: 'home' });
  client.initializeObjectLibrary({ state, session: async () => currentSession(), serverUrl, change });
  return { ...client, ...rights, state: state as SavedState };
}

const publish = (items: ItemPublication[]) =>
  vi.stubGlobal('fetch', async () =>
    Response.json({ schemaVersion: 1, version: 'b'.repeat(64), items, resources: [] }),
  );

beforeEach(() => {
  vi.stubGlobal('caches', memoryCaches());
  vi.stubGlobal('localStorage', fullStorage);
  document.body.innerHTML = '<div id="toast-root"></div>';
});
// Also takes back the fetch that publish puts in place inside a test.
afterEach(() => vi.unstubAllGlobals());

test('a device without room for the library keeps the prepared objects of the salon', async () => {
  publish(OBJECT_MODELS.map(({ id }) => ({ id })));
  const page = await openPage();
  // Asked before the server has confirmed anything, when the prepared models must be given the
  // benefit of the doubt. The second check asks the same after confirmation.
  expect(page.ownSalon()).toMatchObject(prepared);
  await page.libraryReady();
  expect(page.ownSalon()).toMatchObject(prepared);
});

test('once the server has spoken, what it withdrew gives way', async () => {
  publish([{ id: 'table-signature-casino' }, { id: 'atelier-cards-25' }]);
  const page = await openPage();
  await page.libraryReady();
  // Only the view that ownSalon works out loses the withdrawn models. The stored choice keeps
  // them, so they return if the server publishes them again.
  expect(page.state.salon, 'it may come back').toMatchObject(prepared);
  expect(page.ownSalon()).toMatchObject({
    table: 'table-signature-casino',
    cardBack: 'atelier-cards-25',
    furniture: 'none',
    seatStyles: {},
    decorModels: {},
  });
});

test('rights follow the server, the account and its overrides', async () => {
  const page = await openPage();
  const items = [
    { id: 'table-royal', availability: 'premium' as const, productId: 'korvane.table.royal' },
    { id: 'object-lamp', availability: 'premium' as const, productId: 'korvane.object.lamp' },
  ];
  // The publication counts only while its server and user match the current session. The one
  // entitlement then opens the table and not the lamp.
  page.state.catalogPublication = { server: SERVER, userId: 'me', items };
  page.state.entitlements = ['korvane.table.royal'];
  const usable = () => ['table-royal', 'object-lamp'].map((id) => page.canUseCosmetic(id));
  expect(usable()).toEqual([true, false]);
  // The same array must come back, not an equal one: ownSalon compares it by identity to decide
  // whether to work the salon out again.
  expect(page.cosmeticRights()).toBe(page.cosmeticRights());

  const grant = { inventoryOverrides: [{ objectId: 'object-lamp', state: 'granted' }], inventoryRevision: 5 };
  expect(page.applyInventoryState(grant)).toBe(true);
  expect(usable()).toEqual([true, true]);
  // Revision 3 is older than the held 5, so the answer is refused and the grant for the lamp
  // stays.
  expect(page.applyInventoryState({ inventoryOverrides: [], inventoryRevision: 3 })).toBe(false);
  expect(usable()).toEqual([true, true]);

  page.state.entitlements = [];
  page.state.auths = { [SERVER]: { id: 'other', token: 'two' } };
  // The publication still names 'me', so it says nothing about the new account and restricts
  // neither object. Once one for 'other' arrives, both close: there is no entitlement, and the
  // grant belonged to 'me'.
  expect(usable()).toEqual([true, true]);
  page.state.catalogPublication = { server: SERVER, userId: 'other', items };
  expect(usable()).toEqual([false, false]);
});
