import type { Health } from '../shared/protocol/session';
import { registerFriends } from './community/friends';
import { createRelations } from './community/relations';
import { openStore } from './database';
import { type Api, createApi } from './http';
import { registerProfiles } from './profiles';
import { registerRooms } from './rooms/endpoints';
import { registerSessions } from './sessions';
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
  const health: Health = { service: 'Korvane', paymentsConfigured: false };
  api.get('/health', (c) => c.json(health));
  const sessions = registerSessions(api, store, timers);
  const profiles = registerProfiles(api, store, sessions);
  const relations = createRelations(store, timers);
  const rooms = registerRooms(api, store, sessions, profiles, timers);
  registerFriends(api, sessions, relations, rooms);
  const close = () => {
    rooms.close();
    store.close();
  };
  return { api, close };
}
