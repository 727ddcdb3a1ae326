import { randomBytes } from 'node:crypto';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { Context } from 'hono';
import { z } from 'zod';
import { REACTIONS } from '../../shared/conversation';
import { REPLACEMENT } from '../accounts/sessions';
import { body, type Env, Refusal } from '../core/http';
import { networkLimit } from '../core/network';
import { rateLimit } from '../core/rate-limit';
import type { Services } from '../services';
import { entryRefusal, introduceAnew } from './membership';
import { handlerOf } from './messages';
import { joinRoom, leaveRoom, settleIn } from './moving';
import { newRoom, newRoomInput } from './new-room';
import { participantOf, type RoomRecord, seatOf } from './record';
import { namedRefusal } from './refusals';
import { createRooms, type Rooms } from './rooms';
import { roomStorage } from './storage';
import { registerTalk } from './talk/endpoints';
import { wrongCodes } from './wrong-codes';

const MINUTE = 60_000;

/** The rooms in which people play together, and everything that their members ask of them. */
export function registerRooms(services: Omit<Services, 'rooms'>): Rooms {
  const { api, store, sessions, profiles, sanctions, relations, timers, rights } = services;
  const { personOf, onChange, showPhotos } = profiles;
  const { isBanned, requirePlay } = sanctions;
  const talkRules = { ...sanctions, ...relations };
  const rooms = createRooms(roomStorage(store), timers, talkRules);
  const { requirePlayer } = sessions;
  /** How to end each open stream, and the session that has opened it. */
  const sessionOfStream = new Map<() => void, string>();
  const tries = wrongCodes(timers);
  // A whole school may play behind one address.
  const limitRooms = networkLimit(timers, 500, 60 * MINUTE);
  // No hand is that fast; each message costs work for every member of the room.
  const asking = rateLimit(timers, 500, 10_000);
  const reacting = rateLimit(timers, 12, 10_000);

  const codeOf = (c: Context<Env>) => c.req.param('code')!.trim().toUpperCase();
  const reply = (c: Context<Env>, room: RoomRecord) => c.json(rooms.view(room, c.get('playerId')));

  /** The room that the member asks about. To everybody else it is as if there were none. */
  const roomOfMember = (c: Context<Env>): RoomRecord => {
    const id = c.get('playerId');
    // Whoever is banned at the table goes with the next thing that their page asks.
    if (isBanned(id)) leaveRoom(rooms, id);
    requirePlay(id);
    const room = rooms.find(codeOf(c));
    if (room && participantOf(room, id)) return room;
    if (room?.excludedIds.includes(id)) throw namedRefusal('room-moderated');
    if (room && seatOf(room.game, id)?.withdrawn) throw namedRefusal('tournament-left');
    throw namedRefusal('room-gone');
  };

  sessions.onDelete((id) => leaveRoom(rooms, id));
  sessions.onRevoke((ids, replaced) => {
    for (const [hangUp, id] of sessionOfStream) {
      if (id === replaced) timers.after(REPLACEMENT, hangUp);
      else if (ids.includes(id)) hangUp();
    }
  });
  onChange((id) => {
    const code = rooms.whereIs(id);
    if (code) rooms.change(code, (room) => introduceAnew(room, personOf(id)));
  });
  relations.onBlock((id, otherId) => {
    // At the same table, the two lose sight of each other's words and voices at once.
    const code = rooms.whereIs(id);
    if (code && code === rooms.whereIs(otherId)) rooms.change(code, () => {});
  });
  showPhotos((viewerId, id) => {
    const code = rooms.whereIs(viewerId);
    return code !== undefined && code === rooms.whereIs(id);
  });

  api.post('/v1/rooms', requirePlayer, async (c) => {
    const input = await body(c, newRoomInput);
    limitRooms(c);
    const id = c.get('playerId');
    requirePlay(id);
    return reply(
      c,
      settleIn(rooms, id, () => rooms.add(newRoom(personOf(id), input, timers.now(), rights.listOf(id)))),
    );
  });

  api.post('/v1/rooms/:code/join', requirePlayer, (c) => {
    const id = c.get('playerId');
    const code = codeOf(c);
    const known = rooms.find(code);
    if (known && participantOf(known, id)) return reply(c, known);
    requirePlay(id);
    tries.check(c);
    // Whoever has a seat in the tournament, or was shut out, is known by the room's own code.
    const isKnown = known && (seatOf(known.game, id) || known.excludedIds.includes(id));
    const room = isKnown ? known : rooms.findByInvite(code);
    if (room) return reply(c, joinRoom(rooms, personOf(id), room.code));
    if (known) throw namedRefusal('code-replaced');
    tries.note(c);
    throw namedRefusal('room-missing');
  });

  api.get('/v1/rooms/:code/status', requirePlayer, (c) => {
    const id = c.get('playerId');
    const room = rooms.find(codeOf(c));
    if (!room || !(participantOf(room, id) || seatOf(room.game, id))) {
      throw namedRefusal('room-gone');
    }
    return c.json({ canReturn: !!participantOf(room, id) || !entryRefusal(room, id) });
  });

  api.get('/v1/rooms/:code/presence', requirePlayer, (c) => reply(c, roomOfMember(c)));

  api.get('/v1/rooms/:code/events', requirePlayer, (c) => {
    const { code } = roomOfMember(c);
    const response = c.env.outgoing!;
    const zipped = /\bgzip\b/.test(c.req.header('Accept-Encoding') ?? '');
    response.writeHead(200, {
      ...Object.fromEntries(c.res.headers),
      ...(zipped && { 'Content-Encoding': 'gzip' }),
      'Content-Type': 'text/event-stream; charset=utf-8',
      'Cache-Control': 'no-store',
      // Proxies must hand each frame on at once.
      'X-Accel-Buffering': 'no',
    });
    response.flushHeaders();
    const hangUp = rooms.listen(code, c.get('playerId'), response, { zipped, page: c.req.query('page') });
    sessionOfStream.set(hangUp, c.get('sessionId'));
    response.once('close', () => sessionOfStream.delete(hangUp));
    return RESPONSE_ALREADY_SENT;
  });

  // The answer to a keep-alive. A page whose stream is closed here opens another one.
  api.post('/v1/rooms/:code/alive', requirePlayer, async (c) => {
    const { stream } = await body(c, z.object({ stream: z.string().max(20) }));
    const { code } = roomOfMember(c);
    if (!rooms.hear(code, c.get('playerId'), stream))
      throw new Refusal(409, 'La connexion au salon est fermée.');
    return c.json({});
  });

  api.post('/v1/rooms/:code/message', requirePlayer, async (c) => {
    const message = await body(c, z.looseObject({ type: z.string() }));
    const { code } = roomOfMember(c);
    const id = c.get('playerId');
    asking.take(id, 'Trop de demandes à la fois. Patientez quelques secondes.');
    const handle = handlerOf(message.type);
    return reply(
      c,
      rooms.change(code, (room) => handle({ room, id, rights: () => rights.listOf(id) }, message)),
    );
  });

  registerTalk({ api, store, timers, rooms, rules: talkRules, requirePlayer, roomOfMember });

  api.post('/v1/rooms/:code/reaction', requirePlayer, async (c) => {
    const { emoji } = await body(c, z.object({ emoji: z.enum(REACTIONS.map((reaction) => reaction.emoji)) }));
    const room = roomOfMember(c);
    const id = c.get('playerId');
    if (!room.conversation.reactions) throw new Refusal(403, 'L’hôte a désactivé les réactions.');
    if (!seatOf(room.game, id))
      throw new Refusal(409, 'Les réactions sont réservées aux joueurs de la partie.');
    reacting.take(id, 'Doucement ! Attendez un instant avant la prochaine réaction.');
    const reaction = { id: randomBytes(8).toString('hex'), playerId: id, emoji };
    rooms.tell(room.code, { type: 'reaction', reaction });
    return c.json({ reaction });
  });

  return rooms;
}
