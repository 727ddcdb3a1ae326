/*
 * Judges a release from its arguments alone, without state or requests. Malformed ids and
 * descriptions are refused before the kind decides which version counts.
 */
import type { Release } from '../../../shared/protocol/releases';
import { compareReleaseVersions } from '../../../shared/release-versions';
import { isText } from '../../../shared/values';

/** Whether a release is news for this installation. A browser is always offered the Android application. */
export function releaseApplies(
  { id, kind, version, versionCode = 0, description }: Release,
  { native = false, nativeCode = 0, version: running = '0.0.0' },
): boolean {
  if (!isText(id) || !/^[0-9a-f]{32}$/.test(id)) return false;
  if (!isText(description) || description.length < 10 || description.length > 4000) return false;
  if (kind === 'apk') {
    // With 50 on offer, an installed 49 is older and 50 isn't; an installed 0 means unknown and
    // gets no offer.
    const isNewer = !native || (nativeCode > 0 && nativeCode < versionCode);
    return Number.isInteger(versionCode) && versionCode > 0 && isNewer;
  }
  return ['web', 'application'].includes(kind) && compareReleaseVersions(version, running) > 0;
}
