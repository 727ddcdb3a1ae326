/*
 * Registers the HTTP routes for searching opponents, publishing a room, browsing the directory and
 * asking a host for a place. A request passes the session guards, then has its body checked, then
 * the player, and goes on to the matchmaking, the directory or the admissions, which are made once
 * here and shared by the routes. Routes that lead into a room answer with that room as the asking
 * player may see it. Failures are thrown as refusals, so a handler that reaches its last line has
 * succeeded.
 */
import type { Context } from 'hono';
import { z } from 'zod';
import { body, type Env, parse, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import { joinRoom, moving, settleIn } from '../rooms/moving';
import { newRoom, newRoomInput } from '../rooms/new-room';
import { participantOf, type RoomRecord } from '../rooms/record';
import { namedRefusal } from '../rooms/refusals';
import { requireDecks, roomName } from '../rooms/waiting';
import type { Services } from '../services';
import { admissionPolicy, createAdmissions } from './admissions';
import { createDirectory, directoryQuery } from './directory';
import { createMatchmaking, rulesOf, tableWishes } from './matchmaking';
import { ownSalons } from './own-salons';

/**
 * Wishes and the fields about leaving a room come in one flat body; the handler takes them apart
 * again.
 */
const searchInput = tableWishes.extend({ ...moving.shape, replacedRoom: z.string().optional() });

/**
 * The limits include both ends: a name of 3 characters passes, one of 2 does not. They come on top
 * of what `roomName` asks.
 */
const publicRoom = tableWishes.extend({
  ...moving.shape,
  name: roomName.refine((name) => name.length >= 3 && name.length <= 40, {
    error: 'Donnez au salon un nom de 3 à 40 caractères.',
  }),
});
const requestAnswer = z.object({ action: z.enum(['accept', 'decline']) });

/** The ways to players whom one does not know yet: the search, public rooms, and places asked of a host. */
export function registerDiscovery(services: Services): void {
  const { api, store, sessions, profiles, relations, rights, rooms, sanctions, timers } = services;
  const { personOf } = profiles;
  const { requirePlayer, requireConfirmed, accountOf } = sessions;
  const matchmaking = createMatchmaking(services);
  const directory = createDirectory(rooms, relations, timers);
  const salons = ownSalons(store);
  const admissions = createAdmissions(rooms, relations, timers);
  const limitSearches = playerLimit(timers, PLAYER.searches);

  // Called for any change of a sanction, also when one ends, hence the check. It stops a search
  // that is already running; new ones are stopped in `seeker`.
  sanctions.onChange((id) => {
    if (sanctions.isBanned(id)) matchmaking.cancel(id);
  });

  /** Strangers meet under a name that belongs to somebody. */
  const member = (c: Context<Env>) => {
    const id = c.get('playerId');
    if (!accountOf(id)) {
      throw new Refusal(
        403,
        'Connectez-vous à votre compte pour jouer avec des adversaires ou publier un salon.',
      );
    }
    return id;
  };
  // For whoever wants to play, on top of the account: no sanction in force, and enough decks. One
  // deck is assumed where the player enters a room that somebody else has set up. Asking about a
  // search and cancelling it use `member` instead, so a sanctioned player can still do both.
  const seeker = (c: Context<Env>, decks = 1) => {
    const id = member(c);
    sanctions.requirePlay(id);
    requireDecks(decks, rights.of(id).deckCount);
    return id;
  };
  const reply = (c: Context<Env>, room: RoomRecord) => c.json(rooms.view(room, c.get('playerId')));
  // The session goes along because a request remembers where it was made, and another device of
  // the same player has to be told so.
  const ownRequests = (c: Context<Env>) => admissions.tell(c.get('playerId'), c.get('sessionId'));

  api.get('/v1/matchmaking', requirePlayer, requireConfirmed, (c) => c.json(matchmaking.ask(member(c))));
  api.post('/v1/matchmaking', requirePlayer, requireConfirmed, async (c) => {
    // The body is read before the player is checked, since the check needs the number of decks. It
    // throws before the search begins, so a refused player keeps the present room.
    const { leavesRoom, replacedRoom, ...wishes } = await body(c, searchInput);
    return c.json(matchmaking.search(seeker(c, wishes.decks), wishes, { leavesRoom, replacedRoom }));
  });
  api.post('/v1/matchmaking/cancel', requirePlayer, requireConfirmed, (c) =>
    c.json(matchmaking.cancel(member(c))),
  );

  api.post('/v1/public-rooms', requirePlayer, requireConfirmed, async (c) => {
    const { leavesRoom, ...wishes } = await body(c, publicRoom);
    const id = seeker(c, wishes.decks);
    const { name, players, decks, language, voice } = wishes;
    // The form speaks of players and decks, a room of capacity and deck count. A form for 4
    // players with 2 decks becomes `capacity: 4, deckCount: 2`, checked once more by the rules for
    // any new room.
    const input = newRoomInput.parse({
      admissionMode: 'public',
      name,
      capacity: players,
      deckCount: decks,
      rules: rulesOf(wishes),
      salon: salons.find(id),
    });
    const discovery = { kind: 'public' as const, language };
    const isSilent = voice === 'off';
    // Handed over as a function, so that `settleIn` decides when the room comes into being and
    // nothing is added if it refuses first.
    const add = () =>
      rooms.add(newRoom(personOf(id), { ...input, discovery, isSilent }, timers.now(), rights.listOf(id)));
    return reply(c, settleIn(rooms, id, leavesRoom, add));
  });

  api.get('/v1/room-directory', requirePlayer, requireConfirmed, (c) => {
    const id = member(c);
    // Counted after the account check, so a refused guest uses up no searches.
    limitSearches(c);
    return c.json(directory.list(id, parse(directoryQuery, c.req.query())));
  });
  api.post('/v1/room-directory/:roomId/join', requirePlayer, requireConfirmed, async (c) => {
    const { leavesRoom } = await body(c, moving);
    const id = seeker(c);
    const room = directory.find(id, c.req.param('roomId'));
    // Whoever already sits in the room may come back without asking again, whatever its mode.
    if (room.admission.mode !== 'public' && !participantOf(room, id)) {
      throw new Refusal(403, 'Demandez d’abord une place à l’hôte.');
    }
    return reply(c, joinRoom(rooms, personOf(id), room.code, leavesRoom));
  });
  api.post('/v1/room-directory/:roomId/requests', requirePlayer, requireConfirmed, (c) => {
    const id = seeker(c);
    const room = directory.find(id, c.req.param('roomId'));
    const request = admissions.ask(personOf(id), c.get('sessionId'), room);
    // The request expires at a time of the server's clock; sending that clock along lets a page
    // count down correctly even if its own is wrong.
    return c.json({ request, serverTime: timers.now() });
  });

  api.get('/v1/room-admissions', requirePlayer, (c) => c.json(ownRequests(c)));
  api.post('/v1/room-admissions/:id/cancel', requirePlayer, (c) => {
    admissions.cancel(c.get('playerId'), c.req.param('id'));
    // Answers with the whole list after the change, so the page need not ask again.
    return c.json(ownRequests(c));
  });
  api.post('/v1/room-admissions/:id/join', requirePlayer, requireConfirmed, async (c) => {
    const { leavesRoom } = await body(c, moving);
    // An accepted request is no free pass: the account and sanctions are checked again on
    // entering.
    return reply(c, admissions.join(personOf(seeker(c)), c.req.param('id'), leavesRoom));
  });
  api.post('/v1/room-admissions/:id/respond', requirePlayer, async (c) => {
    const { action } = await body(c, requestAnswer);
    admissions.answer(c.get('playerId'), c.req.param('id'), action);
    return c.json({ action });
  });

  api.post('/v1/rooms/:code/admission-policy', requirePlayer, async (c) => {
    const policy = await body(c, admissionPolicy);
    const id = c.get('playerId');
    // Codes are looked up in capitals, so one typed as 'abcd' finds 'ABCD'.
    const room = rooms.find(c.req.param('code').toUpperCase());
    // An unknown code and a room that the player is not in get the same refusal, so outsiders
    // cannot find out which codes exist.
    if (!room || !participantOf(room, id)) throw namedRefusal('room-gone');
    return reply(c, admissions.changePolicy(id, room.code, policy));
  });
}
