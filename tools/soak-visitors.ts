import { createGameServer } from '../server/app';
import { PASSWORD } from '../server/test-kit';
import { REACTIONS } from '../shared/conversation';

/**
 * Several hundred visitors who ask one server for everything that it offers, in no order: with sessions that have
 * ended, ids of players and rooms that are gone, and half of what an answer needs. Run by `soak.ts`.
 */
const [, , origin, visitors] = process.argv;

const game = createGameServer({ data: ':memory:' });
const ROUTES = game.api.routes.filter(({ method, path }) => method !== 'ALL' && !path.endsWith('*'));
game.close();

const oneOf = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)]!;
const chance = (share: number) => Math.random() < share;

/** What the answers have named so far, be it still there or not. */
const MOST_KNOWN = 500;
const known = new Map<string, string[]>();
function learn(value: unknown): void {
  if (typeof value !== 'object' || value === null) return;
  for (const [name, part] of Object.entries(value)) {
    if (typeof part !== 'string' || part.length > 200) learn(part);
    else {
      const all = known.get(name) ?? [];
      known.set(name, all);
      all[all.length < MOST_KNOWN ? all.length : Math.floor(Math.random() * MOST_KNOWN)] = part;
    }
  }
}
const recall = (name: string) => oneOf(known.get(name) ?? ['nobody']);

const id = () => recall('id');
const code = () => (chance(0.5) ? recall('code') : recall('inviteCode'));
const email = () => `${oneOf('abcdefghij'.split(''))}${Math.floor(Math.random() * 50)}@exemple.fr`;
const word = () => oneOf(['Ana', 'Élodie', '', 'x'.repeat(300), '<b>', '\u202e', 'Joueur', 'Bo']);
const yes = () => chance(0.5);
const FIELDS: Record<string, () => unknown> = {
  name: word,
  text: word,
  message: () => `${word()} encore un peu de texte`,
  subject: word,
  detail: () => `${word()} quelque chose`,
  category: () => oneOf(['abuse', 'other', 'spam']),
  email,
  identifier: email,
  password: () => oneOf([PASSWORD, 'devine']),
  confirmation: () => PASSWORD,
  newPassword: () => oneOf(['', PASSWORD]),
  consent: () => true,
  confirm: () => oneOf(['SUPPRIMER', '']),
  code: () => String(Math.floor(Math.random() * 1_000_000)).padStart(6, '0'),
  recoveryToken: () => recall('recoveryToken'),
  targetId: id,
  id,
  ids: () => [id(), id()],
  roomCode: code,
  action: () =>
    oneOf([
      oneOf(['request', 'accept', 'decline', 'remove', 'cancel']),
      { type: oneOf(['draw', 'pass', 'nextRound']) },
      { type: 'play', cardIds: [id()] },
    ]),
  type: () =>
    oneOf([
      'action',
      'addBot',
      'start',
      'ready',
      'leave',
      'leaveTable',
      'joinTable',
      'reclaimTurn',
      'kick',
      'rules',
    ]),
  stream: id,
  emoji: () => oneOf(REACTIONS).emoji,
  joined: yes,
  muted: yes,
  blocked: yes,
  active: yes,
  all: yes,
  system: yes,
  page: id,
  protocol: () => 1,
  signal: () => ({ reset: true }),
  clientId: id,
  sequence: () => Math.floor(Math.random() * 1000),
  platform: () => 'web',
  surface: () => 'game',
  clientKey: id,
  installId: () => `${id()}----------------`,
  deviceId: id,
  token: () => recall('token'),
  lease: () => recall('lease'),
  outcome: () => 'shown',
  players: () => 2 + Math.floor(Math.random() * 4),
  capacity: () => Math.floor(Math.random() * 22),
  admissionMode: () => oneOf(['private', 'request', 'public']),
  mode: () => oneOf(['private', 'request']),
  open: yes,
  salon: () => ({ table: id(), lighting: 40 }),
  changes: () => ({ profile: { revision: 0, value: { name: word(), avatar: 'fox' } } }),
  offerId: id,
  quoteId: id,
};
const NAMES = Object.keys(FIELDS);

/** Most of what a request may need, and some of it wrong. */
function anyBody(): string {
  if (chance(0.02)) return oneOf(['', '{', '[]', 'null', '['.repeat(5000)]);
  const names = NAMES.filter(() => chance(0.85));
  return JSON.stringify(
    Object.fromEntries(names.map((name) => [name, chance(0.03) ? null : FIELDS[name]!()])),
  );
}

const counts: Record<string, number> = {};
const count = (what: string) => {
  counts[what] = (counts[what] ?? 0) + 1;
};

async function visit(): Promise<void> {
  const network = `10.0.${Math.floor(Math.random() * 4)}.${Math.floor(Math.random() * 50)}`;
  let token = '';
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, Math.random() * 2000));
    if (!token || chance(0.01)) token = chance(0.3) ? recall('token') : '';
    const { method, path } = token ? oneOf(ROUTES) : { method: 'POST', path: '/v1/session' };
    // Whoever signs out everywhere or deletes the account does so seldom, and goes on with the old token.
    if (/delete|logout|rotate|security|me\/sessions/.test(path) && !chance(0.1)) continue;
    const address = path.replace(/:(\w+)/g, (_, name) =>
      encodeURIComponent(name === 'code' ? code() : recall(name)),
    );
    const body = method === 'POST' ? anyBody() : undefined;
    const headers = {
      Authorization: `Bearer ${token}`,
      'X-Forwarded-For': network,
      'Content-Type': 'application/json',
    };
    try {
      const signal = AbortSignal.timeout(
        path.endsWith('/events') ? Math.round(20_000 * Math.random()) : 30_000,
      );
      const response = await fetch(`${origin}${address}?q=an`, { method, headers, body, signal });
      count(`${response.status}`);
      if (response.status >= 500 && response.status !== 503)
        console.log(`${response.status} ${method} ${path} ${body}`);
      const text = await response.text();
      if (response.headers.get('Content-Type')?.startsWith('application/json')) {
        const reply = JSON.parse(text);
        learn(reply);
        if (path === '/v1/session') token = reply.token ?? '';
      }
    } catch (error) {
      if ((error as Error).name !== 'TimeoutError') count('lost');
    }
  }
}

for (let visitor = 0; visitor < Number(visitors); visitor++) void visit();
process.on('SIGTERM', () => {
  console.log(`answers: ${JSON.stringify(counts)}`);
  process.exit();
});
