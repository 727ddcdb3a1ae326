import { writeFile } from 'node:fs/promises';
import { type Browser, chromium, type Locator, type Page } from '@playwright/test';
import buildPages from '../../tests/build-pages';
import { asReturningPlayer, openServer } from '../../tests/game-server';
import { findChromium } from '../chromium';

// Photographs the screens that the prototype page shows on its boards: those of the application, with four players who
// talk to each other, and its own. The machine needs a font with emoji.
//   npm run photograph:boards

const FOLDER = 'public/studios/cards/images';
const PHONE = { width: 390, height: 844 };

/** A screen and the part of it that stays where the board has no room for all of it, as in `background-position`. */
type Shot = readonly [picture: string, middle?: string];

const shoot = async (screen: Page | Locator) =>
  `data:image/png;base64,${(await screen.screenshot({ animations: 'disabled' })).toString('base64')}`;

const press = (page: Page, name: string) => page.getByRole('button', { name }).first().click();

const PLAYERS = [
  { name: 'Awa', avatar: 'anime-5', says: 'Qui apporte le paquet en or ?' },
  { name: 'Lucas', avatar: 'anime-2', says: 'Moi ! Et je garde mes deux 7.' },
  { name: 'Amina', avatar: 'toon-3', says: 'Mon salon est prêt, venez voir.' },
  { name: 'Sofia', avatar: 'anime-7', says: 'On joue le Double Zobra ce soir ?' },
];

/** Four friends come to one table, open their microphones and write to each other. The first one is the host. */
async function gather(browser: Browser, baseURL: string): Promise<Page[]> {
  const pages: Page[] = [];
  for (const { name, avatar } of PLAYERS) {
    const page = await browser.newPage({
      baseURL,
      viewport: PHONE,
      deviceScaleFactor: 2,
      reducedMotion: 'reduce',
    });
    await asReturningPlayer(page, { profile: { name, avatar } });
    await page.goto('/#online');
    await press(page, 'Créer ou rejoindre');
    if (pages[0]) {
      await page.getByLabel('Code du salon').fill((await pages[0].textContent('.room-code'))!);
      await press(page, 'Rejoindre le salon');
    } else await press(page, 'Créer mon salon');
    await press(page, 'Activer mon micro');
    pages.push(page);
  }
  return pages;
}

async function photographApplication(browser: Browser, baseURL: string) {
  const pages = await gather(browser, baseURL);
  const [host, ...guests] = pages as [Page, ...Page[]];
  const room = await shoot(host);
  for (const [index, page] of pages.entries()) {
    await press(page, 'Conversation');
    await page.getByPlaceholder('Votre message…').fill(PLAYERS[index]!.says);
    await page.click('.conversation-composer [type=submit]');
    await host.getByText(PLAYERS[index]!.says).waitFor();
  }
  await host.locator(':focus').blur();
  const talk = await shoot(host);
  await press(host, 'Fermer la conversation');

  const stranger = host.getByRole('button', { name: 'Ajouter ce joueur à mes amis' });
  for (let left = guests.length; left; left--) {
    await stranger.first().click();
    await stranger.nth(left - 1).waitFor({ state: 'detached' });
  }
  for (const guest of guests) {
    await guest.goto('/#friends');
    await press(guest, 'Accepter');
    await guest.getByText('Visiter').waitFor();
  }
  await host.goto('/#friends');
  await host.getByText('Visiter').nth(2).waitFor();
  return { room, talk, friends: await shoot(host) };
}

/** The player sits at the green corner of the board, Lucas at the red one. */
function seatLucas(): void {
  const [red, green] = ['.base.red', '.base.green'].map((base) => document.querySelector(base)!);
  const [guest, player] = [red!, green!].map((base) => base.querySelector('img')!);
  [guest!.src, player!.src] = [player!.src, guest!.src];
  red!.querySelector('b')!.textContent = 'Lucas';
}

async function photographPrototype(browser: Browser, baseURL: string) {
  const page = await browser.newPage({ baseURL, viewport: PHONE, deviceScaleFactor: 2 });
  await page.goto('/studios/cards/original-prototype.html');
  await page.click('#navTabMockups');
  // What stays in sight while the page scrolls would lie over the pictures.
  await page.addStyleTag({ content: 'body > header, .pimlo-banner { position: static !important }' });
  const screen = async (id: string) => {
    await page.click(`[data-scr-id="${id}"]`);
    return shoot(page.locator('.wire'));
  };
  const duel = await screen('scr_5_duel_double_zobra');
  const observer = await screen('scr_6_post_zobra_observer');
  const decks = await screen('scr_9_cards_decks_tiers');
  await page.evaluate(seatLucas);
  const board = await shoot(page.locator('.sim-board'));
  await page.setViewportSize({ width: 1300, height: 900 });
  const wideBoard = await shoot(page.locator('.sim-board'));
  const browserBoard = await shoot(page.locator('#ludoInteractiveStage'));
  await page.setViewportSize(PHONE);
  await page.click('#btnLudoSimTabHome');
  // The buttons are what the board is about.
  await page.addStyleTag({ content: '.sim-brand { display: none !important }' });
  return {
    duel,
    observer,
    decks,
    board,
    wideBoard,
    browserBoard,
    home: await shoot(page.locator('.sim-phone')),
  };
}

const STYLE = `
  body { display: grid; grid-template-columns: 1fr 1fr; gap: 24px; box-sizing: border-box; height: 100vh; margin: 0;
    padding: 24px; background: #1a2a60 }
  div { border-radius: 30px; background: #111d45 50% 0 / cover }
  div:first-child:nth-last-child(3) { grid-column: 1 / -1 }
`;

/** Two or four screens side by side. */
async function hang(page: Page, name: string, height: number, shots: Shot[]): Promise<void> {
  await page.setViewportSize({ width: 880, height });
  const screens = shots.map(
    ([picture, middle = '50% 0']) =>
      `<div style="background-image: url(${picture}); background-position: ${middle}"></div>`,
  );
  await page.setContent(`<style>${STYLE}</style>${screens.join('')}`);
  const webp = await page.evaluate(
    async (png) => {
      const image = new Image();
      image.src = png;
      await image.decode();
      const canvas = document.createElement('canvas');
      [canvas.width, canvas.height] = [image.width, image.height];
      canvas.getContext('2d')!.drawImage(image, 0, 0);
      return canvas.toDataURL('image/webp', 0.8).split(',')[1]!;
    },
    await shoot(page),
  );
  await writeFile(`${FOLDER}/board-${name}.webp`, Buffer.from(webp, 'base64'));
}

const removePages = await buildPages();
const game = await openServer(':memory:');
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: [
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
    // No 3D is in the pictures, and without a graphics card it would take all the time of the machine.
    '--disable-3d-apis',
  ],
});
try {
  const { duel, observer, decks, board, wideBoard, browserBoard, home } = await photographPrototype(
    browser,
    game.url,
  );
  const { room, talk, friends } = await photographApplication(browser, game.url);
  const page = await browser.newPage();
  await hang(page, 'key-screens', 1152, [[home], [room, '50% 55%'], [wideBoard], [duel]]);
  await hang(page, 'four-corners', 1152, [[browserBoard], [board], [board, '50% 100%']]);
  await hang(page, 'together', 1152, [[talk], [decks], [friends], [observer]]);
  await hang(page, 'voice-room', 670, [[talk], [decks]]);
} finally {
  await browser.close();
  await game.stop();
  await removePages();
}
