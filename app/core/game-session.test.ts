import { expect, it } from 'vitest';
import { createGame, type GameView } from '../../shared/game';
import {
  isActivePlayer,
  isEliminatedSpectator,
  isHandSpectator,
  navigationDecision,
  roomViewRoute,
} from './game-session';

const players = ['you', 'beaten', 'done', 'gone'].map((id) => ({ id, name: id }));
const dealt = createGame({ players, seed: 1 });
dealt.players[3].withdrawn = true;
const game = { ...dealt, eliminatedIds: ['beaten'], finishedIds: ['done'] };
const over = { ...game, phase: 'tournamentOver' } as const;

it('knows who plays and who watches', () => {
  const who = (test: typeof isActivePlayer, state = game) => players.filter(({ id }) => test(state, id));
  expect(who(isActivePlayer)).toEqual([players[0]]);
  expect(who(isHandSpectator)).toEqual([players[1], players[2]]);
  expect(who(isEliminatedSpectator)).toEqual([players[1]]);
  expect([...who(isHandSpectator, over), ...who(isEliminatedSpectator, over)]).toEqual([]);
  expect(isHandSpectator({ ...game, phase: 'roundOver', loserId: 'you' })).toBe(true);
  expect(isActivePlayer(null)).toBe(false);
});

it.each([
  ['game', 'home', 'you', 'confirm-exit'],
  ['game', 'home', 'beaten', 'allow'],
  ['game', 'home', 'done', 'allow'],
  ['game', 'home', 'gone', 'allow'],
  ['home', 'game', 'gone', 'withdrawn'],
  ['home', 'game', 'you', 'allow'],
  ['game', 'game', 'you', 'allow'],
])('from %s to %s, %s: %s', (route, target, id, decision) => {
  expect(navigationDecision({ route, target, game, id })).toBe(decision);
  expect(navigationDecision({ route, target, game: over, id })).toBe('allow');
});

it.each([
  ['game', 'you', { inLobby: true }, 'online'],
  ['settings', 'you', { inLobby: true }, 'settings'],
  ['game', 'you', { game: null }, 'online'],
  ['online', 'beaten', {}, 'game'],
  ['shop', 'beaten', {}, 'shop'],
  ['shop', 'you', {}, 'game'],
  ['game', 'beaten', {}, 'game'],
])('a room takes %s, for %s, with %o, to %s', (route, id, room, seen) => {
  expect(roomViewRoute({ game: game as unknown as GameView, ...room }, route, id)).toBe(seen);
  expect(roomViewRoute(null, route, id)).toBe(route);
});
