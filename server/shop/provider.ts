import { logError } from '../core/log';
import { inTime } from './asking';
import { type PaymentState, paymentState } from './order-life';
import { isOnTrial, type Orders, paymentOf, referenceOf, type StoredOrder } from './orders';
import { ownProvider, type Payment, type PaymentProvider } from './payments';

/** The player waits, and the page gives up after fifteen seconds. */
const PATIENCE = 5000;

/** What the provider says about a payment; whoever can't tell throws. */
export const stateOf = async (provider: PaymentProvider, payment: Payment): Promise<PaymentState> =>
  paymentState.parse(await inTime(provider.check(payment), PATIENCE));

/**
 * Asks the provider how an order's payment stands, and has the order follow. One question after the other: an answer
 * never meets a later one that it contradicts.
 */
export function askingOf(provider: PaymentProvider | undefined, orders: Orders) {
  const running = new Map<string, Promise<void>>();

  const answerOf = async (order: StoredOrder) => {
    // The trial page knows nothing of real money.
    if (!provider || (provider === ownProvider && !isOnTrial(order))) return { outcome: 'silence' } as const;
    // What was "paid" on trial was given for as long as the trial lasts.
    if (provider !== ownProvider && isOnTrial(order)) return { outcome: 'refunded' } as const;
    try {
      return await stateOf(provider, paymentOf(order));
    } catch (error) {
      logError(`The payment provider has not said how order ${referenceOf(order)} stands`, error);
      return { outcome: 'silence' } as const;
    }
  };

  return async (order: StoredOrder): Promise<void> => {
    const { id } = order;
    const former = running.get(id);
    const mine = (async () => {
      await former?.catch(() => {});
      orders.hear(id, await answerOf(order));
    })();
    running.set(id, mine);
    try {
      await mine;
    } finally {
      if (running.get(id) === mine) running.delete(id);
    }
  };
}
