import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { ownProvider, type PaymentProvider } from './shop/payments';
import type { PurchaseCheck } from './shop/purchases';

async function load<T>(setting: string, member: string): Promise<T | undefined> {
  const path = process.env[setting];
  if (!path) return undefined;
  const module = await import(pathToFileURL(resolve(path)).href);
  if (!module[member]) throw new Error(`${setting}: ${path} exports no "${member}"`);
  return module[member];
}

/** Those who take money for this server. Both stand in modules of whoever runs it. */
export async function businessPartners(): Promise<{ payments?: PaymentProvider; isPaid?: PurchaseCheck }> {
  // `npm start`, by which one tries the game, opens the trial payment where nobody has named another one.
  if (process.argv.includes('--trial')) process.env.KORVANE_PAYMENTS ||= 'trial';
  const isTrial = process.env.KORVANE_PAYMENTS === 'trial';
  if (isTrial)
    console.log(
      'The shop is on trial: its payment page asks for no money, so everybody can have everything.',
    );
  return {
    payments: isTrial ? ownProvider : await load('KORVANE_PAYMENTS', 'provider'),
    isPaid: await load('KORVANE_STORE', 'isPaid'),
  };
}
