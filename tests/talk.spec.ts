/*
 * Checks the voice features of a room between players who each have their own browser context and
 * their own phone line. The `table` fixture gives a test `join`: the first player opens the room,
 * later ones enter with the code read from the first one's page. Tests press buttons and then ask
 * `expectHeard` whose voices a page plays, which it finds by matching the ids heard there with the
 * members known to that player's line. Faults are made per player, by cutting the line, dropping
 * an answer, or replacing browser functions in the page. After the test the fixture closes the
 * contexts first and the lines after them.
 */
import type { Browser, Page } from '@playwright/test';
import { findChromium } from '../tools/chromium';
import { asReturningPlayer, test as base, expect, type TestServer } from './game-server';
import { isTold, keepMessages, messagesOf } from './messages';
import { accessibilityFaults } from './page-faults';
import { openPhoneLine, type PhoneLine } from './phone-line';
import { heardOn, MICROPHONES } from './voices';

/** Somebody at the table with a microphone that beeps every second. */
interface Player {
  name: string;
  page: Page;
  /**
   * The page is loaded from this line's address, so cutting the line strikes this player alone.
   */
  line: PhoneLine;
}

interface Place {
  host?: string;
  /** Firefox says only since 2023 how a connection as a whole stands. */
  isOlderFirefox?: boolean;
}

/**
 * Handed to the page as an init script, so it runs there before the page's own code and can use
 * nothing from this module.
 */
const forgetConnectionState = () => {
  const { prototype } = RTCPeerConnection;
  const { addEventListener: listen } = prototype;
  // With the property gone from the prototype, reading `connectionState` on a connection gives
  // undefined, as in a browser that lacks it.
  Reflect.deleteProperty(prototype, 'connectionState');
  // Deleting the property does not stop the browser from sending the event, so listeners are
  // wrapped too.
  prototype.addEventListener = function (this: RTCPeerConnection, type: string, hear: EventListener) {
    // Only the browser's own event is trusted. One that a script dispatches under the same name
    // still gets through, so a page that works out the state itself can announce it.
    const isUnknown = ({ isTrusted }: Event) => isTrusted && type === 'connectionstatechange';
    listen.call(this, type, (event: Event) => isUnknown(event) || hear(event));
  } as typeof listen;
};

/**
 * Brings a player as far as the choice between opening and entering a room, where `join` takes
 * over.
 */
async function openPlayer(
  browser: Browser,
  game: TestServer,
  name: string,
  { host, isOlderFirefox }: Place,
): Promise<Player> {
  const line = await openPhoneLine(game.url);
  // The port stays as it is, so both names lead to the same line.
  const baseURL = host ? line.url.replace('127.0.0.1', host) : line.url;
  const context = await browser.newContext({ baseURL, reducedMotion: 'reduce' });
  const page = await context.newPage();
  // Has to come before `goto`, because an init script takes effect with the next navigation.
  if (isOlderFirefox) await page.addInitScript(forgetConnectionState);
  await keepMessages(page);
  await asReturningPlayer(page, { profile: { name, avatar: 'gold' } });
  await page.goto('/#online');
  await press(page, 'Créer ou rejoindre');
  return { name, page, line };
}

interface Table {
  /** Somebody new comes to the room; the first one opens it. */
  join(name: string, place?: Place): Promise<Player>;
}

/**
 * `exact` matters here: "Conversation" would otherwise also match "Fermer la conversation" and
 * "Options de la conversation".
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * Each test gets its own list of players, and with it a room of its own.
 */
const test = base.extend<{ table: Table }>({
  table: async ({ browser, game }, use) => {
    const players: Player[] = [];
    const join = async (name: string, place: Place = {}) => {
      const player = await openPlayer(browser, game, name, place);
      // The player is added to the list before entering the room, so the clean-up also reaches one
      // whose entry failed. It also means that the first player sees a length of 1.
      players.push(player);
      if (players.length === 1) await press(player.page, 'Créer mon salon');
      else {
        // Reads the code from the first player's page, so that player must still be in the room
        // whenever somebody joins.
        const code = await players[0]!.page.locator('.room-code').textContent();
        await player.page.getByLabel('Code du salon').fill(code!);
        await press(player.page, 'Rejoindre le salon');
      }
      // The next `join` may start only when the room is shown, because the code is read from
      // there.
      await expect(player.page.getByText('Joueurs à la table')).toBeVisible();
      return player;
    };
    await use({ join });
    // What follows `use` runs also when the test has failed. Pages go before their lines, so none
    // of them sees its line vanish.
    for (const { page, line } of players) {
      await page.context().close();
      await line.close();
    }
  },
});

test.use({
  launchOptions: {
    executablePath: findChromium(),
    args: [...MICROPHONES, '--host-resolver-rules=MAP korvane.test 127.0.0.1'],
  },
});

/** Whose voices come out of the player's loudspeaker. */
async function heardBy({ page, line }: Player): Promise<string[]> {
  // Filtering the members, not the ids, puts the names in the order of the room's list. The arrays
  // expected in the tests follow that order: Awa, Léo, Zoé.
  const ids = await heardOn(page);
  return line
    .room()!
    .members.filter(({ id }) => ids.includes(id))
    .map(({ name }) => name);
}

/**
 * Polls, because connections take time to come about or to end. The whole list is compared, so a
 * voice too many fails as well as one that is missing. An empty list passes at the first look that
 * finds silence.
 */
const expectHeard = (player: Player, names: string[]) =>
  expect.poll(() => heardBy(player), { message: `what ${player.name} hears` }).toEqual(names);

test('whoever opens the microphone is heard by all, and by nobody once it is closed or blocked', async ({
  table,
}) => {
  // Triples the time limit, as several connections have to be made one after another.
  test.slow();
  const awa = await table.join('Awa');
  const leo = await table.join('Léo');
  await press(awa.page, 'Activer mon micro');
  await expectHeard(leo, ['Awa']);
  await expectHeard(awa, []);
  await press(leo.page, 'Activer mon micro');
  await expectHeard(awa, ['Léo']);

  // Zoé comes when two microphones are already open, and has to hear both without anybody pressing
  // again.
  const zoe = await table.join('Zoé', { isOlderFirefox: true });
  await press(zoe.page, 'Activer mon micro');
  await expectHeard(zoe, ['Awa', 'Léo']);
  await press(zoe.page, 'Conversation');
  // The count covers the others only: with three at the table, Zoé is linked to two.
  await expect(zoe.page.getByText('2 reliés · micro actif')).toBeVisible();
  await press(zoe.page, 'Fermer la conversation');
  await expectHeard(awa, ['Léo', 'Zoé']);
  await expectHeard(leo, ['Awa', 'Zoé']);

  await press(leo.page, 'Couper mon micro');
  await expectHeard(zoe, ['Awa']);

  await press(awa.page, 'Conversation');
  await press(awa.page, 'Options de la conversation');
  expect(await accessibilityFaults(awa.page), 'the conversation with an open microphone').toEqual([]);
  await press(awa.page, 'Bloquer le micro de Zoé');
  await expectHeard(leo, ['Awa']);
  await expect(zoe.page.getByRole('button', { name: 'Activer mon micro' })).toBeDisabled();
  // Gives back the right to speak and no more: the microphone stays closed until Zoé presses the
  // button herself.
  await press(awa.page, 'Débloquer le micro de Zoé');
  await press(zoe.page, 'Activer mon micro');
  await expectHeard(leo, ['Awa', 'Zoé']);
});

test('players whose devices find no way to each other read so where they speak', async ({ table }) => {
  test.slow();
  const awa = await table.join('Awa');
  // As in a network that lets nothing out but what a relay carries, and there is none.
  await awa.page.evaluate(() => {
    // The replacement counts only for connections made after it, so Léo joins afterwards.
    const Direct = RTCPeerConnection;
    window.RTCPeerConnection = class extends Direct {
      constructor(options?: RTCConfiguration) {
        // Stands after the spread so that it wins over the page's own setting. Without a relay
        // server, `relay` leaves the connection no candidate to offer. Only Awa's side is limited,
        // yet both players are expected to read the notice.
        super({ ...options, iceTransportPolicy: 'relay' });
      }
    };
  });
  const leo = await table.join('Léo');
  for (const { page } of [awa, leo]) {
    await press(page, 'Conversation');
    // An attempt takes a quarter of a minute, and one whose answer comes late on a busy machine says nothing yet.
    await expect(page.getByText('Vos réseaux ne laissent pas passer toutes les voix.')).toBeVisible({
      timeout: 150_000,
    });
  }
});

test('a lost line brings everybody back with the microphone as it was', async ({ table }) => {
  test.slow();
  const awa = await table.join('Awa');
  const leo = await table.join('Léo');
  await press(awa.page, 'Activer mon micro');
  // Léo opens and closes his microphone, so that "as it was" means open for Awa and closed for
  // him.
  await press(leo.page, 'Activer mon micro');
  await press(leo.page, 'Couper mon micro');
  await expectHeard(leo, ['Awa']);
  // An announcement may be replaced before a poll sees it, so an observer in the page writes down
  // each node added to the region. The list hangs on `window` for later calls to read.
  await awa.page.evaluate(() => {
    const said: string[] = [];
    Object.assign(window, { said });
    new MutationObserver((changes) => {
      for (const { addedNodes } of changes) for (const { textContent } of addedNodes) said.push(textContent!);
    }).observe(document.getElementById('aloud')!, { childList: true });
  });
  const said = () => awa.page.evaluate(() => (window as unknown as { said: string[] }).said);
  awa.line.cut();
  await expectHeard(leo, []);
  // The button still offers to close the microphone: losing the line must not count as switching
  // it off.
  await expect(awa.page.getByRole('button', { name: 'Couper mon micro' })).toBeVisible();
  const lost = 'La connexion au salon est perdue. Reconnexion en cours…';
  // Exactly one entry: further attempts to reconnect must not repeat the sentence.
  await expect.poll(said).toEqual([lost]);
  awa.line.mend();
  await expectHeard(leo, ['Awa']);
  // No poll is needed, as Léo hearing Awa again shows that the line is back. The full list also
  // shows that nothing was said twice.
  expect(await said()).toEqual([lost, 'La connexion est rétablie.']);
  // Léo had closed his microphone before the loss, and the reconnection must not open it.
  await expectHeard(awa, []);
  await expect(leo.page.getByRole('button', { name: 'Activer mon micro' })).toBeEnabled();
});

test('voices whose code was lost on the way come by themselves', async ({ table }) => {
  const { page } = await table.join('Awa');
  let lost = 0;
  // Counts first and compares then: the first request makes 1 and is aborted, the second makes 2
  // and goes through. The final check for 2 shows that one new attempt was enough.
  await page.route(/\/bundle\/live-/, (route) => (++lost > 1 ? route.continue() : route.abort()));
  await press(page, 'Conversation');
  await expect(page.getByText('En attente · micro coupé')).toBeVisible();
  expect(lost).toBe(2);
});

test('a recorded message travels as it was spoken', async ({ table }) => {
  const awa = await table.join('Awa');
  const leo = await table.join('Léo');
  const saidTo = ({ page }: Player) => page.locator('#aloud');
  await expect(saidTo(awa)).toHaveText('Léo a rejoint le salon.');
  await press(awa.page, 'Conversation');
  await press(awa.page, 'Enregistrer un message vocal');
  // On a busy machine two seconds may be over unseen.
  await expect(awa.page.getByText(/^Enregistrement · ([2-9]|\d\d) s$/)).toBeVisible();
  // The button for the next step has the focus each time.
  await awa.page.keyboard.press('Enter');
  await expect(awa.page.getByText('Audio prêt à envoyer')).toBeVisible();
  await awa.page.keyboard.press('Enter');

  await expect(saidTo(leo)).toHaveText('Message vocal de Awa.');
  await press(leo.page, 'Conversation 1 nouveau message');
  await press(leo.page, 'Écouter le message vocal de Awa');
  const again = leo.page.getByRole('button', { name: 'Réécouter le message vocal' });
  // Played and total seconds must both have reached at least 2, which shows that the message ran
  // to its end.
  await expect(again).toHaveText(/^([2-9]|\d\d) \/ ([2-9]|\d\d) s$/);
  // Fetches the file behind the player and decodes it, because a button that says "played" does
  // not prove that there was any sound.
  const spoken = await leo.page.locator('.message audio').evaluate(async (audio: HTMLAudioElement) => {
    const bytes = await (await fetch(audio.src)).arrayBuffer();
    const sound = await new AudioContext().decodeAudioData(bytes);
    return { seconds: sound.duration, loudest: Math.max(...sound.getChannelData(0)) };
  });
  // Leaves some room below the two seconds shown while recording.
  expect(spoken.seconds).toBeGreaterThan(1.5);
  // Samples reach at most about 1, so a peak above 0.05 tells a beep from silence.
  expect(spoken.loudest).toBeGreaterThan(0.05);

  // `times: 1` spoils the first download only, and the retry below gets the real file.
  await awa.page.route('**/audio/*', (route) => route.fulfill({ body: 'no sound' }), { times: 1 });
  await awa.page.locator('.recorded').click();
  await isTold(awa.page, 'Ce message vocal est abîmé');
  await press(awa.page, 'Réessayer d’écouter le message vocal');
  await expect(awa.page.getByRole('button', { name: 'Réécouter le message vocal' })).toBeVisible();

  // As Firefox says it.
  await awa.page.locator('.message audio').evaluate((audio) => {
    // An own property hides the getter of the prototype. Code 3 is the standard's decoding error,
    // the same as for a damaged file, so the page has to tell a missing loudspeaker by the message
    // text.
    Object.defineProperty(audio, 'error', { value: { code: 3, message: 'OnMediaSinkAudioError' } });
    audio.dispatchEvent(new Event('error'));
  });
  await isTold(awa.page, 'Aucune sortie audio');
});

test('a recorded message whose answer got lost is let go of once it is seen to have arrived', async ({
  table,
}) => {
  const { page, line } = await table.join('Awa');
  await press(page, 'Conversation');
  // Two rounds, so that two messages lie in the chat for the second half of the test.
  for (let sent = 1; sent <= 2; sent++) {
    await press(page, 'Enregistrer un message vocal');
    await expect(page.getByText(/^Enregistrement · [1-9]/)).toBeVisible();
    // The server receives the message while the page believes that sending failed, so the draft is
    // still there afterwards.
    line.loseAnswer(/POST .*\/chat\/voice/, true);
    await press(page, 'Envoyer le message vocal');
    await isTold(page, 'Le vocal n’a pas pu être envoyé. Vérifiez votre connexion, puis réessayez.');
    await expect(page.getByText('Audio prêt à envoyer')).toBeVisible();
    line.mend();
    await expect(page.getByRole('textbox', { name: 'Votre message' })).toBeVisible();
    // After `mend` the draft must give way to the message that had arrived. Had it been sent
    // again, the count would be above `sent`.
    await expect(page.locator('.recorded')).toHaveCount(sent);
  }

  // Whoever presses the second while the first is only beginning hears the second.
  await page.evaluate(() => {
    // Both clicks fall into one evaluation, so the second comes before the first sound has had
    // time to start.
    for (const message of document.querySelectorAll<HTMLElement>('.recorded')) message.click();
  });
  const [first, second] = [page.locator('.recorded').first(), page.locator('.recorded').last()];
  // The two names are awaited in turn: first the second message is playing, then it has reached
  // its end.
  await expect(second).toHaveAccessibleName('Mettre le message vocal en pause');
  await expect(second).toHaveAccessibleName('Réécouter le message vocal');
  await expect(first).toHaveAccessibleName(/^(Écouter|Reprendre)/);
  // Breaking off a start makes the browser reject `play()`, and that must not be shown to the
  // player as a failure.
  expect(await messagesOf(page)).toEqual([]);
});

test('of the windows that come late, only the last that was asked for opens, and over nothing else', async ({
  table,
}) => {
  const { page } = await table.join('Awa');
  await table.join('Léo');
  /** Presses while the code for that is on its way; the answer brings it. */
  async function pressEarly(action: string, part: RegExp) {
    // The promise's executor runs at once, so `release` is the real resolver long before the
    // returned function calls it.
    let release = () => {};
    const isReleased = new Promise<void>((resolve) => {
      release = resolve;
    });
    await page.route(part, (route) => isReleased.then(() => route.continue()));
    // Listens before the click, or a quick request could be missed.
    const isAsked = page.waitForRequest(part);
    // Clicks each control with that action in page order. For `player-details` the last one
    // belongs to Léo, so his window is the one expected.
    for (const control of await page.locator(`[data-action="${action}"]`).all()) await control.click();
    await isAsked;
    // The caller decides when the code may arrive, and can do something else in the meantime.
    return async () => {
      const hasCome = page.waitForResponse(part);
      release();
      await hasCome;
    };
  }
  const dialog = page.locator('#dialog');
  const bringMember = await pressEarly('player-details', /\/bundle\/member-dialogs-/);
  await bringMember();
  await expect(dialog).toHaveAccessibleName('Léo');
  await press(page, 'Fermer');

  const bringInvitation = await pressEarly('invite-friends', /\/bundle\/share-invitation-/);
  await press(page, 'Conversation');
  await bringInvitation();
  // Nothing visible marks a window that does not open. The response has come, but its code may not
  // have run yet, and a count of zero would pass too early.
  await page.waitForTimeout(500);
  await expect(dialog).toHaveCount(0);
  await press(page, 'Fermer la conversation');
  // Pressed with nothing in the way, the same button does open its window.
  await page.locator('[data-action="invite-friends"]').click();
  await expect(dialog).toHaveAccessibleName('Inviter à votre table');
});

test('the browser’s question about the microphone ends with the room, also when nobody answers it', async ({
  table,
}) => {
  const { page } = await table.join('Awa');
  await page.evaluate(() => {
    const devices = navigator.mediaDevices;
    const open = devices.getUserMedia.bind(devices);
    // Stands for a question that stays open until `allow` is dispatched. Each call has its own
    // listener, so one `allow` also answers the question left over from the room that was quitted.
    // That late stream must not disturb the new room.
    devices.getUserMedia = (wish) =>
      new Promise((resolve) => addEventListener('allow', () => resolve(open(wish)), { once: true }));
  });
  // Asks the page whether an update could be applied now. After leaving it has to become true
  // although the question is still unanswered.
  const mayCome = () => page.evaluate(() => window.kvCanApplyUpdate!());
  const wishes = [
    ['Activer mon micro', 'Couper mon micro'],
    ['Enregistrer un message vocal', 'Terminer l’enregistrement'],
  ] as const;
  // Both ways to the microphone are tried, speaking live and recording. Each round leaves the room
  // it began in and ends in a new one for the next.
  for (const [wish, isOpen] of wishes) {
    await press(page, 'Conversation');
    await press(page, wish);
    await press(page, 'Fermer la conversation');
    await press(page, 'Quitter le salon');
    await expect.poll(mayCome).toBe(true);
    await press(page, 'Créer mon salon');
    await press(page, 'Conversation');
    await press(page, wish);
    await page.evaluate(() => dispatchEvent(new Event('allow')));
    await expect(page.getByRole('button', { name: isOpen })).toBeVisible();
    await press(page, isOpen);
    await press(page, 'Fermer la conversation');
  }
  expect(await messagesOf(page)).toEqual([]);
});

test('without a microphone the player is told why, hears the others, and the table goes on', async ({
  table,
}) => {
  test.slow();
  const awa = await table.join('Awa');
  await press(awa.page, 'Activer mon micro');
  // Browsers give no microphone to a page that came over a plain line.
  const leo = await table.join('Léo', { host: 'korvane.test' });
  const zoe = await table.join('Zoé');
  await zoe.page.evaluate(() => {
    // Answers to the coming attempts in their order: the first is refused permission, the second
    // finds no device, and the third gets the real microphone.
    const refusals = [new DOMException('', 'NotAllowedError'), new DOMException('', 'NotFoundError')];
    const devices = navigator.mediaDevices;
    const open = devices.getUserMedia.bind(devices);
    devices.getUserMedia = async (wish) => {
      const refusal = refusals.shift();
      if (refusal) throw refusal;
      const stream = await open(wish);
      // A real device cannot be pulled out here. The event marks the track as ended, as the
      // browser does on a loss, and queues one more refusal so that opening it again at once would
      // fail too.
      addEventListener('unplug', () => {
        refusals.push(new DOMException('', 'NotFoundError'));
        stream.getTracks()[0]!.dispatchEvent(new Event('ended'));
      });
      return stream;
    };
  });
  await press(leo.page, 'Activer mon micro');
  await isTold(leo.page, 'Le microphone nécessite l’application Android ou une connexion HTTPS.');
  await press(zoe.page, 'Activer mon micro');
  await isTold(zoe.page, 'Autorisez le microphone dans les autorisations de ce site dans votre navigateur.');
  await press(zoe.page, 'Activer mon micro');
  await isTold(zoe.page, 'Aucun microphone disponible sur cet appareil.');
  // Missing microphones must not keep these two from hearing Awa.
  for (const player of [leo, zoe]) await expectHeard(player, ['Awa']);
  await press(zoe.page, 'Activer mon micro');
  await expectHeard(leo, ['Awa', 'Zoé']);

  await press(awa.page, 'Lancer la partie');
  for (const { page } of [awa, leo, zoe]) await expect(page.locator('.hand-card').first()).toBeVisible();
  await zoe.page.evaluate(() => dispatchEvent(new Event('unplug')));
  await isTold(zoe.page, 'Micro interrompu. Touchez le micro pour le réactiver.');
  await expectHeard(leo, ['Awa']);
});

test('a second device leaves the voice where it is, until the microphone is opened there', async ({
  table,
  browser,
}) => {
  test.slow();
  const awa = await table.join('Awa');
  const leo = await table.join('Léo');
  await press(awa.page, 'Activer mon micro');
  await press(leo.page, 'Activer mon micro');
  await expectHeard(leo, ['Awa']);
  // Carries Léo's stored login into a new context, so the server sees the same player on a second
  // device.
  const storageState = await leo.page.context().storageState();
  const device = await browser.newContext({ baseURL: leo.line.url, reducedMotion: 'reduce', storageState });
  const page = await device.newPage();
  await page.goto('/#online');
  // Keeps Léo's line for looking up the members, but listens on the new page.
  const tab = { ...leo, page };
  await expect(page.getByRole('button', { name: 'Activer mon micro' })).toBeEnabled();
  await expectHeard(tab, []);
  await expectHeard(awa, ['Léo']);
  await press(page, 'Conversation');
  await expect(page.getByText('Vocal ouvert dans un autre onglet ou appareil')).toBeVisible();

  // Opening the microphone here moves the voice: the first page falls back to "Activer mon micro"
  // while Awa goes on hearing Léo.
  await press(page, 'Activer mon micro');
  await expectHeard(tab, ['Awa']);
  await expectHeard(awa, ['Léo']);
  await expect(leo.page.getByRole('button', { name: 'Activer mon micro' })).toBeVisible();
  // The fixture closes the contexts that `join` made, and this is not one of them.
  await device.close();
});
