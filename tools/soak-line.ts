import { randomUUID } from 'node:crypto';
import { inTurn } from '../shared/protocol/crowd';
import { REQUEST_ID, type Session } from '../shared/protocol/session';

export interface Answer<T> {
  status: number;
  data: T;
}

/** One page in a network of its own, as the server hears of it through a proxy on its machine. */
export interface Line {
  token: string;
  get<T = unknown>(path: string): Promise<Answer<T>>;
  /** An object is sent as JSON. */
  post<T = unknown>(path: string, body?: object | string): Promise<Answer<T>>;
  /** Asks again in a crowd, with the same request, until it is this page's turn. */
  insist<T = unknown>(path: string, body?: object): Promise<Answer<T>>;
  /** Becomes a new guest. */
  enter(name?: string): Promise<Answer<Session>>;
  headers(): Record<string, string>;
}

/** How the server, or the proxy before it, is told from where somebody comes: all are on this machine. */
export const comingFrom = (network: string) => ({ 'X-Forwarded-For': network, 'X-Soak-From': network });

export function lineFrom(origin: string, network: string, token = ''): Line {
  const installation = randomUUID();
  const ask = async <T>(method: string, path: string, body?: string, id = ''): Promise<Answer<T>> => {
    const headers = { ...line.headers(), ...(id && { [REQUEST_ID]: id }) };
    const response = await fetch(origin + path, { method, headers, body });
    return { status: response.status, data: (await response.json()) as T };
  };
  const line: Line = {
    token,
    headers: () => ({
      'Content-Type': 'application/json',
      ...comingFrom(network),
      'X-KV-Installation': installation,
      ...(line.token && { Authorization: `Bearer ${line.token}` }),
    }),
    get: (path) => ask('GET', path),
    post: (path, body = {}) => ask('POST', path, typeof body === 'string' ? body : JSON.stringify(body)),
    insist: <T>(path: string, body = {}) => {
      const id = randomUUID();
      return inTurn(
        () => ask<T>('POST', path, JSON.stringify(body), id),
        ({ data }) => data,
      );
    },
    enter: async (name = 'Joueur') => {
      const guest = await line.insist<Session>('/v1/session', { name });
      line.token = guest.data.token ?? '';
      return guest;
    },
  };
  return line;
}

/** Does the same so many times a second, whether the answers come or not. */
export async function everySecond(
  times: number,
  seconds: number,
  task: () => Promise<unknown>,
): Promise<void> {
  const start = performance.now();
  const running: Promise<unknown>[] = [];
  for (let time = 0; time < times * seconds; time++) {
    const pause = start + (1000 * time) / times - performance.now();
    if (pause > 0) await new Promise((later) => setTimeout(later, pause));
    running.push(task().catch(() => {}));
  }
  await Promise.all(running);
}
