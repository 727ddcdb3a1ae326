// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { LOCAL_PLAYER, viewFor } from '../../shared/game';
import { type Position, position } from '../../shared/game/fixtures';
import type { Member, Room } from '../../shared/protocol/room';
import { found } from '../core/fixtures';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { setMode } from '../core/whereabouts';
import { fill } from '../kit/fill';
import { tableScreen } from './screen';

// The clock starts at a fixed 1,000,000 ms, against which the last test sets a server time exactly
// 60 seconds ahead.
vi.useFakeTimers({ now: 1_000_000 });

beforeEach(() => {
  // All tests share one state object, so it is refilled in place before each of them. A choice or
  // a room left by one test would otherwise show up in the next drawing.
  Object.assign(state, initialState({ data: {}, recovered: false }), { quickGuideDone: true });
  Object.assign(state.page, { route: 'game' });
  found.profile.name = 'Mireille';
});

const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const text = (selector: string) => find(selector)?.textContent?.replace(/\s+/g, ' ').trim();

/** The table of a local game in which the player sits at P1. */
function show(fields: Position, change: (game: ReturnType<typeof position>) => void = () => {}) {
  // A row may replace the top card, because its fields are spread after the default.
  const game = position({ top: '5c', ...fields });
  // Seat 0 is the person; all other seats are robots.
  game.players.forEach((player, seat) => {
    player.bot = seat > 0;
  });
  // The change runs before the ids are swapped, so callers go on writing 'P1' for the local
  // player.
  change(game);
  // The swap is made in the serialised text, so it reaches the id wherever it stands, as a value,
  // in a list or as a key. The quotes belong to the pattern: without them, 'P10' would be changed
  // too.
  state.offline = JSON.parse(JSON.stringify(game).replaceAll('"P1"', `"${LOCAL_PLAYER}"`));
  draw();
}

/**
 * An explicit undefined also brings in this default. The test without a game therefore depends on
 * the reset having left state.offline empty, not on the argument it passes.
 */
function draw(game = state.offline && viewFor(state.offline, LOCAL_PLAYER, state.table.watchTarget)) {
  fill(document.body, tableScreen(game));
}

test('without a game the table only invites to one', () => {
  draw(undefined);
  expect(text('h1')).toBe('Votre table vous attend');
  expect(find('[data-route="setup"]')).toBeTruthy();
  expect(find('.table-arena, .my-hand')).toBeNull();
});

const attack = { amount: 4, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;
const block = { count: 1, targetId: 'P1', sourceId: 'P2' };

// In the last column, brackets mark a command that is shown but disabled, and an empty text means
// that there is no command at all. The amount of 4 in the attack comes back as 'Piocher 4'.
test.each<[moment: string, fields: Partial<Position>, title: string, commands: string]>([
  ['own turn', {}, 'Votre tour', '(Poser), Piocher'],
  ['a penalty', { attack }, 'Votre tour', '(Poser), Piocher 4'],
  ['a block', { aceAttack: block }, 'Votre tour', '(Poser), Passer'],
  ['a drawn card', { drawnCardId: '0-clubs-4' }, 'Votre tour', '(Poser), Garder'],
  ['another’s turn', { currentPlayerId: 'P2' }, 'Votre main', '(Poser), (Piocher)'],
  [
    'the last answer',
    { duelFinish: { playerId: 'P2', responderId: 'P1' } },
    'Réponse au Zobra',
    '(Poser), Laisser gagner',
  ],
  [
    'the other’s last answer',
    { duelFinish: { playerId: 'P1', responderId: 'P2' }, currentPlayerId: 'P2' },
    'Zobra en attente',
    '',
  ],
  [
    'finished, the round goes on',
    { hands: ['', '9d', '9h'], finishedIds: ['P1'], currentPlayerId: 'P2' },
    'Main observée',
    'Chat et vocal',
  ],
  [
    'end of the round',
    { phase: 'roundOver', loserId: 'P3', finishedIds: ['P1', 'P2'], eliminatedIds: ['P3'] },
    'Zobra !',
    'Chat et vocal',
  ],
])('%s: title and commands', (_, fields, title, commands) => {
  // The row's fields come last, so that a row can deal other hands, as the one with a finished
  // player does with its empty first hand.
  show({ hands: ['4c 6d', '9d', '9h'], ...fields });
  const shown = [...document.querySelectorAll<HTMLButtonElement>('.game-command')];
  expect(text('.hand-title')).toBe(title);
  expect(
    shown.map(({ textContent, disabled }) => (disabled ? `(${textContent})` : textContent)).join(', '),
  ).toBe(commands);
});

test('a robot that plays the hand for a while leaves nothing to touch but the way back', () => {
  show({ hands: ['4c 6d', '9d', '9h'] }, (game) => {
    // 'P1' becomes the local player's id when the game is serialised, so this makes a robot stand
    // in for the person at the screen.
    game.turnClockState = {
      gameId: 'g',
      turn: null,
      inactivity: {},
      temporaryBotIds: ['P1'],
      pausedAt: null,
    };
  });
  // The first drawing, inside show, took place without this id. The table has to be drawn again
  // with the same 'g' that the turn clock carries.
  state.offlineId = 'g';
  draw();
  expect(find('[data-action="reclaim-turn"]')).toBeTruthy();
  expect(text('.my-hand')).toContain('Un robot joue votre main.');
  expect(text('.my-hand'), 'no advice that can’t be followed').not.toContain('Poser');
  expect(find('.game-command')).toBeNull();
  expect(find('.bank-pile')).toHaveProperty('disabled', true);
  expect(find('[data-card][aria-disabled="false"]')).toBeNull();
});

test('the hand: fanned out while it is short, numbered in the order of choice', () => {
  // Gives the tilt of each card, whether the hand is marked as a long one, and the spoken count.
  const look = (hand: string) => {
    show({ hands: [hand, '9d'] });
    const cards = [...document.querySelectorAll<HTMLElement>('.hand-card')];
    return [
      cards.map(({ style }) => Number.parseFloat(style.getPropertyValue('--tilt'))),
      !!find('.many'),
      text('.hand-count'),
    ];
  };
  // Five cards lean in steps of 1.4 around an upright middle one. The sixth card makes the hand
  // flat, and the seventh adds the 'many' mark.
  expect(look('4c 5c 6c 7c 8c')).toEqual([[-2.8, -1.4, 0, 1.4, 2.8], false, '5 cartes']);
  expect(look('4c 5c 6c 7c 8c 9c')).toEqual([[0, 0, 0, 0, 0, 0], false, '6 cartes']);
  expect(look('4c 5c 6c 7c 8c 9c 10c')[1]).toBe(true);
  // The clubs card was chosen first and the diamonds card second, while the hand is dealt the
  // other way round. The numbers therefore read 2, then 1: they follow the choice, not the place
  // in the hand. The choice outlives show, which replaces only the game.
  state.table.selected = ['0-clubs-8', '0-diamonds-8'];
  expect(look('8d 8c')[2]).toBe('2 cartes');
  expect([...document.querySelectorAll('.select-number')].map(({ textContent }) => textContent)).toEqual([
    '2',
    '1',
  ]);
  expect(find('[data-action="play-cards"]')?.textContent).toBe('Poser 2');
});

test('seats tell who plays, who is through and who has left; the loser of a round keeps the seat', () => {
  const seats = () =>
    [...document.querySelectorAll<HTMLElement>('[data-player]')].map((seat) =>
      seat.getAttribute('aria-label'),
    );
  const round = { hands: ['4c 6d', '9d', '', '7c', '8c'], finishedIds: ['P3'], eliminatedIds: ['P5'] };
  show(round, ({ players }) => {
    // P3 has both finished and withdrawn, and the label must still say 'Main terminée'. P4 has
    // only withdrawn and reads 'A quitté'.
    players[2]!.withdrawn = true;
    players[3]!.withdrawn = true;
  });
  // P5 is eliminated and has no seat while the round is being played, so four labels are left of
  // five players.
  expect(seats()).toEqual([
    'Mireille · À vous de jouer · 2 cartes',
    'P2 · En attente · 1 carte',
    'P3 · Main terminée · 0 cartes',
    'P4 · A quitté · 1 carte',
  ]);
  // Once the round is over and P5 is its loser, the same elimination no longer takes the seat
  // away.
  show({ ...round, phase: 'roundOver', loserId: 'P5' });
  expect(seats()).toHaveLength(5);
});

test('names and events are text, whatever they hold', () => {
  // Parsed as markup, this text would become an img element. The test looks for that element, and
  // then for the text itself, unchanged.
  const bad = '<img src=x onerror=alert(1)>';
  show({ hands: ['4c', '9d', '9h'], finishedIds: ['P1'], currentPlayerId: 'P2' }, (game) => {
    for (const player of game.players) player.name = bad;
    game.events = [{ id: 1, kind: 'play', text: bad }];
  });
  expect(find('img[onerror]')).toBeNull();
  expect(text('[data-player="P2"] .player-name')).toBe(bad);
  expect(text('.table-activity li')).toBe(bad);
});

test('a lost player’s time runs on through every drawing of the same record', () => {
  show({ hands: ['4c', '9d', '9h'] });
  const game = viewFor(state.offline!, LOCAL_PLAYER);
  // Without a bot flag, these members pass the filter of the reconnection notice.
  const away = (id: string, reconnectUntil: number): Member => ({
    id,
    name: id,
    connected: false,
    reconnectUntil,
  });
  // The server's clock is a minute ahead of ours.
  const serverTime = 1_060_000;
  setMode('online');
  // Only the fields that this drawing reads are filled in, hence the cast.
  state.online.room = {
    members: [away('Awa', serverTime + 9500), away('Milo', serverTime - 1)],
    serverTime,
    game,
  } as Room;
  draw(game);
  const line = () => text('.reconnections');
  const told = (awa: number) =>
    `Awa : retour possible, robot dans ${awa} s. Milo : retour possible, robot dans 0 s. Le joueur pourra reprendre sa main après le relais.`;
  // Awa has 9,500 ms left, which is rounded up to 10 s. Milo's time ended 1 ms ago and shows as 0,
  // not as a negative number.
  expect(line()).toBe(told(10));
  // This moves the faked clock as well as the timers. The room still carries its old serverTime,
  // so the time that has passed must come from our own clock: 9,500 - 4,000 = 5,500 ms, shown as 6
  // s.
  vi.advanceTimersByTime(4000);
  draw(game);
  expect(line()).toBe(told(6));
});
