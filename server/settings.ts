import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import { isIP } from 'node:net';
import { isAbsolute, join, resolve } from 'node:path';
import type { MailSettings } from './accounts/mail';
import { StartError } from './core/start-error';
import type { VoiceSettings } from './rooms/talk/ice-servers';

/** Whatever whoever runs the server can set. */
export interface Settings {
  port: number;
  /** Without it the server listens on all addresses of this machine. */
  address?: string;
  data: string;
  certificate?: CertificateFiles;
  /** Without it the server sends no mails. */
  mail?: MailSettings;
  voices: VoiceSettings;
  contact?: string;
  /** A module, or `trial`. */
  payments?: string;
  /** A module. */
  store?: string;
}

export interface CertificateFiles {
  certificate: string;
  key: string;
}

type Environment = Record<string, string | undefined>;

const NAMES = [
  'KORVANE_ADDRESS',
  'KORVANE_CERTIFICATE',
  'KORVANE_CERTIFICATE_KEY',
  'KORVANE_CONTACT',
  'KORVANE_DATA',
  'KORVANE_MAIL',
  'KORVANE_MAIL_FROM',
  'KORVANE_PAYMENTS',
  'KORVANE_STORE',
  'KORVANE_STUN',
  'KORVANE_TURN',
  'KORVANE_TURN_SECRET',
];
/** Those of the tests and tools, which the server has nothing to do with. */
const ELSEWHERE = ['KORVANE_CHROMIUM', 'KORVANE_TEST_PAGES'];

/** It stands in the files of `deploy/`, for everybody to read. */
const SAMPLE_SECRET = 'CHANGE-THIS';

const HOST = String.raw`([\w.-]+|\[[\da-f:.]+\])(:\d{1,5})?`;
const STUN = new RegExp(`^stuns?:${HOST}$`, 'i');
const TURN = new RegExp(`^turns?:${HOST}(\\?transport=(udp|tcp))?$`, 'i');

export const dataFolder = ({ KORVANE_DATA }: Environment): string =>
  resolve(KORVANE_DATA || join(import.meta.dirname, '..', 'data'));

/** Reads the settings, or throws with a line for each that is wrong: none is guessed at, and none ignored. */
export function readSettings(environment: Environment): Settings {
  const wrong: string[] = [];
  /** Notes what a setting should be when it is not. */
  const expect = (isRight: unknown, meant: string) => void (isRight || wrong.push(meant));
  const get = (name: string) => environment[name]?.trim() || undefined;

  for (const name of Object.keys(environment)) {
    if (!name.startsWith('KORVANE_') || [...NAMES, ...ELSEWHERE].includes(name)) continue;
    wrong.push(`${name} is no setting. There are ${NAMES.join(', ')}.`);
  }

  const port = Number(get('PORT') ?? 8080);
  expect(Number.isInteger(port) && port >= 0 && port < 65_536, 'PORT is a number up to 65535, like 8080.');

  const address = get('KORVANE_ADDRESS');
  expect(
    !address || isIP(address) || address === 'localhost',
    'KORVANE_ADDRESS is an address of this machine, like 127.0.0.1, without a port.',
  );

  const data = dataFolder(environment);
  expect(isWritable(data), `KORVANE_DATA is a folder in which this user may write, and ${data} is none.`);

  const [certificate, key] = [get('KORVANE_CERTIFICATE'), get('KORVANE_CERTIFICATE_KEY')];
  expect(
    !certificate === !key,
    'KORVANE_CERTIFICATE and KORVANE_CERTIFICATE_KEY belong together: one is missing.',
  );

  const listOf = (name: string, form: RegExp, example: string) => {
    const addresses = (get(name)?.split(',') ?? []).map((one) => one.trim()).filter(Boolean);
    const other = addresses.find((one) => !form.test(one));
    expect(!other, `${name} takes addresses like ${example}, with commas between them, and not "${other}".`);
    return addresses;
  };
  const stun = listOf('KORVANE_STUN', STUN, 'stun:turn.example.org:3478');
  const turn = listOf('KORVANE_TURN', TURN, 'turn:turn.example.org:3478');
  const secret = get('KORVANE_TURN_SECRET');
  expect(
    !turn.length === !secret,
    'KORVANE_TURN and KORVANE_TURN_SECRET (the static-auth-secret of coturn) belong together: one is missing.',
  );

  expect(
    secret !== SAMPLE_SECRET,
    `KORVANE_TURN_SECRET is still ${SAMPLE_SECRET}, by which anybody could use your relay: choose a long one ` +
      '(openssl rand -hex 32), the same as in turnserver.conf.',
  );

  const contact = get('KORVANE_CONTACT');
  expect(
    !contact || /^(mailto:[^\s@]+@[^\s@]+|https:\/\/\S+)$/.test(contact),
    'KORVANE_CONTACT is an address like mailto:name@example.org.',
  );

  const moduleOf = (name: string, word?: string) => {
    const path = get(name);
    const alternative = word ? `${word}, or ` : '';
    expect(!path || path === word || existsSync(path), `${name} is ${alternative}the file of a module.`);
    return path;
  };
  const payments = moduleOf('KORVANE_PAYMENTS', 'trial');
  const store = moduleOf('KORVANE_STORE');

  const mail = readMail(get('KORVANE_MAIL'), get('KORVANE_MAIL_FROM'), data, expect);

  if (wrong.length) throw new StartError(wrong.join('\n'));
  return {
    port,
    address,
    data,
    certificate: certificate && key ? { certificate, key } : undefined,
    mail,
    voices: { stun, turn, secret },
    contact,
    payments,
    store,
  };
}

function isWritable(folder: string): boolean {
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    accessSync(folder, constants.W_OK | constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** What stands in the setting may be a password, so no message repeats it. */
function readMail(
  target: string | undefined,
  from: string | undefined,
  data: string,
  expect: (isRight: unknown, meant: string) => void,
): MailSettings | undefined {
  if (target === 'off') return undefined;
  if (!target) {
    expect(!from, 'KORVANE_MAIL_FROM says who sends, but KORVANE_MAIL names no mail server.');
    return { folder: join(data, 'outbox') };
  }
  if (isAbsolute(target) || /^\.\.?\//.test(target)) {
    expect(isWritable(target), `KORVANE_MAIL is a folder in which this user may not write: ${target}.`);
    return { folder: target };
  }
  expect(
    isMailServer(target),
    'KORVANE_MAIL is a mail server like smtps://name:password@mail.example.org, in whose name and password signs ' +
      'other than letters and digits are percent-encoded (@ is %40), a folder like /var/lib/korvane/mails, or off.',
  );
  expect(
    /^[^<>]*<[^\s<>@]+@[^\s<>@]+>$|^[^\s<>@]+@[^\s<>@]+$/.test(from ?? ''),
    'KORVANE_MAIL_FROM is the address from which the mails come, like Korvane <game@example.org>.',
  );
  return { server: target, from: from ?? '' };
}

/** A sign that should have been encoded cuts the address short, and the rest follows as something else. */
function isMailServer(target: string): boolean {
  if (!/^smtps?:\/\//.test(target) || !URL.canParse(target)) return false;
  const { hostname, pathname, hash, search, username, password } = new URL(target);
  const isDecodable = !/%(?![\da-f]{2})/i.test(username + password);
  return !!hostname && isDecodable && ['', '/'].includes(pathname) && !hash && !search.includes('@');
}
