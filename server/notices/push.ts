import { generateVAPIDKeys, type PushSubscription, sendNotification, WebPushError } from 'web-push';
import type { Delivery } from '../../shared/protocol/notices';
import type { Store } from '../core/database';

export type Subscription = PushSubscription;

/** The push services of the browsers. The server sends nothing to other addresses that a page may name. */
const SERVICES = ['googleapis.com', 'mozilla.com', 'windows.com', 'apple.com'];

export function isPushService(endpoint: string): boolean {
  if (!URL.canParse(endpoint)) return false;
  const { protocol, hostname, port } = new URL(endpoint);
  return protocol === 'https:' && !port && SERVICES.some((service) => hostname.endsWith(`.${service}`));
}

/** Hands a message to the browser's push service; false when the browser has ended its subscription. */
export type SendPush = (subscription: Subscription, message: string, lifeSeconds: number) => Promise<boolean>;

interface PushKeys {
  publicKey: string;
  privateKey: string;
}

/** Browsers accept pushes of the one key under which they subscribed, so it is made once. */
export function pushKeys(store: Store): PushKeys {
  const stored = store
    .prepare('SELECT public_key AS publicKey, private_key AS privateKey FROM push_keys')
    .get();
  if (stored) return stored as PushKeys;
  const keys = generateVAPIDKeys();
  store.prepare('INSERT INTO push_keys VALUES (@publicKey, @privateKey)').run(keys);
  return keys;
}

/** Push services want to know whom they can write to when a server misbehaves. */
const CONTACT = process.env.KORVANE_CONTACT || 'mailto:korvane@example.org';

export const pushSender =
  (keys: PushKeys): SendPush =>
  async (subscription, message, lifeSeconds) => {
    try {
      await sendNotification(subscription, message, {
        vapidDetails: { subject: CONTACT, ...keys },
        TTL: lifeSeconds,
        timeout: 10_000,
      });
      return true;
    } catch (error) {
      if (error instanceof WebPushError && [404, 410].includes(error.statusCode)) return false;
      throw error;
    }
  };

export const pushMessage = (delivery: Delivery) =>
  JSON.stringify({ type: 'korvane-announcement', ...delivery });
