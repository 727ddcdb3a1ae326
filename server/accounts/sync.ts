/*
 * Serves an account's saved choices and takes changes to them from several devices. Each section
 * carries a revision, and a POST is accepted only if its changes start from the saved revisions. A
 * change passes through `agreed`, the comparison with the saved value, the conflict check and the
 * transaction, in that order. The profile is published only after the transaction, so a refused
 * upload publishes nothing.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Context } from 'hono';
import { etag } from 'hono/etag';
import { z } from 'zod';
import {
  type SavedSection,
  type SectionName,
  type SectionValue,
  SYNC_SECTIONS,
  type SyncSnapshot,
} from '../../shared/protocol/account';
import { REQUEST_ID } from '../../shared/protocol/session';
import { body, type Env, Refusal } from '../core/http';
import { PLAYER, SIZES } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import { officialResults } from '../rooms/results';
import type { Services } from '../services';
import { publicProfile } from './profiles';
import { accountSections } from './sections';
import { accountOf } from './signed-in';

const change = z.object({ revision: z.number(), value: z.record(z.string(), z.unknown()) });
const syncChanges = z.object({ changes: z.partialRecord(z.enum(SYNC_SECTIONS), change) });

const LONGEST_ID = 40;

const TOO_LARGE = 'Vos choix prennent trop de place. Supprimez des ambiances enregistrées.';

/** The choices that an account takes from one device to the next. */
export function registerSync(services: Services): void {
  const { api, store, keep, sessions, timers, profiles, rights, mail } = services;
  const sections = accountSections(store);
  const resultsOf = officialResults(store);
  const limitSyncs = playerLimit(timers, PLAYER.syncs);

  const resultsAndRights = (playerId: string): Omit<SyncSnapshot, 'sections'> => ({
    officialResults: resultsOf(playerId),
    ...rights.of(playerId),
  });
  const reply = (c: Context<Env>, playerId: string, headers = {}) =>
    c.body(sections.jsonWith(playerId, resultsAndRights(playerId)), 200, {
      'Content-Type': 'application/json',
      ...headers,
    });

  /** The value as sent, but for a name that belongs to somebody else. */
  const agreed = (playerId: string, section: SectionName, value: SectionValue): SectionValue => {
    // Only a profile that parses and bears a taken name is altered: the person's present name
    // replaces it, and the other fields stay as sent.
    const profile = section === 'profile' ? publicProfile.safeParse(value).data : undefined;
    if (!profile?.name || sessions.accounts.isNameFree(profile.name, playerId)) return value;
    return { ...value, name: profiles.personOf(playerId).name };
  };

  // Pages ask every half minute. What hasn't changed isn't sent again: it may hold a photo.
  api.get('/v1/sync', sessions.requirePlayer, etag(), (c) => {
    limitSyncs(c);
    // With `no-cache` the browser asks again each time, and the ETag lets an unchanged snapshot be
    // answered with an empty 304.
    const headers = { 'Cache-Control': 'private, no-cache', Vary: 'Authorization' };
    return reply(c, accountOf(c, services).playerId, headers);
  });

  // All changes are taken or none. One that the server has already is no conflict: its reply may have got lost.
  api.post('/v1/sync', sessions.requirePlayer, async (c) => {
    const { playerId: id, emailVerified } = accountOf(c, services);
    const { changes } = await body(c, syncChanges);
    limitSyncs(c);
    // A repeated upload with the same id gets the current snapshot and saves nothing. The id is
    // cut before both the lookup and the noting, so the two match.
    const upload = c.req.header(REQUEST_ID)?.slice(0, LONGEST_ID);
    if (upload && sections.hasTaken(id, upload)) return reply(c, id);
    const fresh = (Object.entries(changes) as [SectionName, SavedSection][])
      .map(([name, { revision, value }]) => ({
        name,
        revision,
        value: agreed(id, name, value),
        saved: sections.find(id, name),
      }))
      .filter(({ value, saved }) => !isDeepStrictEqual(saved?.value, value));
    // A section never saved counts as revision 0. With revision 4 saved, a change based on 4 is
    // stored as 5, while one based on 3 is a conflict and stops the whole upload.
    const conflicts = fresh.filter(({ revision, saved }) => revision !== (saved?.revision ?? 0));
    if (conflicts.length) {
      const snapshot: SyncSnapshot = { sections: sections.of(id), ...resultsAndRights(id) };
      const details = { ...snapshot, conflicts: conflicts.map(({ name }) => name) };
      throw new Refusal(409, 'Ces choix ont aussi été modifiés sur un autre appareil.', details);
    }
    store.transaction(() => {
      // Measured before and after, so that an account already over the limit can still save
      // something smaller. The refusal is thrown inside the transaction, which undoes the saves
      // and the noted upload id.
      const before = sections.sizeOf(id);
      for (const { name, revision, value } of fresh) sections.save(id, name, revision + 1, value);
      if (upload) sections.noteTaken(id, upload);
      const size = sections.sizeOf(id);
      if (size > before && size > SIZES.savedChoices) throw new Refusal(413, TOO_LARGE);
      if (mail && !emailVerified) keep(c, size - before);
    })();
    const profile = publicProfile.safeParse(fresh.find(({ name }) => name === 'profile')?.value);
    if (profile.success) profiles.publish(id, profile.data);
    return reply(c, id);
  });
}
