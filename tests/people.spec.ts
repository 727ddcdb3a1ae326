/*
 * Follows people through friendships, invitations, sessions, support and sanctions, with real
 * pages against a running game server. Most players are made through the company fixture and act
 * in two ways: by direct requests for whatever only prepares the scene, and through a browser page
 * for what is being tested. Where two people are involved, the action of one is checked on the
 * page of the other. The checks wait for visible text or roles, so the order of the steps carries
 * the meaning.
 */
import type { Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import type { Session } from '../shared/protocol/session';
import { PASSWORD, test } from './company';
import { expect } from './game-server';
import { isTold } from './messages';
import { withoutGraphics } from './no-graphics';
import { accessibilityFaults, layoutFaults } from './page-faults';

/**
 * With a text the whole accessible name must match, so "Notifications" doesn't hit "Notifications,
 * 1 non lues". A pattern is matched as it is, whatever exact says.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

/** What the page has saved of somebody who is in a room: it goes back there by itself. */
const inRoom = ({ url }: { url: string }, code: string): Partial<SavedState> => {
  // The address of the server is saved without its final slash, both as the chosen server and in
  // the session.
  const server = url.replace(/\/$/, '');
  return { server, activeSession: { mode: 'online', code, server, lobby: true } };
};

/**
 * Both lists are joined, so comparing with an empty one checks layout and accessibility at once
 * and prints the faults if there are any.
 */
const faults = async (page: Page) => [...(await layoutFaults(page)), ...(await accessibilityFaults(page))];

test('two players at a table become friends, and one visits the salon of the other', async ({
  company,
  game,
}) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  const { code } = (await awa.post('/v1/rooms', {})).data;
  // Léo takes his seat by request alone; his page opens only later, for the answer.
  await leo.post(`/v1/rooms/${code}/join`);
  await leo.listen(code);
  const table = await awa.open('online', inRoom(game, code));
  await press(table, 'Lancer la partie');
  await table.locator('.table-player-name', { hasText: 'Léo' }).click();
  await press(table, 'Ajouter ce joueur à mes amis');
  await isTold(table, 'Demande d’amitié envoyée.');

  const page = await leo.open('home');
  await press(page, 'Notifications, 1 non lues');
  expect(await faults(page)).toEqual([]);
  await press(page, 'Accepter');
  await isTold(page, 'Vous êtes maintenant amis.');
  await press(page, 'Mes amis');
  await withoutGraphics(page);
  await press(page, 'Visiter Awa');
  await expect(page.getByRole('heading', { name: 'Le salon de Awa' })).toBeVisible();
  await press(page, 'Revenir à la page précédente');
  await expect(page.getByRole('heading', { name: 'Mes amis', level: 1 })).toBeVisible();
  // Nobody has touched Awa's page since her request: the button has to change because of what Léo
  // accepted on his.
  await expect(table.getByRole('button', { name: 'Déjà dans vos amis' })).toBeDisabled();

  // The first round answers the question with no, and the button must still be there for the
  // second one, which ends the friendship.
  await press(page, 'Retirer Awa de mes amis');
  await press(page, 'Rester amis');
  await press(page, 'Retirer Awa de mes amis');
  await press(page, 'Retirer de mes amis');
  await expect(page.getByText('Votre première amitié commence par un code.')).toBeVisible();
});

test('a friend request that has been answered is no news any more', async ({ company }) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  await awa.post('/v1/friends', { action: 'request', targetId: leo.id });
  const page = await leo.open('friends');
  // The page also looks for news by itself from time to time.
  await page.addInitScript('globalThis.setInterval = () => 0');
  // An init script applies only to documents that are loaded after it, hence the reload. From here
  // on the count can't be put right by a repeated timer.
  await page.reload();
  await expect(page.getByRole('button', { name: 'Notifications, 1 non lues' })).toBeVisible();
  await press(page, 'Accepter Awa');
  await expect(page.getByRole('button', { name: 'Notifications', exact: true })).toBeVisible();
  // The answered request takes its button away, so the focus has to land on the heading.
  await expect(page.getByRole('heading', { name: 'Mes amis', level: 1 })).toBeFocused();
});

test('a player who was found is invited, and vanishes with a block', async ({ company, game }) => {
  const [awa, leo] = [await company.member('Awa'), await company.member('Léopold')];
  // The two are no friends yet when the invitation goes out, so Léopold lets everyone invite him.
  const privacy = { invites: 'everyone' };
  await leo.post('/v1/profile', { avatar: 'toon-2', bio: 'Perd avec le sourire.', privacy });
  const { code } = (await awa.post('/v1/rooms', { name: 'Les couche-tard' })).data;
  const page = await awa.open('online', inRoom(game, code));
  await expect(page.getByText(code)).toBeVisible();
  await page.goto('/#friends');
  const search = (where: Page) => where.getByRole('searchbox', { name: 'Pseudo ou code ami' });
  // Written without accent or capital and with a space at the end, this must still find Léopold.
  await search(page).fill('leop ');
  await expect(page.getByRole('button', { name: /Léopold/ })).toBeVisible();
  // Has the page drawn anew in the middle of typing. The final space would be the first thing to
  // get lost if the field were filled from a trimmed value.
  await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-refresh')));
  await expect(search(page), 'the next word may follow').toHaveValue('leop ');
  await press(page, /Léopold/);
  const sheet = page.getByRole('dialog', { name: 'Léopold' });
  await expect(sheet.getByText('Perd avec le sourire.')).toBeVisible();
  expect(await faults(page)).toEqual([]);
  await press(page, 'Inviter à ma partie');
  await isTold(page, 'Invitation envoyée.');
  await press(page, 'Ajouter comme ami');
  await expect(sheet.getByText('Demande envoyée')).toBeVisible();
  await expect(sheet, 'the button is gone, and the focus stays in the dialog').toBeFocused();

  // Opened only after both the invitation and the request were sent, this page has to show the two
  // together.
  const other = await leo.open('friends');
  await expect(other.getByText('Vous invite dans Les couche-tard')).toBeVisible();
  await expect(other.getByRole('button', { name: 'Accepter Awa' })).toBeVisible();
  expect(await faults(other)).toEqual([]);

  await sheet.getByText('Protection et signalement').click();
  await press(page, 'Bloquer ce joueur');
  await isTold(page, 'Ce joueur est bloqué.');
  await expect(sheet).toBeHidden();
  // The block also clears the invitation from the page of the one who blocks.
  await expect(page.getByRole('heading', { name: 'Invitations de partie' })).toBeHidden();

  // This page was drawn before the block and still offers the invitation. Pressing it must give a
  // sentence and remove the entry.
  await press(other, 'Rejoindre');
  await isTold(other, 'Cette invitation n’est plus disponible.');
  await expect(other.getByRole('heading', { name: 'Invitations de partie' })).toBeHidden();
  // The friend request is checked after a refresh that the player asks for; it is gone from the
  // list as well.
  await press(other, 'Actualiser mes amis');
  await expect(other.getByText('Aucune demande en attente.')).toBeVisible();
  // The block works in both directions: the one who was blocked can't find Awa by her name either.
  await search(other).fill('awa');
  await expect(other.getByText('Aucun joueur trouvé.')).toBeVisible();
});

test('an accepted invitation leads into the room', async ({ company }) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  await awa.post('/v1/friends', { action: 'request', targetId: leo.id });
  // The friendship is settled by requests, since only the way from the invitation into the room is
  // of interest here.
  await leo.post('/v1/friends', { action: 'accept', targetId: awa.id });
  const { code } = (await awa.post('/v1/rooms', { name: 'Les couche-tard' })).data;
  await awa.post('/v1/game-invitations', { targetId: leo.id, roomCode: code });
  const page = await leo.open('notifications');
  await press(page, 'Rejoindre');
  await expect(page.getByText(code)).toBeVisible();
});

test('whoever follows an invitation during a game reads so, and comes in once it is over', async ({
  company,
}) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  const { code } = (await awa.post('/v1/rooms', {})).data;
  await awa.listen(code);
  // The bot gives Awa company, so a game is already running when Léo follows the link.
  await awa.say(code, { type: 'addBot' });
  await awa.say(code, { type: 'start' });
  const page = await leo.open('home');
  await page.goto(`/?join=${code}`);
  await press(page, 'Voir l’invitation');
  await press(page, 'Rejoindre ce salon');
  const dialog = page.getByRole('dialog', { name: 'Rejoindre vos amis' });
  await expect(dialog).toContainText('Une partie est en cours.');
  expect(await faults(page)).toEqual([]);
  await awa.say(code, { type: 'leaveTable' });
  await awa.say(code, { type: 'leaveTable' });
  // Léo presses nothing after Awa has left: the open dialog must bring him in by itself.
  await expect(page.getByText('Joueurs à la table')).toBeVisible();
});

test('a device that was disconnected from another one shows the account screen', async ({ company }) => {
  const awa = await company.member('Awa');
  const identity = { identifier: awa.email, password: PASSWORD };
  // A second login gives the same account another session. The phone runs on this one, and the
  // desk on the one that came with the member.
  const { data: session } = await awa.post<Session>('/v1/account/login', identity);
  const phone = await awa.open('home', {}, session);
  const desk = await awa.open('devices');
  // check() fails on more than one match, so this also shows that exactly one session can be
  // chosen.
  await desk.getByRole('checkbox', { disabled: false }).check();
  await press(desk, 'Déconnecter la sélection (1)');
  expect(await faults(desk)).toEqual([]);
  await press(desk, 'Confirmer la déconnexion');
  await isTold(desk, 'Les sessions sélectionnées sont déconnectées.');
  await expect(desk.getByRole('checkbox')).toHaveCount(1);
  // Stands for the phone being looked at again, which makes the page find out that its session has
  // ended.
  await phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await isTold(phone, 'Cette session a été déconnectée ou a expiré.');
  await expect(phone).toHaveURL(/#account$/);
});

test('a diagnostic that the player has seen goes with a request for help', async ({ company }) => {
  const awa = await company.guest('Awa');
  const page = await awa.open('diagnostic');
  await press(page, 'Lancer le diagnostic');
  // \s also accepts a no-break space before the number.
  await expect(page.getByText(/^Disponible ·\s\d+ ms$/)).toBeVisible();
  expect(await faults(page)).toEqual([]);
  await press(page, 'Joindre à une demande d’aide');
  await page.getByText('Contacter l’équipe').click();
  // The switch must be on already, carried over from the diagnostic page, without a click in the
  // form.
  await expect(page.getByRole('switch', { name: /^Joindre un diagnostic/ })).toBeChecked();
  await page.getByLabel('Sujet de la demande').fill('Le micro se coupe');
  await page.getByLabel('Votre message').fill('Il se coupe à chaque manche.');
  await press(page, 'Envoyer à l’équipe');
  await isTold(page, 'Votre demande a été envoyée à l’équipe.');
  const { data } = await awa.get('/v1/support');
  // The answer is searched as text, so the place of the mark within it doesn't matter.
  expect(JSON.stringify(data)).toContain('[Diagnostic joint volontairement]');
});

test('a guest comes back after a long time with name and friends', async ({ company, game }) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  await awa.post('/v1/friends', { action: 'request', targetId: leo.id });
  await leo.post('/v1/friends', { action: 'accept', targetId: awa.id });
  // 100 days, or 8,640,000,000 milliseconds, go by before the page opens, so it starts with a
  // session of that age.
  game.pass(100 * 24 * 60 * 60_000);
  const page = await awa.open('friends');
  await expect(page.getByRole('button', { name: 'Visiter Léo' })).toBeVisible();
  // Checked only once the friend is on screen: before that, the sentence would be missing simply
  // because nothing had loaded.
  await expect(page.getByText('Cette session a été déconnectée')).toBeHidden();
});

test('whoever is silenced or sent away at the table reads why, and finds the seat again after a mistake', async ({
  company,
  game,
}) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  const { code } = (await awa.post('/v1/rooms', {})).data;
  await leo.post(`/v1/rooms/${code}/join`);
  await awa.listen(code);
  const page = await leo.open('online', inRoom(game, code));
  await expect(page.getByText('Joueurs à la table')).toBeVisible();
  await awa.say(code, { type: 'start' });
  await expect(page.locator('.hand-card')).toHaveCount(4);

  const sanction = { player: leo.id, reason: 'Menaces.' };
  // What the page asks because of the first sanction is answered only when it has heard of the second.
  const held: (() => void)[] = [];
  // Holds back a single inbox request; the later ones go through untouched.
  await page.route(
    '**/v1/inbox',
    async (route) => {
      // The server is asked at once, so this answer knows of the mute alone. Only its delivery
      // waits, until the function in held is called.
      const response = await route.fetch();
      await new Promise<void>((comes) => held.push(comes));
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  game.publish('sanctions', [{ ...sanction, kind: 'mute' }]);
  await isTold(page, 'Vos discussions sont suspendues. Motif : Menaces.');
  // The entry appears after the server has answered, so from here on the stale answer is certain
  // to be older than the ban.
  await expect.poll(() => held.length).toBe(1);

  game.publish('sanctions', [{ ...sanction, kind: 'ban' }]);
  const suspended = 'Votre compte est suspendu. Motif : Menaces.';
  await isTold(page, suspended);
  // Now the old answer arrives, after the news of the ban. The suspension must stay on screen and
  // not give way to the mute.
  held[0]!();
  await expect(page.getByRole('dialog', { name: 'Compte suspendu' })).toContainText(suspended);
  expect(await faults(page)).toEqual([]);
  await press(page, 'J’ai compris');
  // Going back while the ban stands only repeats the reason; it doesn't lead to the table.
  await press(page, 'Y revenir');
  await isTold(page, suspended);
  // An empty list lifts the sanctions. The same button then leads back to the seat, which a robot
  // has held in the meantime.
  game.publish('sanctions', []);
  await press(page, 'Y revenir');
  const hand = page.getByRole('button', { name: 'Reprendre ma main au robot temporaire' });
  await hand.click();
  await expect(hand).toBeHidden();
});
