/*
 * Handles requests for a place in a room, from asking through the host's answer to joining. A
 * request lives in two places: the room's `entryRequests` say what still stands, while `latest`
 * remembers one request per player so that its end can be told after the room has dropped it. The
 * state that a player sees is worked out from both whenever it is read. Changes to a room go
 * through `rooms.change`, and the copy in `latest` has to be kept in step with them.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import type { OwnRequest, OwnRequests } from '../../shared/protocol/discovery';
import { Refusal } from '../core/http';
import type { Timers } from '../core/timers';
import { isKeptApart } from '../rooms/kept-apart';
import { dropEntryRequest, entryRefusal, type Person } from '../rooms/membership';
import { joinRoom } from '../rooms/moving';
import {
  type EntryRequest,
  isAway,
  isFull,
  isRunning,
  participantOf,
  type RoomRecord,
} from '../rooms/record';
import { namedRefusal } from '../rooms/refusals';
import type { Rooms } from '../rooms/rooms';
import type { Relations } from './relations';

const MINUTE = 60_000;
const ANSWER_TIME = 2 * MINUTE;
const RESERVATION = 2 * MINUTE;
/** How long a player still reads what has become of a request. */
const RESULT_LIFE = 5 * MINUTE;

const NO_REQUEST = 'Cette demande n’est plus disponible.';

/** A player's latest request. The room holds it only while something can still come of it. */
interface Asked {
  request: EntryRequest;
  code: string;
  roomId: string;
  roomName: string;
  /**
   * Set when host or player ends the request, since its absence from the room alone would read as
   * expired.
   */
  outcome?: 'declined' | 'cancelled';
  /** A page has heard that nothing comes of it. */
  isTold?: boolean;
}

/**
 * The two states that keep a player from asking at another room.
 */
const isActive = ({ state }: OwnRequest) => state === 'pending' || state === 'accepted';

const askedFor = (request: EntryRequest, { code, listingId, name }: RoomRecord): Asked => ({
  request,
  code,
  roomId: listingId,
  roomName: name,
});

export const admissionPolicy = z.object({
  mode: z.enum(['private', 'request', 'public']),
  open: z.boolean(),
});

export interface Admissions {
  /** The player's requests, for the device with this session to show them. */
  tell(playerId: string, sessionId: string): OwnRequests;
  ask(person: Person, sessionId: string, room: RoomRecord): OwnRequest;
  cancel(playerId: string, requestId: string): void;
  /** Takes the place that the host has reserved. */
  join(person: Person, requestId: string, leavesRoom: boolean): RoomRecord;
  answer(hostId: string, requestId: string, action: 'accept' | 'decline'): void;
  changePolicy(hostId: string, code: string, policy: z.output<typeof admissionPolicy>): RoomRecord;
}

/** Places in private rooms that players ask for and hosts give. */
export function createAdmissions(
  rooms: Rooms,
  relations: Pick<Relations, 'onBlock' | 'isBlocked'>,
  { now }: Pick<Timers, 'now'>,
): Admissions {
  // Filled again from the requests that awake rooms still hold; those that had already ended are
  // not brought back.
  const latest = new Map<string, Asked>();
  for (const room of rooms.awake()) {
    for (const request of room.entryRequests) latest.set(request.userId, askedFor(request, room));
  }

  // Drops the request from its room, if it is still there. The id is compared first because
  // `dropEntryRequest` goes by player, and would otherwise take away a newer request of the same
  // player.
  const withdraw = ({ code, request }: Asked) => {
    const room = rooms.find(code);
    if (room?.entryRequests.some(({ id }) => id === request.id)) {
      rooms.change(code, (record) => dropEntryRequest(record, request.userId));
    }
  };

  // Entering a room settles the player's request. It is withdrawn only where it was made at a
  // different room from the one entered.
  rooms.onEnter((playerId, code) => {
    const asked = latest.get(playerId);
    if (!asked) return;
    latest.delete(playerId);
    if (asked.code !== code) withdraw(asked);
  });
  // Both directions are checked, as either of the two may be waiting at the room where the other
  // one is.
  relations.onBlock((one, other) => {
    for (const [playerId, otherId] of [[one, other] as const, [other, one] as const]) {
      const asked = latest.get(playerId);
      if (asked && asked.code === rooms.whereIs(otherId)) withdraw(asked);
    }
  });

  // The first match wins: a recorded outcome, then what the room holds, then the reason why it
  // holds nothing. The last case is reached only when the room is there, isn't running and isn't
  // private, which leaves a deadline that has passed.
  const stateOf = (asked: Asked): Pick<OwnRequest, 'state' | 'reason'> => {
    if (asked.outcome) return { state: asked.outcome };
    const room = rooms.find(asked.code);
    const held = room?.entryRequests.find(({ id }) => id === asked.request.id);
    // Whoever has come into the room since may be somebody whom this player shall not meet.
    if (held && isKeptApart(relations, room!, held.userId)) return { state: 'unavailable' };
    if (held) return { state: held.state };
    if (!room) return { state: 'unavailable', reason: 'Le salon s’est fermé.' };
    if (isRunning(room.game)) return { state: 'unavailable', reason: 'La partie a commencé.' };
    if (room.admission.mode === 'private') return { state: 'unavailable' };
    // `answer` puts the accepted request into `asked`, so this copy still tells a place not taken
    // from a question not answered.
    const isMissed = asked.request.state === 'accepted';
    return {
      state: 'expired',
      reason: isMissed ? 'La place n’a pas été prise à temps.' : 'L’hôte n’a pas répondu à temps.',
    };
  };

  const view = (asked: Asked, sessionId: string): OwnRequest => {
    const { state, reason } = stateOf(asked);
    const { request, roomId, roomName } = asked;
    const otherSession = request.sessionId !== sessionId;
    return { id: request.id, roomId, roomName, state, expiresAt: request.expiresAt, otherSession, reason };
  };

  // Gives one request or none, and forgets it five minutes after its deadline. One that was asked
  // at 0:00 and never answered expires at 2:00 and is shown until 7:00.
  const listOf = (playerId: string, sessionId: string) => {
    const asked = latest.get(playerId);
    if (asked && asked.request.expiresAt + RESULT_LIFE > now()) return [view(asked, sessionId)];
    latest.delete(playerId);
    return [];
  };

  // Only the latest request can be acted on; an older id is refused like an unknown one.
  const requestOf = (playerId: string, requestId: string): Asked => {
    const asked = latest.get(playerId);
    if (asked?.request.id !== requestId) throw new Refusal(404, NO_REQUEST);
    return asked;
  };

  return {
    tell: (playerId, sessionId) => {
      const requests = listOf(playerId, sessionId);
      const asked = latest.get(playerId);
      // Read before it is set, so the reply says whether an earlier call has already told that
      // nothing is active. The call that first brings the news doesn't count itself.
      const isTold = asked?.isTold;
      if (asked) asked.isTold = !requests.some(isActive);
      return { requests, isTold, serverTime: now() };
    },
    ask: (person, sessionId, room) => {
      const { id: userId, name } = person;
      const [active] = listOf(userId, sessionId).filter(isActive);
      // Asking again at the same room returns the standing request, with its id and deadline
      // unchanged.
      if (active?.roomId === room.listingId) return active;
      if (active) throw new Refusal(409, 'Vous avez déjà une demande en cours.');
      if (participantOf(room, userId)) throw new Refusal(409, 'Vous êtes déjà dans ce salon.');
      if (room.admission.mode !== 'request') throw new Refusal(409, 'Ce salon n’attend pas de demande.');
      const refusal = entryRefusal(room, userId, relations);
      if (refusal || room.game) throw refusal ?? namedRefusal('room-closed');
      if (isAway(room, room.hostId)) throw new Refusal(409, 'L’hôte est absent pour le moment.');
      const former = latest.get(userId);
      // A request that is no longer active may still be held by its room, for instance when the
      // player is kept apart from somebody there.
      if (former) withdraw(former);
      const id = randomBytes(9).toString('base64url');
      const expiresAt = now() + ANSWER_TIME;
      const request: EntryRequest = { id, userId, name, sessionId, state: 'pending', expiresAt };
      rooms.change(room.code, (record) => {
        record.entryRequests = [...record.entryRequests, request];
      });
      const asked = askedFor(request, room);
      latest.set(userId, asked);
      return view(asked, sessionId);
    },
    cancel: (playerId, requestId) => {
      const asked = requestOf(playerId, requestId);
      withdraw(asked);
      // An earlier `declined` stays; cancelling doesn't overwrite the host's answer.
      asked.outcome ??= 'cancelled';
    },
    join: (person, requestId, leavesRoom) => {
      const asked = requestOf(person.id, requestId);
      // Goes by the worked-out state, not by the stored one, so an accepted request whose place
      // has lapsed or become unavailable is refused too.
      const { state } = stateOf(asked);
      if (state === 'pending') throw new Refusal(409, 'L’hôte n’a pas encore répondu.');
      if (state !== 'accepted') throw new Refusal(404, NO_REQUEST);
      return joinRoom(rooms, person, asked.code, leavesRoom);
    },
    answer: (hostId, requestId, action) => {
      // The room is the one where the host is now, so a request made at any other room is not
      // found.
      const room = rooms.find(rooms.whereIs(hostId) ?? '');
      const request = room?.entryRequests.find(({ id }) => id === requestId);
      if (!room || !request) throw new Refusal(404, NO_REQUEST);
      if (room.hostId !== hostId) throw new Refusal(403, 'Seul l’hôte du salon peut répondre.');
      const asked = latest.get(request.userId);
      // Also takes back a place that was already given, as the request's state isn't looked at
      // here.
      if (action === 'decline') {
        if (asked) asked.outcome = 'declined';
        rooms.change(room.code, (record) => dropEntryRequest(record, request.userId));
        return;
      }
      // Accepting twice changes nothing, and above all doesn't prolong the reservation.
      if (request.state === 'accepted') return;
      if (isFull(room)) throw namedRefusal('room-full');
      // The two minutes start anew with the answer: accepted at 1:30, the place is held until
      // 3:30, not 2:00.
      const accepted: EntryRequest = { ...request, state: 'accepted', expiresAt: now() + RESERVATION };
      rooms.change(room.code, (record) => {
        record.entryRequests = record.entryRequests.map((other) => (other === request ? accepted : other));
      });
      // Without this the player would still be shown the old deadline, and a missed place would
      // read as a missing answer.
      if (asked) asked.request = accepted;
    },
    changePolicy: (hostId, code, policy) =>
      rooms.change(code, (room) => {
        if (room.hostId !== hostId) throw new Refusal(403, 'Seul l’hôte du salon peut le faire.');
        if (room.game) throw new Refusal(409, 'La partie est déjà lancée.');
        // Strangers have come into a public room; it stays what they have found.
        if (policy.mode !== room.admission.mode && (room.discovery || policy.mode === 'public')) {
          throw new Refusal(409, 'Ce salon garde sa manière d’accueillir les joueurs.');
        }
        room.admission = policy;
        if (policy.mode === 'private') {
          // Places already given stay reserved. The pending requests go, and `stateOf` then
          // reports them as unavailable because the room is private.
          room.entryRequests = room.entryRequests.filter(({ state }) => state === 'accepted');
        }
      }),
  };
}
