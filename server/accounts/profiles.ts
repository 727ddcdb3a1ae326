import { createHash } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import { z } from 'zod';
import { cleanText } from '../../shared/clean-text';
import { body, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import type { Person } from '../rooms/membership';
import type { Services } from '../services';
import { photoIn } from './photo';
import { playerName } from './players';

/** Tells one photo from the next one, and stays the same when a photo is sent again. */
const revisionOf = (photo: Buffer) => createHash('sha256').update(photo).digest().readUIntBE(0, 6);

const text = (length: number) => z.string().transform((value) => cleanText(value).slice(0, length));

/** What the page lets players choose. Searches read it for every player whom they come across: no room for more. */
const audience = text(20).optional();
const privacy = z.object({
  search: audience,
  visit: audience,
  stats: audience,
  presence: audience,
  invites: audience,
  photo: audience,
});

export const publicProfile = z.object({
  name: playerName.optional(),
  avatar: text(40).optional(),
  avatarPhoto: z.string().transform(photoIn).optional(),
  bio: text(160).optional(),
  languages: text(100).optional(),
  privacy: privacy.optional(),
});

export interface Profiles {
  /** The player as the others see them. */
  personOf(playerId: string): Person;
  /** Calls the listener when a player has changed name or portrait. */
  onChange(listener: (playerId: string) => void): void;
  /**
   * Shows the others what a player says. A name may come alone. Everything else comes as the whole profile: what
   * it lacks has been taken away.
   */
  publish(playerId: string, profile: z.output<typeof publicProfile>): void;
  /** Lets players fetch the photos of those whom they meet; there are several places to meet. */
  showPhotos(meet: (viewerId: string, playerId: string) => boolean): void;
}

/** What players tell the others about themselves. */
export function registerProfiles({
  api,
  store,
  sessions,
  timers,
  keep,
}: Pick<Services, 'api' | 'store' | 'sessions' | 'timers' | 'keep'>): Profiles {
  const { requirePlayer, rename } = sessions;
  const sql = {
    person: store.prepare(`
      SELECT name, profile ->> 'avatar' AS avatar, revision
      FROM players LEFT JOIN photos ON player_id = id WHERE id = ?`),
    saveProfile: store.prepare('UPDATE players SET profile = ? WHERE id = ?'),
    profile: store.prepare('SELECT profile FROM players WHERE id = ?').pluck(),
    photo: store.prepare('SELECT image FROM photos WHERE player_id = ?').pluck(),
    photoSize: store.prepare('SELECT length(image) FROM photos WHERE player_id = ?').pluck(),
    savePhoto: store.prepare('REPLACE INTO photos (player_id, revision, image) VALUES (?, ?, ?)'),
    deletePhoto: store.prepare('DELETE FROM photos WHERE player_id = ?'),
  };
  const limitCopies = playerLimit(timers, PLAYER.exports);
  const listeners: ((playerId: string) => void)[] = [];
  const meetings: ((viewerId: string, playerId: string) => boolean)[] = [];

  const personOf = (id: string): Person => {
    const row = sql.person.get(id) as
      | { name: string; avatar: string | null; revision: number | null }
      | undefined;
    if (!row) throw new Refusal(404, 'Ce joueur n’est plus disponible.');
    const { name, avatar, revision } = row;
    const avatarRevision = avatar === 'photo' && revision !== null ? String(revision) : undefined;
    return { id, name, avatar: avatar ?? undefined, avatarRevision };
  };

  const publish: Profiles['publish'] = (id, { name, avatarPhoto, ...profile }) => {
    const before = personOf(id);
    store.transaction(() => {
      if (name) rename(id, name);
      if (profile.avatar === undefined) return;
      sql.saveProfile.run(JSON.stringify(profile), id);
      if (avatarPhoto) sql.savePhoto.run(id, revisionOf(avatarPhoto), avatarPhoto);
      else sql.deletePhoto.run(id);
    })();
    if (!isDeepStrictEqual(before, personOf(id))) for (const listener of listeners) listener(id);
  };

  api.post('/v1/profile', requirePlayer, async (c) => {
    const id = c.get('playerId');
    const profile = await body(c, publicProfile);
    const { avatarPhoto } = profile;
    // Pages send it again whenever they open.
    keep(c, (avatarPhoto?.length ?? 0) - ((sql.photoSize.get(id) as number | undefined) ?? 0));
    publish(id, profile);
    return c.json({ name: personOf(id).name });
  });

  // A guest who comes to another device brings nothing but a code.
  api.get('/v1/profile', requirePlayer, (c) => {
    limitCopies(c);
    const id = c.get('playerId');
    const profile = JSON.parse((sql.profile.get(id) as string | null) ?? '{}');
    const photo = sql.photo.get(id) as Buffer | undefined;
    const avatarPhoto = photo && `data:image/webp;base64,${photo.toString('base64')}`;
    return c.json({ ...profile, avatarPhoto, name: personOf(id).name });
  });

  api.get('/v1/profiles/:id/avatar', requirePlayer, (c) => {
    const id = c.req.param('id');
    const isMet = meetings.some((meet) => meet(c.get('playerId'), id));
    const photo = isMet && personOf(id).avatarRevision && sql.photo.get(id);
    if (!photo) throw new Refusal(404, 'Cette photo n’est pas disponible.');
    return c.body(photo as Uint8Array<ArrayBuffer>, 200, {
      'Content-Type': 'image/webp',
      'Cache-Control': 'no-store',
      'X-Content-Type-Options': 'nosniff',
    });
  });

  return {
    personOf,
    publish,
    onChange: (listener) => void listeners.push(listener),
    showPhotos: (meet) => void meetings.push(meet),
  };
}
