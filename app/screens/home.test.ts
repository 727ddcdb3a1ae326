// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { createBotRoster } from '../../shared/bots';
import { createGame } from '../../shared/game';
import type { Room } from '../../shared/protocol/room';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { element } from '../kit/fill';
import { navigationHome } from './home';

const SERVER = 'https://jeu.test';
const game = createGame({ players: [{ id: 'you', name: 'Awa' }, ...createBotRoster(2)], seed: 1 });

beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: SERVER,
    auths: { [SERVER]: { id: 'me', token: 't' } },
  });
});

const buttons = (selector: string) =>
  Array.from(
    element(navigationHome()).querySelectorAll<HTMLElement>(selector),
    ({ textContent }) => textContent,
  );

test('what was left comes first, with the one gold button', () => {
  expect(buttons('.primary')).toEqual(['Jouer en ligne']);
  state.online.room = { code: 'ABCDEF', inLobby: true } as Room;
  state.offline = game;
  state.spectatorRoom = { code: 'AAAAAA', server: SERVER, userId: 'me' };
  expect(buttons('.resume h2')).toEqual(['Votre salon', 'Votre partie vous attend', 'Votre salon continue']);
  expect(buttons('.primary')).toEqual(['Revenir au salon']);
});

test('nothing is offered that can’t be resumed', () => {
  state.spectatorRoom = { code: 'AAAAAA', server: SERVER, userId: 'somebody else' };
  state.offline = { ...game, phase: 'tournamentOver' };
  expect(buttons('.resume')).toEqual([]);
  const [me, ...others] = game.players;
  state.offline = { ...game, players: [{ ...me!, withdrawn: true }, ...others] };
  expect(buttons('.resume')).toEqual([]);
});

test.each([
  [{}, 'Créer mon compte'],
  [{ account: true }, 'Mon compte'],
  [{ account: true, expired: true }, 'Me reconnecter'],
] as const)('the way to the account of %j', (session, text) => {
  Object.assign(state.auths[SERVER]!, session);
  expect(buttons('.greeting button')).toEqual([text]);
});
