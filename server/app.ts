import type { Health } from '../shared/protocol/session';
import { registerCommunity } from './community/endpoints';
import { createRelations } from './community/relations';
import { openStore } from './database';
import { type Api, createApi } from './http';
import { publishedAnnouncements } from './notices/announcements';
import { registerDocuments } from './notices/documents';
import { registerInbox } from './notices/inbox';
import { publishedSanctions } from './notices/sanctions';
import { registerProfiles } from './profiles';
import { openPublished } from './published';
import { registerRooms } from './rooms/endpoints';
import { registerSessions } from './sessions';
import { registerSupport } from './support/endpoints';
import { systemTimers, type Timers } from './timers';

export interface GameServer {
  api: Api;
  close(): void;
}

/** The whole game server without its socket, so that tests can call it directly. */
export function createGameServer({
  data,
  timers = systemTimers,
}: {
  data: string;
  timers?: Timers;
}): GameServer {
  const api = createApi();
  const store = openStore(data);
  const published = openPublished(data, timers);
  const sanctions = publishedSanctions(published, timers);
  const health: Health = { service: 'Korvane', paymentsConfigured: false };
  api.get('/health', (c) => c.json(health));
  const sessions = registerSessions(api, store, timers, false);
  const profiles = registerProfiles(api, store, sessions);
  const relations = createRelations(store, timers);
  const rooms = registerRooms(api, store, sessions, profiles, sanctions, timers);
  registerCommunity(api, store, sessions, profiles, relations, rooms, timers);
  registerInbox(api, store, sessions, publishedAnnouncements(published, timers), sanctions);
  registerDocuments(api, store, sessions, published, timers);
  registerSupport(api, store, sessions, published, timers);
  const close = () => {
    rooms.close();
    published.close();
    store.close();
  };
  return { api, close };
}
