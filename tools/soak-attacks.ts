import { Agent, request } from 'node:http';
import { connect } from 'node:net';
import { NETWORK } from '../server/core/limits';
import { moveFor, PASSWORD } from '../server/test-kit';
import { VOICE_PROTOCOL } from '../shared/conversation';
import { LONGEST_MESSAGE } from '../shared/limits';
import { objectDefinitions } from '../shared/object-library';
import type { Room, RoomMessage } from '../shared/protocol/room';
import { KEEPS_PARTS } from '../shared/protocol/room-news';
import type { Session } from '../shared/protocol/session';
import { normalizeSalon } from '../shared/salon';
import { largeSalon } from './large-salon';
import { comingFrom, everySecond, type Line, lineFrom } from './soak-line';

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

/** Asks over a line of its own, and throws away what comes. */
const ask = (path: string, headers: object, agent: Agent | false = false, method = 'GET') =>
  new Promise<void>((answered, failed) => {
    const asked = request(origin + path, { method, headers: { ...headers }, agent }, (response) => {
      response.resume().once('error', failed);
      if (path.includes('/events')) answered();
      else response.once('end', answered);
    });
    asked.on('error', failed);
    asked.end();
  });

/** So many that nobody knows ask for the same on and on, each over a line that is kept. */
const strangers = (count: number, path: string, more: Record<string, string> = {}, method = 'GET') => {
  const agent = new Agent({ keepAlive: true });
  const headers = { ...comingFrom(network), ...more };
  return flood(count, () => ask(path, headers, agent, method));
};

/** Says something over a new line, and doesn't listen. */
const shout = (text: string) =>
  new Promise<void>((ended) => {
    const { hostname, port } = new URL(origin);
    const socket = connect(Number(port), hostname, () => socket.end(text));
    socket.on('error', () => {}).on('close', () => ended());
    socket.resume();
  });
const shoutTogether = (text: string) => everySecond(1, seconds, () => many(600, () => shout(text)));

/** Opens an event stream, which stays open until the attack is over. An old page is told the whole room each time. */
const openPage = (line: Line, code: string, isOld = false) =>
  ask(`/v1/rooms/${code}/events${isOld ? '' : `?${KEEPS_PARTS}`}`, {
    ...line.headers(),
    'Accept-Encoding': 'gzip',
  });

/** Opens an event stream, reads until the server asks whether the page is there, and says yes from then on without reading on. */
const openDeafPage = (line: Line, code: string, page: string) =>
  new Promise<void>((opened, failed) => {
    const path = `${origin}/v1/rooms/${code}/events?page=${page}&${KEEPS_PARTS}`;
    const asked = request(path, { headers: { ...line.headers() }, agent: false }, (response) => {
      let text = '';
      response.on('error', () => {});
      response.on('data', (piece) => {
        text += piece;
        const [, stream] = /: alive (\w+)/.exec(text) ?? [];
        if (!stream) return;
        response.removeAllListeners('data').pause();
        setInterval(() => line.post(`/v1/rooms/${code}/alive`, { stream }).catch(() => {}), 7000);
        opened();
      });
    });
    asked.on('error', failed);
    asked.end();
  });

async function openTable(
  guests: number,
  choices: object = {},
  from?: string,
): Promise<{ code: string; players: Line[] }> {
  const players = await many(guests, () => enter(from));
  const { code } = (await players[0]!.insist<Room>('/v1/rooms', { capacity: 20, ...choices })).data;
  for (const player of players.slice(1)) await player.insist(`/v1/rooms/${code}/join`);
  return { code, players };
}

/** Two guests play a round, which takes them a moment. */
async function playDuel(): Promise<Line[]> {
  const { code, players } = await openTable(2, { rules: { cardsPerPlayer: 2 } });
  await say(players[0]!, code, { type: 'start' });
  for (;;)
    for (const one of players) {
      const { game, turnPlayerId } = (await one.get<Room>(`/v1/rooms/${code}/presence`)).data;
      if (game?.phase !== 'playing') return players;
      const { id } = (await one.get<{ id: string }>('/v1/me')).data;
      if (turnPlayerId === id) await say(one, code, { type: 'action', action: moveFor(game, id) });
    }
}

/** What prepares an attack has to succeed. */
async function say(player: Line, code: string, message: RoomMessage): Promise<void> {
  const { status, data } = await player.insist(`/v1/rooms/${code}/message`, message);
  if (status !== 200) throw new Error(`${message.type}: ${JSON.stringify(data)}`);
}

/** Each makes its preparations and returns the attack itself, which may say what must not have succeeded. */
const ATTACKS: Record<string, () => Promise<() => Promise<unknown>>> = {
  'heavy room': async () => {
    const { code, players } = await openTable(18);
    const modelSettings = Object.fromEntries(objectDefinitions().map(({ id }) => [id, {}]));
    for (const player of players) {
      await say(player, code, { type: 'proposeSalon', salon: { ...normalizeSalon({}), modelSettings } });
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
  'salons for twenty': async () => {
    const { code, players } = await openTable(20);
    for (const player of players) {
      await say(player, code, { type: 'proposeSalon', salon: largeSalon() });
      await openPage(player, code);
    }
    const nothing = { type: 'watchHand', targetId: '' };
    return () =>
      Promise.all(
        players.map((player) =>
          everySecond(9, seconds, () => player.post(`/v1/rooms/${code}/message`, nothing)),
        ),
      );
  },
  'only robots move': async () => {
    const tables = await many(12, () => openTable(19, { pace: 'quick', deckCount: 8 }));
    await many(tables.length, async (index) => {
      const { code, players } = tables[index]!;
      const [host, ...guests] = players;
      const text = 'é'.repeat(LONGEST_MESSAGE);
      await say(host!, code, { type: 'addBot' });
      for (let message = 0; message < 60; message++)
        await players[message % players.length]!.insist(`/v1/rooms/${code}/chat`, { text });
      for (const player of players) for (let page = 0; page < 10; page++) await openPage(player, code, true);
      await say(host!, code, { type: 'start' });
      for (const guest of guests) await say(guest, code, { type: 'leaveTable' });
    });
    return () => new Promise((later) => setTimeout(later, 1000 * seconds));
  },
  'three thousand waiting': async () => {
    const agent = new Agent({ keepAlive: true });
    const headers = comingFrom(network);
    return () => flood(3000, (index) => ask(index % 2 ? '/' : '/v1/me', headers, agent));
  },
  'ever new lines': async () => {
    const guests = await many(100, () => enter());
    const headers = comingFrom(network);
    return () =>
      Promise.all([
        flood(100, (index) => guests[index]!.post('/v1/salon', { salon: largeSalon() })),
        everySecond(500, seconds, () => ask('/health', headers)),
      ]);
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
  'broken paths': async () => () => strangers(500, `/${'%ffa'.repeat(1900)}`),
  'long ways': async () => () => {
    const way = `${'::,'.repeat(2500)}${network}`;
    return strangers(500, '/health', { 'X-Forwarded-For': way });
  },
  'many headers': async () => () => {
    const headers = Object.fromEntries(Array.from({ length: 1200 }, (_, index) => [`x${index}`, '']));
    return strangers(500, '/health', headers);
  },
  'blanks in a tag': async () => () =>
    strangers(100, '/migration-status.html', { 'If-None-Match': `a${' '.repeat(7900)}b` }),
  'asks what is allowed': async () => () => strangers(1000, '/v1/me', {}, 'OPTIONS'),
  'the packed page': async () => () => strangers(1000, '/', { 'Accept-Encoding': 'gzip' }),
  'requests without end': async () => {
    const requests = 'GET / HTTP/1.1\r\nHost:\r\n\r\n'.repeat(2400);
    return () => shoutTogether(requests);
  },
  'requests in tiny pieces': async () => {
    const head = 'POST /v1/session HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n';
    return () => shoutTogether(head + '1\r\nx\r\n'.repeat(10_000));
  },
  'the library for players': async () => {
    const guests = await many(150, () => enter());
    return () => flood(150, (index) => ask('/v1/object-library', guests[index]!.headers()));
  },
  'blocked again and again': async () => {
    const { code, players } = await openTable(2);
    await openPage(players[0]!, code);
    const { id } = (await players[0]!.get<{ id: string }>('/v1/me')).data;
    const guests = await many(300, () => enter());
    return () => flood(300, (index) => guests[index]!.post(`/v1/players/${id}/block`, { blocked: true }));
  },
  // Three of each table get what all the others send: the first megabytes wait outside the server's memory.
  'signals nobody reads': async () => {
    const tables = await many(50, () => openTable(20));
    const members = tables.flatMap(({ code, players }) =>
      players.map((line, place) => ({ line, code, deaf: players[place % 3]! })),
    );
    const ids = new Map<Line, string>();
    await many(members.length, async (index) => {
      const { line, code } = members[index]!;
      ids.set(line, (await line.get<{ id: string }>('/v1/me')).data.id);
      const page = `page-${index}`;
      await openDeafPage(line, code, page);
      const voice = { joined: true, page, protocol: VOICE_PROTOCOL, muted: true };
      const { status, data } = await line.insist(`/v1/rooms/${code}/voice/presence`, voice);
      if (status !== 200) throw new Error(JSON.stringify(data));
    });
    const signal = { description: { type: 'offer', sdp: 'x'.repeat(40_000) } };
    return () =>
      flood(members.length, async (index) => {
        const { line, code, deaf } = members[index]!;
        await line.post(`/v1/rooms/${code}/voice/signal`, { targetId: ids.get(deaf), signal });
        await new Promise((later) => setTimeout(later, 300));
      });
  },
  // Lines within a machine take megabytes by themselves: it tells something where those of `lo` are cut to an MTU of 1500.
  'portraits nobody reads': async () => {
    const { players } = await openTable(2);
    const [owner, viewer] = players as [Line, Line];
    const image = Buffer.alloc(600_000);
    image.write('RIFF....WEBPVP8 ', 'latin1');
    image.writeUInt32LE(image.length - 20, 16);
    const avatarPhoto = `data:image/webp;base64,${image.toString('base64')}`;
    const { status } = await owner.post('/v1/profile', { avatar: 'photo', avatarPhoto });
    if (status !== 200) throw new Error(`The portrait was refused: ${status}`);
    const { id } = (await owner.get<{ id: string }>('/v1/me')).data;
    const headers = Object.entries(viewer.headers()).map((header) => header.join(': '));
    const question = [`GET /v1/profiles/${id}/avatar HTTP/1.1`, 'Host: localhost', ...headers, '', ''];
    const { hostname, port } = new URL(origin);
    return () =>
      everySecond(100, seconds, async () => {
        const socket = connect(Number(port), hostname).on('error', () => {});
        socket.pause().write(question.join('\r\n'));
      });
  },
  'devices without end': async () => {
    const guests = await many(400, async () => {
      const line = lineFrom(origin, network);
      return { line, ...(await line.enter()).data };
    });
    return async () => {
      for (let device = 0; device < 10; device++)
        await many(guests.length, async (index) => {
          const { line, id, recoveryToken } = guests[index]!;
          const endpoint = `https://fcm.googleapis.com/${id}-${device}-`.padEnd(1000, 'x');
          const subscription = { endpoint, keys: { p256dh: 'p'.repeat(200), auth: 'a'.repeat(100) } };
          const installId = `${id}-${device}`.padEnd(100, '-');
          const registration = { installId, blocked: false, system: true, subscription };
          await line.post('/v1/notifications/register', registration);
          await line.post('/v1/session/renew', { recoveryToken });
        });
    };
  },
  'known in a moment': async () => {
    const guests = (await many(50, playDuel)).flat();
    const { id: targetId } = (await guests[0]!.get<{ id: string }>('/v1/me')).data;
    const report = { targetId, category: 'other', detail: 'Encore un signalement' };
    return async () => {
      let taken = 0;
      for (let time = 0; time < 20; time++)
        await many(guests.length, async (index) => {
          if ((await guests[index]!.post('/v1/reports', report)).status === 200) taken++;
        });
      const isTooMuch = taken > 2 * NETWORK.reports.most;
      return isTooMuch ? `${taken} reports about one player were taken from one network` : '';
    };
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
  const complaint = await attack();
  if (typeof complaint === 'string') console.log(complaint);
  process.exit();
});
