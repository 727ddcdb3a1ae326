/*
 * Takes a purchase from an offer to the payment page. buy() fetches a quote, keeps it in the
 * module's single purchase and draws the summary; pay() reads that purchase, sends it as an order,
 * then leaves for the payment address or writes a message under the button. Each answer is checked
 * against the dialog and the player it was asked for, since both may change during a request.
 * Offers and orders are loaded again after a failed quote and after each payment attempt.
 */
import { parseAddress } from '../../../shared/address';
import type { Quote } from '../../../shared/protocol/shop';
import { asRecord, isText } from '../../../shared/values';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { hub } from '../../core/hub';
import { sameOwner } from '../../core/owner';
import { serverUrl } from '../../core/server';
import { ServerError } from '../../core/server-errors';
import { uuid } from '../../core/uuid';
import { html, icon, type Markup } from '../../kit';
import { commerceSnapshot, ensureCommerce, money, requireAccount, showCommerce } from './commerce';
import './checkout.css';

/** The purchase in the open dialog. One key for all its presses: however often it is sent, it is one order. */
interface Purchase {
  quoteId: string;
  idempotencyKey: string;
  /**
   * Taken before the quote is requested, so a change of player or server from that moment on is
   * noticed.
   */
  isSame(): boolean;
}
let purchase: Purchase | undefined;

/** Opens the dialog, and says whether it is still the one on show. */
function openDialog(title: string, body: Markup): () => boolean {
  hub.modal(title, html`<div class="checkout stack">${body}</div>`, 'checkout');
  const dialog = document.querySelector('#modal-root .checkout');
  // The test holds on to this very element: a later dialog with the same class does not count as
  // this one.
  return () => !!dialog?.isConnected;
}

export async function buy(offerId: string): Promise<void> {
  if (!offerId || !requireAccount('Connectez-vous pour conserver vos achats.')) return;
  // Cleared before the wait, so the former quote can't be paid while the new one is on its way.
  purchase = undefined;
  const isSame = sameOwner();
  const isOpen = openDialog('Votre achat', html`<p role="status">Préparation du récapitulatif…</p>`);
  try {
    const quote = await api('/v1/commerce/quote', 'POST', { offerId });
    if (!isOpen() || !isSame()) return;
    // The key is made once for each quote, not for each press, so a retry from the same dialog
    // repeats it.
    purchase = { quoteId: quote.id, idempotencyKey: uuid().replaceAll('-', ''), isSame };
    openDialog(quote.offer.name, summary(quote));
  } catch (error) {
    if (isOpen()) openDialog('Achat indisponible', html`<p role="alert">${(error as Error).message}</p>`);
    // The server may have found out that it was paid for already.
    void ensureCommerce(true);
  }
}

/**
 * Amounts are shown as the server gives them; only the promotion is worked out here: 5000 normal
 * and 4000 promotional gives a line of minus 1000. The alert must stay the last element, because
 * tell() takes a following sibling for the orders button.
 */
function summary(quote: Quote): Markup {
  const { lines, normalTotalXaf, promotionTotalXaf, ownedDiscountXaf, totalXaf } = quote;
  const line = (name: string, amount: string) => html`<div><dt>${name}</dt><dd>${amount}</dd></div>`;
  return html`<p>Vérifiez les objets et le montant avant de continuer.</p>
<dl class="quote">${lines.map(({ name, owned, amountXaf }) => line(name, owned ? 'Déjà disponible' : money(amountXaf)))}${
    promotionTotalXaf < normalTotalXaf &&
    line('Promotion :', `− ${money(normalTotalXaf - promotionTotalXaf)}`)
  }${ownedDiscountXaf > 0 && line('Objets déjà disponibles :', `− ${money(ownedDiscountXaf)}`)}${line('Total', money(totalXaf))}</dl>
<p class="muted">Devis valable 10 minutes. Paiement sur l’espace sécurisé d’Orange Money.</p>${
    commerceSnapshot().sellsObjects
      ? html`<button type="button" class="btn primary wide" data-commerce-pay>${icon('shop')}Payer avec Orange Money</button>`
      : html`<p class="notice" role="status">Les paiements Orange Money attendent leur activation. Aucun montant ne sera prélevé ici.</p>`
  }<p class="notice error" role="alert" data-checkout-alert></p>`;
}

/** Only a secure page, or one of the game server itself, may ask for money. */
function paymentAddress(address: string): string {
  const server = serverUrl();
  // An https address may be on another host; any other scheme needs the server's own origin. A
  // refusal throws into the catch of pay(), which shows the message and leaves the button usable.
  const url = parseAddress(address, server);
  const isTrusted = url?.protocol === 'https:' || url?.origin === new URL(server).origin;
  if (!url || !isTrusted || url.username || url.password) throw new Error('Lien de paiement invalide.');
  return url.href;
}

/**
 * Gives an empty string unless a server error names an order by 32 lowercase hexadecimal digits;
 * pay() only asks whether there is one.
 */
const orderIdOf = (error: unknown): string => {
  const { orderId } = asRecord(error instanceof ServerError && error.data);
  return isText(orderId) && /^[0-9a-f]{32}$/.test(orderId) ? orderId : '';
};

async function pay(_: string, control: HTMLElement): Promise<void> {
  if (!purchase) return;
  const { quoteId, idempotencyKey, isSame } = purchase;
  const button = control as HTMLButtonElement;
  const isCurrent = () => button.isConnected && isSame();
  let hasOrder = false;
  // Blocks a second press while the request runs.
  button.disabled = true;
  try {
    const order = await api('/v1/commerce/checkout', 'POST', { quoteId, idempotencyKey });
    if (!isCurrent()) return;
    if (order.paymentUrl) {
      location.assign(paymentAddress(order.paymentUrl));
      return;
    }
    // An answer without a payment address means that there is nothing to pay from here: the order
    // is already paid or already exists.
    hasOrder = true;
    tell(
      button,
      order.status === 'paid'
        ? 'Le paiement est déjà confirmé.'
        : 'Cette commande existe déjà. Consultez son suivi avant de réessayer.',
      hasOrder,
    );
  } catch (error) {
    if (!isCurrent()) return;
    hasOrder = !!orderIdOf(error);
    tell(button, (error as Error).message, hasOrder);
  } finally {
    // Once an order is known the button stays disabled, and the way on is the list of orders.
    // Otherwise it can be pressed again with the same key.
    button.disabled = hasOrder;
    void ensureCommerce(true);
  }
}

function tell(button: HTMLElement, text: string, hasOrder: boolean): void {
  const alert = button.parentElement!.querySelector<HTMLElement>('[data-checkout-alert]')!;
  alert.textContent = text;
  // A repeated message replaces the text but doesn't add a second orders button.
  if (!hasOrder || alert.nextElementSibling) return;
  const link = document.createElement('button');
  Object.assign(link, { type: 'button', className: 'btn wide', textContent: 'Consulter Mes commandes' });
  link.dataset.commerceOrders = '';
  alert.after(link);
}

registerControls({
  commercePay: pay,
  // The view is set before navigating, so the shop opens on the orders and not on the packs.
  commerceOrders: () => {
    hub.closeModal();
    showCommerce('orders');
    hub.navigate('shop');
    return ensureCommerce(true);
  },
});
