/*
 * Plays the online game from end to end, with two people in real browser pages and a test server
 * behind them. The players fixture gives each person a phone line that the page's traffic runs
 * through, so a test can cut, hush or mend one side alone. The tests seat both in one room with
 * meet; playUntil drives the longer rounds, choosing moves from what the line has heard and
 * playing them on the page. The pages' clocks and the server's clock are moved separately, so a
 * leap in one does nothing for the other.
 */
import type { Browser, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { moveFor } from '../server/test-kit';
import type { GameAction, GameRules } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import { asReturningPlayer, test as base, expect, type TestServer } from './game-server';
import { accessibilityFaults, faultsInEveryWindow, layoutFaults } from './page-faults';
import { openPhoneLine, type PhoneLine } from './phone-line';
import { hand, isAsked, play } from './table-play';

/** Somebody with a browser and a line to the server of their own. */
interface Player {
  page: Page;
  line: PhoneLine;
}

/**
 * The order counts: the clock is installed and the stored profile prepared before goto, so that
 * the application finds both when it starts.
 */
async function openPlayer(browser: Browser, game: TestServer, name: string): Promise<Player> {
  const line = await openPhoneLine(game.url);
  const context = await browser.newContext({ baseURL: line.url, reducedMotion: 'reduce' });
  const page = await context.newPage();
  await page.clock.install();
  // Both casts hold one field and leave the rest out. Two cards each keep a round short; dealEight
  // raises the number where a round has to last.
  const rules = { cardsPerPlayer: 2 } as GameRules;
  const settings = { botPace: 'quick' } as Settings;
  await asReturningPlayer(page, { profile: { name, avatar: 'gold' }, rules, settings });
  await page.goto('/#online');
  await press(page, 'Créer ou rejoindre');
  return { page, line };
}

/**
 * Awa comes first and Léo second, and the tests count on these places: meet lets the first create
 * the room, which makes her the host. After the test each context is closed before its line, so no
 * page outlives its connection.
 */
const test = base.extend<{ players: [awa: Player, leo: Player] }>({
  players: async ({ browser, game }, use) => {
    const players = [await openPlayer(browser, game, 'Awa'), await openPlayer(browser, game, 'Léo')] as const;
    await use([...players]);
    for (const { page, line } of players) {
      await page.context().close();
      await line.close();
    }
  },
});

/**
 * A string has to be the whole name: 'Conversation' does not hit 'Conversation 1 nouveau message'.
 * With a regular expression exact has no effect, so /^Un duel/ takes a name that merely begins so.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

/** Awa opens a room, and Léo comes with its code as people type it. */
async function meet([{ page: awa }, { page: leo }]: Player[]): Promise<void> {
  await press(awa, 'Créer mon salon');
  const code = (await awa.locator('.room-code').textContent())!;
  expect(code).toMatch(/^[0-9A-F]{6}$/);
  await leo.getByLabel('Code du salon').fill(code.toLowerCase());
  await press(leo, 'Rejoindre le salon');
  // Waiting on Awa's page shows that the news of Léo has come round through the server; a start
  // pressed earlier might deal without him.
  await expect(awa.getByText('2 / 4')).toBeVisible();
}

/** Nobody ends such a round with a lucky first move. */
async function dealEight([{ page: awa }, { page: leo }]: Player[]): Promise<void> {
  await awa.getByText('Règles du salon').click();
  await awa.getByRole('combobox', { name: /^Cartes par joueur/ }).click();
  await awa.getByRole('option', { name: '8' }).click();
  await expect(leo.getByText(/^8 cartes par joueur ·/)).toBeVisible();
}

const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);

/** A good move, once the page shows the player the very hand that the server speaks of. */
async function nextMove({ page, line }: Player): Promise<GameAction | undefined> {
  const onTurn = page.locator('.my-hand[data-turn="true"]');
  if (!(await onTurn.count()) || !(await isAsked(page))) return undefined;
  const shown = String(await hand(page));
  const view = line.room()?.game;
  const mayMove = view && (view.canDraw || view.canPass || view.legalIds.length > 0);
  // The ids are compared as one string, order included: '3,7' against '7,3' counts as not yet
  // shown. Page and line may be a message apart for a moment; undefined then means trying again at
  // the next step.
  const isShown = mayMove && String(view.hand.map(({ id }) => id)) === shown;
  return isShown ? moveFor(view, view.currentPlayerId) : undefined;
}

/** Time passes for everybody, and whoever is on turn plays, until what is waited for can be seen. */
async function playUntil(
  game: TestServer,
  players: Player[],
  isReached: () => Promise<boolean>,
): Promise<void> {
  // At most 200 steps of 1000 ms, so up to 200 seconds pass on the server and on the pages given.
  // Players left out of the list make no moves here and their clocks are not pushed ahead, which
  // some tests use to hold somebody still.
  for (let step = 0; step < 200; step++) {
    for (const { page, line } of players) {
      // Looked at before each player's move, so that what was waited for is not played away: a
      // turn that has come is left open for the test.
      if (await isReached()) return;
      const move = await nextMove({ page, line });
      if (move) await play(page, move);
      await page.clock.runFor(1000);
    }
    game.pass(1000);
  }
  throw new Error('The game did not come to what was waited for.');
}

test('two people and a robot play a tournament, and then another one', async ({ game, players }) => {
  test.slow();
  const [{ page: awa }, { page: leo, line }] = players;
  await meet(players);
  await press(awa, 'Ajouter un robot');
  await press(awa, 'Lancer la partie');
  for (const page of [awa, leo]) await expect(page.locator('.hand-card')).toHaveCount(2);
  // Léo's own cards come first as a check on the method: they prove that ids are heard in this
  // quoted form, so that the absence of Awa's means something. The quotes keep an id such as c1
  // from being found inside c12.
  for (const card of await hand(leo)) expect(line.heard()).toContain(`"${card}"`);
  for (const card of await hand(awa)) {
    expect(line.heard(), 'Léo is told nothing of Awa’s hand').not.toContain(`"${card}"`);
  }

  const next = awa.getByRole('button', { name: 'Manche suivante' });
  const again = awa.getByRole('button', { name: 'Rejouer ensemble' });
  for (const tournament of [1, 2]) {
    // A tournament is two rounds here: the first ends with next, the second with again. The saved
    // number counts tournaments, so after four rounds it has to stand at 2.
    await playUntil(game, players, () => next.isVisible());
    await next.click();
    await expect(leo.getByRole('heading', { name: 'Manche 2' })).toBeVisible();
    await playUntil(game, players, () => again.isVisible());
    for (const page of [awa, leo]) {
      await expect.poll(async () => (await saved(page)).stats.played).toBe(tournament);
    }
    if (tournament === 1) await again.click();
  }
});

const isOnTurn = ({ page }: Player) => page.locator('.my-hand[data-turn="true"]').isVisible();

test('a lost line costs nothing for a while, then a robot holds the seat', async ({ game, players }) => {
  test.slow();
  const [{ page: awa, line: awaLine }, { page: leo, line }] = players;
  await meet(players);
  await dealEight(players);
  await press(awa, 'Lancer la partie');
  await expect(leo.locator('.hand-card')).toHaveCount(8);
  const cards = await hand(leo);

  const countdown = awa.getByRole('main').getByText(/^Léo\s: retour possible, robot dans \d+ s\./);
  line.cut();
  await expect(countdown).toBeVisible();
  await expect(leo.getByText('Reconnexion…')).toBeVisible();
  await awa.waitForTimeout(5000);
  // Takes 0 to 26 and refuses 27 and more, so a countdown that began near 30 and stood still for
  // the five real seconds would fail.
  await expect(countdown).toHaveText(/dans (1?\d|2[0-6]) s/);
  line.mend();
  await expect(countdown).toBeHidden();
  await expect(leo.getByText('En ligne')).toBeVisible();
  expect(await hand(leo)).toEqual(cards);

  await leo.reload();
  await expect(leo.locator('.hand-card')).toHaveCount(8);
  expect(await hand(leo)).toEqual(cards);

  line.cut();
  await expect(countdown).toBeVisible();
  game.pass(30_000);
  await expect(countdown).toBeHidden();
  // Event ids rise, so the last one known marks the moment: if it is 12, a move of Léo's counts
  // from 13 on, and those he made himself before do not.
  const seen = awaLine.room()!.game!.events.at(-1)!.id;
  const hasPlayed = () =>
    awaLine.room()!.game!.events.some(({ id, text }) => id > seen && /^Léo (pose|pioche)/.test(text));
  // Awa alone is played for, so a new move under Léo's name comes from the robot in his seat.
  await playUntil(game, [players[0]], async () => hasPlayed());

  line.mend();
  const back = leo.getByRole('button', { name: 'Reprendre ma main au robot temporaire' });
  await back.click();
  await expect(back).toBeHidden();
  await playUntil(game, players, () => isOnTurn(players[1]));
});

test('a line that falls silent without a word is missed on both sides', async ({ game, players }) => {
  const [{ page: awa }, { page: leo, line }] = players;
  await meet(players);
  await press(awa, 'Lancer la partie');
  await expect(leo.locator('.hand-card')).toHaveCount(2);
  const countdown = awa.getByRole('main').getByText(/^Léo\s: retour possible, robot dans \d+ s\./);
  const heard = line.heard().length;
  line.hush();
  for (let time = 0; time < 3; time++) {
    // The third look of the server is the one that counts, and may come early: its own clock goes on as well.
    if (time < 2) await expect(countdown, 'a few seconds of silence alarm nobody').toBeHidden();
    // One page after the other is asked, and each once in ten seconds.
    for (let passed = 0; passed < 10_000; passed += 200) {
      // Fifty steps of 200 ms make ten seconds, and three rounds of them thirty. The short real
      // pauses give messages time to travel, which a leap of the server's clock does not.
      game.pass(200);
      await awa.waitForTimeout(2);
    }
    // Awa's page answers the server meanwhile.
    await awa.waitForTimeout(300);
  }
  await expect(countdown).toBeVisible();
  expect(line.heard()).toHaveLength(heard);
  // Léo's page has a clock of its own and must find the silence by itself; the server's thirty
  // seconds did not count there.
  await leo.clock.runFor(25_000);
  await expect(leo.getByText('Reconnexion…')).toBeVisible();
  line.mend();
  await expect(leo.getByText('En ligne')).toBeVisible();
  await expect(countdown).toBeHidden();
});

test('a lost line holds nobody at the table', async ({ players }) => {
  const [{ page: awa }, { page: leo, line }] = players;
  await meet(players);
  await press(awa, 'Lancer la partie');
  await expect(leo.locator('.hand-card')).toHaveCount(2);
  line.cut();
  await expect(leo.getByText('Reconnexion…')).toBeVisible();
  await press(leo, 'Quitter la table');
  await press(leo, 'Retourner au salon');
  await expect(leo.getByText('Votre demande sera transmise au retour de la connexion.')).toBeVisible();
  await press(leo, 'Accueil');
  await press(leo, /^Un duel/);
  await press(leo, 'Lancer la partie');
  await expect(leo.getByText('Hors ligne')).toBeVisible();
  await expect(leo.locator('.hand-card')).toHaveCount(2);

  line.mend();
  await leo.reload();
  // Back on the line, Léo is out of the tournament but still a member of the room, so the button
  // to leave the room is there. Awa's notice need only be in the document, not on view, hence
  // toBeAttached.
  await expect(leo.getByRole('button', { name: 'Quitter le salon' })).toBeVisible();
  await expect(awa.getByText(/^Léo quitte le tournoi/).first()).toBeAttached();
});

test('a late answer never brings an old table back', async ({ game, players }) => {
  await meet(players);
  await dealEight(players);
  await press(players[0].page, 'Lancer la partie');
  for (const { page } of players) await expect(page.locator('.hand-card')).toHaveCount(8);
  await playUntil(game, players, async () => (await isOnTurn(players[0])) && isAsked(players[0].page));
  const [{ page: awa, line }, leo] = players;

  let deliver = () => {};
  // The message goes to the server at once, and only the answer is held until deliver is called.
  // So the move counts for Léo while Awa's page still waits.
  await awa.route('**/message', async (route) => {
    const response = await route.fetch();
    await new Promise<void>((delivered) => {
      deliver = delivered;
    });
    await route.fulfill({ response });
  });
  const view = line.room()!.game!;
  await play(awa, moveFor(view, view.currentPlayerId));
  // With view.version at 14 this waits for 16 or more: one step beyond what a single move gives,
  // so the held answer is out of date by then. Awa is left out of the list and makes no second
  // move.
  await playUntil(game, [leo], async () => line.room()!.game!.version > view.version + 1);
  await awa.waitForTimeout(3000);
  deliver();
  await expect(awa.locator('#network-status')).toBeEmpty();
  // These parts are the same for both players; had the old answer been drawn, Awa's would lag
  // behind Léo's.
  for (const part of ['#top-card', '#bank-count']) {
    await expect(awa.locator(part)).toHaveText((await leo.page.locator(part).textContent())!);
  }
});

test('a server that falls over in mid-round goes on where it was', async ({ game, players }) => {
  test.slow();
  const [{ page: awa }, { page: leo }] = players;
  await meet(players);
  await press(awa, 'Lancer la partie');
  for (const { page } of players) await expect(page.locator('.hand-card')).toHaveCount(2);
  const before = await Promise.all([hand(awa), hand(leo)]);
  await game.stop();
  for (const { page } of players) await expect(page.getByText('Reconnexion…')).toBeVisible();
  await game.start();
  for (const { page } of players) await expect(page.getByText('En ligne')).toBeVisible({ timeout: 20_000 });
  expect(await Promise.all([hand(awa), hand(leo)])).toEqual(before);
  await playUntil(game, players, () => awa.getByRole('button', { name: 'Rejouer ensemble' }).isVisible());
});

test('the host sets up the room while others come and go', async ({ players }) => {
  const [{ page: awa }, { page: leo }] = players;
  await meet(players);
  for (const part of ['Configurer le salon', 'Salon de la partie', 'Règles du salon']) {
    await awa.getByText(part).click();
  }
  await leo.getByText('Salon de la partie').click();
  const name = awa.getByLabel('Nom du salon');
  const places = awa.getByLabel('Nombre de places');
  await name.fill('La nuit');
  await press(leo, 'Proposer mon salon');
  await expect(awa.getByText('Salons proposés')).toBeVisible();
  await expect(name).toBeFocused();
  // pressSequentially types where the caret stands, unlike fill, which replaces. 'La nuit' and '
  // des rois' make one name, and '1' and '2' make 12, only if draft and caret live through the
  // changes that Léo's proposal brings to the page.
  await name.pressSequentially(' des rois');
  await places.fill('1');
  await press(leo, 'Retirer ma proposition de salon');
  await expect(awa.getByText('Salons proposés')).toBeHidden();
  await places.pressSequentially('2');
  await press(awa, 'Enregistrer le salon');
  await expect(leo.getByRole('heading', { name: 'La nuit des rois' })).toBeVisible();
  await expect(leo.getByText('2 / 12')).toBeVisible();

  const level = awa.getByRole('combobox', { name: /^Niveau des robots/ });
  // The wait begins before the keys are pressed; begun afterwards, it could miss a quick answer
  // and hang.
  const answer = awa.waitForResponse('**/message');
  await level.press('ArrowDown');
  await awa.keyboard.press('End');
  await awa.keyboard.press('Enter');
  await answer;
  await expect(awa.locator('#network-status')).toBeEmpty();
  await expect(level, 'the keyboard goes on from the choice').toBeFocused();
  await expect(level).toHaveAccessibleName(/Stratège$/);

  await press(leo, 'Proposer mon salon');
  await awa.getByText('Salons proposés').click();
  await press(awa, 'Choisir');
  await expect(leo.getByText('Chez Léo', { exact: true })).toBeVisible();
  await expect(awa.getByText('Choisi pour la partie'), 'the list stays open').toBeVisible();

  // Léo is cut off first, so he is excluded without hearing of it and has to learn it when the
  // line returns.
  players[1].line.cut();
  await press(awa, 'Exclure Léo du salon');
  await awa.getByRole('dialog').getByRole('button', { name: 'Exclure du salon' }).click();
  await expect(awa.getByText('1 / 12')).toBeVisible();
  players[1].line.mend();
  await expect(leo.locator('.toast')).toHaveText(
    'Par décision de la modération, vous n’avez plus accès à ce salon.',
  );
  await press(leo, 'Rejoindre le salon');
  await expect(leo.locator('.toast.error')).toHaveText(
    'Par décision de la modération, vous n’avez plus accès à ce salon.',
  );
  await expect(leo.getByLabel('Code du salon'), 'a refused code can be corrected').not.toHaveValue('');
});

test('whoever looks at another page is called when the game begins', async ({ players }) => {
  const [{ page: awa }, { page: leo }] = players;
  await meet(players);
  await leo.goBack();
  await expect(leo).toHaveURL(/#home$/);
  await press(awa, 'Lancer la partie');
  await expect(leo.locator('.hand-card')).toHaveCount(2);

  await leo.goBack();
  await press(leo, 'Retourner au salon');
  await expect(leo).toHaveURL(/#online$/);
  await leo.setViewportSize({ width: 320, height: 640 });
  expect(await layoutFaults(leo)).toEqual([]);
  await leo.goBack();
  await expect(leo, 'the table that was left does not stand in the way').toHaveURL(/#home$/);
});

test('people talk, and the host decides how', async ({ players }) => {
  const [{ page: awa }, { page: leo }] = players;
  await meet(players);
  const send = (page: Page) => press(page, 'Envoyer le message écrit');
  const log = (page: Page) => page.getByRole('log', { name: 'Messages du salon' });
  await press(leo, 'Conversation');
  await leo.getByLabel('Votre message').fill('  Bonsoir\n<b>Awa</b>  ');
  await leo.getByLabel('Votre message').press('Enter');
  await expect(log(leo).getByRole('article')).toHaveCount(1);
  await press(awa, 'Conversation 1 nouveau message');
  // The tags have to arrive as letters: taken for markup, they would vanish and leave only Bonsoir
  // and Awa.
  await expect(log(awa).getByRole('paragraph')).toHaveText('Bonsoir\n<b>Awa</b>', { useInnerText: true });

  await awa.getByLabel('Votre message').fill('Prête !');
  // Home puts the caret in front, so the emoji must land there: '🥳Prête !' and not 'Prête !🥳'.
  await awa.getByLabel('Votre message').press('Home');
  await press(awa, 'Ajouter un émoji');
  await awa.getByLabel('Rechercher un émoji').fill('fete');
  await press(awa, 'Fête');
  await send(awa);
  await expect(log(leo).getByText('🥳Prête !')).toBeVisible();

  await press(awa, 'Options de la conversation');
  await awa.getByRole('button', { name: 'Écrit Autorisé' }).click();
  await expect(leo.getByText('Messages vocaux uniquement')).toBeVisible();
  await expect(leo.getByLabel('Votre message')).toBeHidden();
  await awa.keyboard.press('Escape');
  await expect(log(awa)).toBeHidden();
  await expect(awa.getByRole('button', { name: 'Conversation', exact: true })).toBeFocused();

  await press(awa, 'Lancer la partie');
  await expect(leo.locator('.hand-card').first(), 'the table opens in front').toBeVisible();
  await expect(log(leo)).toBeHidden();
});

test('every online page fits its screen and can be used by everybody', async ({ players }) => {
  const [{ page: awa }, { page: leo }] = players;
  const check = async (what: string) => {
    // A soft expectation notes layout faults and goes on, so accessibility is looked at too. The
    // page keeps the last window's size for that.
    expect.soft(await faultsInEveryWindow(awa), what).toEqual([]);
    expect(await accessibilityFaults(awa), what).toEqual([]);
  };
  await check('the entrance');
  await awa.getByLabel('Nom du salon').fill('M'.repeat(40));
  await meet(players);
  for (const page of [awa, leo]) await page.getByText('Salon de la partie').click();
  await press(leo, 'Proposer mon salon');
  await awa.getByText('Salons proposés').click();
  await awa.getByText('Configurer le salon').click();
  await awa.getByText('Règles du salon').click();
  await check('the waiting room');
  await press(awa, 'Conversation');
  await press(awa, 'Options de la conversation');
  await check('the conversation');
  await press(awa, 'Ajouter un émoji');
  await check('the emojis');
});
