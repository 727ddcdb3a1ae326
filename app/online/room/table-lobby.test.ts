// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import type { GameView } from '../../../shared/game';
import type { Room } from '../../../shared/protocol/room';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { tableLobby } from './table-lobby';

/**
 * The player's stored name differs from the profile's, so the expected name plate "Mireille"
 * proves that the own card shows the profile. The bot has no atTable, yet must still be shown as
 * seated.
 */
const members = [
  { id: 'me', name: 'old name', connected: true },
  { id: 'awa', name: 'Awa', connected: true, atTable: true, spectating: true },
  { id: 'bot-1', name: 'Nova', bot: true, connected: true },
];
/**
 * The player has already finished this round, which is why the unchanged room offers to watch the
 * table.
 */
const game = { round: 2, phase: 'playing', players: [{ id: 'me', finished: true }] } as GameView;

/**
 * Runs of white space shrink to one space, so line breaks in the templates don't matter to the
 * comparisons.
 */
const lines = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent!.replace(/\s+/g, ' ').trim());

/**
 * Overrides are spread last and win over the defaults. The room goes into the state as well as to
 * the view, so both agree.
 */
function show(change: Partial<Room> = {}) {
  const room = {
    code: 'ABC123',
    hostId: 'me',
    members,
    game,
    inLobby: true,
    canJoinTable: true,
    ...change,
  } as Room;
  state.online.room = room;
  fill(document.body, tableLobby(room));
}

// The entry under the current server makes "me" the player's identity, and the open connection
// keeps the buttons enabled.
beforeEach(() => {
  const auths = { s: { id: 'me', token: '' } };
  Object.assign(state, { server: 's', auths, profile: { name: 'Mireille' } });
  Object.assign(state.page, { mode: 'online' });
  Object.assign(state.online, { connection: 'connected' });
});

// The own card has no button at all. A person can be befriended or excluded, a bot just excluded,
// which gives three labels for Awa and one for Nova.
test('who is where, and what the host may do about it', () => {
  show();
  expect(lines('h1, .felt-heading .pill')).toEqual(['Votre salon', '3 / 20']);
  expect(lines('.name-plate')).toEqual(['Mireille', 'Awa', 'Nova']);
  expect(lines('.member-card > small')).toEqual(['Hôte · Au salon', 'À la table', 'Robot à la table']);
  expect(lines('.member-card > .pill')).toEqual(['Au salon', 'Observe la partie', 'En partie']);
  const named = [...document.querySelectorAll('.member-card button')].map((button) =>
    button.getAttribute('aria-label'),
  );
  expect(named).toEqual([
    'Actions pour Awa',
    'Ajouter ce joueur à mes amis',
    'Exclure Awa du salon',
    'Exclure Nova du salon',
  ]);
});

// Crosses a running and a finished tournament with waiting and not waiting, for a player who has
// withdrawn; neither sentence about play going on may outlive the tournament.
test('a game that is over goes on for nobody', () => {
  const players = [{ id: 'me', withdrawn: true }];
  const told = (phase: string, inLobby: boolean) => {
    show({ game: { ...game, phase, players } as GameView, inLobby });
    return lines('.page-title p')[0];
  };
  expect(told('playing', true)).toContain('Votre remplaçant poursuit la partie.');
  expect(told('playing', false)).toBe('La partie continue à votre table.');
  expect(told('tournamentOver', true)).not.toContain('poursuit');
  expect(told('tournamentOver', false)).not.toContain('continue');
});

// Each row changes the default room and lists the buttons in their order. A closed table leaves a
// notice and no button; in the last row the player is no longer among the players, so the label
// falls back to the plain return.
test.each<[string, Partial<Room>, string[]]>([
  ['finished, back to watching', {}, ['Observer la table']],
  ['the tournament is over', { game: { ...game, phase: 'tournamentOver' } }, ['Voir les résultats']],
  ['the table is closed', { canJoinTable: false }, []],
  ['not waiting', { inLobby: false }, ['Revenir à la table']],
  [
    'the next round can begin',
    { game: { ...game, phase: 'roundOver', players: [] }, canStartNextRound: true },
    ['Manche suivante', 'Revenir à la table'],
  ],
])('%s', (_, change, ways) => {
  show(change);
  expect(lines('.lobby-start button')).toEqual(ways);
});
