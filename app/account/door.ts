import { accountSession } from '../core/account-session';
import { on } from '../core/events';
import { consumeAccountLink } from './sign-in/links';

/** After the first drawing, which needs the line for itself. */
const FIRST_PULL = 1000;

/** Keeps an account in step with its other devices. Whoever has none downloads nothing for it. */
export function startAccount(): void {
  const load = () => accountSession() && import('./sync/start');
  on('korvane-account-changed', load);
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
