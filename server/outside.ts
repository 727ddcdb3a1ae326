import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { StartError } from './core/start-error';
import type { Settings } from './settings';
import { ownProvider, type PaymentProvider } from './shop/payments';
import type { PurchaseCheck } from './shop/purchases';

/** Reads a module. What it lacks would otherwise show when the first player has paid. */
async function load(setting: string, path: string, functions: string[]) {
  const module = await import(pathToFileURL(resolve(path)).href);
  const isThere = (name: string) =>
    typeof name.split('.').reduce((part, key) => part?.[key], module) === 'function';
  const missing = functions.filter((name) => !isThere(name));
  if (missing.length) throw new StartError(`${setting}: ${path} exports no function ${missing.join(', ')}.`);
  return module;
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
  const provides = ['provider.open', 'provider.check', 'provider.read'];
  return {
    payments: isTrial
      ? ownProvider
      : payments && (await load('KORVANE_PAYMENTS', payments, provides)).provider,
    isPaid: store && (await load('KORVANE_STORE', store, ['isPaid'])).isPaid,
  };
}
