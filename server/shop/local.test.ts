/*
 * Puts `isOnThisMachine` behind a one-route app and asks it with made-up connections and headers.
 * Each refused case breaks the rule in its own way.
 */
import type { IncomingMessage } from 'node:http';
import { Hono } from 'hono';
import { expect, it } from 'vitest';
import type { Env } from '../core/http';
import { isOnThisMachine } from './local';

const api = new Hono<Env>().get('/', (c) => c.json(isOnThisMachine(c)));

it.each<[who: string, isOwn: boolean, address: string, headers: Record<string, string>, version?: string]>([
  ['a browser on this machine', true, '127.0.0.1', { Referer: 'http://localhost:8080/#shop' }],
  ['a phone in the same network', false, '192.168.1.7', {}],
  ['a proxy that names the sender', false, '127.0.0.1', { 'X-Forwarded-For': '1.2.3.4' }],
  ['a proxy that says nothing, and a page elsewhere', false, '::1', { Origin: 'https://jeu.example' }],
  ['a proxy that says nothing, in its old protocol', false, '127.0.0.1', {}, '1.0'],
])('%s: %s', async (_, isOwn, remoteAddress, headers, httpVersion = '1.1') => {
  // Only the two fields that the check reads are filled in, hence the cast.
  const incoming = { httpVersion, socket: { remoteAddress } } as IncomingMessage;
  // The third argument becomes `c.env`; the URL is local, so it never decides a case.
  const reply = await api.request('http://localhost:8080/', { headers }, { incoming });
  expect(await reply.json()).toBe(isOwn);
});
