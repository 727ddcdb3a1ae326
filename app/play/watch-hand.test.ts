// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { viewFor } from '../../shared/game';
import { localGame } from '../../shared/game/fixtures';
import type { Room } from '../../shared/protocol/room';
import '../core/boot';
import { installHub } from '../core/hub';
import { state } from '../core/state';
import { fill } from '../kit/fill';
import { part, redraw, remember } from '../kit/parts';
import { onChange } from '../shell/forms';
import './watch-hand';

const REFUSAL = 'Vous ne pouvez pas observer cette main.';

// The hub's pending step simply runs its task, so the refusal travels through the real change
// handler and watchHand, whose finally block must bring the list back.
it('says why a hand can’t be watched, and names the one on show again', async () => {
  document.body.innerHTML = '<div id="app"></div><div id="toast-root"></div>';
  const screen = part(
    'hand',
  )`<section><select data-watch-player><option value="P2" selected><option value="P3"></select></section>`;
  // Looked up anew on each call, as is the list below, so the test holds no element from before a
  // redraw.
  const shown = () => document.querySelector<HTMLElement>('[data-part]')!;
  fill(document.getElementById('app')!, screen);
  remember(shown(), screen);
  installHub({ pending: async (_, task) => task(), render: () => redraw(shown(), screen) });

  // The player is out of the round and sees P2's hand, which is what the list must name at the
  // end.
  const game = localGame({ hands: ['', '4h 6h', '4d 6d'], finishedIds: ['you'] });
  Object.assign(state, {
    server: 'https://jeu.example',
    auths: { 'https://jeu.example': { id: 'you', token: 't' } },
  });
  Object.assign(state.page, { mode: 'online' });
  Object.assign(state.online, {
    room: { code: 'AB12CD', serverTime: 1, game: viewFor(game, 'you', 'P2') } as Room,
  });
  vi.stubGlobal('fetch', async () => Response.json({ error: REFUSAL }, { status: 403 }));

  const list = () => document.querySelector('select')!;
  // Changes only the live element: the state still says P2, as it does after a real choice.
  list().value = 'P3';
  onChange({ target: list() } as unknown as Event);
  // The change handler hands back no promise to await, so the test polls until the toast holds the
  // room's sentence.
  await vi.waitFor(() => expect(document.getElementById('toast-root')!.textContent).toBe(REFUSAL));
  expect(list().value).toBe('P2');
});
