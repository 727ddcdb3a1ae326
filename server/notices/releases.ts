/*
 * Tells installations which new versions there are and hands out the Android package. The list is
 * written by hand and checked entry by entry, against the package on the disk and against the
 * version of the page that is delivered here. The feed reads the accepted list at each request,
 * leaves out packages that the caller already has and replaces the written ids by public ones.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { z } from 'zod';
import type { ReleaseFeed, VersionFile } from '../../shared/protocol/releases';
import { compareReleaseVersions } from '../../shared/release-versions';
import { INTERFACE_VERSION } from '../../shared/version';
import { publicId, writtenText } from '../core/published';
import type { Services } from '../services';
import { writtenAppearance } from './appearance';
import { sendPackage } from './package-file';

const ABOUT = `
New versions that players are told of, in French, the latest first. Four at most are shown.

  "id"           any word of your own
  "kind"         "web" for a new version of the page, which this server delivers already; "apk" for a new Android
                 application, which lies beside this file as korvane-latest.apk
  "version"      like "2.13.0"
  "versionCode"  for "apk": the number by which Android knows the version
  "description"  what is new, 10 to 4000 characters: a text, or a list of lines
  "appearance"   the size of the notice (optional): { "preset": "compact", "standard" or "large" }

[
  { "id": "janvier", "kind": "web", "version": "2.13.0", "description": "Les tables s’ouvrent plus vite." }
]`;

/**
 * Each part has one to four digits: "2.13.0" passes, "2.13" and "v2.13.0" don't. The list of test
 * versions uses the same rule.
 */
export const writtenVersion = z
  .string()
  .regex(/^(\d{1,4}\.){2}\d{1,4}$/, 'A version is three numbers: "2.13.0"');

/**
 * The length of the description is checked after writtenText has made one text of it, so a list of
 * short lines counts as a whole.
 */
const common = {
  id: z.string().min(1),
  version: writtenVersion,
  description: writtenText.pipe(z.string().min(10).max(4000)),
  appearance: writtenAppearance.optional(),
};
/** The version of the page that players get here. */
function deliveredVersion(pages: string | undefined): string {
  // Without a pages folder join throws, and without a readable version.json the reading does. Both
  // end in the catch, so neither keeps the list from being checked.
  try {
    const { version }: VersionFile = JSON.parse(readFileSync(join(pages!, 'version.json'), 'utf8'));
    return version;
  } catch {
    return INTERFACE_VERSION;
  }
}

export function registerReleases({
  api,
  published,
  data,
  pages,
}: Pick<Services, 'api' | 'published' | 'data' | 'pages'>): void {
  const application = join(data, 'published', 'korvane-latest.apk');
  const entry = z
    .discriminatedUnion('kind', [
      z.strictObject({ ...common, kind: z.enum(['web', 'application']) }),
      z.strictObject({ ...common, kind: z.literal('apk'), versionCode: z.int().positive() }),
    ])
    .superRefine(({ kind, version }, context) => {
      if (kind === 'apk' && !existsSync(application))
        context.addIssue('There is no korvane-latest.apk beside this file');
      // Only "web" is measured against the delivered page. Any other kind is compared with its own
      // version and so can't be ahead of it.
      const delivered = kind === 'web' ? deliveredVersion(pages) : version;
      if (compareReleaseVersions(version, delivered) > 0)
        context.addIssue(`This server delivers version ${delivered} of the page, not ${version} yet`);
    });
  const written = published.list('releases', { about: ABOUT, entry, namesFiles: true });

  api.get('/v1/releases/latest', (c) => {
    // Without nativeCode this is NaN, and no comparison with NaN holds, so a caller who names no
    // code is told of every package.
    const installed = Number(c.req.query('nativeCode'));
    const news = written().filter((release) => !(release.kind === 'apk' && release.versionCode <= installed));
    // The appearance is taken out of the single releases and sent once for all of them: the first
    // one among the news that remain for this caller.
    return c.json({
      releases: news.map(({ appearance, ...release }) => ({ ...release, id: publicId(release.id) })),
      notificationAppearance: news.find(({ appearance }) => appearance)?.appearance,
    } satisfies ReleaseFeed);
  });

  api.get('/downloads/korvane-latest.apk', (c) => sendPackage(c, application));
}
