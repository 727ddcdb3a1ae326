// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import type { GameView, PlayerView } from '../../../shared/game';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { finishingOrder } from './places';
import { roundSummary } from './summary';

/**
 * The name is the id in capitals, which makes it easy to tell in the expected sentences.
 */
const seat = (id: string, more: Partial<PlayerView> = {}) =>
  ({ id, name: id.toUpperCase(), ...more }) as PlayerView;

/** Heading, sentences and buttons of the result, a disabled button in brackets. */
function summary(game: Partial<GameView>) {
  // The usual table has the viewer, a robot, and a robot that took over from a player who left. A
  // test can replace the whole list through its own players.
  const players = [seat('you'), seat('awa', { bot: true }), seat('milo', { bot: true, withdrawn: true })];
  // The two lists are spread or searched while drawing, so they need to be arrays even where a
  // test does not care about them.
  fill(document.body, roundSummary({ players, eliminatedIds: [], finishedIds: [], ...game } as GameView));
  // One selector for all three tags returns the texts in the order of the page, not grouped by
  // tag. Buttons are added after them.
  const texts = (selector: string) =>
    [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);
  // Only buttons that carry an action count. The action is part of the expected line, since two
  // buttons with the same words can lead to different places.
  const buttons = [...document.querySelectorAll<HTMLButtonElement>('button[data-action]')].map(
    ({ textContent, disabled, dataset }) =>
      disabled ? `(${textContent})` : `${textContent} → ${dataset.action}`,
  );
  return [...texts('h2, p, small'), ...buttons];
}

beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    auths: { s: { id: 'you' } },
    server: 's',
  });
  Object.assign(state.online, { room: undefined });
});

const NEXT = ['Manche suivante → next-round', 'Retour à l’accueil → round-lobby'];
const AGAIN = ['Nouvelle partie → setup', 'Retour à l’accueil → round-lobby'];

test.each<[string, Partial<GameView>, string[]]>([
  [
    'qualified',
    { phase: 'roundOver', loserId: 'awa' },
    [
      'Manche terminée',
      'AWA ne jouera pas la prochaine manche.',
      'Vous êtes qualifié pour la prochaine manche.',
      ...NEXT,
    ],
  ],
  [
    'beaten',
    { phase: 'roundOver', loserId: 'you' },
    [
      'Manche terminée',
      'YOU ne jouera pas la prochaine manche.',
      'Vous restez dans le salon en spectateur\u202f: observez les mains et continuez à discuter.',
      'Manche suivante → next-round',
      'Chat et vocal → chat',
      'Retour à l’accueil → round-lobby',
    ],
  ],
  [
    'won',
    { phase: 'tournamentOver', winnerId: 'you' },
    ['Vous remportez la partie\u202f!', 'YOU remporte Korvane.', ...AGAIN],
  ],
  [
    'a robot won',
    { phase: 'tournamentOver', winnerId: 'awa' },
    ['Partie terminée', 'Robot AWA remporte Korvane.', ...AGAIN],
  ],
  [
    'a robot won for somebody who left',
    { phase: 'tournamentOver', winnerId: 'milo' },
    ['Partie terminée', 'Robot remplaçant de MILO remporte Korvane.', ...AGAIN],
  ],
])('%s', (_, game, lines) => {
  expect(summary(game)).toEqual(lines);
});

test('a stand-in wins for its player, also after the page was opened anew', () => {
  const players = [seat('you', { bot: true })];
  const turnClockState = { gameId: 'g', temporaryBotIds: ['you'] };
  Object.assign(state, { offlineId: 'g', offline: { turnClockState } });
  Object.assign(state.table, { offlineTurnClock: undefined });
  // Two lines are enough here. The third would tell that a robot played for the viewer.
  expect(summary({ phase: 'tournamentOver', winnerId: 'you', players }).slice(0, 2)).toEqual([
    'Vous remportez la partie\u202f!',
    'YOU remporte Korvane.',
  ]);
});

test('in a room the host leads on, and a stand-in wins for its player', () => {
  Object.assign(state.page, { mode: 'online' });
  Object.assign(state.online, { room: { hostId: 'awa', temporaryBotIds: ['you'] } });
  expect(summary({ phase: 'roundOver', loserId: 'awa' }).slice(3)).toEqual([
    'L’hôte prépare la manche suivante. Vous pouvez aussi retourner au salon.',
    'Retour au salon → round-lobby',
  ]);
  const players = [seat('you', { bot: true })];
  // The host is somebody else, so the rematch button is drawn but disabled, with a line saying
  // why.
  expect(summary({ phase: 'tournamentOver', winnerId: 'you', players })).toEqual([
    'Vous remportez la partie\u202f!',
    'YOU remporte Korvane.',
    'Un robot a joué pour vous.',
    'Seul l’hôte peut relancer la partie.',
    '(Rejouer ensemble)',
    'Retour au salon → return-lobby',
  ]);
  // The same result seen by the host: the button works and the line about the host is gone.
  state.online.room!.hostId = 'you';
  expect(summary({ phase: 'tournamentOver', winnerId: 'you', players }).slice(3)).toEqual([
    'Rejouer ensemble → rematch-start',
    'Retour au salon → return-lobby',
  ]);
});

test('the result names everybody for whom a robot played', () => {
  Object.assign(state.page, { mode: 'online' });
  Object.assign(state.online, { room: { hostId: 'awa', temporaryBotIds: ['you', 'noe'], members: [] } });
  const players = [seat('you'), seat('awa'), seat('noe'), seat('milo', { withdrawn: true })];
  const game = { players, finishedIds: ['awa', 'noe', 'you'], loserId: 'milo' };
  expect(summary({ phase: 'roundOver', ...game })).toContain('Des robots ont joué pour NOE, vous et MILO.');
});

// After a round the eliminated are ignored, so "c", out since earlier, has no place. After the
// tournament only the winner and the eliminated count: c, a, d turned round gives d, a, c behind
// the winner.
test.each<[string, Partial<GameView>, string[]]>([
  [
    'a round: those who finished, then who is out',
    { phase: 'roundOver', finishedIds: ['d', 'b'], loserId: 'a', eliminatedIds: ['c', 'a'] },
    ['d', 'b', 'a'],
  ],
  [
    'a tournament: the winner, then the losers of all rounds from the last to the first',
    {
      phase: 'tournamentOver',
      finishedIds: ['b'],
      winnerId: 'b',
      loserId: 'd',
      eliminatedIds: ['c', 'a', 'd'],
    },
    ['b', 'd', 'a', 'c'],
  ],
])('places after %s', (_, game, places) => {
  const players = ['a', 'b', 'c', 'd'].map((id) => seat(id));
  expect(finishingOrder({ players, ...game } as GameView).map(({ id }) => id)).toEqual(places);
});
