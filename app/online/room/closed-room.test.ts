// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { Room } from '../../../shared/protocol/room';
import { emit } from '../../core/events';
import { installHub } from '../../core/hub';
import { state } from '../../core/state';
import './closed-room';

test('whoever is sent away is told why, and only by the room that they are in', () => {
  const navigate = vi.fn();
  installHub({ navigate });
  document.body.innerHTML = '<p id="toast-root"></p>';
  Object.assign(state, { lastRoom: 'AAAAAA' });
  Object.assign(state.online, { room: { code: 'AAAAAA' } as Room });
  Object.assign(state.page, { route: 'game' });
  // Another room's code must change nothing: `leaveClosedRoom` compares it with the room held
  // before it touches any state.
  emit('korvane-social', { type: 'discovery-closed', code: 'BBBBBB', reason: 'Trop tard.' });
  expect(state.online.room).toBeDefined();
  emit('korvane-social', { type: 'discovery-closed', code: 'AAAAAA', reason: 'Exclu.' });
  expect([state.online.room, state.lastRoom, document.body.textContent]).toEqual([undefined, '', 'Exclu.']);
  expect(navigate).toHaveBeenCalledWith('online');
});

test.each(['tournament-left', 'room-moderated', 'room-gone'])(
  'a page whose stream was cut learns that its player is no member any more: %s',
  async (code) => {
    // The text gives no reason that could be recognised, so the handler has to go by what else the
    // answer carries, such as `code`.
    vi.stubGlobal('fetch', async () => Response.json({ error: 'Dit autrement.', code }, { status: 403 }));
    Object.assign(state, { server: 'http://localhost:3000', auths: {} });
    Object.assign(state.online, { room: { code: 'AAAAAA' } as Room });
    emit('korvane-disconnected');
    // The handler asks the server before it leaves the room, so the change comes some time after
    // `emit`.
    await vi.waitFor(() => expect(state.online.room).toBeUndefined());
  },
);
