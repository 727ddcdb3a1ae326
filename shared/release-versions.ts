const VERSION = /^\d{1,4}\.\d{1,4}\.\d{1,4}$/;

/** 1 when `a` is the later version, -1 when `b` is; what is no version can't be told apart from any other. */
export function compareReleaseVersions(a: string, b: string): number {
  if (!VERSION.test(a) || !VERSION.test(b)) return 0;
  const [left, right] = [a.split('.').map(Number), b.split('.').map(Number)];
  const place = left.findIndex((part, index) => part !== right[index]);
  return place < 0 ? 0 : Math.sign(left[place]! - right[place]!);
}
