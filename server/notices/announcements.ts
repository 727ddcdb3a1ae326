/*
 * Reads the announcements that were written for publishing and gives those that hold at the moment
 * of the question. The schemas check each entry, then the ids are made public and the list is
 * sorted. The function that is returned compares this list with the clock at each call, so an
 * announcement appears and ends without any change to what was written.
 */
import { z } from 'zod';
import { validAnnouncementAction } from '../../shared/announcement-action';
import type { Announcement } from '../../shared/protocol/notices';
import { writtenMoment } from '../core/moments';
import { derived, type Published, publicId, writtenText } from '../core/published';
import type { Timers } from '../core/timers';
import { writtenAppearance } from './appearance';

/**
 * The limits told here are kept elsewhere: most in the schema below, those of a button in
 * validAnnouncementAction. A change to one needs the same change to the other.
 */
const ABOUT = `
Announcements to every player, in French.

  "id"           any word of your own; a new id makes a new announcement, a changed text does not
  "title"        up to 200 characters
  "body"         a text, or a list of lines, up to 10000 characters
  "publishedAt"  from when on players see it, like "2027-01-31 18:00 Europe/Paris"
  "expiresAt"    until when (optional)
  "action"       a button (optional): "label" has up to 60 characters; "target" is an https address or one of
                 home, account, profile, shop, inventory, salon, friends, online, rules, tutorial, help,
                 notifications, updates, about
  "remindEvery"  hours after which it is shown again to whoever hasn't read it (optional; otherwise once)
  "appearance"   its size (optional): { "preset": "compact", "standard" or "large" }

[
  {
    "id": "tables-janvier",
    "title": "Quatre tables en vitrine",
    "body": "Le grand ovale est arrivé.",
    "publishedAt": "2027-01-01 18:00 Europe/Paris",
    "expiresAt": "2027-02-01 00:00 Europe/Paris",
    "action": { "label": "Les voir", "target": "shop" }
  }
]`;

/**
 * A key that isn't listed is refused, so a misspelt one doesn't go unnoticed. The refinement sees
 * label and target together.
 */
const action = z
  .strictObject({ label: z.string(), target: z.string().max(1000) })
  .refine((value) => validAnnouncementAction(value), 'The label is too long, or the target leads nowhere');

/**
 * The title is trimmed before it is measured, so one of spaces alone is refused. The body is
 * measured after writtenText has made one text of it.
 */
const entry = z.strictObject({
  id: z.string().min(1),
  title: z.string().trim().min(1).max(200),
  body: writtenText.pipe(z.string().max(10_000)),
  publishedAt: writtenMoment,
  expiresAt: writtenMoment.optional(),
  action: action.optional(),
  appearance: writtenAppearance.optional(),
  remindEvery: z.number().min(1).optional(),
});

/** The announcements that hold now, the latest first. */
export function publishedAnnouncements(published: Published, { now }: Pick<Timers, 'now'>) {
  const all = derived(published.list('announcements', { about: ABOUT, entry }), (entries): Announcement[] =>
    entries
      .map((announcement) => ({ ...announcement, id: publicId(announcement.id) }))
      .sort((a, b) => b.publishedAt - a.publishedAt),
  );
  // The start belongs to the time and the end doesn't: from 18:00 to 20:00, it holds at 18:00
  // sharp and no longer at 20:00. Without an end it holds for good.
  return (): Announcement[] =>
    all().filter(({ publishedAt, expiresAt = Infinity }) => publishedAt <= now() && expiresAt > now());
}
