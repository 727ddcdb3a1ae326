import type { Announcement } from '../../shared/protocol/notices';
import { logError } from '../core/log';
import type { Timers } from '../core/timers';
import type { createDeliveries } from './deliveries';
import { PUSH_LIFE } from './deliveries';
import type { createDevices, Device } from './devices';
import { pushMessage, type SendPush } from './push';

const MINUTE = 60_000;
const PUSH_EVERY = 15_000;
/** A visible page says every minute how it stands; what one said that has gone since no longer holds. */
const FLAGS_LIFE = 2 * MINUTE;
/** So many devices are looked through before the tables have their turn again. */
const BATCH = 50;
/** So many pushes are on their way together: a push service that doesn't answer holds up few of the others. */
const LANES = 20;

export interface Pushing {
  /** Something about the device has changed: there may be something to push to it. */
  lookAt(deviceId: string): void;
  close(): void;
}

/**
 * Pushes announcements to the browsers that have subscribed. All of them are looked through for a new announcement; after
 * that only those count for which something is still to come.
 */
export function startPushing(
  timers: Timers,
  devices: ReturnType<typeof createDevices>,
  deliveries: ReturnType<typeof createDeliveries>,
  announcements: () => Announcement[],
  send: SendPush,
): Pushing {
  const { now } = timers;
  let isClosed = false;
  /** The announcements that everybody has been looked through for. */
  let known = new Set<string>();
  /** When each device has to be looked at again. Those that are missing here have been told everything. */
  const waiting = new Map<string, number>();

  async function* subscribed(): AsyncGenerator<Device> {
    for (let last = ''; !isClosed; ) {
      const batch = devices.subscribed(last, BATCH);
      yield* batch;
      if (batch.length < BATCH) return;
      last = batch.at(-1)!.id;
      await new Promise(setImmediate);
    }
  }

  async function* due(): AsyncGenerator<Device> {
    const ids = announcements().map(({ id }) => id);
    if (ids.some((id) => !known.has(id))) {
      yield* subscribed();
      known = new Set(ids);
      return;
    }
    let looked = 0;
    for (const [id, at] of waiting) {
      if (isClosed) return;
      if (at > now()) continue;
      const device = devices.reachable(id);
      if (device) yield device;
      else waiting.delete(id);
      if (++looked % BATCH === 0) await new Promise(setImmediate);
    }
  }

  const push = async (device: Device) => {
    if (isClosed) return;
    const busyUntil = device.isBlocked ? device.seenAt + FLAGS_LIFE : 0;
    if (busyUntil > now()) {
      waiting.set(device.id, busyUntil);
      return;
    }
    const { delivery, nextAt } = deliveries.claim(device, 'push', now());
    if (nextAt === Infinity) waiting.delete(device.id);
    else waiting.set(device.id, nextAt);
    if (!delivery) return;
    const isHeard = await send(device.subscription!, pushMessage(delivery), PUSH_LIFE / 1000);
    if (!isHeard && !isClosed) devices.unsubscribe(device);
  };

  const round = async () => {
    const all = due();
    const lane = async () => {
      // Not a loop over the devices: one that ends would end them for the other lanes.
      for (let next = await all.next(); !next.done; next = await all.next()) {
        // The next attempt comes by itself, and neither a push service nor a full disk may end everybody's tables.
        await push(next.value).catch(({ message }) => logError(`A push has failed: ${message}`));
      }
    };
    await Promise.all(Array.from({ length: LANES }, lane));
  };

  let isPushing = false;
  const pushDue = () => {
    callOff = timers.after(PUSH_EVERY, pushDue);
    if (isPushing) return;
    isPushing = true;
    void round()
      .catch((error) => logError('The announcements could not be pushed', error))
      .finally(() => {
        isPushing = false;
      });
  };
  let callOff = timers.after(PUSH_EVERY, pushDue);
  return {
    lookAt: (deviceId) => void waiting.set(deviceId, 0),
    close: () => {
      isClosed = true;
      callOff();
    },
  };
}
