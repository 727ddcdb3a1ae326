// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { DEFAULT_RULES } from '../../../shared/game';
import type { Room } from '../../../shared/protocol/room';
import { writeField } from '../../core/actions';
import '../../core/boot';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import './configure';

// Three numbers keep the sources apart: 4 is the host's own rule, 5 is what the room holds and 7
// is what the select asks for. Accepted, the own rule becomes 7; refused, it stays 4. A 5 would
// mean that the room's old rules were copied.
it.each([
  ['accepts', 200, 7],
  ['refuses', 409, 4],
])('the host’s own rules follow a deal only when the room %s it', async (_, status, kept) => {
  const held = { code: 'AB12CD', serverTime: 1, rules: { ...DEFAULT_RULES, cardsPerPlayer: 5 } } as Room;
  // The accepted record carries a later `serverTime` than the one held, as a newer answer from the
  // room would.
  const accepted = { ...held, serverTime: 2, rules: { ...held.rules, cardsPerPlayer: 7 } };
  vi.stubGlobal('fetch', async () =>
    Response.json(status === 200 ? accepted : { error: 'La partie a commencé.' }, { status }),
  );
  document.body.innerHTML =
    '<div id="toast-root"></div><select data-room-cards><option selected>7</option></select>';
  installHub({ render() {}, pending: async (_, run) => run() });
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: 'https://jeu.example',
    rules: { ...DEFAULT_RULES, cardsPerPlayer: 4 },
  });
  Object.assign(state.online, { room: held });
  await writeField(document.querySelector('select')!, 'change');
  expect(state.rules.cardsPerPlayer).toBe(kept);
});
