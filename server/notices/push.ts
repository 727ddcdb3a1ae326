import { generateVAPIDKeys, type PushSubscription } from 'web-push';
import type { Delivery } from '../../shared/protocol/notices';
import type { Store } from '../core/database';
import { sendAside } from './push-thread';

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
const NOBODY = 'mailto:korvane@example.org';

/** The push service no longer knows the subscription. */
const OVER = [404, 410];

export const pushSender =
  (keys: PushKeys, contact = NOBODY): SendPush =>
  async (subscription, message, lifeSeconds) => {
    const vapidDetails = { subject: contact, ...keys };
    const failure = await sendAside(subscription, message, {
      vapidDetails,
      TTL: lifeSeconds,
      timeout: 10_000,
    });
    if (!failure) return true;
    if (failure.status && OVER.includes(failure.status)) return false;
    throw new Error(failure.reason);
  };

/** Push services take 4096 bytes, and encrypting adds some. */
const MOST_BYTES = 3900;

/**
 * What a browser shows of an announcement, as much of its text as there is room for. The page fetches the whole when the
 * player opens it.
 */
export function pushMessage({ lease, announcement }: Delivery): string {
  const { id, title, action, expiresAt } = announcement;
  const messageWith = (body: string) =>
    JSON.stringify({
      type: 'korvane-announcement',
      lease,
      announcement: { id, title, body, action, expiresAt },
    });
  const letters = [...announcement.body];
  let message = messageWith(announcement.body);
  while (letters.length && Buffer.byteLength(message) > MOST_BYTES) {
    letters.length = Math.floor(letters.length * 0.9);
    message = messageWith(`${letters.join('').trimEnd()}…`);
  }
  return message;
}
