import { onTestFinished, vi } from 'vitest';
import { z } from 'zod';
import type { Session } from '../shared/protocol/session';
import type { Checkout, Order, Quote } from '../shared/protocol/shop';
import { registerSessions } from './accounts/sessions';
import { createApi } from './core/api';
import { openStore } from './core/database';
import type { Published } from './core/published';
import type { Decision } from './shop/decisions';
import { registerShop } from './shop/endpoints';
import type { ObjectEntry, PackEntry } from './shop/offers';
import { ownProvider, type PaymentProvider } from './shop/payments';
import { registerPurchases } from './shop/purchases';
import { createRights } from './shop/rights';
import { manualTimers } from './test-kit';

export const [CHAIR, TABLE, VASE] = ['atelier-seats-06', 'atelier-tables-10', 'atelier-horizons-23'] as const;
export const OBJECTS: ObjectEntry[] = [
  { id: CHAIR, price: 6000 },
  { id: TABLE, price: 9000, promotion: 6000 },
  { id: VASE, price: 2000 },
];
export const PACKS: PackEntry[] = [
  { id: 'soiree', name: 'Soirée', description: '', objects: [CHAIR, TABLE, 'atelier-seats-13'], price: 8000 },
  { id: 'cadeau', name: 'Cadeau', description: '', objects: [VASE], price: 0 },
];

interface Options {
  payments?: PaymentProvider;
  isPaid?: (productId: string, receipt: string) => Promise<boolean>;
}

/** A shop and its customers; whoever runs it writes what it sells and what was decided about payments. */
export function openShop({ payments = ownProvider, isPaid = async () => true }: Options = {}) {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  const store = openStore(':memory:');
  const timers = manualTimers();
  const written = { objects: OBJECTS, packs: PACKS, decisions: [] as Decision[] };
  const offers = { objects: () => written.objects, packs: () => written.packs };
  const published: Published = {
    list: (_, { entry }) => {
      const entries = z.array(entry);
      return () => entries.parse(written.decisions);
    },
    close: () => {},
  };
  const rights = createRights(store, offers, timers, true);

  const start = (provider = payments) => {
    const api = createApi();
    const sessions = registerSessions({ api, store, timers });
    const services = { api, store, timers, sessions, offers, rights, published };
    const watches = [
      registerShop({ ...services, payments: provider }),
      registerPurchases({ ...services, isPaid }),
    ];
    const close = () => {
      for (const watch of watches) watch.close();
    };
    return { api, sessions, close };
  };
  let running = start();
  onTestFinished(() => {
    running.close();
    store.close();
    log.mockRestore();
    errors.mockRestore();
  });

  const register = (playerId: string) => {
    const account = { playerId, username: playerId, email: playerId, password: '' };
    running.sessions.accounts.add(account, playerId);
  };
  /** One page of a player who is signed in. */
  function deviceOf(token: string) {
    const request = async <T>(path: string, body?: object) => {
      const headers = { Authorization: `Bearer ${token}` };
      const method = body ? 'POST' : 'GET';
      const reply = await running.api.request(path, { method, headers, body: body && JSON.stringify(body) });
      return { http: reply.status, ...((await reply.json()) as T & { error?: string; orderId?: string }) };
    };
    const orders = async () => (await request<{ orders: Order[] }>('/v1/commerce/orders')).orders;
    const quote = (offerId: string) => request<Quote>('/v1/commerce/quote', { offerId });
    const checkout = (quoteId: string, key = 'a') =>
      request<Checkout>('/v1/commerce/checkout', { quoteId, idempotencyKey: key.padStart(32, key) });
    const buy = async (offerId: string, key = 'a') => checkout((await quote(offerId)).id, key);
    return { request, orders, quote, checkout, buy };
  }
  async function enter({ asGuest = false } = {}) {
    const session = await deviceOf('').request<Session>('/v1/session', {});
    const { recoveryToken } = session;
    const second = await deviceOf('').request<Session>('/v1/session/renew', { recoveryToken });
    if (!asGuest) register(session.id);
    const owns = () => rights.of(session.id);
    return { id: session.id, owns, ...deviceOf(session.token), other: deviceOf(second.token) };
  }

  const request = (path: string, init?: RequestInit) => running.api.request(path, init);
  const notify = async (body: string) =>
    (await request('/v1/commerce/payments', { method: 'POST', body })).status;
  return {
    ...{ enter, register, timers, written, store, log, errors, request, notify },
    /** Lets time pass, with all that the shop does by itself meanwhile. */
    async pass(ms: number) {
      timers.skip(ms);
      for (let look = 0; look < 2; look++) {
        timers.pass(5000);
        for (let turn = 0; turn < 5; turn++) await new Promise(setImmediate);
      }
    },
    /** Comes back with what was stored, perhaps with another payment provider. */
    restart(provider?: PaymentProvider) {
      running.close();
      running = start(provider);
    },
  };
}
