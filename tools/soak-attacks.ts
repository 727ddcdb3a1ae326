import { request } from 'node:http';
import { PASSWORD } from '../server/test-kit';
import { objectDefinitions } from '../shared/object-library';
import type { Room } from '../shared/protocol/room';
import type { Session } from '../shared/protocol/session';
import { everySecond, type Line, lineFrom } from './soak-line';

/**
 * What one visitor has done to keep everybody waiting, within all limits. Run by `soak.ts`, which hears a word when the
 * attack is prepared, and says when it may begin.
 */
const [, , origin = '', network = '', name = '', duration = ''] = process.argv;
const seconds = Number(duration);

const enter = async (from = network): Promise<Line> => {
  const line = lineFrom(origin, from);
  await line.enter('Xavier');
  return line;
};
const many = <T>(count: number, make: (index: number) => Promise<T>) =>
  Promise.all(Array.from({ length: count }, (_, index) => make(index)));
/** So many at once, and each again as soon as it is answered. */
const flood = (count: number, task: (index: number) => Promise<unknown>) => {
  const end = performance.now() + 1000 * seconds;
  return many(count, async (index) => {
    while (performance.now() < end) await task(index).catch(() => {});
  });
};

/** Registered from networks of its own: nobody attacks with what is being attacked. */
async function register(index: number): Promise<{ line: Line; email: string }> {
  const line = await enter(`203.0.113.${index}`);
  const email = `x${Date.now()}-${index}@exemple.fr`;
  const form = { email, password: PASSWORD, confirmation: PASSWORD, consent: true };
  const names = { name: `Xavier ${Date.now() % 1e6} ${index}` };
  const { data } = await line.insist<Session>('/v1/account/register', { ...names, ...form });
  return { line: lineFrom(origin, network, data.token), email };
}

/** Opens an event stream, which stays open until the attack is over. */
async function openPage(line: Line, code: string): Promise<void> {
  const response = await fetch(`${origin}/v1/rooms/${code}/events`, { headers: line.headers() });
  void response.text().catch(() => {});
}

async function openTable(guests: number, from?: string): Promise<{ code: string; players: Line[] }> {
  const players = await many(guests, () => enter(from));
  const { code } = (await players[0]!.insist<Room>('/v1/rooms', { capacity: 20 })).data;
  for (const player of players.slice(1)) await player.insist(`/v1/rooms/${code}/join`);
  return { code, players };
}

/** Each makes its preparations and returns the attack itself. */
const ATTACKS: Record<string, () => Promise<() => Promise<unknown>>> = {
  'heavy room': async () => {
    const { code, players } = await openTable(18);
    const modelSettings = Object.fromEntries(objectDefinitions().map(({ id }) => [id, {}]));
    for (const player of players) {
      await player.insist(`/v1/rooms/${code}/message`, { type: 'proposeSalon', salon: { modelSettings } });
      await openPage(player, code);
    }
    const [host] = players;
    let pace = 'quick';
    return () =>
      everySecond(9, seconds, () => {
        pace = pace === 'quick' ? 'relaxed' : 'quick';
        return host!.post(`/v1/rooms/${code}/message`, { type: 'pace', pace });
      });
  },
  'salons of zeros': async () => {
    const line = await enter();
    const zeros = JSON.stringify({ salon: { objects: Array(47_000).fill(0) } });
    return () => everySecond(100, seconds, () => line.post('/v1/salon', zeros));
  },
  'exports nobody reads': async () => {
    const { line } = await register(1);
    const value = { text: 'é'.repeat(900_000) };
    await line.post('/v1/sync', { changes: { presets: { revision: 0, value } } });
    const headers = line.headers();
    const ask = () =>
      new Promise<void>((cut) => {
        const asked = request(`${origin}/v1/account/export`, { headers, agent: false });
        asked.on('error', () => cut());
        asked.end(() => setTimeout(() => asked.destroy(), 5));
      });
    return () => everySecond(100, seconds, ask);
  },
  'large bodies of nobody': async () => {
    const line = lineFrom(origin, network);
    const large = `{"x":[${'0,'.repeat(45_000)}0],"y":"${'é'.repeat(900_000)}"}`;
    const paths = ['/v1/traffic/view', '/v1/session/renew', '/v1/session', '/v1/commerce/payments'];
    return () => flood(20, (index) => line.post(paths[index % paths.length]!, large));
  },
  'thirty at once': async () => {
    const guests = await many(30, () => enter());
    const avatarPhoto = `data:image/webp;base64,${'A'.repeat(900_000)}`;
    const profile = JSON.stringify({ avatar: 'photo', avatarPhoto });
    return () => flood(30, (index) => guests[index]!.post('/v1/profile', profile));
  },
  'far search': async () => {
    const { line } = await register(1);
    return () => everySecond(100, seconds, () => line.get('/v1/players/search?q=ma&cursor=9999999'));
  },
  'sign-ins': async () => {
    const accounts = await many(40, register);
    const devices = await Promise.all(
      accounts.flatMap(({ line: { token }, email }) =>
        Array.from({ length: 20 }, async () => {
          const device = lineFrom(origin, network, token);
          await device.get('/v1/me');
          return { device, email };
        }),
      ),
    );
    const signIn = ({ device, email }: (typeof devices)[0]) =>
      device.post('/v1/account/login', { identifier: email, password: PASSWORD });
    return () => Promise.all(devices.map(signIn));
  },
  'newcomers without end': async () => {
    const line = lineFrom(origin, network);
    // Some of them come again when they are told to, as honest pages do.
    return () => flood(50, (index) => (index % 2 ? line.post('/v1/session') : enter()));
  },
  'rooms without end': async () => {
    const guests = await many(20, () => enter());
    return () => flood(20, (index) => guests[index]!.post('/v1/rooms'));
  },
  'codes and passwords': async () => {
    const guests = await many(20, () => enter());
    const paths = ['/v1/account/login', '/v1/account/forgot', '/v1/account/register'];
    return () =>
      flood(20, (index) => {
        const email = `x${Math.random()}@exemple.fr`;
        const form = { name: `X ${email}`, email, identifier: email, password: PASSWORD };
        const path = paths[index % paths.length]!;
        return guests[index]!.post(path, { ...form, confirmation: PASSWORD, consent: true });
      });
  },
  'a thousand pages': async () => async () => {
    const end = performance.now() + 1000 * seconds;
    for (let table = 0; table < 55; table++) {
      const { code, players } = await openTable(2);
      await Promise.all(
        players.flatMap((player) => Array.from({ length: 10 }, () => openPage(player, code))),
      );
    }
    await new Promise((later) => setTimeout(later, end - performance.now()));
  },
};

if (!name) {
  console.log(Object.keys(ATTACKS).join('\n'));
  process.exit();
}
const attack = await ATTACKS[name]!();
console.log('ready');
process.stdin.once('data', async () => {
  await attack();
  process.exit();
});
