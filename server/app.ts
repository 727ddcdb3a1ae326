import type { Health } from '../shared/protocol/session';
import { registerAccounts } from './accounts/endpoints';
import type { Mailer } from './accounts/mail';
import { registerProfiles } from './accounts/profiles';
import { registerSessions } from './accounts/sessions';
import { registerDiscovery } from './community/discovery';
import { registerCommunity } from './community/endpoints';
import { createRelations } from './community/relations';
import { openStore } from './core/database';
import { type Api, createApi } from './core/http';
import { openPublished } from './core/published';
import { systemTimers, type Timers } from './core/timers';
import { publishedAnnouncements } from './notices/announcements';
import { registerDocuments } from './notices/documents';
import { registerInbox } from './notices/inbox';
import { registerNotifications } from './notices/notifications';
import type { SendPush } from './notices/push';
import { registerReleases } from './notices/releases';
import { publishedSanctions } from './notices/sanctions';
import { registerTestReleases } from './notices/test-releases';
import { registerRooms } from './rooms/endpoints';
import { registerShop } from './shop/endpoints';
import { type Offers, publishedOffers } from './shop/offers';
import type { PaymentProvider } from './shop/payments';
import { type PurchaseCheck, registerPurchases } from './shop/purchases';
import { createRights } from './shop/rights';
import { registerSupport } from './support/endpoints';

export interface GameServer {
  api: Api;
  offers: Offers;
  close(): void;
}

/** The whole game server without its socket, so that tests can call it directly. */
export function createGameServer({
  data,
  timers = systemTimers,
  sendPush,
  mail,
  payments,
  isPaid,
}: {
  data: string;
  timers?: Timers;
  sendPush?: SendPush;
  /** Without it the server confirms no addresses. */
  mail?: Mailer;
  payments?: PaymentProvider;
  isPaid?: PurchaseCheck;
}): GameServer {
  const api = createApi();
  const store = openStore(data);
  const published = openPublished(data, timers);
  const sanctions = publishedSanctions(published, timers);
  const health: Health = { service: 'Korvane', paymentsConfigured: !!isPaid, trafficTimeline: true };
  api.get('/health', (c) => c.json(health));
  const offers = publishedOffers(published);
  const rights = createRights(store, offers, !!isPaid);
  const sessions = registerSessions(api, store, timers, !!mail);
  const profiles = registerProfiles(api, store, sessions);
  const sync = registerAccounts(api, store, sessions, profiles, rights.of, timers, mail);
  const relations = createRelations(store, timers);
  const talkRules = { ...sanctions, ...relations };
  const rooms = registerRooms(api, store, sessions, profiles, sanctions, timers, talkRules, rights.listOf);
  relations.onBlock((id, otherId) => {
    // At the same table, the two lose sight of each other's words and voices at once.
    const code = rooms.whereIs(id);
    if (code && code === rooms.whereIs(otherId)) rooms.change(code, () => {});
  });
  registerCommunity(api, store, sessions, profiles, sync, relations, rooms, timers, rights.listOf);
  registerDiscovery(api, sessions, profiles, relations, rooms, sanctions, timers);
  const announcements = publishedAnnouncements(published, timers);
  const { unreadOf } = registerInbox(api, store, sessions, announcements, sanctions);
  const notifications = registerNotifications(api, store, sessions, unreadOf, timers, sendPush);
  registerDocuments(api, store, sessions, published, timers);
  registerReleases(api, published, data);
  registerTestReleases(api, sessions, published, data, timers);
  registerSupport(api, store, sessions, published, timers, !!mail);
  registerShop(api, store, sessions, timers, offers, rights, payments);
  registerPurchases(api, store, sessions, rights, isPaid);
  const close = () => {
    rooms.close();
    notifications.close();
    published.close();
    store.close();
  };
  return { api, offers, close };
}
