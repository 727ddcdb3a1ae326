/*
 * Assembles the game server and hands back its API, a request listener, the offers and a way to
 * close it. The parts are built in layers, because the later ones take the earlier ones as
 * arguments: folder and store, then `core`, then sessions and what concerns people, then rooms,
 * and last the endpoints that receive the complete `services`. They share one store, one set of
 * timers and one API object.
 */
import type { RequestListener } from 'node:http';
import type { Health } from '../shared/protocol/session';
import { registerAccounts } from './accounts/endpoints';
import { registerProfiles } from './accounts/profiles';
import { keptBytes, regularPlayers } from './accounts/regulars';
import { registerSessions } from './accounts/sessions';
import { forgetUnseenPlayers } from './accounts/unseen-players';
import { registerDiscovery } from './community/discovery';
import { registerCommunity } from './community/endpoints';
import { createRelations } from './community/relations';
import { createApi } from './core/api';
import { claimFolder } from './core/data-folder';
import { openStore } from './core/database';
import { listenerOf } from './core/entrance';
import type { Api } from './core/http';
import { openPublished } from './core/published';
import { answerOnce } from './core/repeats';
import { systemTimers, type Timers } from './core/timers';
import { createTurns } from './core/turns';
import { registerDocuments } from './notices/documents';
import { registerInbox } from './notices/inbox';
import { registerNotifications } from './notices/notifications';
import { registerReleases } from './notices/releases';
import { publishedSanctions } from './notices/sanctions';
import { registerTestReleases } from './notices/test-releases';
import { registerRooms } from './rooms/endpoints';
import type { Partners, Services } from './services';
import { registerShop } from './shop/endpoints';
import { type Offers, publishedOffers } from './shop/offers';
import { registerPurchases } from './shop/purchases';
import { createRights } from './shop/rights';
import { registerSupport } from './support/endpoints';

export interface GameServer {
  api: Api;
  /** Answers what arrives at a socket. */
  answer: RequestListener;
  offers: Offers;
  close(): void;
}

interface Options extends Partners {
  data: string;
  /** The folder of the built pages that players get; whoever opens the server has it answer with them. */
  pages?: string;
  timers?: Timers;
}

/** The whole game server without its socket, so that tests can call it directly. */
export function createGameServer({ data, timers = systemTimers, ...partners }: Options): GameServer {
  // Claimed before the store opens and released as the last step of `close`, so the store is open
  // only while the claim holds.
  const release = claimFolder(data);
  const store = openStore(data);
  const regular = regularPlayers(store, timers);
  const turns = createTurns(timers, (id) => regular(id) !== '');
  // The spread comes first, so that the fields built here win over a partner of the same name.
  const core = {
    ...partners,
    data,
    timers,
    turns,
    api: createApi(),
    store,
    keep: keptBytes(store, timers),
    published: openPublished(data, timers),
  };
  const { api, published } = core;
  // The arrow function reads `sessions` only when a request comes in; passing `sessions.holderOf`
  // itself would throw here, as the constant is set on the next line. Hono runs handlers in the
  // order of registration, so this must stand ahead of the routes.
  api.use(answerOnce(timers, (authorization) => sessions.holderOf(authorization)));
  const sessions = registerSessions(core);
  const profiles = registerProfiles({ ...core, sessions });
  const sanctions = publishedSanctions(published, store, timers);
  const relations = createRelations(store, timers);
  const offers = publishedOffers(published, store);
  const rights = createRights(store, offers, timers, !!partners.isPaid);
  const people = { ...core, sessions, profiles, sanctions, relations, offers, rights };
  const rooms = registerRooms(people);
  const services: Services = { ...people, rooms };

  registerHealth(services);
  registerAccounts(services);
  forgetUnseenPlayers(services);
  registerCommunity(services);
  registerDiscovery(services);
  // The inbox is registered first, as an argument, because the notifications need what it returns.
  const notifications = registerNotifications(services, registerInbox(services));
  registerDocuments(services);
  registerReleases(services);
  registerTestReleases(services);
  registerSupport(services);
  const shop = [registerShop(services), registerPurchases(services)];

  // Whatever may still use the store closes before it does. `forgetUnseenPlayers` has nothing to
  // close: its timer finds `store.open` false at its next turn and doesn't set itself again.
  const close = () => {
    rooms.close();
    notifications.close();
    for (const { close } of shop) close();
    sanctions.close();
    published.close();
    store.close();
    release();
  };
  return { api, answer: listenerOf(api, turns, sessions.holderOf), offers, close };
}

function registerHealth({ api, isPaid }: Services): void {
  // Built once, as nothing in it changes while the server runs; the answer needs neither the store
  // nor a session.
  const health: Health = {
    service: 'Korvane',
    paymentsConfigured: !!isPaid,
    trafficTimeline: true,
    answersOnce: true,
  };
  api.get('/health', (c) => c.json(health));
}
