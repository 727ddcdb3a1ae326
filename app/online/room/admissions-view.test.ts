// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { OwnRequest } from '../../../shared/protocol/discovery';
import type { Room } from '../../../shared/protocol/room';
import '../../core/boot';
import { state } from '../../core/state';
import { element } from '../../kit/fill';
import { admissionRequests, entryRequests } from './admissions-view';

it('counts by the clock of the server that keeps the place, whatever the device shows', () => {
  vi.useFakeTimers();
  // The server's clock runs one hour behind the device.
  const serverTime = Date.now() - 3_600_000;
  // Ninety seconds are left by the server's clock; measured against the device, the request would
  // have ended 3510 seconds ago.
  const request = { id: 'r', state: 'accepted', expiresAt: serverTime + 90_000 } as OwnRequest;
  state.discovery.admissions = { requests: [request], serverTime };
  const requests = [{ ...request, user: { name: 'Léo' } }];
  const room = { serverTime, admission: { mode: 'request', open: true, requests } } as unknown as Room;
  // The player's list and the host's queue take the server time from different records, so both
  // are checked.
  for (const view of [admissionRequests(), entryRequests(room, true)!])
    expect(element(view).querySelector('.countdown')!.textContent).toBe('90 s');
});
