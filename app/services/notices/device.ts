import { fetchInTurn } from '../../../shared/protocol/crowd';
import type { NotificationDevice } from '../../../shared/protocol/notices';
import { asRecord, isText } from '../../../shared/values';
import { api } from '../../core/api';
import { native } from '../../core/native';
import { currentSession, serverUrl } from '../../core/server';
import { timeLimit } from '../../core/time-limit';
import { uuid } from '../../core/uuid';
import { sha256 } from '../../library/sha256';
import type { AnnouncementFlags } from './flags';

const KEY = 'korvane.announcement-device.v1';
const PATIENCE = 12_000;

interface Stored {
  installId: string;
  /** A digest: the token of the session stands nowhere but in the save. */
  binding?: string;
  device?: NotificationDevice;
}

function readStored(): Stored {
  try {
    const { installId, binding, device } = asRecord(JSON.parse(localStorage.getItem(KEY) ?? '{}'));
    if (isText(installId)) return { installId, binding, device } as Stored;
  } catch {}
  return { installId: uuid() };
}
const { installId } = readStored();

/** The server and the session to which a registration belongs. */
export const currentBinding = (): string => {
  const session = currentSession();
  const isUsable = session && !session.expired && !session.revoked;
  return isUsable ? `${serverUrl()}|${session.token}` : '';
};

/** Nothing where the browser can't make one: without a secure connection. The device then registers at each start. */
const digestOf = (binding: string) => sha256(new TextEncoder().encode(binding)).catch(() => undefined);

/** What this or another page of the same session has registered. */
async function storedDevice(binding: string): Promise<NotificationDevice | undefined> {
  const stored = readStored();
  const digest = await digestOf(binding);
  return digest && stored.binding === digest ? stored.device : undefined;
}

export async function registerDevice(
  binding: string,
  flags: AnnouncementFlags,
  subscription: unknown,
): Promise<NotificationDevice> {
  const known = await storedDevice(binding);
  const device = await api('/v1/notifications/register', 'POST', {
    installId,
    token: known?.token,
    platform: native ? 'android' : 'web',
    ...flags,
    subscription: subscription ?? null,
  });
  if (currentBinding() === binding) {
    const record: Stored = { installId, binding: await digestOf(binding), device };
    try {
      localStorage.setItem(KEY, JSON.stringify(record));
    } catch {}
  }
  return device;
}

/** A request that the device signs itself, without the player's session. */
export async function askAnnouncements<Reply>(
  path: string,
  body: object,
  { keepalive, isWanted }: { keepalive?: boolean; isWanted?: () => boolean } = {},
): Promise<Reply> {
  const address = `${serverUrl()}/v1/notifications/${path}`;
  const ask = () =>
    fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      keepalive,
      signal: timeLimit(PATIENCE),
    });
  const response = await fetchInTurn(ask, isWanted);
  if (!response.ok) throw new Error('Le service des annonces est indisponible.');
  return response.json() as Promise<Reply>;
}
