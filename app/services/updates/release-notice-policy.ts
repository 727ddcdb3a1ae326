import type { Release } from '../../../shared/protocol/releases';
import { isText } from '../../../shared/values';

const VERSION = /^\d{1,4}\.\d{1,4}\.\d{1,4}$/;

/** 1 when `a` is the later version, -1 when `b` is; what is no version can't be told apart from any other. */
export function compareReleaseVersions(a: string, b: string): number {
  if (!VERSION.test(a) || !VERSION.test(b)) return 0;
  const [left, right] = [a.split('.').map(Number), b.split('.').map(Number)];
  const place = left.findIndex((part, index) => part !== right[index]);
  return place < 0 ? 0 : Math.sign(left[place]! - right[place]!);
}

/** Whether a release is news for this installation. A browser is always offered the Android application. */
export function releaseApplies(
  { id, kind, version, versionCode = 0, description }: Release,
  { native = false, nativeCode = 0, version: running = '0.0.0' },
): boolean {
  if (!isText(id) || !/^[0-9a-f]{32}$/.test(id)) return false;
  if (!isText(description) || description.length < 10 || description.length > 4000) return false;
  if (kind === 'apk') {
    const isNewer = !native || (nativeCode > 0 && nativeCode < versionCode);
    return Number.isInteger(versionCode) && versionCode > 0 && isNewer;
  }
  return ['web', 'application'].includes(kind) && compareReleaseVersions(version, running) > 0;
}
