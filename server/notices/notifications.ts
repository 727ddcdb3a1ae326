/*
 * Joins the registered devices, the leases of deliveries and the background pushing, and offers
 * them as routes. A page registers first, under its player's session, and receives the id and
 * token with which it then reports its state, claims popups and checks what it shows. Changes that
 * may make a device due, such as a new state or a settled lease, are passed on with
 * `pushing.lookAt`.
 */
import { z } from 'zod';
import { body } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import type { Services } from '../services';
import { createDeliveries } from './deliveries';
import { createDevices, credentials, registration, stateInput } from './devices';
import type { Reading } from './inbox';
import { pushKeys, pushSender } from './push';
import { startPushing } from './pushing';

const deviceState = credentials.extend(stateInput.shape);
const delivered = z.object({ lease: z.string(), outcome: z.enum(['shown', 'deferred']) });
/**
 * One question may name eight announcements at most.
 */
const shownNotices = credentials.extend({ ids: z.array(z.string()).max(8) });

/** Brings announcements to the devices: as a popup of the page in view, or as a push to the browser. */
export function registerNotifications(
  { api, store, keep, sessions, timers, sendPush, contact }: Services,
  { announcements, unreadOf }: Reading,
): { close(): void } {
  const { now } = timers;
  const { requirePlayer } = sessions;
  const limitDevices = playerLimit(timers, PLAYER.noticeDevices);
  const keys = pushKeys(store);
  const devices = createDevices(store);
  // Deliveries ask the inbox what is unread, so reading there also counts here.
  const deliveries = createDeliveries(store, unreadOf);
  const send = sendPush ?? pushSender(keys, contact);
  const pushing = startPushing(timers, devices, deliveries, announcements, send);

  api.get('/v1/notifications/config', (c) => c.json({ webPush: true, publicKey: keys.publicKey }));

  api.post('/v1/notifications/register', requirePlayer, async (c) => {
    const input = await body(c, registration);
    limitDevices(c);
    // `keep` is called inside the transaction, before anything is written: if it throws, the
    // device stays as it was. The number is negative when the device takes less than before.
    const device = devices.register(c.get('sessionId'), input, now(), (bytes) => keep(c, bytes));
    pushing.lookAt(device.id);
    return c.json(device);
  });

  // This route and the next ones ask for no session: the device's id and token are enough, and a
  // pair that matches no device is answered with 401.
  api.post('/v1/notifications/state', async (c) => {
    const input = await body(c, deviceState);
    const device = devices.identify(input);
    devices.setState(device, input, now());
    pushing.lookAt(device.id);
    return c.json({});
  });

  api.post('/v1/notifications/claim', async (c) => {
    const device = devices.identify(await body(c, credentials));
    return c.json({ delivery: deliveries.claim(device, 'popup', now()).delivery });
  });

  api.post('/v1/notifications/ack', async (c) => {
    const { lease, outcome } = await body(c, delivered);
    // The lease alone says which delivery is meant. Where no device comes back with the answer,
    // there is none to look at again.
    const { accepted, deviceId } = deliveries.acknowledge(lease, outcome === 'shown', now());
    if (deviceId) pushing.lookAt(deviceId);
    return c.json({ accepted });
  });

  api.post('/v1/notifications/validity', async (c) => {
    const input = await body(c, shownNotices);
    // Ids that are read, expired or unknown are left out, and the page can take those notices
    // down.
    const unread = new Set(unreadOf(devices.identify(input).playerId).map(({ id }) => id));
    return c.json({ valid: input.ids.filter((id) => unread.has(id)) });
  });

  return pushing;
}
