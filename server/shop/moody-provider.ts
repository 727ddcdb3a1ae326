import type { PaymentState } from './order-life';
import type { Payment, PaymentProvider } from './payments';

/**
 * A payment provider for tests. It knows what was paid, and answers when it is asked, most of the time; its notices come
 * late, twice, with wrong contents or never. Without chance it always answers, and tells nothing by itself.
 */
export function moodyProvider(random = () => 1, notify: (body: string) => Promise<unknown> = async () => {}) {
  const payments = new Map<string, { payment: Payment; state: PaymentState }>();
  let onTheirWay: string[] = [];
  let isMoody = true;
  const happens = (chance: number) => isMoody && random() < chance;

  const provider: PaymentProvider = {
    open: async (payment) => {
      if (happens(0.05)) throw new Error('No payment today');
      payments.set(payment.orderId, { payment, state: { outcome: 'pending' } });
      if (happens(0.05)) throw new Error('The answer got lost');
      return `https://pay.example/${payment.orderId}`;
    },
    check: async ({ orderId }) => {
      if (happens(0.2)) throw new Error('Come back later');
      return payments.get(orderId)?.state ?? { outcome: 'failed' };
    },
    read: ({ body }, paymentOf) => {
      const { orderId, key } = JSON.parse(body);
      return paymentOf(orderId)?.key === key ? orderId : undefined;
    },
  };

  function change(orderId: string, state: PaymentState): void {
    const known = payments.get(orderId)!;
    known.state = state;
    const { key } = known.payment;
    const notices = [
      { orderId, key, ...state },
      { orderId, key, outcome: happens(0.5) ? 'paid' : 'refunded', amountXaf: 1 },
      { orderId, key: 'forged', outcome: 'paid' },
    ];
    for (const notice of notices) while (happens(0.4)) onTheirWay.push(JSON.stringify(notice));
  }

  return {
    provider,
    payments,
    pay: (orderId: string, amountXaf = payments.get(orderId)!.payment.amountXaf) =>
      change(orderId, { outcome: 'paid', amountXaf }),
    refund: (orderId: string) => change(orderId, { outcome: 'refunded' }),
    cancel: (orderId: string) => change(orderId, { outcome: 'failed' }),
    /** Some of the notices arrive, in any order. */
    async deliver() {
      const arriving = onTheirWay.filter(() => random() < 0.5);
      onTheirWay = onTheirWay.filter((notice) => !arriving.includes(notice));
      await Promise.all(arriving.map(notify));
    },
    calmDown: () => {
      isMoody = false;
    },
  };
}
