import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import { readSettings } from './settings';

const folder = mkdtempSync(join(tmpdir(), 'korvane-settings-'));
afterAll(() => rmSync(folder, { recursive: true }));
const read = (settings: Record<string, string>) => readSettings({ KORVANE_DATA: folder, ...settings });

it.each<[string, Record<string, string>]>([
  ['KORVANE_STUN', { KORVANE_STUN: 'turn.example.org:3478' }],
  ['KORVANE_TURN ', { KORVANE_TURN: 'turn:a.example, stun:a.example', KORVANE_TURN_SECRET: 'x' }],
  ['belong together', { KORVANE_TURN: 'turn:a.example' }],
  ['choose a long one', { KORVANE_TURN: 'turn:a.example', KORVANE_TURN_SECRET: 'CHANGE-THIS' }],
  ['belong together', { KORVANE_CERTIFICATE: '/etc/hostname' }],
  ['KORVANE_TRUN is no setting', { KORVANE_TRUN: 'turn:a.example' }],
  ['without a port', { KORVANE_ADDRESS: '127.0.0.1:8080' }],
  ['PORT', { PORT: 'http' }],
  ['KORVANE_DATA', { KORVANE_DATA: '/etc/hostname/data' }],
  ['a mail server like', { KORVANE_MAIL: 'name:secret@mail.example.org', KORVANE_MAIL_FROM: 'a@b.example' }],
  [
    'a mail server like',
    { KORVANE_MAIL: 'smtps://name:12#secret@a.example', KORVANE_MAIL_FROM: 'a@b.example' },
  ],
  [
    'a mail server like',
    { KORVANE_MAIL: 'smtps://name:secret%@a.example', KORVANE_MAIL_FROM: 'a@b.example' },
  ],
  ['a folder in which', { KORVANE_MAIL: '/etc/hostname/mails' }],
  ['KORVANE_MAIL_FROM', { KORVANE_MAIL: 'smtps://a.example' }],
  ['names no mail server', { KORVANE_MAIL_FROM: 'a@b.example' }],
  ['KORVANE_PAYMENTS is trial, or the file', { KORVANE_PAYMENTS: './nowhere.ts' }],
])(
  'refuses a wrong setting in one line that says what is meant and no password: %s %j',
  (meant, settings) => {
    let message = '';
    try {
      read(settings);
    } catch (error) {
      ({ message } = error as Error);
    }
    expect(message).toContain(meant);
    expect(message).not.toMatch(/\n|secret@/);
  },
);

it('takes what operators write', () => {
  const settings = read({
    PORT: '8443',
    KORVANE_ADDRESS: '::1',
    KORVANE_STUN: 'stun:a.example:3478, stun:[2001:db8::1]:3478',
    KORVANE_TURN: 'turn:a.example:3478?transport=udp,turns:a.example:5349',
    KORVANE_TURN_SECRET: 'north',
    KORVANE_MAIL: 'smtps://game%40a.example:p%23ss@mail.a.example:465',
    KORVANE_MAIL_FROM: 'Korvane <game@a.example>',
    KORVANE_CONTACT: '',
    KORVANE_PAYMENTS: 'trial',
  });
  expect(settings).toMatchObject({
    port: 8443,
    voices: { stun: ['stun:a.example:3478', 'stun:[2001:db8::1]:3478'], secret: 'north' },
    mail: { from: 'Korvane <game@a.example>' },
    contact: undefined,
    payments: 'trial',
  });
  expect(read({}).mail).toEqual({ folder: join(folder, 'outbox') });
  expect(read({ KORVANE_MAIL: 'off' }).mail).toBeUndefined();
});
