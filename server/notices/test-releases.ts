/*
 * Lets chosen accounts try a version before the others do. A signed-in player asks which versions
 * are open and then for a session, which answers with an address that holds a random key. Requests
 * under that address carry no sign-in; the key leads to the player and the release. The right to
 * it is worked out anew from the published list at each step, so an entry that is taken out or
 * runs out closes addresses already given.
 */
import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { z } from 'zod';
import type { TestRelease } from '../../shared/protocol/releases';
import { body, Refusal } from '../core/http';
import { writtenMoment } from '../core/moments';
import { publicId, writtenText } from '../core/published';
import { type Folder, openFolder } from '../files/pages';
import type { Services } from '../services';
import { sendPackage } from './package-file';
import { writtenVersion } from './releases';

const ABOUT = `
Versions that only some players may try. They play on this server, with the data that they have.

  "id"           any word of your own
  "kind"         "web" or "apk"
  "version"      like "2.13.0"
  "description"  a text, or a list of lines
  "files"        for "web" a folder beside this file, built with: npx vite build --base ./ --outDir <folder>
                 for "apk" the application itself
  "accounts"     the e-mail addresses or sign-in names of those who may try it
  "expiresAt"    until when, like "2027-01-31 18:00 Europe/Paris"

[
  { "id": "essai", "kind": "web", "version": "2.13.0", "description": "La nouvelle table.", "files": "essai-2.13",
    "accounts": ["mireille@exemple.fr"], "expiresAt": "2027-02-01 00:00 Europe/Paris" }
]`;

/** One account's way to one test version. Whoever has the address gets in, so nobody can guess it. */
interface Way {
  playerId: string;
  /**
   * The public id, as openTo gives it, not the one written in the list.
   */
  releaseId: string;
  /** The page's files as they were when the player last set out; absent for an application. */
  folder?: Folder;
}

const chosenRelease = z.object({ id: z.string() });

export function registerTestReleases({ api, sessions, published, data, timers }: Services): void {
  const { requirePlayer, accountOf } = sessions;
  // A relative name is looked up in the published folder; resolve takes an absolute path as it
  // stands.
  const place = (files: string) => resolve(data, 'published', files);
  // A folder counts as a web version only with an index.html in it, while for an application it is
  // enough that the path exists. Addresses are put in lower case here because openTo compares them
  // in lower case.
  const entry = z
    .strictObject({
      id: z.string().min(1),
      kind: z.enum(['web', 'apk']),
      version: writtenVersion,
      description: writtenText,
      files: z.string(),
      accounts: z.array(z.string().toLowerCase()),
      expiresAt: writtenMoment,
    })
    .refine(
      ({ kind, files }) => existsSync(kind === 'web' ? join(place(files), 'index.html') : place(files)),
      {
        path: ['files'],
        message: 'There is no such version at this place',
      },
    );
  const written = published.list('test-releases', { about: ABOUT, entry, namesFiles: true });
  // Kept in memory only: after a restart the old addresses lead nowhere, and players have to set
  // out again.
  const ways = new Map<string, Way>();

  /** An address counts once it is confirmed: anybody can say that it is theirs. */
  function openTo(playerId: string) {
    const account = accountOf(playerId);
    if (!account) return [];
    const names = [account.username, ...(account.emailVerified ? [account.email.toLowerCase()] : [])];
    return written()
      .filter(
        ({ accounts, expiresAt }) =>
          expiresAt > timers.now() && accounts.some((name) => names.includes(name)),
      )
      .map((release) => ({ ...release, id: publicId(release.id) }));
  }

  api.get('/v1/testing/releases', requirePlayer, (c) => {
    // Names the fields one by one so that the accounts and the place of the files stay on the
    // server.
    const releases = openTo(c.get('playerId')).map(
      ({ id, version, kind, description, expiresAt }): TestRelease => ({
        id,
        version,
        kind,
        description,
        expiresAt,
      }),
    );
    return c.json({ releases });
  });

  api.post('/v1/testing/session', requirePlayer, async (c) => {
    const { id } = await body(c, chosenRelease);
    const playerId = c.get('playerId');
    // Searches only what is open to this player, so a release meant for others gets the same 404
    // as one that doesn't exist.
    const release = openTo(playerId).find((release) => release.id === id);
    if (!release) throw new Refusal(404, 'Cette version de test n’est plus disponible.');
    const known = [...ways].find(([, way]) => way.playerId === playerId && way.releaseId === id);
    // Sixteen random bytes give 32 hexadecimal characters. A known key is used again, which leaves
    // one way for each player and release.
    const key = known?.[0] ?? randomBytes(16).toString('hex');
    const folder = release.kind === 'web' ? openFolder(place(release.files)) : undefined;
    // Also replaces the way under a known key, so that setting out again brings a freshly opened
    // folder to the same address.
    ways.set(key, { playerId, releaseId: id, folder });
    return c.json({ url: `/release-test/${key}/` });
  });

  api.get('/release-test/:key/*', async (c, next) => {
    const key = c.req.param('key');
    const way = ways.get(key);
    // Asks again at each request, for the page's single files too: a key alone is not enough once
    // the release has closed.
    const release = way && openTo(way.playerId).find(({ id }) => id === way.releaseId);
    if (!way || !release) return next();
    if (!way.folder) return sendPackage(c, place(release.files));
    // Cuts off the prefix but keeps the slash: "/release-test/<key>/assets/a.js" becomes
    // "/assets/a.js". What the folder doesn't answer goes on to the next handler.
    return (await way.folder(c, c.req.path.slice(`/release-test/${key}`.length))) ?? next();
  });
}
