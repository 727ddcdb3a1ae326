/*
 * Sends raw values through announcementIntent and then resolveAnnouncementIntent, and compares the
 * target that comes out. An intent only points at an announcement: the inbox must still hold it,
 * unexpired, for an action to result.
 */
import { expect, test } from 'vitest';
import { announcementIntent, resolveAnnouncementIntent } from './intent';

const id = 'a'.repeat(32);
const action = { label: 'Voir', target: 'shop' };
/**
 * The matching announcement stands second and the first has no action, so taking the first entry
 * would fail.
 */
const inbox = { announcements: [{ id: 'b'.repeat(32) }, { id, action }] };
const expired = { announcements: [{ id, action, expiresAt: Date.now() - 1 }] };

test.each<[string, value: unknown, inbox: unknown, target: string | undefined]>([
  ['the button of a notice', { id, actionRequested: true }, inbox, 'shop'],
  ['the notice itself', { id }, inbox, undefined],
  ['an action without its announcement', { action }, inbox, 'shop'],
  ['an action that no announcement has', { action: { ...action, target: 'help' } }, inbox, undefined],
  ['an announcement that has ended', { id, actionRequested: true }, expired, undefined],
  ['an announcement that was withdrawn', { id, actionRequested: true }, { announcements: [] }, undefined],
  ['a broken reply', { id, actionRequested: true }, null, undefined],
])('%s leads on only where the inbox does', (_, value, reply, target) => {
  expect(resolveAnnouncementIntent(announcementIntent(value)!, reply)?.target).toBe(target);
});

test('what names nothing is no intent', () => {
  // An id needs exactly 32 lower-case hex digits: 'A' 32 times fails by its case, 'a' 31 times by
  // its length.
  for (const value of [
    null,
    'x',
    {},
    { id: id.toUpperCase() },
    { id: id.slice(1) },
    { action: { label: '' } },
  ])
    expect(announcementIntent(value)).toBeUndefined();
  expect(announcementIntent({ openInbox: true })).toMatchObject({ actionRequested: false });
});
