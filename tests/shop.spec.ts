/*
 * Walks through the shop as a player would, in a browser against a running game server. The tests
 * put the saved state in place before the first goto, with signIn adding a registered account
 * where one is needed. From there buttons are found by role and French label, and outcomes are
 * read from the page or from localStorage. Two tests need their own payment answers, so they open
 * a server on a temporary directory and must stop it at their end.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Locator, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { moodyProvider } from '../server/shop/moody-provider';
import { EXTRA_DECK } from '../shared/catalog';
import type { Session } from '../shared/protocol/session';
import { installAndroidShell } from './android-shell';
import { asReturningPlayer, expect, openServer, test } from './game-server';
import { withoutGraphics } from './no-graphics';
import { accessibilityFaults, faultsInEveryWindow, layoutFaults } from './page-faults';

/** The page of somebody who has an account and is signed in. */
async function signIn(page: Page, url: string, saved: Partial<SavedState> = {}): Promise<void> {
  const post = async (path: string, body: object, token = '') => {
    const headers = { Authorization: `Bearer ${token}` };
    const reply = await fetch(url + path, { method: 'POST', headers, body: JSON.stringify(body) });
    expect(reply.status, path).toBe(200);
    return (await reply.json()) as Session;
  };
  const { token } = await post('v1/session', {});
  const password = 'la-reine-de-pique';
  const input = { name: 'Awa', email: 'awa@example.com', password, confirmation: password, consent: true };
  const session = await post('v1/account/register', input, token);
  // The sessions are keyed by origin, so a path or slash after the host does not matter. The
  // caller's fields are spread last: a saved value with its own auths would replace the signed-in
  // account, not add to it.
  await asReturningPlayer(page, {
    auths: { [new URL(url).origin]: { ...session, account: true } },
    ...saved,
  });
}

const price = (page: Page, name: string) => page.getByRole('button', { name: `Acheter ${name}` });
const view = (page: Page, name: string) =>
  page.getByRole('group', { name: 'Parcourir la boutique' }).getByRole('button', { name });

test('a guest who wants to buy is shown the way to an account', async ({ page }) => {
  await asReturningPlayer(page);
  await page.goto('/#shop');
  await price(page, 'Bulle Orbitale').click();
  await expect(page).toHaveURL(/#account$/);
  await expect(page.getByText('Connectez-vous pour conserver vos achats.')).toBeVisible();
});

test('an object is bought, paid for, put into the salon and still there after a reload', async ({
  page,
  game,
}) => {
  await signIn(page, game.url);
  await withoutGraphics(page);
  await page.goto('/#shop');
  await price(page, 'Bulle Orbitale').click();
  // The pattern allows one white space of any kind in the number, because French formatting puts a
  // narrow no-break space there, which a plain blank would not match.
  await expect(page.getByRole('dialog')).toContainText(/Total\s*6\s?500 FCFA/);
  await page.getByRole('button', { name: 'Payer avec Orange Money' }).click();
  // The first thought is to give up; the price is still there, and so is the trace of the attempt.
  await page.getByRole('button', { name: 'Annuler' }).click();
  await price(page, 'Bulle Orbitale').click();
  await page.getByRole('button', { name: 'Payer avec Orange Money' }).click();
  await page.getByRole('button', { name: 'Payer', exact: true }).click();
  await page.getByRole('link', { name: 'Revenir au jeu' }).click();

  await expect(page.getByRole('heading', { name: 'La boutique' })).toBeVisible();
  await expect(price(page, 'Table de Cercle Monte-Carlo')).toBeVisible();
  await expect(price(page, 'Bulle Orbitale')).toBeHidden();
  await view(page, 'Mes commandes').click();
  // A list of patterns fixes both number and order: exactly two orders, the paid one above the
  // earlier attempt that was given up.
  await expect(page.getByRole('listitem')).toHaveText([/Paiement confirmé/, /Paiement non abouti/]);

  // A failing request never makes a paid order disappear.
  await page.route('**/v1/commerce/orders', (route) => route.fulfill({ status: 500, json: {} }));
  await page.reload();
  await view(page, 'Mes commandes').click();
  // Waiting for the retry button comes first, since toBeHidden also passes while the list is still
  // loading. After it, the absent text proves that a failed request is not shown as an empty list.
  await expect(page.getByRole('button', { name: 'Réessayer' })).toBeVisible();
  await expect(page.getByText('Aucune commande')).toBeHidden();
  await page.unroute('**/v1/commerce/orders');
  await page.getByRole('button', { name: 'Réessayer' }).click();
  await page.getByRole('button', { name: 'Équiper les objets' }).click();
  await expect(page.getByText('Les objets du pack sont équipés.')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Mon univers' })).toBeVisible();

  await page.goto('/#shop');
  // The goto above changes at most the hash and leaves the document running, so it takes the
  // reload to make the page start anew.
  await page.reload();
  const owned = page.getByRole('article').filter({ hasText: 'Bulle Orbitale' });
  await expect(owned.getByText('Équipé')).toBeVisible();

  await view(page, 'Packs').click();
  await page.getByRole('button', { name: 'Voir dans mon salon' }).first().click();
  await expect(page.getByRole('heading', { name: 'Mon univers' })).toBeVisible();
  await page.getByRole('button', { name: 'Personnaliser' }).click();
  await page.getByRole('button', { name: 'Annuler' }).click();
  await page.getByRole('button', { name: 'Ouvrir la boutique' }).click();
  await page.getByRole('button', { name: 'Obtenir et équiper' }).click();
  await expect(page.getByText('Les objets du pack sont équipés.')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Mon univers' })).toBeVisible();

  // It belongs to the account, and whoever signs out has it no longer, however often the page has met this library.
  const seats = () => page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!).salon.furniture);
  expect(await seats()).toBe('atelier-seats-06');
  await page.goto('/#account');
  await page.getByRole('button', { name: 'Se déconnecter', exact: true }).click();
  await page.getByRole('heading', { name: 'Retrouvez votre compte' }).waitFor();
  await page.goto('/#salon');
  await expect.poll(seats).toBe('none');
});

test('an order shows at its object and its pack until the payment is settled, which takes no notice', async ({
  page,
}) => {
  const data = await mkdtemp(join(tmpdir(), 'korvane-test-'));
  const bank = moodyProvider();
  const server = await openServer(data, { payments: bank.provider });
  await withoutGraphics(page);
  await page.route('https://pay.example/**', (route) => route.fulfill({ body: 'Orange Money' }));
  await signIn(page, server.url);
  // Leaves for the payment page and comes back without paying. The exact match tells the stubbed
  // page from the shop, whose button reads 'Payer avec Orange Money'; without that wait the
  // address could still be the shop's. The path of the payment address, less its slash, serves as
  // the order id.
  const order = async (button: Locator) => {
    await button.click();
    await page.getByRole('button', { name: 'Payer avec Orange Money' }).click();
    await expect(page.getByText('Orange Money', { exact: true })).toBeVisible();
    const id = new URL(page.url()).pathname.slice(1);
    await page.goto(`${server.url}#shop`);
    return id;
  };
  await page.goto(`${server.url}#shop`);
  const chair = page.getByRole('article').filter({ hasText: 'Bulle Orbitale' });
  const paid = await order(price(page, 'Bulle Orbitale'));
  const wrong = await order(price(page, 'Table de Cercle Monte-Carlo'));
  await expect(chair).toContainText(`En attente · commande ${paid.slice(0, 8).toUpperCase()}`);
  await looksRight('objects');
  // The money comes in the moment in which the player asks: the server has not found it by itself yet.
  await page.route('**/v1/commerce/orders/*', (route) => {
    const id = new URL(route.request().url()).pathname.split('/').at(-1)!;
    bank.pay(id, id === wrong ? 10 : undefined);
    return route.continue();
  });
  await chair.getByRole('button', { name: 'Vérifier le paiement' }).click();
  await expect(chair.getByText('Acquis')).toBeVisible();
  await expect(chair.getByText('En attente')).toBeHidden();

  await view(page, 'Packs').click();
  const pack = page.getByRole('article').filter({ hasText: 'Le voyage de la Ligne Bleue' });
  await order(pack.getByRole('button', { name: 'Compléter ce pack' }));
  await view(page, 'Packs').click();
  await expect(pack).toContainText('En attente');
  await looksRight('packs');
  await view(page, 'Mes commandes').click();
  await page.getByRole('button', { name: 'Vérifier le paiement : Table de Cercle Monte-Carlo' }).click();
  const doubtful = page.getByRole('listitem').filter({ hasText: 'Vérification nécessaire' });
  await expect(doubtful).toContainText(`Commande ${wrong.slice(0, 8).toUpperCase()}`);
  await looksRight('orders');
  await server.stop();
  await rm(data, { recursive: true });

  // Checks the layout on a narrow and a wide screen, with name and width in the message, for
  // instance 'packs 360'. Afterwards the window stays 1440 wide, which is what the accessibility
  // check and the following steps see.
  async function looksRight(name: string) {
    for (const width of [360, 1440]) {
      await page.setViewportSize({ width, height: 900 });
      expect(await layoutFaults(page), `${name} ${width}`).toEqual([]);
    }
    // The window with all its objects is looked through below.
    if (name !== 'objects') expect(await accessibilityFaults(page)).toEqual([]);
  }
});

test('the window can be searched, fits every screen, and shows what a server writes as text', async ({
  page,
  game,
}) => {
  // If this were inserted as HTML, the image would fail to load and set the title to 1. The end of
  // the test looks at both sides: a heading that reads like the markup, tags included, and a title
  // that is not 1.
  const markup = '<img src=x onerror="document.title=1"><b>Pack</b>';
  const objects = ['atelier-seats-06'];
  game.publish('shop-packs', [{ id: 'ruse', name: markup, description: markup, objects, price: 10 }]);
  await asReturningPlayer(page);
  await page.goto('/#shop');
  await expect(price(page, 'Bulle Orbitale')).toBeVisible();
  expect(await accessibilityFaults(page)).toEqual([]);
  // The normal size comes last, so its style overrides the doubled one and the search below runs
  // at the usual size. The soft expectation lets the second size be checked even if the first has
  // faults.
  for (const letters of ['200%', '100%']) {
    await page.addStyleTag({ content: `html { font-size: ${letters} }` });
    await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-refresh')));
    expect.soft(await faultsInEveryWindow(page), `letters of ${letters}`).toEqual([]);
  }

  const search = page.getByRole('searchbox', { name: 'Rechercher dans la boutique' });
  // Typing key by key lets the page redraw between letters; a field rebuilt on the way would lose
  // the focus, which filling it at once might not reveal.
  await search.pressSequentially("l'or cramoisi");
  await expect(search).toBeFocused();
  await expect(page.getByRole('article')).toHaveText([/Grande Console Royale/]);
  await page.getByRole('button', { name: 'Effacer la recherche' }).click();
  const seats = page.getByRole('button', { name: /^\d+ Sièges$/ });
  // The button carries its own count, so '24 Sièges' gives 24, and the status must report the same
  // number after the click. No fixed total has to follow the catalogue.
  const count = Number.parseInt(await seats.innerText(), 10);
  expect(count).toBeGreaterThan(20);
  await seats.click();
  await expect(page.getByRole('status').filter({ hasText: 'objets' })).toHaveText(`${count} objets`);

  await view(page, 'Packs').click();
  await expect(page.getByRole('heading', { name: markup })).toBeVisible();
  await expect(page).not.toHaveTitle('1');
});

test('a second pack of cards is bought in the Android application and played with', async ({ page }) => {
  const data = await mkdtemp(join(tmpdir(), 'korvane-test-'));
  const server = await openServer(data, { isPaid: async (_, receipt) => receipt === 'receipt' });
  const pack = { state: 'purchased', products: [EXTRA_DECK], purchaseToken: 'receipt' };
  await installAndroidShell(page, {
    members: { serverUrl: new URL(server.url).origin },
    answers: {
      products: { products: [{ id: EXTRA_DECK, price: '500 FCFA' }] },
      purchase: { purchases: [pack] },
    },
  });
  // The saved setup asks for two decks before the second one is bought, which keeps the start
  // button disabled.
  await asReturningPlayer(page, { setup: { players: 4, difficulty: 'easy', decks: 2, botProfiles: [] } });
  await page.goto(`${server.url}#setup`);
  await expect(page.getByRole('button', { name: 'Lancer la partie' })).toBeDisabled();
  await page.getByRole('button', { name: 'Ajouter un paquet' }).click();
  const offer = page.getByRole('dialog', { name: 'Une banque plus généreuse' });
  await expect(offer).toContainText('1 paquet(s)');
  await offer.getByRole('button', { name: /Vérifier la disponibilité|Acheter/ }).click();
  await expect(page.getByText('Votre paquet de 54 cartes est disponible !')).toBeVisible();
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  // Waits until a saved offline game has cards, because both a missing game and a count of zero
  // are falsy. Draw pile, discard and hands are added up, so cards already dealt or played still
  // count: two packs of 54 give 108.
  const game = await page.waitForFunction(() => {
    const { offline } = JSON.parse(localStorage.getItem('korvane.v1')!);
    return (
      offline &&
      offline.drawPile.length +
        offline.discard.length +
        offline.players.flatMap((p: { hand: unknown[] }) => p.hand).length
    );
  });
  expect(await game.jsonValue()).toBe(108);
  await server.stop();
  await rm(data, { recursive: true });
});
