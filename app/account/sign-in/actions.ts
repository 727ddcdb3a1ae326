/*
 * Connects the account page's buttons to their work. Presses listed in `ACTIONS`, and the choice
 * between two copies, go through `rest`, which marks the button until the work has settled; the
 * two verify controls just change `state.account` and render again. Requests for a code share
 * `askForCode`, which files the next allowed time through codes.ts and drops an answer that
 * arrives after the server, session or recovery address has changed.
 */
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { hub } from '../../core/hub';
import { currentSession } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { resting } from '../../kit/resting';
import { chooseAccountData, pullAccount, restoreAccountBackup, syncAccount } from '../sync/sync';
import { type CodeScope, recovery, rememberRefusal, rememberResend } from './codes';
import { exportAccount } from './requests';
import { paintResendButtons } from './resend';
import { logout } from './session';
import { emptyFields } from './typing';

const form = () => document.querySelector<HTMLFormElement>('#account-form');

/** Asks for a code; nothing when the player has gone on to something else meanwhile. */
async function askForCode(
  scope: CodeScope,
  path: '/v1/account/resend' | '/v1/account/forgot',
  input: object,
): Promise<string | undefined> {
  // Taken before the request, so `sendResetCode` must set `recovery.email` first: set later, it
  // would make the answer look outdated.
  const isCurrent = unchanged(() => [state.server, currentSession(), recovery.email]);
  try {
    const reply = await api(path, 'POST', input, scope.purpose === 'reset');
    if (!isCurrent()) return undefined;
    rememberResend(reply, scope);
    Object.assign(state.account, { accountLegacyLink: false, accountNotice: '' });
    for (const outdated of document.querySelectorAll('.account-legacy-link, .account-unsent'))
      outdated.remove();
    // The code that was typed is worth nothing any more.
    emptyFields('#account-form [data-account-code]');
    return reply.message;
  } catch (error) {
    // A late refusal is dropped as well, because `scopeKey` reads the session and address of this
    // moment and would file the wait under somebody else.
    if (!isCurrent()) return undefined;
    rememberRefusal(error, scope);
    throw error;
  }
}

const resend = (pending: boolean) => async () => {
  const message = await askForCode({ purpose: 'verify', pending }, '/v1/account/resend', { pending });
  if (message) toast(message);
};

async function sendResetCode(): Promise<void> {
  const address = form()!.elements.namedItem('email') as HTMLInputElement;
  if (!address.reportValidity()) return;
  recovery.email = address.value.trim();
  const message = await askForCode({ purpose: 'reset' }, '/v1/account/forgot', { email: recovery.email });
  // Looked up again, since a render during the request may have replaced or removed the form.
  const result = form()?.querySelector('.account-form-result');
  if (message && result) result.textContent = message;
}

const leave = (all: boolean) => async () => {
  await logout(all);
  // Somebody who came to verify stays on that page, which offers a sign-in while no account is
  // active.
  state.account.accountMode = state.account.accountVerifyIntent ? 'verify' : 'login';
  hub.render();
};

/**
 * The keys are the values of `data-account-action`. `actionOf` in codes.ts finds the resend
 * buttons by three of them, so both places must change together.
 */
const ACTIONS = new Map<string, () => Promise<unknown>>([
  ['sync', () => syncAccount().then(() => pullAccount())],
  ['resend', resend(false)],
  ['resend-pending', resend(true)],
  ['reset-code', sendResetCode],
  ['export', exportAccount],
  ['restore-backup', restoreAccountBackup],
  ['logout', leave(false)],
  ['logout-all', leave(true)],
]);

/** A button that counts down must not come free before its request is answered. */
async function rest(control: HTMLElement, work: () => Promise<unknown>): Promise<void> {
  control.dataset.accountSending = '';
  try {
    await resting(control, work);
  } finally {
    delete control.dataset.accountSending;
    paintResendButtons();
  }
}

registerControls({
  accountAction: (name, control) => rest(control, ACTIONS.get(name)!),
  cloudChoice: (copy, control) => rest(control, () => chooseAccountData(copy === 'local')),
  accountVerifyLogin() {
    Object.assign(state.account, { accountVerifyIntent: true, accountMode: 'login' });
    hub.render();
  },
  verifyPurpose(purpose) {
    Object.assign(state.account, { accountVerifyPending: purpose === 'pending', accountNotice: '' });
    hub.render();
  },
});
