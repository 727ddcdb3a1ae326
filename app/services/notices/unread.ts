import type { Inbox } from '../../../shared/protocol/notices';
import { isFiniteNumber } from '../../../shared/values';

/** How many announcements wait, also those that the inbox does not list. */
export function unreadIn(inbox?: Partial<Inbox>): number {
  const { unreadCount, announcements = [] } = inbox ?? {};
  return isFiniteNumber(unreadCount) ? Math.max(0, unreadCount) : announcements.length;
}
