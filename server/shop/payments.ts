import { createHmac, timingSafeEqual } from 'node:crypto';
import { html, type Markup } from '../../shared/markup';
import type { PaymentState } from './order-life';

/** One order that waits for its money. */
export interface Payment {
  orderId: string;
  /** What the player buys, for the provider's page. */
  name: string;
  amountXaf: number;
  /** Known to the server and the provider alone: what the provider reports is signed with it. */
  key: string;
}

/** Where a payment comes back to, as complete addresses. */
export interface PaymentAddresses {
  /** Takes the provider's notices by POST. */
  notices: string;
  /** The shop, for the player who is done. */
  shop: string;
}

/** Whoever takes the money. The setting `KORVANE_PAYMENTS` names a module whose `provider` is one. */
export interface PaymentProvider {
  /** Opens a payment; the answer is the address of the page on which the player pays. */
  open(payment: Payment, addresses: PaymentAddresses): Promise<string>;
  /**
   * Asks how a payment stands now. This answer alone decides about an order; the server asks by itself, again and again.
   *   { outcome: 'paid', amountXaf }  so much has come, and has not gone back
   *   { outcome: 'pending' }          it can still be paid on its page, or the money is on its way
   *   { outcome: 'failed' }           neither
   *   { outcome: 'refunded' }         all of it has gone back
   * Whoever can't tell throws, and is asked later. Of an order that was lost with its data it is told the id alone.
   */
  check(payment: Payment): Promise<PaymentState>;
  /**
   * Tells the order of which a notice speaks, for which the server then asks; nothing when it isn't signed for it. An
   * order that `paymentOf` doesn't know may have been lost with its data: a signature that needs no key still tells.
   */
  read(
    notice: { body: string; headers: Headers },
    paymentOf: (orderId: string) => Payment | undefined,
  ): string | undefined;
}

const signature = ({ orderId, amountXaf, key }: Payment, outcome: string) =>
  createHmac('sha256', key).update([orderId, outcome, amountXaf].join('|')).digest('hex');

const isSame = (...texts: [string, string]) => {
  const [one, other] = texts.map((text) => Buffer.from(text)) as [Buffer, Buffer];
  return one.length === other.length && timingSafeEqual(one, other);
};

export const ownPage = (orderId: string) => `/v1/commerce/payments/${orderId}`;

/** What was pressed on the page below, by order. */
const pressed = new Map<string, 'paid' | 'failed'>();

/** A page of this server on which a press of a button counts as money: for trying the shop out. */
export const ownProvider: PaymentProvider = {
  open: async ({ orderId }) => ownPage(orderId),
  check: async ({ orderId, amountXaf }) => ({ outcome: pressed.get(orderId) ?? 'pending', amountXaf }),
  read: ({ body }, paymentOf) => {
    const form = new URLSearchParams(body);
    const [orderId, outcome, signed] = ['order', 'outcome', 'signature'].map((name) => form.get(name) ?? '');
    const payment = paymentOf(orderId!);
    if (!payment || !isSame(signed!, signature(payment, outcome!))) return undefined;
    if (pressed.get(orderId!) !== 'paid') pressed.set(orderId!, outcome as 'paid' | 'failed');
    return orderId;
  },
};

const money = (amount: number) => `${amount.toLocaleString('fr')} FCFA`;

const choice = (payment: Payment, outcome: 'paid' | 'failed', label: string): Markup =>
  html`<form method="post" action="/v1/commerce/payments">
<input type="hidden" name="order" value="${payment.orderId}">
<input type="hidden" name="outcome" value="${outcome}">
<input type="hidden" name="signature" value="${signature(payment, outcome)}">
<button class="${outcome}">${label}</button>
</form>`;

const page = (payment: Payment, body: Markup): Markup => html`<!doctype html>
<html lang="fr">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Paiement d’essai · Korvane</title>
<link rel="icon" href="/assets/icon.svg?tab" type="image/svg+xml">
<style>
body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #111d45; color: #fff6e3; font: 16px / 1.45 system-ui, sans-serif }
main { box-sizing: border-box; width: min(100% - 32px, 420px); padding: 24px; border-radius: 22px; background: #1a2a60 }
h1 { margin: 0 0 8px; font: 400 1.6rem / 1.15 Georgia, serif }
p { margin: 0 0 16px; color: #bbc7ec }
strong { display: block; margin-bottom: 24px; font-size: 2rem }
button, a { display: grid; place-items: center; width: 100%; min-height: 52px; margin-top: 12px; border: 0; border-radius: 14px; background: #283d82; color: inherit; font: 700 1rem system-ui, sans-serif; text-decoration: none; cursor: pointer }
button.paid, a { background: #f7b733; color: #1a1430 }
:is(button, a):focus-visible { outline: 3px solid #fff; outline-offset: 3px }
</style>
<main>
<h1>${payment.name}</h1>
${body}
</main>
</html>`;

export const ownPaymentPage = (payment: Payment): Markup =>
  page(
    payment,
    html`<p>Ceci est un paiement d’essai : aucun argent n’est demandé.</p>
<strong>${money(payment.amountXaf)}</strong>
${choice(payment, 'paid', 'Payer')}
${choice(payment, 'failed', 'Annuler')}`,
  );

/**
 * The shop doesn't know that somebody comes back from a payment: what was bought is confirmed before. Whoever sits in a
 * room comes back there.
 */
export const ownReceipt = (payment: Payment): Markup =>
  page(
    payment,
    html`<p>C’est à vous ! Vous pouvez l’équiper depuis « Mes commandes », dans la boutique.</p>
<a href="/#shop">Revenir au jeu</a>`,
  );
