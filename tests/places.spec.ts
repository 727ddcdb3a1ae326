/*
 * Checks that a player with a running game can look at other rooms from a second device without
 * losing the seat by accident. The laptop keeps the game open, while the phone tries one way into
 * another room after the other and declines the question each time. Only at the end is the
 * question answered with yes, and then the laptop has to learn of it. Hosts and guests act by
 * direct requests, so the phone and the laptop are the only pages.
 */
import type { Page } from '@playwright/test';
import { type Person, test } from './company';
import { expect } from './game-server';
import { isTold } from './messages';
import { accessibilityFaults, layoutFaults } from './page-faults';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
const faults = async (page: Page) => [...(await layoutFaults(page)), ...(await accessibilityFaults(page))];

/** A room of this player's, who waits in it. */
async function open(host: Person, name: string, admissionMode = 'private'): Promise<string> {
  const { code } = (await host.post('/v1/rooms', { name, admissionMode })).data;
  await host.listen(code);
  return code;
}

test('a game that runs on one device is found again on another, and given up by no way unasked', async ({
  company,
}) => {
  // Triples the time limit, as one test goes through all these ways in a row.
  test.slow();
  // Promise.all keeps the order of the names, whoever is ready first.
  const [awa, leo, zoe, max] = await Promise.all(
    ['Awa', 'Léo', 'Zoé', 'Max'].map((name) => company.member(name)),
  );
  const code = await open(awa!, 'Chez Awa');
  await awa!.say(code, { type: 'addBot' });
  await awa!.say(code, { type: 'start' });

  const laptop = await awa!.open('home');
  await press(laptop, 'Y revenir');
  await expect(laptop.locator('.hand-card')).toHaveCount(4);
  await laptop.reload();
  await expect(laptop.locator('.hand-card')).toHaveCount(4);

  const phone = await awa!.open('online');
  await expect(phone.getByText('Votre table vous attend')).toBeVisible();
  expect(await faults(phone)).toEqual([]);
  const question = phone.getByRole('dialog', { name: 'Quitter l’autre salon ?' });
  // Waits for the question before declining it, so a way that led out of the game unasked would
  // fail here.
  const keepPlace = async () => {
    await expect(question).toBeVisible();
    await press(phone, 'Garder ma place');
  };

  await press(phone, 'Rechercher une partie');
  await expect(question).toBeVisible();
  expect(await faults(phone)).toEqual([]);
  await keepPlace();

  await open(leo!, 'Ouvert à tous', 'public');
  const asked = await open(zoe!, 'Sur demande', 'request');
  const privateCode = await open(max!, 'Chez Max');
  await press(phone, 'Annuaire');
  await press(phone, 'Rejoindre · Ouvert à tous');
  await keepPlace();
  await press(phone, 'Demander une place · Sur demande');
  await expect(phone.getByText('En attente de l’hôte')).toBeVisible();
  const { admission } = (await zoe!.get(`/v1/rooms/${asked}/presence`)).data;
  // Even a place that the host has granted must not be taken without the question.
  await zoe!.post(`/v1/room-admissions/${admission!.requests[0]!.id}/respond`, { action: 'accept' });
  await press(phone, 'Rejoindre');
  await keepPlace();
  await press(phone, 'Annuler');

  await press(phone, 'Créer ou rejoindre');
  await press(phone, 'Créer mon salon');
  await keepPlace();
  await phone.getByLabel('Code du salon').fill(privateCode);
  await press(phone, 'Rejoindre le salon');
  await keepPlace();

  await phone.goto(`/?join=${privateCode}`);
  await press(phone, 'Voir l’invitation');
  await press(phone, 'Rejoindre ce salon');
  await keepPlace();
  await press(phone, 'Ignorer');

  await max!.post('/v1/friends', { action: 'request', targetId: awa!.id });
  await awa!.post('/v1/friends', { action: 'accept', targetId: max!.id });
  await max!.post('/v1/game-invitations', { targetId: awa!.id, roomCode: privateCode });
  await phone.goto('/#notifications');
  await press(phone, 'Rejoindre');
  await keepPlace();
  // After all the refusals the laptop still holds its four cards.
  await expect(laptop.locator('.hand-card')).toHaveCount(4);

  // Declining has not used up the invitation, so the same button serves for the real move.
  await press(phone, 'Rejoindre');
  await press(phone, 'Quitter l’autre salon');
  await expect(phone.getByRole('heading', { name: 'Chez Max' })).toBeVisible();
  await isTold(laptop, 'Vous avez quitté ce salon.');
});
