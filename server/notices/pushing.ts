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

/** Pushes announcements to the browsers that have subscribed, round after round. */
export function startPushing(
  timers: Timers,
  devices: ReturnType<typeof createDevices>,
  deliveries: ReturnType<typeof createDeliveries>,
  send: SendPush,
): { close(): void } {
  const { now } = timers;
  let isClosed = false;

  async function* subscribed(): AsyncGenerator<Device> {
    for (let last = ''; !isClosed; ) {
      const batch = devices.subscribed(last, BATCH);
      yield* batch;
      if (batch.length < BATCH) return;
      last = batch.at(-1)!.id;
      await new Promise(setImmediate);
    }
  }

  const push = async (device: Device) => {
    if (isClosed || (device.isBlocked && device.seenAt + FLAGS_LIFE > now())) return;
    const delivery = deliveries.claim(device, 'push', now());
    if (!delivery) return;
    const isHeard = await send(device.subscription!, pushMessage(delivery), PUSH_LIFE / 1000);
    if (!isHeard && !isClosed) devices.unsubscribe(device);
  };

  const round = async () => {
    const due = subscribed();
    const lane = async () => {
      // Not a loop over the devices: one that ends would end them for the other lanes.
      for (let next = await due.next(); !next.done; next = await due.next()) {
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
    close: () => {
      isClosed = true;
      callOff();
    },
  };
}
