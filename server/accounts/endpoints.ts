/*
 * Puts the account services together once and hands the same object to each group of endpoints, so
 * that they share one state.
 */
import type { Services } from '../services';
import { codeKey } from './code-key';
import { createCodeMails } from './code-mails';
import { createCodes } from './codes';
import { registerConfirmation, registerReset } from './confirming';
import { createGuard } from './guard';
import { knownDevices } from './known-devices';
import { registerMe } from './me';
import { registerAvailability, registerRegistration } from './registering';
import { registerSecurity } from './security';
import type { AccountServices } from './signed-in';
import { registerSigningIn } from './signing-in';
import { registerSync } from './sync';

/** Registered players: how they get in, stay in, change what they sign in with, and leave. */
export function registerAccounts(others: Services): void {
  const { store, timers, mail, data } = others;
  // One instance has to serve all redeeming: what each asker typed last is kept in its memory, and
  // the second code of a mail counts only right after the first.
  const codes = createCodes(store, timers, codeKey(data));
  const devices = knownDevices(others);
  // The mails need the codes and the guard needs the devices, so those two are made beforehand.
  const services: AccountServices = {
    ...others,
    codes,
    mails: createCodeMails(codes, timers, mail),
    devices,
    guard: createGuard(others, devices),
  };
  registerMe(services);
  registerAvailability(services);
  registerRegistration(services);
  registerSigningIn(services);
  registerConfirmation(services);
  registerReset(services);
  registerSecurity(services);
  registerSync(services);
}
