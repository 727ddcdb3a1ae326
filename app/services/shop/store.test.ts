// @vitest-environment happy-dom

import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { EXTRA_DECK } from '../../../shared/catalog';
import { playAndroidShell } from '../../../tests/android-shell';
import { found } from '../../core/fixtures';

// Must run before the modules below are loaded, hence their dynamic imports: static ones would be
// evaluated before this call.
playAndroidShell({ members: { serverUrl: 'https://maison.example' } });
await import('../../core/boot');
const { installHub } = await import('../../core/hub');
const { prices } = await import('./prices');
const { session } = await import('../../core/session');
const { state } = await import('../../core/state');
const { buyDeckDialog, confirmPurchases, purchase } = await import('./store');

const shell = window.androidShell!;
let payments: boolean;
let verified: unknown[];
/**
 * A hook that runs while the server is answering a verification, for tests that change something
 * in mid-request.
 */
let whileVerifying: () => void;
const dialogs: string[] = [];

// The modules and their state are shared by the tests, so the deck count, the page, the hub and
// the server's behaviour are set anew each time.
beforeEach(() => {
  payments = true;
  verified = [];
  whileVerifying = () => {};
  found.ownedDecks = 1;
  document.body.innerHTML = '<div id="toast-root"></div>';
  // Dialogs are kept as text for the tests to inspect; nothing is drawn.
  installHub({ render() {}, closeModal() {}, modal: (_, body) => void dialogs.push(String(body)) });
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const path = new URL(address).pathname;
    if (path === '/health') return Response.json({ service: 'Korvane', paymentsConfigured: payments });
    if (path === '/v1/session') return Response.json({ id: 'awa', token: 't', recoveryToken: 'session.r' });
    if (path === '/v1/me') return Response.json({ id: 'awa', name: state.profile.name, deckCount: 1 });
    if (path === '/v1/purchases/verify') {
      // A receipt containing this word is refused and not recorded in verified, which therefore
      // lists accepted receipts only.
      if (String(body).includes('refusé')) return Response.json({ error: 'Reçu refusé.' }, { status: 409 });
      verified.push(JSON.parse(String(body)));
      whileVerifying();
      return Response.json({ deckCount: 2 });
    }
    // A path the tests don't foresee fails like an unknown address.
    return Response.json({ error: 'inconnu' }, { status: 404 });
  });
});

it('buys a pack: price, payment, check by the server, one more pack', async () => {
  shell.answers.products = { products: [{ id: EXTRA_DECK, price: '500 FCFA' }] };
  const bought = { state: 'purchased', products: [EXTRA_DECK], purchaseToken: 'reçu' };
  // The same purchase comes twice, first pending and then paid. Only the paid one may reach the
  // server, so a single verification is expected.
  shell.answers.purchase = { purchases: [{ ...bought, state: 'pending' }, bought] };
  await purchase(EXTRA_DECK);
  expect(verified).toEqual([{ productId: EXTRA_DECK, purchaseToken: 'reçu' }]);
  // The server's answer names no entitlements, which must become an empty list and not undefined.
  expect(state).toMatchObject({ ownedDecks: 2, entitlements: [] });
  // The narrow no-break space is written as an escape because it can't be told from an ordinary
  // space by eye.
  expect(document.body.textContent).toBe('Votre paquet de 54 cartes est disponible\u202f!');
  buyDeckDialog();
  expect(dialogs.pop()).toContain('Acheter · 500 FCFA');
});

it('tells the price of a pack before anybody buys it', async () => {
  shell.answers.products = { products: [{ id: EXTRA_DECK, price: '500 FCFA' }] };
  // An earlier test may have left the price in this shared map, and the dialog would then have
  // nothing to fetch.
  prices.clear();
  // This hub puts the dialog into the page, because the late price is written into an element
  // found in the document.
  installHub({ modal: (_, body) => void (document.body.innerHTML = String(body)) });
  await session();
  buyDeckDialog();
  // buyDeckDialog returns without waiting for the price, so the label changes some time
  // afterwards.
  await vi.waitFor(() => expect(document.querySelector('.btn')!.textContent).toBe('Acheter · 500 FCFA'));
});

it('unlocks nothing for a payment that is still waiting', async () => {
  expect(await confirmPurchases([{ state: 'pending', products: [EXTRA_DECK], purchaseToken: 'x' }])).toBe(0);
  expect(verified).toEqual([]);
  expect(state.ownedDecks).toBe(1);
});

it('takes what comes after a refused receipt, keeps it, and still tells of the refusal', async () => {
  const receipts = ['refusé', 'bon'].map((purchaseToken) => ({
    ...{ state: 'purchased', products: [EXTRA_DECK], purchaseToken },
  }));
  // The first receipt fails and the second is accepted, yet the promise still rejects with the
  // first refusal.
  await expect(confirmPurchases(receipts)).rejects.toThrow('Reçu refusé.');
  expect(state.ownedDecks).toBe(2);
  // The accepted pack must also be in storage, although the call as a whole was rejected.
  expect(JSON.parse(localStorage.getItem('korvane.v1')!).ownedDecks).toBe(2);
});

it('gives nothing to whoever plays by the time the server answers', async () => {
  const { auths } = state;
  // Gives the original sign-in back to the tests that follow, even if this one fails.
  onTestFinished(() => void Object.assign(state, { auths }));
  whileVerifying = () => {
    // Another player signs in just before the answer arrives, so the owner remembered at the start
    // no longer matches.
    found.auths = { [state.server]: { id: 'bea', token: 'u' } };
  };
  const receipts = ['un', 'deux'].map((purchaseToken) => ({
    ...{ state: 'purchased', products: [EXTRA_DECK], purchaseToken },
  }));
  expect(await confirmPurchases(receipts)).toBe(0);
  // Of two receipts only the first was sent: the change of player ends the loop at once, and the
  // deck count stays at 1.
  expect([verified.length, state.ownedDecks]).toEqual([1, 1]);
});

it('says so when the server takes no payments', async () => {
  payments = false;
  await expect(purchase(EXTRA_DECK)).rejects.toThrow('n’est pas encore activée');
  buyDeckDialog();
  // The s flag lets the dot cross line breaks, since the disabled attribute and the label may
  // stand on different lines.
  expect(dialogs.pop()).toMatch(/disabled.*Paquets supplémentaires indisponibles/s);
});

it('tries on what isn’t owned yet, and puts the rest into the salon at once', async () => {
  const { previewItem } = await import('./preview-item');
  const { normalizeSalon } = await import('../../../shared/salon');
  found.salon = normalizeSalon({ objects: [] });
  const premium = { id: 'mascot-royal', availability: 'premium', productId: 'korvane.mascot.royal' } as const;
  // The publication marks the mascot as premium for this player on this server, which makes it the
  // item that isn't owned.
  found.catalogPublication = { server: state.server, userId: 'awa', items: [premium] };
  previewItem('mascot-royal');
  // The salon keeps its old mascot while the preview wears the new one.
  expect([state.salon.mascot, state.studio.preview?.mascot]).toEqual(['mascot-classic', 'mascot-royal']);
  expect(dialogs.pop()).toContain('data-product="korvane.mascot.royal"');
  previewItem('object-plant');
  // An owned object goes straight into the salon and ends the preview left by the mascot.
  expect([state.salon.objects, state.studio.preview]).toEqual([['object-plant'], undefined]);
  // The same call again takes the plant out.
  previewItem('object-plant');
  expect(state.salon.objects).toEqual([]);
});
