import { isApplicationHidden } from './inert';
import { unchanged } from './stale';
import { state } from './state';

let asked = 0;

/**
 * For a window that comes late: tells then whether it is still the last one that was asked for, and the player on the
 * page of now. It must not lie over another one.
 */
export function sameView(): () => boolean {
  asked++;
  return unchanged(() => [asked, state.page.route, isApplicationHidden()]);
}
