import { get } from 'node:http';
import { PASSWORD } from '../server/test-kit';
import type { Room } from '../shared/protocol/room';
import type { Session } from '../shared/protocol/session';
import { percentile } from './load-server';
import { everySecond, type Line, lineFrom } from './soak-line';

interface Waits {
  waits: number[];
  refusals: string[];
}

/** What honest people in one network notice while somebody does the worst. */
export interface Neighbours {
  /** A light request of one of ten players, every 50 ms. */
  playing: Waits;
  /** The same over a new connection, five times a second. */
  arriving: Waits;
  /** Opens the game for the first time, and a room with its event stream. */
  newcomers: Waits;
  /** Signs in on a device on which the account has never been used. */
  signIns: Waits;
}

async function register(line: Line): Promise<string> {
  const email = `${(await line.enter('Calme')).data.id}@exemple.fr`;
  const form = { name: `Calme ${email.slice(0, 8)}`, email, password: PASSWORD, confirmation: PASSWORD };
  const { status, data } = await line.insist<Session>('/v1/account/register', { ...form, consent: true });
  if (status !== 200) throw new Error(`An honest player can't register: ${JSON.stringify(data)}`);
  line.token = data.token;
  return email;
}

const askAnew = (url: string, headers: Record<string, string>) =>
  new Promise<number>((answered, failed) => {
    const asked = get(url, { headers, agent: false }, (response) => {
      response.resume().once('end', () => answered(response.statusCode!));
    });
    asked.on('error', failed);
  });

/** Opens a room and waits for the first word of its event stream. */
async function openRoom(origin: string, line: Line): Promise<number> {
  const room = await line.insist<Room>('/v1/rooms');
  if (room.status !== 200) return room.status;
  const abort = new AbortController();
  const url = `${origin}/v1/rooms/${room.data.code}/events`;
  const { status, body } = await fetch(url, { headers: line.headers(), signal: abort.signal });
  await body?.getReader().read();
  abort.abort();
  return status;
}

/** Makes the people known to the server, and returns what they do for some seconds. */
export async function neighbours(origin: string, network: string) {
  const identifier = await register(lineFrom(origin, network));
  const players = Array.from({ length: 10 }, () => lineFrom(origin, network));
  for (const player of players) {
    await player.enter('Calme');
    await player.get('/v1/me');
  }
  let asked = 0;
  const nextPlayer = () => players[asked++ % players.length]!;

  return async (seconds: number): Promise<Neighbours> => {
    const watch = async (times: number, ask: () => Promise<number>): Promise<Waits> => {
      const [waits, refusals]: [number[], string[]] = [[], []];
      await everySecond(times, seconds, async () => {
        const sentAt = performance.now();
        const status = await ask().catch(({ message }) => message);
        waits.push(performance.now() - sentAt);
        if (status !== 200) refusals.push(`${status}`);
      });
      return { waits, refusals };
    };
    const [playing, arriving, newcomers, signIns] = await Promise.all([
      watch(20, async () => (await nextPlayer().get('/v1/me')).status),
      watch(5, () => askAnew(`${origin}/v1/me`, nextPlayer().headers())),
      watch(1, async () => {
        const newcomer = lineFrom(origin, network);
        const { status } = await newcomer.enter();
        return status === 200 ? openRoom(origin, newcomer) : status;
      }),
      watch(0.3, async () => {
        const form = { identifier, password: PASSWORD };
        return (await lineFrom(origin, network).insist('/v1/account/login', form)).status;
      }),
    ]);
    return { playing, arriving, newcomers, signIns };
  };
}

export const inWords = ({ waits, refusals }: Waits) => {
  const [half, most, all] = [0.5, 0.99, 1].map((share) => `${percentile(waits, share).toFixed(0)} ms`);
  const kinds = [...new Set(refusals)].join(', ');
  const refused = refusals.length ? `, ${refusals.length} of ${waits.length} refused (${kinds})` : '';
  return `median ${half}, 99 % within ${most}, longest ${all}${refused}`;
};
