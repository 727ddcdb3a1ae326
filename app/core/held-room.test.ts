import { expect, it } from 'vitest';
import type { ChatMessage, Room, SocialMessage } from '../../shared/protocol/room';
import { type HeldRoom, takeMessage, takeRecord } from './held-room';

/** A room as it was at this time of its server. */
const record = (serverTime: number, turnPlayerId: string, hostId: string, voices: string[], said: string[]) =>
  ({
    code: 'AB12CD',
    ...{ serverTime, turnPlayerId, hostId, conversation: { live: hostId === 'Awa' } },
    voice: { allowed: true, participants: voices.map((id) => ({ id })) },
    messages: said.map((id) => ({ id })),
  }) as Room;
const voices = (serverTime: number, ...ids: string[]) =>
  ({ type: 'voice-presence', participants: ids.map((id) => ({ id })), serverTime }) as SocialMessage;
const says = (createdAt: number, id: string): SocialMessage => ({
  type: 'chat',
  message: { id, createdAt } as ChatMessage,
});
const rules = (serverTime: number, hostId: string) =>
  ({
    type: 'conversation-policy',
    ...{ hostId, conversation: { live: hostId === 'Awa' }, serverTime },
  }) as SocialMessage;

const ordersOf = <One>(things: One[]): One[][] =>
  things.length < 2
    ? [things]
    : things.flatMap((one) =>
        ordersOf(things.filter((other) => other !== one)).map((rest) => [one, ...rest]),
      );

it('has the latest of everything, in whatever order it arrives', () => {
  const first = record(10, 'Bo', 'Bo', ['Bo'], []);
  const news = [
    voices(20, 'Bo', 'Awa'),
    says(30, 'hello'),
    rules(40, 'Bo'),
    record(50, 'Awa', 'Awa', ['Bo', 'Awa'], ['hello']),
    voices(60, 'Awa'),
    says(70, 'your turn'),
  ];
  const latest = record(50, 'Awa', 'Awa', ['Awa'], ['hello', 'your turn']);
  for (const order of ordersOf(news)) {
    const held: HeldRoom = {};
    takeRecord(held, structuredClone(first));
    for (const one of order) {
      if (!('type' in one)) takeRecord(held, structuredClone(one));
      else takeMessage(held, one);
    }
    const messages = held.room!.messages!.map(({ id }) => ({ id })).sort((a, b) => a.id.localeCompare(b.id));
    expect({ ...held.room, messages }, JSON.stringify(order)).toEqual(latest);
  }
});

it('knows nothing of a room from the one before', () => {
  const held: HeldRoom = {};
  takeRecord(held, record(10, 'Bo', 'Bo', [], []));
  takeMessage(held, says(90, 'good night'));
  takeRecord(held, { ...record(5, 'Awa', 'Awa', [], []), code: 'FFFFFF' });
  expect(held.room).toMatchObject({ code: 'FFFFFF', messages: [] });
});
