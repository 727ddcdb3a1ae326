import { z } from 'zod';
import type { OrderStatus } from '../../shared/protocol/shop';

/** How a payment stands with its provider. */
export const paymentState = z.discriminatedUnion('outcome', [
  /** The amount is what has arrived, less what went back. */
  z.object({ outcome: z.literal('paid'), amountXaf: z.int().positive() }),
  z.object({ outcome: z.enum(['pending', 'failed', 'refunded']) }),
]);
export type PaymentState = z.output<typeof paymentState>;

/** Why somebody has to look at an order. */
export type Doubt = 'amount' | 'twice' | 'silence' | 'reversal';

/** Where an order stands: what the player reads, the money that has come for it, and what is wrong with it. */
export interface Standing {
  status: OrderStatus;
  received: number;
  doubt: Doubt | null;
}

interface Circumstances {
  totalXaf: number;
  /** Nobody pays any more after so long. */
  isOld: boolean;
  /** The player has some of the objects already, and would have paid for them twice. */
  hasSome: boolean;
}

/**
 * The whole life of an order that has to be paid: what becomes of it when the provider says how the payment stands, or
 * doesn't answer. Money that arrives late counts; what has been confirmed ends only when the money goes back.
 */
export function nextStanding(
  now: Standing,
  news: PaymentState | { outcome: 'silence' },
  { totalXaf, isOld, hasSome }: Circumstances,
): Standing {
  const { status, received } = now;
  const doubtful = (doubt: Doubt, amount = received): Standing => ({
    ...{ status: 'review', received: amount, doubt },
  });
  const isWaiting = status === 'creating' || status === 'pending';
  switch (news.outcome) {
    case 'paid':
      // No news. Somebody may have decided about this money by now.
      if (news.amountXaf === received && (status === 'paid' || status === 'refunded')) return now;
      // Only the team gives a part back, for what was paid twice: the rest is the price.
      if (news.amountXaf < received && received >= totalXaf && status !== 'refunded')
        return { status: 'paid', received: news.amountXaf, doubt: null };
      if (news.amountXaf !== totalXaf) return doubtful('amount', news.amountXaf);
      if (hasSome) return doubtful('twice', totalXaf);
      return { status: 'paid', received: totalXaf, doubt: null };
    case 'refunded':
      return { status: 'refunded', received: 0, doubt: null };
    case 'failed':
      if (status === 'refunded') return now;
      return received ? doubtful('reversal') : { ...now, status: 'failed', doubt: null };
    case 'pending':
      return isOld && (isWaiting || now.doubt === 'silence')
        ? { ...now, status: 'failed', doubt: null }
        : now;
    case 'silence':
      return isOld && isWaiting ? doubtful('silence') : now;
  }
}
