/*
 * Keeps the unread counts of two kinds, stores their sum in the page state and writes it on the
 * notification entries in the document. The counts hold for one scope, made of server, session and
 * whether that session is usable; a change in one of these sets both back to zero before the new
 * value is taken.
 */
import { html, type Markup } from '../../shared/markup';
import type { Session } from '../../shared/protocol/session';
import { currentSession } from '../core/server';
import { state } from '../core/state';
import { element } from '../kit/fill';

interface Scope {
  server: string;
  session?: Session;
  usable: boolean;
}

let scope: Scope | undefined;
let counts = { announcements: 0, social: 0 };

const isKind = (kind: string): kind is keyof typeof counts => Object.hasOwn(counts, kind);

export const notificationLabel = (unread = 0): string =>
  unread > 0 ? `Notifications, ${unread} non lues` : 'Notifications';

/**
 * The badge stops at 99+, so 100 shows as 99+, but the label speaks the exact number; the badge is
 * therefore hidden from screen readers.
 */
export const notificationBadge = (unread = 0): Markup | undefined =>
  unread > 0
    ? html`<span class="notification-unread-badge" aria-hidden="true">${unread > 99 ? '99+' : unread}</span>`
    : undefined;

/** Shows how much of one kind is unread. Another account never sees the counts of the one before. */
export function setNotificationCount(kind: string, value: unknown): void {
  const session = currentSession();
  const usable = Boolean(session && !session.expired && !session.revoked);
  if (scope?.server !== state.server || scope.session !== session || scope.usable !== usable) {
    scope = { server: state.server, session, usable };
    counts = { announcements: 0, social: 0 };
  }
  if (!isKind(kind)) return;
  // Anything but a positive safe integer counts as 0, such as -1, 2.5 or the text '3', and so does
  // any value without a usable session.
  counts[kind] = usable && Number.isSafeInteger(value) && (value as number) > 0 ? (value as number) : 0;
  state.page.notificationUnreadCount = counts.announcements + counts.social;
  updateEntries(state.page.notificationUnreadCount);
}

function updateEntries(unread: number): void {
  const badge = notificationBadge(unread);
  for (const entry of document.querySelectorAll('.notification-entry')) {
    entry.setAttribute('aria-label', notificationLabel(unread));
    entry.querySelector('.notification-unread-badge')?.remove();
    // A DOM node can stand in only one place, so the badge is made anew for each entry.
    if (badge) entry.append(element(badge));
  }
}
