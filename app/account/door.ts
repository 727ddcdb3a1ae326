import { accountSession } from '../core/account-session';
import { on } from '../core/events';
import { state } from '../core/state';
import { consumeAccountLink } from './sign-in/links';

/** After the first drawing, which needs the line for itself. */
const FIRST_PULL = 1000;

const SWITCH_KEY = 'korvane.account-change.v1';

/** Who signs in or out does so in every tab; one in a room stays there as the player who has entered it. */
function shareSwitches(): void {
  // The save says it first: a tab that opened anew before that would sign the player out again.
  on('korvane-account-changed', () =>
    queueMicrotask(() => localStorage.setItem(SWITCH_KEY, String(Date.now()))),
  );
  addEventListener('storage', ({ key }) => {
    if (key === SWITCH_KEY && !state.online.room) location.reload();
  });
}

/** Keeps an account in step with its other devices. Whoever has none downloads nothing for it. */
export function startAccount(): void {
  shareSwitches();
  const load = async () => (accountSession() ? import('./sync/start').catch(() => undefined) : undefined);
  on('korvane-account-changed', load);
  // A page that has started without a connection may lack this part.
  addEventListener('online', load);
  setTimeout(async () => (await load())?.firstPull(), FIRST_PULL);
}

/** Brings the details of the account up to date; nothing when there is none. */
export const refreshAccountDetails = async (): Promise<unknown> =>
  accountSession() && (await import('./sign-in/requests')).refreshAccountDetails();

let notice: typeof import('./migration/notice') | undefined;

export const startServerMigrationNotice = (): void =>
  void import('./migration/notice').then(
    (loaded) => {
      notice = loaded;
      notice.startServerMigrationNotice();
    },
    () => {},
  );
export const syncServerMigrationNotice = (): void => notice?.syncServerMigrationNotice();

export { closeProfileSubview } from './profile/links';
export { publishGuestProfile } from './profile/publish';
export { consumeAccountLink };
