import { on } from '../../core/events';
import { session } from '../../core/session';
import { changeCloud, refresh } from './account-state';
import { followSave, pullAccount } from './sync';

const PAUSE = 30_000;

/** What fails now arrives with one of the next. */
const pull = () => void (document.hidden || pullAccount().catch(() => {}));

on('korvane-profile-persisted', followSave);
on('korvane-account-expired', () => {
  changeCloud((cloud) => (cloud.status = 'expired'));
  refresh();
});
addEventListener('online', pull);
document.addEventListener('visibilitychange', pull);
setInterval(pull, PAUSE);

/** A salon that comes from elsewhere is looked at with the player's rights in hand. */
export const firstPull = (): Promise<void> =>
  session()
    .then(() => pullAccount())
    .catch(() => {});
