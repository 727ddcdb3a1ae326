import { accountSession, activeAccount } from '../core/account-session';
import { holdPageWhile } from '../core/hold-page';
import { currentSession } from '../core/server';
import { state } from '../core/state';
import type { Markup } from '../kit';
import { deviceStorage, readCompleteMigration } from './migration/policy';
import { recovery, resendTime } from './sign-in/codes';
import { accountEntryView, type EntryMode, entryMode } from './sign-in/entry-view';
import { managerView } from './sign-in/manager-view';
import '../screens/scene.css';
import './account-screen.css';
import './sign-in/actions';
import './sign-in/forms';

/** These have a form of their own, also for somebody who is signed in. */
const FORMS = ['verify', 'security', 'reset', 'forgot'];

/** The player has gone to read the code, and comes back to the form for it. */
const WAIT_FOR_CODE = ['verify', 'reset'];
holdPageWhile(
  () => state.page.route === 'account' && WAIT_FOR_CODE.includes(entryMode(state.account.accountMode)),
);

export function accountScreen(): Markup {
  const account = accountSession();
  const mode = entryMode(state.account.accountMode);
  if (activeAccount() && account && !FORMS.includes(mode)) {
    lastForm = undefined;
    return managerView(account);
  }
  keepTyped(mode);
  const { details } = account ?? {};
  // What was chosen may have been an address of another account, or one that another device has confirmed.
  const pending = !!details?.pendingEmail && (state.account.accountVerifyPending ?? !!details.emailVerified);
  return accountEntryView({
    mode,
    account,
    // Everybody is called that before they choose a name, and an account has one of its own.
    profileName: state.profile.name === 'Joueur' ? '' : state.profile.name,
    guestEnded: !account && currentSession()?.revoked,
    migration: !state.screens.onboardingNewPlayer && !readCompleteMigration(deviceStorage, state.server),
    legacy: state.account.accountLegacyLink,
    verifyIntent: state.account.accountVerifyIntent,
    pending,
    recoveryEmail: recovery.email,
    flowNotice: state.account.accountNotice,
    resendAt: resendTime(mode === 'reset' ? { purpose: 'reset' } : { purpose: 'verify', pending }),
  });
}

const entryForm = () => document.querySelector<HTMLFormElement>('#account-form') ?? undefined;

/** The form as it was last seen; whoever goes to read the conditions finds it again. */
let lastForm: HTMLFormElement | undefined;

/** The page may be drawn anew in mid-typing. Passwords go from field to field then, and are never kept. */
function keepTyped(mode: EntryMode): void {
  const before = lastForm;
  const isShown = before?.isConnected;
  queueMicrotask(() => {
    lastForm = entryForm();
    if (!before || !lastForm || lastForm === before || before.dataset.completed !== undefined) return;
    if (before.dataset.accountKind !== mode) return;
    for (const field of lastForm.querySelectorAll('input')) {
      const typed = before.elements.namedItem(field.name);
      const isSecret = field.autocomplete.endsWith('password');
      if (!(typed instanceof HTMLInputElement) || (isSecret && !isShown)) continue;
      field.checked = typed.checked;
      if (field.value === typed.value) continue;
      field.value = typed.value;
      field.dispatchEvent(new Event('input', { bubbles: true }));
    }
  });
}
