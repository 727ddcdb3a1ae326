/*
 * Takes the account forms from submission to result. `submit` checks the fields, notes the server,
 * player and recovery address, and hands a `Sent` to the function that `KINDS` holds for the
 * form's `data-account-kind`, or to `deleteAccount`. That function calls the server and then
 * renders another mode or writes its result into the form; where the answer could belong to a
 * player who has left, it asks `isCurrent` before touching shared state. Errors come back through
 * `submit`, which files a refusal's waiting time and empties passwords and codes.
 */
import { accountSession, activeAccount } from '../../core/account-session';
import { registerForms } from '../../core/actions';
import { api } from '../../core/api';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { currentSession, serverUrl } from '../../core/server';
import { changeSession, installSession, switchPlayers } from '../../core/session-life';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { html } from '../../kit';
import { element } from '../../kit/fill';
import { focusHeading } from '../../kit/focus';
import { resting } from '../../kit/resting';
import { changeCloud } from '../sync/account-state';
import { forgetBackups } from '../sync/backups';
import { type CodeScope, recovery, rememberRefusal, rememberResend } from './codes';
import type { EntryMode } from './entry-view';
import { checkAccountAvailability, refreshAccountDetails } from './requests';
import { authenticate, type EntryKind, returnToGuest } from './session';
import { emptyFields, normalizeAccountCode, showAvailability } from './typing';

/**
 * `input` holds the values after `submit` has normalised them. A field that the form lacks, or a
 * box left unticked, is missing from it although the type promises a string.
 */
interface Sent {
  form: HTMLFormElement;
  input: Record<string, string>;
  /** The same player on the same server, and the same address in the recovery forms. */
  isCurrent(): boolean;
}

const resultOf = (form: HTMLFormElement) => form.querySelector('.account-form-result')!;
/**
 * The submit button is recognised by its missing `type`, so other buttons in these forms need
 * `type="button"`.
 */
const submitOf = (form: HTMLFormElement) => form.querySelector<HTMLButtonElement>('button:not([type])')!;

/** The way on from a form that has done its work. */
function addNext(form: HTMLFormElement, mode: EntryMode, label: string, pending = false): void {
  // The security form stays open after a change of address, so a second change would otherwise add
  // a second button.
  if (form.querySelector('[data-next]')) return;
  form.append(
    element(
      html`<button type="button" class="btn wide" data-next data-account-mode="${mode}"${
        pending && html` data-account-verify-pending="true"`
      }>${label}</button>`,
    ),
  );
}

/**
 * Closes a form for good; it must have a code field, as those of `verify` and `reset` do. Hiding
 * the button doesn't stop the Enter key, so `submit` also looks at `data-completed`.
 */
function complete(form: HTMLFormElement, message: string, next: string): void {
  form.dataset.completed = '';
  state.account.accountNotice = '';
  showResult(form, message);
  submitOf(form).hidden = true;
  form.querySelector<HTMLInputElement>('[name="code"]')!.disabled = true;
  addNext(form, 'login', next);
  form.querySelector<HTMLElement>('[data-next]')!.focus({ preventScroll: true });
}

function showResult(form: HTMLFormElement, message: string): void {
  const result = resultOf(form);
  // Replaces the whole class list, so `account-form-result` has to be repeated or `resultOf` would
  // no longer find the element.
  result.className = 'notice good account-form-result';
  result.textContent = message;
}

/** The server has ended the session itself: the record stays until the player signs in again or out. */
function markExpired(): void {
  changeSession((session) => (session.expired = true));
  changeCloud((cloud) => (cloud.status = 'expired'));
}

const UNSENT = 'L’e-mail avec votre code n’a pas pu être envoyé. Réessayez dans un moment.';

async function enter(kind: EntryKind, { form, input }: Sent): Promise<void> {
  if (kind === 'register') await checkFree(form, input);
  const cameToVerify = !!state.account.accountVerifyIntent;
  // An unticked checkbox sends nothing, so its mere presence is the consent; the boolean then
  // replaces the raw value in the request.
  const consent = input.consent !== undefined;
  const reply = await authenticate(kind, { ...input, consent });
  const { emailSent, mailConfigured } = reply;
  // The empty reply stands for the default pause of 60 seconds. This has to follow `authenticate`,
  // because the wait is filed under the id of the new session.
  if (emailSent) rememberResend({}, { purpose: 'verify' });
  // A registration goes on to the code form only if a code was sent, a login only if the player
  // came to verify. A registration with `emailSent` false and `mailConfigured` true therefore ends
  // in mode `login` with the `UNSENT` notice.
  const hasCode = kind === 'register' ? emailSent : cameToVerify;
  Object.assign(state.account, {
    accountMode: hasCode ? 'verify' : 'login',
    accountNotice: kind === 'register' && mailConfigured && !emailSent ? UNSENT : '',
  });
  hub.render();
  // Held back for somebody who still has a code to type; `verify` emits it afterwards if
  // onboarding is pending.
  if (!cameToVerify) emit('korvane-authenticated', { kind });
  scrollTo({ top: 0, behavior: 'instant' });
  focusHeading();
  if (kind === 'login') toast('Vous êtes connecté.');
  else if (emailSent) toast('Compte créé. Saisissez le code à 6 chiffres reçu par e-mail.');
  else if (mailConfigured) toast('Compte créé. Demandez un nouveau code depuis Mon compte.');
  else {
    toast('Compte créé. La confirmation par e-mail sera disponible lorsque le service d’envoi sera activé.');
  }
}

async function checkFree(form: HTMLFormElement, { name, email }: Record<string, string>): Promise<void> {
  const answer = await checkAccountAvailability({ name, email });
  // The fields stay editable during the request, so the answer may be about a name or address that
  // is no longer there.
  const typed = new FormData(form);
  if (typed.get('name') !== name || typed.get('email') !== email)
    throw new Error('Le formulaire a changé. Vérifiez vos informations puis réessayez.');
  if (showAvailability(form, answer)) return;
  form.reportValidity();
  throw new Error('Vérifiez le pseudo et l’adresse e-mail indiqués.');
}

async function verify({ form, input, isCurrent }: Sent): Promise<void> {
  const account = activeAccount();
  if (!account) throw new Error('Connectez-vous au compte à vérifier avant de saisir son code.');
  const pending = form.dataset.verifyPending === 'true';
  const reply = await api('/v1/account/verify', 'POST', { code: input.code, pending });
  // The message is seen only when the reply names another user: once `isCurrent` is false,
  // `submit` drops the error.
  if (!isCurrent() || reply.userId !== account.id)
    throw new Error('Le compte a changé. Recommencez la vérification sur le compte concerné.');
  Object.assign(state.account, {
    accountVerifyIntent: false,
    accountLegacyLink: false,
    accountVerifyPending: undefined,
  });
  // Returns early, as the account details can't be refreshed with a session that has just been
  // marked as expired.
  if (reply.requiresLogin) {
    markExpired();
    return complete(form, reply.message, 'Se reconnecter');
  }
  complete(form, reply.message, 'Continuer avec mon compte');
  // The address is confirmed, whatever becomes of this question; the next visit asks it again.
  await refreshAccountDetails().catch(() => {});
  if (isCurrent() && state.screens.onboardingPending)
    emit('korvane-authenticated', { kind: 'login', verification: true });
}

async function forgot({ input, isCurrent }: Sent): Promise<void> {
  const { email } = input;
  const reply = await api('/v1/account/forgot', 'POST', { email }, true);
  if (!isCurrent()) return;
  // Filed under `recovery.email`, which `submit` has set to this same address.
  rememberResend(reply, { purpose: 'reset' });
  Object.assign(state.account, {
    accountMode: 'reset',
    accountNotice: reply.message,
    accountLegacyLink: false,
  });
  hub.render();
}

async function reset({ form, input, isCurrent }: Sent): Promise<void> {
  const { email, code, password } = input;
  const reply = await api('/v1/account/reset', 'POST', { email, code, password }, true);
  if (!isCurrent()) return;
  state.account.accountLegacyLink = false;
  const account = accountSession();
  // The password may belong to another account than the one signed in here, whose session then
  // stays as it is.
  if (account?.id === reply.userId) markExpired();
  complete(form, reply.message, 'Se connecter avec mon nouveau mot de passe');
}

async function changeSecurity({ form, input, isCurrent }: Sent): Promise<void> {
  const { password, newPassword, email } = input;
  // A field left empty arrives as an empty string and counts as not filled in.
  if (!newPassword && !email) throw new Error('Renseignez un nouveau mot de passe ou une nouvelle adresse.');
  if (newPassword && email) throw new Error('Effectuez une seule modification à la fois.');
  const wanted = { password, newPassword, email };
  const { message, ...reply } = await switchPlayers(async () => {
    const reply = await api('/v1/account/security', 'POST', wanted);
    // Has to come before `installSession`, which itself replaces the session that `isCurrent`
    // compares.
    if (!isCurrent()) throw new Error('Le compte a changé. Relancez votre demande.');
    // The message is for the form and must not become part of the installed session.
    const { message: _, ...next } = reply;
    if ('token' in next) installSession(serverUrl(), next);
    return reply;
  });
  // A reply without a token means that a new address awaits its code: the session stays, and only
  // `pendingEmail` is noted in its details.
  if (!('token' in reply)) {
    const { pendingEmail } = reply;
    changeSession((account) => (account.details = { ...account.details, pendingEmail }));
    rememberResend(reply, { purpose: 'verify', pending: true });
    state.account.accountVerifyPending = true;
    addNext(form, 'verify', 'Confirmer la nouvelle adresse', true);
  }
  showResult(form, message);
}

async function deleteAccount({ input, isCurrent }: Sent): Promise<void> {
  // Read before the request, so that the guest session is set up on the server where the account
  // was deleted.
  const server = serverUrl();
  const { password, confirm } = input;
  const isOurs = await switchPlayers(async () => {
    await api('/v1/profile/delete', 'POST', { password, confirm });
    // The account is gone, but somebody else is playing now: their session and backups stay, and a
    // toast is all that follows.
    if (!isCurrent()) return false;
    forgetBackups();
    returnToGuest(server);
    return true;
  });
  if (!isOurs) return toast('Le compte demandé a été supprimé.');
  state.account.accountMode = 'login';
  hub.render();
  toast('Votre compte serveur a été supprimé.');
}

const KINDS: Record<EntryMode, (sent: Sent) => Promise<void>> = {
  login: (sent) => enter('login', sent),
  register: (sent) => enter('register', sent),
  verify,
  forgot,
  reset,
  security: changeSecurity,
};

function scopeOf({ dataset }: HTMLFormElement): CodeScope {
  const { accountKind, verifyPending } = dataset;
  if (accountKind === 'forgot' || accountKind === 'reset') return { purpose: 'reset' };
  // The security form has no `data-verify-pending`, yet its code goes to a new address, so a
  // refusal must be filed under the same scope that `changeSecurity` uses for a success.
  return { purpose: 'verify', pending: verifyPending === 'true' || accountKind === 'security' };
}

const WAITING = 'Traitement de votre demande…';

async function submit(
  form: HTMLFormElement,
  values: FormData,
  work: (sent: Sent) => Promise<void>,
): Promise<void> {
  if (form.dataset.completed !== undefined) return;
  const input = Object.fromEntries(values) as Record<string, string>;
  // This check and the next stand before the `try`, so a mistyped code such as `12345` fails
  // without a request and without emptying the fields.
  if ('code' in input) {
    input.code = normalizeAccountCode(input.code);
    if (!/^\d{6}$/.test(input.code)) throw new Error('Saisissez les 6 chiffres du code reçu par e-mail.');
  }
  if ('confirmation' in input && input.confirmation !== input.password)
    throw new Error('Les deux mots de passe doivent être identiques.');
  const { accountKind = '' } = form.dataset;
  const recovers = ['forgot', 'reset'].includes(accountKind);
  // Whoever signs in or registers gets another session on the way, and `authenticate` looks after that itself.
  const enters = ['login', 'register'].includes(accountKind);
  // The trimmed address goes both into the request and into `recovery`, and before the snapshot
  // below, which would otherwise see it change.
  if (recovers) recovery.email = input.email = (input.email ?? '').trim();

  // An entry that doesn't matter for this form becomes a constant. For a login the list is the
  // server, `true` and `false`, so only a change of server makes it outdated.
  const isCurrent = unchanged(() => [state.server, enters || currentSession(), recovers && recovery.email]);
  const [button, result] = [submitOf(form), resultOf(form)];
  button.ariaBusy = 'true';
  result.className = 'notice account-form-result';
  result.textContent = WAITING;
  try {
    await resting(button, () => work({ form, input, isCurrent }));
  } catch (error) {
    // The player has moved on, so neither the wait nor the error concerns what is on screen now.
    if (!isCurrent()) return;
    rememberRefusal(error, scopeOf(form));
    throw error;
  } finally {
    // Clears the waiting text alone: a result written by the work stays, and a rethrown error
    // reaches the caller after this.
    if (result.textContent === WAITING) result.textContent = '';
    // Passwords and codes are never left standing.
    emptyFields('.password-field input, [data-account-code]', form);
    button.ariaBusy = null;
  }
}

registerForms({
  '#account-form': (form, values) => submit(form, values, KINDS[form.dataset.accountKind as EntryMode]),
  '#delete-account-form': (form, values) => submit(form, values, deleteAccount),
});
