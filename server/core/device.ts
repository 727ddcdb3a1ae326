import type { Context } from 'hono';

export interface Device {
  platform: 'android' | 'web';
  /** Words by which its owner recognises it. */
  name: string | null;
}

type Sign = [sign: string, name: string];

/** Signs of browsers and systems; most name others after themselves, so the order decides. */
const BROWSERS: Sign[] = [
  ['Edg', 'Edge'],
  ['OPR/', 'Opera'],
  ['SamsungBrowser/', 'Samsung Internet'],
  ['Firefox/', 'Firefox'],
  ['FxiOS/', 'Firefox'],
  ['Chrome/', 'Chrome'],
  ['CriOS/', 'Chrome'],
  ['Safari/', 'Safari'],
];
const SYSTEMS: Sign[] = [
  ['iPhone', 'iPhone'],
  ['iPad', 'iPad'],
  ['Android', 'Android'],
  ['Windows', 'Windows'],
  ['Mac OS X', 'Mac'],
  ['CrOS', 'ChromeOS'],
  ['Linux', 'Linux'],
];

/** The device behind a request, as far as it tells. */
export function deviceOf({ req }: Context): Device {
  const agent = req.header('User-Agent') ?? '';
  const find = (signs: Sign[]) => signs.find(([sign]) => agent.includes(sign))?.[1];
  const system = find(SYSTEMS);
  if (req.header('X-KV-Platform') === 'android') {
    const model = /; ([^;)]{2,40}) Build\//.exec(agent)?.[1];
    return { platform: 'android', name: model ?? system ?? null };
  }
  return { platform: 'web', name: [find(BROWSERS), system].filter(Boolean).join(' sur ') || null };
}
