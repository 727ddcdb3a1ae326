import type { Session } from '../../shared/protocol/session';
import { accountSession } from '../core/account-session';
import { on } from '../core/events';
import { hub } from '../core/hub';
import { createScopedRefresh } from '../core/scoped-refresh';
import { currentSession } from '../core/server';
import { followEnd } from '../core/session-life';
import { state } from '../core/state';
import { handOver } from './leave-rooms';
import { consumeAccountLink } from './sign-in/links';

/** After the first drawing, which needs the line for itself. */
const FIRST_PULL = 1000;

/** Who signs in or out does so in every tab: the others go on with the player of whom they hear. */
function followPlayer(former?: Session): void {
  const now = currentSession();
  if (former?.id === now?.id && former?.account === now?.account) {
    if (now?.expired && !former?.expired) followEnd();
    return;
  }
  const wasInRoom = state.online.room !== undefined;
  handOver(former);
  if (wasInRoom && !state.online.room) hub.navigate('home');
  if (former && former.id !== now?.id) leaveBegun();
  else refresh();
  void loadSync().then((sync) => sync?.firstPull());
}

/** What one player was changing of their profile or account must not be saved as another's. A salon is seen before it is kept. */
function leaveBegun(): void {
  state.account = {};
  hub.closeModal();
  hub.render();
}

/** What is being typed stays. */
const refresh = createScopedRefresh(() => true);

const loadSync = async () => (accountSession() ? import('./sync/start').catch(() => undefined) : undefined);

/** Keeps an account in step with its other devices. Whoever has none downloads nothing for it. */
export function startAccount(): void {
  on('korvane-saved-elsewhere', ({ former }) => followPlayer(former));
  on('korvane-account-changed', loadSync);
  // A page that has started without a connection may lack this part.
  addEventListener('online', loadSync);
  setTimeout(async () => (await loadSync())?.firstPull(), FIRST_PULL);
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
