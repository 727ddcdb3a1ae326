import type { Offer, Order } from '../../../shared/protocol/shop';
import { isSignedIn } from '../../core/account-session';
import { api } from '../../core/api';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { currentOwner, isCurrent, type Owner, onOwnerChange, sameOwner } from '../../core/owner';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { toast } from '../../core/toast';

const FRESH_FOR = 30_000;

/** What the shop offers the current player, and what the player has ordered. */
export interface Commerce {
  offers: Offer[];
  orders: Order[];
  /** Payments for objects; what the Android application sells has a switch of its own. */
  sellsObjects: boolean;
  loaded: boolean;
  error: string;
  /** Why the orders held are not those of now. */
  ordersError: string;
}

export type CommerceView = '' | 'packs' | 'orders';

const nothing = (): Commerce => ({
  ...{ offers: [], orders: [], sellsObjects: false, loaded: false, error: '', ordersError: '' },
});

let held = nothing();
let owner: Owner | undefined;
let startedAt = Number.NEGATIVE_INFINITY;
let loading: Promise<void> | undefined;
let view: CommerceView = '';

const isOwn = () => owner !== undefined && isCurrent(owner);

export const commerceSnapshot = (): Commerce => (isOwn() ? held : nothing());
export const commerceView = (): CommerceView => view;

export function showCommerce(next: CommerceView): void {
  view = next;
  emit('korvane-refresh');
}

/** Brings offers and orders, unless they are fresh. Everybody who asks meanwhile waits for the same answer. */
export function ensureCommerce(force = false): Promise<void> | undefined {
  if (loading) return loading;
  if (!force && isOwn() && Date.now() - startedAt < FRESH_FOR) return undefined;
  startedAt = Date.now();
  const mine: Promise<void> = load(() => loading === mine).finally(() => {
    if (loading === mine) loading = undefined;
  });
  loading = mine;
  return mine;
}

async function load(isLatest: () => boolean): Promise<void> {
  let isSame = () => true;
  try {
    await session();
    isSame = sameOwner();
    const [catalog, orders] = await Promise.all([
      api('/v1/commerce/catalog'),
      isSignedIn() ? loadOrders() : [],
    ]);
    if (!isLatest() || !isSame()) return;
    const failed = orders instanceof Error;
    held = {
      offers: Array.isArray(catalog.offers) ? catalog.offers : [],
      orders: failed ? commerceSnapshot().orders : orders,
      sellsObjects: catalog.paymentsConfigured === true,
      loaded: true,
      error: '',
      ordersError: failed ? orders.message : '',
    };
  } catch (error) {
    if (!isLatest() || !isSame()) return;
    held = { ...commerceSnapshot(), loaded: true, error: (error as Error).message };
  }
  owner = currentOwner();
  emit('korvane-refresh');
}

async function loadOrders(): Promise<Order[] | Error> {
  try {
    const { orders } = await api('/v1/commerce/orders');
    return Array.isArray(orders) ? orders : [];
  } catch (error) {
    return error as Error;
  }
}

/** What is bought belongs to an account: a guest is shown the way to one. */
export function requireAccount(reason: string): boolean {
  if (isSignedIn()) return true;
  state.account.accountMode = 'login';
  hub.navigate('account');
  toast(reason);
  return false;
}

onOwnerChange(() => {
  held = nothing();
  owner = undefined;
  startedAt = Number.NEGATIVE_INFINITY;
  loading = undefined;
  view = '';
  if (hub.dialogKind() === 'checkout') hub.closeModal();
});

const FRANCS = new Intl.NumberFormat('fr-CM');
export const money = (amount: number): string => `${FRANCS.format(amount)} FCFA`;
