// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { Room } from '../../../shared/protocol/room';
import { api } from '../../core/api';
import { found } from '../../core/fixtures';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { setRoute } from '../../core/whereabouts';
import { listenToControls } from '../../shell/controls';
import { gameSalonGate } from './salon-gate';

// No request leaves the test; each one decides when and how the join is answered.
vi.mock('../../core/api', () => ({ api: vi.fn() }));
// The gate uses both setTimeout and Date.now, and the fake clock moves them together.
vi.useFakeTimers();

const SERVER = 'https://jeu.test';
const decor = { selected: { ownerId: 'host', revision: '1', salon: { table: 'table-classic' } } };
/**
 * A room with a game but no decor, which is what makes the gate stand in front of the table.
 */
const undressed = (code: string, more = {}) => ({ code, serverTime: 1, game: {}, ...more }) as Room;

let shown: string;
let route: string | undefined;
/**
 * Plays the part of the page: where the gate returns nothing, the table would be seen.
 */
const draw = () => {
  shown = String(gameSalonGate() ?? 'the table');
};
// The gate's own calls to render land in draw, so a test needs to call draw only for a change that
// the gate doesn't announce.
installHub({
  render: draw,
  navigate(name) {
    route = name;
    return true;
  },
});
listenToControls();

let rooms = 0;
let code: string;
/** The server's answer to the next join. */
let answer: (room: Room | Error) => void;

beforeEach(() => {
  // The gate keeps its wait in a module variable that outlives a test. A new code changes its
  // scope, so the drawing at the end of this setup begins a new wait and clears the old timer.
  code = `ROOM${++rooms}`;
  route = undefined;
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: SERVER,
    auths: { [SERVER]: { id: 'me', token: 't' } },
  });
  Object.assign(state.page, { mode: 'online', route: 'game' });
  Object.assign(state.online, { room: undressed(code) });
  // Stays pending until the test calls answer, so time can pass while the join is under way.
  const reply = new Promise<Room>((resolve, reject) => {
    answer = (room) => (room instanceof Error ? reject(room) : resolve(room));
  });
  vi.mocked(api).mockReset().mockReturnValue(reply);
  draw();
});

test('a salon that comes soon is not asked for', async () => {
  expect(shown).toContain('Retrouvons le salon choisi');
  // Still 100 ms short of the moment at which the gate joins again.
  await vi.advanceTimersByTimeAsync(1100);
  state.online.room = undressed(code, { decor });
  // Drawing with the salon there clears the timer, so even a further minute brings no request.
  draw();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(shown).toBe('the table');
  expect(api).not.toHaveBeenCalled();
});

test('the room is joined once more, and brings the salon', async () => {
  await vi.advanceTimersByTimeAsync(1200);
  expect(vi.mocked(api).mock.calls).toEqual([[`/v1/rooms/${code}/join`, 'POST', {}]]);
  answer(undressed(code, { decor }));
  // Moves no time, but lets the promises that wait for the answer run on.
  await vi.advanceTimersByTimeAsync(0);
  expect(shown).toBe('the table');
  expect(route).toBeUndefined();
});

// Each row holds the answer, the route expected after it and the sentence shown. Only the room
// back in its lobby moves the player; the error's own message replaces the general one.
test.each([
  [{ inLobby: true }, 'online', 'pas encore été transmis'],
  [{}, undefined, 'pas encore été transmis'],
  [new Error('Ce salon est complet.'), undefined, 'Ce salon est complet.'],
])('an answer without a salon fails at once: %s', async (room, expected, sentence) => {
  await vi.advanceTimersByTimeAsync(1200);
  answer(room instanceof Error ? room : undressed(code, room));
  await vi.advanceTimersByTimeAsync(0);
  expect(shown).toContain(sentence);
  expect(shown).toContain('Réessayer');
  expect(route).toBe(expected);
});

test('a room that has gone back to its lobby takes nobody from another page', async () => {
  // The player goes to another page before the answer comes: the record is still installed, but he
  // isn't moved.
  setRoute('settings');
  await vi.advanceTimersByTimeAsync(1200);
  answer(undressed(code, { inLobby: true }));
  await vi.advanceTimersByTimeAsync(0);
  expect(state.online.room).toMatchObject({ inLobby: true });
  expect(route).toBeUndefined();
});

test('patience ends after twelve seconds; a late answer for another player is dropped', async () => {
  await vi.advanceTimersByTimeAsync(1200);
  await vi.advanceTimersByTimeAsync(11_000);
  // 12,200 ms have passed, over the limit of 12,000. The gate sets no timer while a join is under
  // way, so the test draws by itself; the button then reads 'Reconnexion…'.
  draw();
  expect(shown).toContain('Reconnexion…');
  // Another identity changes the scope, so the answer belongs to nobody here and the record stays
  // the same object. The drawing after it begins a new wait, with the first heading again.
  found.auths = { [SERVER]: { id: 'another', token: 't' } };
  const { room } = state.online;
  answer(undressed(code, { serverTime: 9, decor }));
  await vi.advanceTimersByTimeAsync(0);
  expect(state.online.room).toBe(room);
  expect(shown).toContain('Retrouvons le salon choisi');
});
