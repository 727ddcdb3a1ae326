import { z } from 'zod';
import type { Published } from '../core/published';

const ABOUT = `
What you have decided about payments that the server can't settle by itself. "npm run requests" shows them, each with
the line that belongs here.

  "order"     the order's number, eight characters; the player reads it too
  "received"  the amount that has come for it, as "npm run requests" shows it. When it changes, you are asked again
  "outcome"   "paid":     the player has the objects, and the matter is closed
              "refunded": you have given the money back, and the objects go
              "failed":   no money has come

[
  { "order": "A1B2C3D4", "received": 3000, "outcome": "refunded" }
]
The log names each order that has changed. From then on its line may stay or go.
`;

const entry = z.strictObject({
  order: z
    .string()
    .regex(/^[0-9a-f]{8}$/i, 'The number of an order has eight characters, 0 to 9 and A to F')
    .toLowerCase(),
  received: z.int().min(0),
  outcome: z.enum(['paid', 'refunded', 'failed']),
});
export type Decision = z.output<typeof entry>;

export interface Decisions {
  all(): Decision[];
  /** What has been decided about the order, as long as its money is what it was then. */
  about(order: { id: string; received: number }): Decision['outcome'] | undefined;
}

export function publishedDecisions(published: Published): Decisions {
  const all = published.list('payments', { about: ABOUT, entry });
  return {
    all,
    about: ({ id, received }) =>
      all().findLast((decision) => id.startsWith(decision.order) && decision.received === received)?.outcome,
  };
}
