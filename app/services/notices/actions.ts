/*
 * Handles the buttons of the notifications page and the events that make it reload. Reading a
 * notice tells the server first, then corrects the inbox held here, informs listeners and reloads.
 */
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { emit, on } from '../../core/events';
import { access, currentOwner, isCurrent } from '../../core/owner';
import { state } from '../../core/state';
import { resting } from '../../kit/resting';
import { focusAnnouncement, focusedAnnouncement, reloadService, reply } from '../resources';
import { openAnnouncementAction } from './open-action';
import { unreadIn } from './unread';

async function markRead(id: string): Promise<void> {
  if (focusedAnnouncement() === id) focusAnnouncement('');
  const owner = currentOwner();
  await access();
  await api('/v1/inbox/read', 'POST', { id });
  if (!isCurrent(owner)) return;
  const inbox = reply('inbox');
  if (inbox) {
    // Counted while the notice is still in the list, and kept from falling below zero.
    inbox.unreadCount = Math.max(0, unreadIn(inbox) - 1);
    inbox.announcements = inbox.announcements.filter((announcement) => announcement.id !== id);
  }
  // The announcement client takes down a matching popup and counts the badge anew on this event.
  emit('korvane-announcement-read', { id });
  reloadService();
}

registerControls({
  notificationAction: (id) =>
    openAnnouncementAction(reply('inbox')?.announcements.find((each) => each.id === id)?.action),
  notificationRead: (id, control) => resting(control, () => markRead(id)),
});

on('korvane-focus-notification', ({ id }) => {
  // Only an id of 32 lowercase hexadecimal digits is accepted, and only while the notifications
  // page is open.
  if (state.page.route !== 'notifications' || !/^[0-9a-f]{32}$/.test(id)) return;
  focusAnnouncement(id);
  reloadService();
});
on('korvane-announcement-refresh', () => {
  if (state.page.route === 'notifications') reloadService();
});
