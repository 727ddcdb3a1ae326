import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { StartError } from './core/start-error';
import type { Settings } from './settings';
import { ownProvider, type PaymentProvider } from './shop/payments';
import type { PurchaseCheck } from './shop/purchases';

async function load<T>(setting: string, path: string | undefined, member: string): Promise<T | undefined> {
  if (!path) return undefined;
  const module = await import(pathToFileURL(resolve(path)).href);
  if (!module[member]) throw new StartError(`${setting}: ${path} exports no "${member}".`);
  return module[member];
}

/** Those who take money for this server. Both stand in modules of whoever runs it. */
export async function businessPartners({
  payments,
  store,
}: Settings): Promise<{ payments?: PaymentProvider; isPaid?: PurchaseCheck }> {
  const isTrial = payments === 'trial';
  if (isTrial)
    console.log(
      'The shop is on trial: its payment page asks for no money, so everybody can have everything.',
    );
  return {
    payments: isTrial ? ownProvider : await load('KORVANE_PAYMENTS', payments, 'provider'),
    isPaid: await load('KORVANE_STORE', store, 'isPaid'),
  };
}
