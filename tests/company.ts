/*
 * Gives tests a fixture that creates people on the running game server and lets each of them open
 * pages. A guest is a plain player, while a member also registers and confirms an address by the
 * code from the mail. Both go through `enter`, whose `open` makes a new browser context for every
 * page, stores the session in it and only then goes to the route. The contexts are closed once the
 * test is over.
 */
import type { Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { player, type TestPlayer } from '../server/test-kit';
import type { Session } from '../shared/protocol/session';
import { asReturningPlayer, test as base } from './game-server';
import { keepMessages } from './messages';

export const PASSWORD = 'une longue soirée de cartes';

export interface Person extends TestPlayer {
  email: string;
  /** Opens a page of this person, on a device of its own. */
  open(route: string, saved?: Partial<SavedState>, session?: Session): Promise<Page>;
}

interface Company {
  guest(name: string): Promise<Person>;
  /** A player with an account and a confirmed address. */
  member(name: string): Promise<Person>;
}

/** `test` with people who have their own sessions and devices. */
export const test = base.extend<{ company: Company }>({
  company: async ({ browser, game }, use) => {
    const server = game.url.replace(/\/$/, '');
    const pages: Page[] = [];
    const enter = (someone: TestPlayer, name: string, email = ''): Person => ({
      ...someone,
      email,
      async open(route, saved, session = someone.session) {
        const context = await browser.newContext({ baseURL: game.url, reducedMotion: 'reduce' });
        const page = await context.newPage();
        pages.push(page);
        await keepMessages(page);
        const auths = { [server]: session };
        // `saved` is spread last, so an `auths` in it replaces the session given here altogether.
        await asReturningPlayer(page, { profile: { name, avatar: 'gold' }, auths, ...saved });
        await page.goto(`/#${route}`);
        return page;
      },
    });
    await use({
      guest: async (name) => enter(await player(server, name), name),
      async member(name) {
        const guest = await player(server, name);
        const email = `${guest.id}@exemple.fr`;
        const form = { name, email, password: PASSWORD, confirmation: PASSWORD, consent: true };
        const { data } = await guest.post<Session>('/v1/account/register', form);
        const member = await player(server, name, data);
        // The mail shows the code in two groups: `123 456` is sent back as `123456`.
        const [, first, last] = /(\d{3}) (\d{3})/.exec(await game.mailTo(email))!;
        await member.post('/v1/account/verify', { code: first! + last! });
        return enter(member, name, email);
      },
    });
    for (const page of pages) await page.context().close();
  },
});
