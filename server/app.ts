import type { Health } from '../shared/protocol/session';
import { openStore } from './database';
import { type Api, createApi } from './http';
import { registerSessions } from './sessions';

export interface GameServer {
  api: Api;
  close(): void;
}

/** The whole game server without its socket, so that tests can call it directly. */
export function createGameServer({ data }: { data: string }): GameServer {
  const api = createApi();
  const store = openStore(data);
  const health: Health = { service: 'Korvane', paymentsConfigured: false };
  api.get('/health', (c) => c.json(health));
  registerSessions(api, store);
  return { api, close: () => store.close() };
}
