/*
 * Checks by measurement that nothing on the table is covered, cut off or out of reach, in many
 * situations and window sizes. `MOMENTS` names the situations; `table` turns one of them and a
 * number of players into a stored game, and `faults` inspects the open page and returns a list of
 * sentences that must be empty. The last tests instead freeze the page while a penalty is shown
 * and measure what it hides.
 */
import type { Page } from '@playwright/test';
import { type Position, position } from '../shared/game/fixtures';
import type { GameState } from '../shared/game/types';
import { asReturningPlayer, expect, test } from './game-server';
import { WINDOWS } from './windows';

const NAMES = ['Mireille', 'Awa', 'Jean-Baptiste', 'Maximilienne de Montmorency', 'Li', 'Noé'];

const ids = (count: number) => Array.from({ length: count }, (_, index) => `P${index + 1}`);

/** What can be on the table, by how many people sit there. */
const MOMENTS: Record<string, (players: number) => Partial<Position>> = {
  'attack on a full hand': () => ({
    top: '7h',
    attack: { amount: 4, hasJoker: false, lastRank: '7', sourceId: 'P2' },
  }),
  'joker on the pile': () => ({ top: 'red' }),
  'a jack asks for a suit': () => ({ top: 'Jh', requiredSuit: 'spades' }),
  // P1, who becomes the player, is already out, so the turn belongs to P3. This needs at least
  // three players, which is why the loop below starts at 3 for this moment.
  watching: (players) => ({ finishedIds: ['P1'], currentPlayerId: `P${Math.min(players, 3)}` }),
  'last answer of a duel': (players) => ({
    duelFinish: { playerId: 'P2', responderId: 'P1' },
    finishedIds: ids(players).slice(2),
  }),
  'end of the round': (players) => ({
    phase: 'roundOver',
    // Somebody else has won, so that the player stands among the others.
    finishedIds: ids(players).slice(0, -1).reverse(),
    eliminatedIds: [`P${players}`],
    loserId: `P${players}`,
  }),
  'end of the tournament': () => ({
    phase: 'tournamentOver',
    winnerId: 'P2',
    loserId: 'P1',
    finishedIds: ['P2'],
  }),
};

/**
 * Three cards of one rank: seat 3 gets `5c 5d 5s`, seat 8 the tens, and seat 9 starts again with
 * the twos. The repeated cards are possible because the game has eight decks.
 */
const handOf = (seat: number) => ['c', 'd', 's'].map((suit) => `${2 + (seat % 9)}${suit}`).join(' ');

function table(moment: string, players: number): GameState {
  const change = MOMENTS[moment]!(players);
  const isLong = moment === 'attack on a full hand';
  // Those who hold no cards. In a duel P2 is added to the finished ones, because `finishedIds`
  // there starts only at P3.
  const out = new Set([...(change.finishedIds ?? []), ...(change.duelFinish ? ['P2'] : [])]);
  const own = change.duelFinish
    ? '4c'
    : isLong
      ? '4c 7s Kd 9h black 2s 3d 10d 5h Qs Js 8d'
      : '4c 7s Kd 9h black';
  // Being out is checked before the seat, so P1 also gets an empty hand when watching or when the
  // round is over.
  const hands = ids(players).map((id, seat) => (out.has(id) ? '' : seat === 0 ? own : handOf(seat)));
  const game = position({ hands, deckCount: 8, ...change });
  // Names repeat after six seats, which puts the very long one at seats 3, 9 and 15. Seat 0 is the
  // player, the others are robots.
  game.players.forEach((player, seat) => {
    player.name = NAMES[seat % NAMES.length]!;
    player.bot = seat > 0;
  });
  // The player's id becomes `you` wherever it occurs, in lists and single fields alike. The quotes
  // belong to the search text, so `"P10"` to `"P19"` stay as they are.
  return JSON.parse(JSON.stringify(game).replaceAll('"P1"', '"you"'));
}

/** Everything that lies over something else, or where nobody can reach it; an empty list is a good table. */
const faults = (page: Page) =>
  page.evaluate(() => {
    const found: string[] = [];
    // Elements with `visibility: hidden` are left out too, although they still have boxes.
    const all = (selector: string) =>
      [...document.querySelectorAll<HTMLElement>(selector)].filter((element) =>
        element.checkVisibility({ visibilityProperty: true }),
      );
    const name = (element: Element) =>
      element.getAttribute('aria-label') ?? element.textContent?.trim() ?? '';
    const room = document.querySelector('.table-arena')!.getBoundingClientRect();

    // These share the table and are all compared with one another. A mascot or decor marked
    // `no-room` is not counted.
    const things = all(
      '[data-player], .bank-pile .deck-back, #top-card > .card-image, .pile small, .table-mascot:not(.no-room), .table-decor:not(.no-room)',
    );
    // The tilted card may reach a pixel or two over its own place.
    const covers = (one: DOMRect, other: DOMRect) =>
      Math.min(one.right, other.right) - Math.max(one.left, other.left) > 2 &&
      Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) > 2;
    const findOverlaps = (elements: HTMLElement[]) => {
      // Boxes are measured once up front and then compared pair by pair, so twenty seats do not
      // mean a new measurement for each pair.
      const boxes = elements.map((element) => element.getBoundingClientRect());
      elements.forEach((element, index) => {
        for (let other = index + 1; other < elements.length; other++)
          if (covers(boxes[index]!, boxes[other]!))
            found.push(`${name(element)} lies over ${name(elements[other]!)}`);
      });
    };
    for (const thing of things) {
      const { left, right, top, bottom } = thing.getBoundingClientRect();
      if (left < 0 || right > room.right + 1 || top < room.top - 1 || bottom > room.bottom + 1)
        found.push(`outside the table: ${name(thing)}`);
    }
    findOverlaps(things);
    for (const { clientWidth } of all('#top-card'))
      if (clientWidth < 55) found.push(`the card to be answered is ${clientWidth} px wide`);
    // Only elements of the same call are compared, so each of these three lines is a group of its
    // own.
    findOverlaps(all('.hand-title, .hand-count, .quick-guide'));
    findOverlaps(all('.spectator-line, span.hand-card:first-child, .hand-actions button'));
    findOverlaps(all('.table-top, .places, .result-words > *, .end-round-actions > *, .table-companion'));

    const row = document.querySelector('.hand-scroller')!.getBoundingClientRect();
    // Without cards `Math.min()` gives Infinity, and then no seat can lie below the highest card.
    const highest = Math.min(...all('.hand-card').map((card) => card.getBoundingClientRect().top));
    for (const seat of all('[data-player]')) {
      const { left, right, bottom } = seat.getBoundingClientRect();
      if (bottom > highest && left < row.right && right > row.left) found.push(`cards cover ${name(seat)}`);
    }

    // Taken without the visibility filter on purpose: a hidden sign is itself a fault and would
    // otherwise drop out of the list.
    for (const sign of document.querySelectorAll('.asked-suit')) {
      if (!sign.checkVisibility()) found.push('the suit that is asked for has no sign');
      for (const seat of all('[data-player]'))
        if (covers(sign.getBoundingClientRect(), seat.getBoundingClientRect()))
          found.push(`the sign of the suit covers ${name(seat)}`);
    }
    const labels = all('.player-name > *');
    // How many letters must be readable in full: with up to four labels 13, just enough for
    // `Jean-Baptiste`; with more only 5, so `Awa` must be whole while `Mireille` may be cut. The
    // longest name may be cut at any table.
    const whole = labels.length > 4 ? 5 : 13;
    for (const label of labels)
      if (label.textContent!.length <= whole && label.scrollWidth > label.clientWidth + 1)
        found.push(`cut short: ${label.textContent}`);

    // The initial has to sit in the middle of its avatar, with at most 2 px between the two
    // centres.
    for (const initial of all('.profile-avatar > span')) {
      const middle = (element: Element) => {
        const { left, top, width, height } = element.getBoundingClientRect();
        return [left + width / 2, top + height / 2] as const;
      };
      const [x, y] = middle(initial);
      const [centerX, centerY] = middle(initial.parentElement!);
      if (Math.hypot(x - centerX, y - centerY) > 2) found.push(`beside its place: ${name(initial)}`);
    }
    for (const place of all('.place'))
      if (!place.querySelector('.place-name')?.clientWidth) found.push(`nameless: ${name(place)}`);

    // The topmost element at the point must be the target or lie inside it. Outside the window
    // there is no such element, and `contains(null)` is false, so that counts as unreachable too.
    const isHit = (target: Element, x: number, y: number) => target.contains(document.elementFromPoint(x, y));
    for (const control of all('.table-top button, .my-hand button:not([data-card]), .end-round button')) {
      const { left, top, width, height } = control.getBoundingClientRect();
      if (!isHit(control, left + width / 2, top + height / 2)) found.push(`out of reach: ${name(control)}`);
    }
    for (const card of all('[data-card]')) {
      // A long hand scrolls, so each card is brought into view before it is tested. `instant`
      // matters because the box is read on the next line. This moves the cards, so it comes after
      // the checks that measure the hand as it first stands.
      card.scrollIntoView({ inline: 'center', block: 'nearest', behavior: 'instant' });
      const { left, top, width, height } = card.getBoundingClientRect();
      // Only the left third has to be free, as neighbours may overlap the rest. For a card 60 px
      // wide at x = 100 the points are at 106 and about 120.
      for (const share of [0.1, 0.33])
        if (!isHit(card, left + share * width, top + height / 2)) found.push(`covered: ${name(card)}`);
    }
    if (document.documentElement.scrollWidth > innerWidth) found.push('the page scrolls sideways');
    if (document.documentElement.scrollHeight > innerHeight) found.push('the page scrolls');
    return found;
  });

for (const moment of Object.keys(MOMENTS)) {
  for (const players of [moment === 'watching' ? 3 : 2, 4, 9, 20]) {
    test(`${moment}, ${players} players: nothing is covered in any window`, async ({ page }) => {
      await asReturningPlayer(page, { offline: table(moment, players), offlineId: 'layout' });
      await page.goto('/#game');
      await expect(page.locator('.table-preparation')).toHaveCount(0);
      // Who reads larger letters at the fullest table has the least room.
      for (const letters of players === 20 && !moment.startsWith('end') ? ['100%', '130%'] : ['100%']) {
        // Style tags add up, and of equal rules the later one wins, so the 130% replaces the 100%
        // from the round before.
        await page.addStyleTag({ content: `html { font-size: ${letters} }` });
        for (const [width, height] of WINDOWS) {
          await page.setViewportSize({ width, height });
          // For a moment everything stands where the window before had room for it.
          await page.waitForTimeout(100);
          // The robots play on meanwhile, and while cards fly the commands rest.
          await expect.poll(() => faults(page), `${width} × ${height}, letters of ${letters}`).toEqual([]);
        }
      }
    });
  }
}

/** The table stands still as soon as the penalty is written, as for a player who looks away: it is gone soon otherwise. */
const stopAtPenalty = () =>
  new MutationObserver((_, observer) => {
    const penalty = document.querySelector('.announcement.penalty');
    if (!penalty) return;
    // Disconnected first, so that the steps below happen only once.
    observer.disconnect();
    // Finishing puts the label where its animation ends, so that the measurement does not depend
    // on the moment. Endless animations are skipped because `finish()` throws for them.
    for (const animation of penalty.getAnimations({ subtree: true }))
      if (animation.effect!.getComputedTiming().endTime !== Infinity) animation.finish();
    // An own property hides the inherited getter, so code that reads `document.hidden` now gets
    // true. The event makes listeners look at it.
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }).observe(document.body, { childList: true, subtree: true });

for (const players of [2, 4, 9]) {
  test(`${players} players: a penalty is written where it hides nobody else`, async ({ page }) => {
    await asReturningPlayer(page, { offline: table('attack on a full hand', players), offlineId: 'layout' });
    await page.goto('/#game');
    // The observer has to be watching before the cards are drawn, or the penalty could come and go
    // unseen.
    await page.evaluate(stopAtPenalty);
    await page.locator('.hand-actions').getByRole('button', { name: 'Piocher 4 cartes' }).click();
    const penalty = page.locator('.announcement.penalty');
    await expect(penalty).toContainText('Pénalité +4');
    // Counts the boxes that share any area with the penalty; touching edges are fine. The player's
    // own seat is excepted, since the penalty is theirs.
    const hidden = await penalty.evaluate((label) => {
      const { left, right, top, bottom } = label.getBoundingClientRect();
      const others = document.querySelectorAll(
        '[data-player]:not([data-player="you"]), .pile > .card-image, .deck-back',
      );
      return [...others].filter((other) => {
        const box = other.getBoundingClientRect();
        return box.left < right && left < box.right && box.top < bottom && top < box.bottom;
      }).length;
    });
    expect(hidden).toBe(0);
    await page.setViewportSize({ width: 1440, height: 900 });
    // Mireille is the player here, as seat 0 takes the first of the names.
    await expect(page.getByText('Mireille pioche 4 cartes de pénalité.').first()).toHaveCSS('opacity', '1');
  });
}
