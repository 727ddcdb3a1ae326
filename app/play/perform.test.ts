// @vitest-environment happy-dom
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { setTemporaryBot, viewFor, withdrawPlayer } from '../../shared/game';
import { idsIn, localGame, type Position } from '../../shared/game/fixtures';
import type { Room } from '../../shared/protocol/room';
import '../core/boot';
import { bringAbout, type Situation } from '../core/fixtures';
import { installHub } from '../core/hub';
import { initialState } from '../core/initial-state';
import { persist } from '../core/persist';
import { state } from '../core/state';
import { syncPending } from '../shell/busy';
import { closeModal, modal } from '../shell/dialog';
import { chooseSuit, chooseTarget, playSelected } from './choices';
import { perform } from './perform';
import { selectCard } from './selection';

const element = (selector: string) => document.querySelector<HTMLElement>(selector)!;
const toasted = () => element('#toast-root').textContent;

/** Deals the position, and draws as much of the table as a tap on a card changes. */
function deal(from: Position, changes: Situation = {}) {
  // The game goes straight into the shared state, bypassing the setup screens. Buttons are made
  // for the first seat alone, whose hand is the local player's, because taps look for their card
  // in the page. The selection is emptied since some tests deal twice.
  const offline = localGame(from);
  Object.assign(state, { offline, offlineId: 'game' });
  bringAbout(changes);
  state.table.selected = [];
  const cards = offline.players[0]!.hand.map(({ id }) => `<button data-card="${id}"></button>`);
  element('#app').innerHTML =
    `${cards.join('')}<p class="selection-preview"></p><button data-action="play-cards"></button>`;
  // Turns a readable name such as "8c" into the id of the first matching card in the player's
  // hand; `tap` accepts several names and taps them in the order written.
  const id = (name: string) => idsIn(offline, 'you', name)[0]!;
  const tap = (names: string) => {
    for (const name of names.split(' ')) selectCard(id(name));
  };
  return { tap, id };
}

// What the last moves still want to save is not left for a page that is gone.
afterAll(() => void persist());
// The state is one module-wide object, so page, state and hub are all set up anew; a selection or
// dialog left by one test would otherwise reach the next.
beforeEach(() => {
  document.body.innerHTML = ['app', 'modal-root', 'network-status', 'toast-root']
    .map((id) => `<div id="${id}"></div>`)
    .join('');
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: 'https://jeu.example' });
  Object.assign(state.page, { route: 'game' });
  // `perform` refuses to move while the table is busy, so the table starts out still and a test
  // that wants motion has to ask for it.
  Object.assign(state.table, { dealUntil: 0, motionUntil: 0, presentationPending: false });
  Object.assign(state.online, { room: undefined });
  // The dialogs are the real ones and land in `#modal-root`, where tests can read them. Drawing is
  // replaced by an empty mock, and a pending task runs at once.
  installHub({ render: vi.fn(), modal, closeModal, pending: async (_, task) => task() });
  syncPending();
});

// The columns are the title, the cards tapped first, the card under test and the selection
// expected afterwards. In the third row 8d was number 2 and becomes number 1 once 8c is given
// back, which the comparison of the numbers checks.
it.each<[string, string, string, string[]]>([
  ['takes another card instead', '8c', '5d', ['5d']],
  ['adds the second card of a double', '8c', '8d', ['8c', '8d']],
  ['gives a card back and numbers the rest anew', '8c 8d', '8c', ['8d']],
  ['keeps the choice when the card can’t be played', '8c', '9h', ['8c']],
])('a tap %s', (_, before, tapped, after) => {
  const { tap, id } = deal({ hands: ['8c 8d 5d 9h 2h', '4h 3h'], top: '5c' });
  tap(before);
  tap(tapped);
  expect(state.table.selected).toEqual(after.map(id));
  const numbers = after.map((name) => element(`[data-card="${id(name)}"][aria-pressed="true"]`).textContent);
  expect(numbers).toEqual(after.map((_, index) => String(index + 1)));
  expect(document.querySelectorAll('.select-number')).toHaveLength(after.length);
  expect(element('[data-action]').textContent).toBe(after.length > 1 ? 'Poser 2' : 'Poser');
  expect(element('.selection-preview').textContent).toContain(`${after.length} carte`);
});

// The same tap is made twice. During the deal it is ignored in silence; once `dealUntil` is 0, the
// turn of P2 is the reason and is told to the player. Neither tap selects anything.
it('says why a card stays where it is, and nothing while the cards are dealt', () => {
  const { tap } = deal(
    { hands: ['8c 9h', '4h'], currentPlayerId: 'P2' },
    { table: { dealUntil: Date.now() + 1000 } },
  );
  tap('8c');
  expect(toasted()).toBe('');
  state.table.dealUntil = 0;
  tap('8c');
  expect(toasted()).toBe('Vos cartes seront disponibles à votre tour.');
  expect(state.table.selected).toEqual([]);
});

// A lone 7 is refused at the tap, for playing it would end the hand. With two 7s each tap is
// accepted, but together they empty the hand, so the refusal moves to the preview and the disabled
// button.
it('lets nobody try to end with a special card where the rules forbid it', () => {
  const { tap } = deal({ hands: ['7c', '4h 6h'], rules: { finishSpecial: false } });
  tap('7c');
  expect(state.table.selected).toEqual([]);
  expect(toasted()).toContain('La fin par 7, Valet, As ou joker est désactivée');

  deal({ hands: ['7c 7d', '4h 6h'], rules: { finishSpecial: false } }).tap('7c 7d');
  expect(element('.selection-preview').textContent).toContain('Gardez une autre carte');
  expect(element('[data-action="play-cards"]').matches(':disabled')).toBe(true);
});

const ATTACK = { amount: 4, hasJoker: false, lastRank: '7', sourceId: 'P3' } as const;

// Under the penalty the dialog offers the two opponents and not the player. Choosing P3 passes
// over P2 and hands the 4 on unchanged. Without a penalty the same queen is played at once, and
// the turn goes to P2 as usual.
it('asks a queen for her target, and only under a penalty', async () => {
  const { tap } = deal({ hands: ['Qc 9h', '4h 6h', '4d 6d'], attack: ATTACK });
  tap('Qc');
  await playSelected();
  const targets = Array.from(document.querySelectorAll<HTMLElement>('[data-target]'));
  expect(targets.map(({ dataset }) => dataset.target)).toEqual(['P2', 'P3']);
  await chooseTarget('P3');
  expect(element('#modal-root').childElementCount).toBe(0);
  expect(state.offline).toMatchObject({ currentPlayerId: 'P3', attack: { amount: 4 } });

  deal({ hands: ['Qc 9h', '4h 6h', '4d 6d'] }).tap('Qc');
  await playSelected();
  expect(state.offline!.currentPlayerId).toBe('P2');
});

// Three deals, three outcomes: the chosen suit becomes the required one; a closed dialog drops the
// waiting play, so a late choice leaves the version at 1; and a jack that is the last card ends
// the hand without a question.
it('asks a jack for the family, unless it is the last card', async () => {
  deal({ hands: ['Jc 9h', '4h 6h', '4d 6d'] }).tap('Jc');
  await playSelected();
  await chooseSuit('hearts');
  expect(state.offline).toMatchObject({ requiredSuit: 'hearts', currentPlayerId: 'P2' });

  deal({ hands: ['Jc 9h', '4h 6h', '4d 6d'] }).tap('Jc');
  await playSelected();
  closeModal();
  await chooseSuit('hearts');
  expect(state.offline!.version).toBe(1);

  deal({ hands: ['Jc', '4h 6h', '4d 6d'] }).tap('Jc');
  await playSelected();
  expect(state.offline!.finishedIds).toEqual(['you']);
});

// The player's seat is held by a robot when the round ends. An ordinary move would be refused
// until the seat is taken back, but `nextRound` is let through and takes it back itself. The
// record's `gameId` must equal the `offlineId` set by `deal`, or the clock would replace it with
// an empty one.
it('gives whoever has the next round dealt the hand that a robot has played', async () => {
  deal({ hands: ['8c', '4h', '6h'], phase: 'roundOver', finishedIds: ['P2', 'you'], loserId: 'P3' });
  const clock = { gameId: 'game', turn: null, inactivity: {}, pausedAt: null };
  state.offline = {
    ...setTemporaryBot(state.offline!, 'you', true),
    turnClockState: { ...clock, temporaryBotIds: ['you'] },
  };
  await perform({ type: 'nextRound' });
  expect(state.offline).toMatchObject({ phase: 'playing', turnClockState: { temporaryBotIds: [] } });
  expect(state.offline!.players[0]!.bot).toBe(false);
});

/**
 * The cast lets a test give just the fields of the room that matter to it.
 */
const online = (changes: Partial<Room>): Situation => ({
  page: { mode: 'online' },
  online: { room: { code: 'AB12CD', serverTime: 1, ...changes } as Room },
});

// The changes are functions because they build on `state.offline` and the current time, which are
// right only after the deal inside the test. A room in its lobby counts as no game here, since the
// move is a draw; the lobby's game serves `nextRound` alone.
it.each<[string, () => Situation]>([
  ['Les cartes terminent leur animation.', () => ({ table: { motionUntil: Date.now() + 1000 } })],
  ['Les cartes terminent leur animation.', () => ({ table: { presentationPending: true } })],
  ['Commencez une partie.', () => ({ offline: undefined })],
  ['Commencez une partie.', () => online({ inLobby: true, game: viewFor(state.offline!, 'you') })],
  [
    'Attendez la reconnexion avant de jouer.',
    () => ({
      ...online({ game: viewFor(state.offline!, 'you') }),
      auths: { 'https://jeu.example': { id: 'you', token: 't' } },
    }),
  ],
  ['Vous avez quitté ce tournoi.', () => ({ offline: withdrawPlayer(state.offline!, 'you') })],
  ['Ce n’est pas votre tour.', () => ({ offline: { ...state.offline!, currentPlayerId: 'P2' } })],
])('refuses a move with "%s": %o', async (sentence, changes) => {
  // The card is tapped before the change is made, so there is a selection to lose. Comparing by
  // identity then shows that a refused move replaced neither the game nor the selection.
  const { tap } = deal({ hands: ['8c 9h', '4h 6h', '4d 6d'] });
  tap('8c');
  bringAbout(changes());
  const { offline } = state;
  const { selected } = state.table;
  await expect(perform({ type: 'draw' })).rejects.toThrow(sentence);
  expect(state.offline).toBe(offline);
  expect(state.table.selected).toBe(selected);
});

it('starts the next round of a room from its lobby', async () => {
  const over = {
    ...viewFor(localGame({ hands: ['8c', '4h'] }), 'you'),
    phase: 'roundOver',
    version: 31,
  } as const;
  bringAbout(online({ inLobby: true, game: over }));
  // `perform` stops before sending anything unless the connection reads "connected".
  bringAbout({
    auths: { 'https://jeu.example': { id: 'you', token: 't' } },
    online: { connection: 'connected' },
  });
  // Answers with the current room, so that the reply has the shape of one, and keeps the request
  // for the check below.
  const send = vi.fn(async (_: string, options: RequestInit) =>
    Response.json({ ...state.online.room, sent: options.body }),
  );
  vi.stubGlobal('fetch', send);
  await perform({ type: 'nextRound' });
  // The action was given without a version; the 31 shows that `perform` took it from the room's
  // finished game.
  expect(JSON.parse(String(send.mock.calls[0]![1].body))).toMatchObject({
    type: 'action',
    action: { type: 'nextRound', version: 31 },
  });
});
