/** One thing that the server sells or gives away. Amounts are whole FCFA, computed for the asking player. */
export interface Offer {
  id: string;
  /** An `object` offer sells the first of its objects alone. */
  kind: 'object' | 'pack';
  name: string;
  description: string;
  objectIds: string[];
  lines: { objectId: string; owned: boolean }[];
  pricingMode: 'free' | 'paid';
  /** A free pack that the account has taken already. */
  claimed: boolean;
  /** What is left to pay. */
  totalXaf: number;
  normalTotalXaf: number;
  promotionTotalXaf: number;
  ownedDiscountXaf: number;
}

/** Reply of `GET /v1/commerce/catalog`. */
export interface CommerceCatalog {
  offers: Offer[];
  paymentsConfigured: boolean;
}

/** Reply of `POST /v1/commerce/quote`. */
export interface Quote {
  id: string;
  offer: { name: string };
  lines: { name: string; owned: boolean; amountXaf: number }[];
  normalTotalXaf: number;
  promotionTotalXaf: number;
  ownedDiscountXaf: number;
  totalXaf: number;
}

export type OrderStatus = 'creating' | 'pending' | 'paid' | 'claimed' | 'failed' | 'review' | 'refunded';

export interface Order {
  id: string;
  offerId: string;
  offerName: string;
  status: OrderStatus;
  totalXaf: number;
  /** Milliseconds since the epoch. */
  createdAt: number;
  objectIds: string[];
}

/** Reply of `POST /v1/commerce/checkout`; without an address there is nothing to pay any more. */
export interface Checkout extends Order {
  paymentUrl?: string;
}
