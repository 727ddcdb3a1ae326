/*
 * Turns the server's record of a room into what one member's page receives. `roomView` puts it
 * together, and the viewer's id decides which side of the game, which messages, voices and entry
 * requests go in. The helpers each shape one part: a member, a request, the chat, the decor. Two
 * viewers of the same record can therefore get different views, and a view must not be passed on
 * to somebody else.
 */
import { isSpectator, viewFor } from '../../shared/game';
import type { AdmissionRequest, ChatMessage, Member, Room, RoomDecor } from '../../shared/protocol/room';
import { RECONNECT_GRACE } from './clock';
import { canJoinTable, canReclaim, canStartNextRound } from './play';
import {
  type EntryRequest,
  isAway,
  isQualified,
  type Participant,
  participantOf,
  type RoomRecord,
  seatOf,
  voiceOf,
} from './record';
import type { TalkRules } from './talk/rules';
import { voicesFor } from './talk/voices';

function memberView(room: RoomRecord, person: Participant): Member {
  const { id, name, avatar, avatarRevision, bot, atTable } = person;
  const { game } = room;
  // Robots have no connection that could break, so they count as connected.
  const connected = bot === true || !isAway(room, id);
  const member: Member = { id, name, avatar, avatarRevision, connected };
  // Whoever is out of the tournament, or sees its results, is simply there again.
  const isReplaced = room.standInIds.includes(id) && isQualified(game, id);
  // `bot` is set for robots and for people whom a robot replaces for now; `temporaryBot` tells the
  // second from the first.
  if (bot || isReplaced) member.bot = true;
  if (isReplaced) member.temporaryBot = true;
  const leftAt = room.away[id];
  // The deadline appears only while the person is away, still qualified, and no robot has their
  // seat. `seatOf` is read with `!`, so the check for qualification has to come before it.
  if (leftAt !== undefined && isQualified(game, id) && !seatOf(game, id)!.bot) {
    member.reconnectUntil = leftAt + RECONNECT_GRACE;
  }
  // Without a game both fields stay absent. With one, a member who is not at the table is never
  // marked as spectating, whatever `isSpectator` says.
  if (game) {
    member.atTable = atTable === true;
    member.spectating = member.atTable && isSpectator(game, id);
  }
  return member;
}

/**
 * Copies field by field, so whatever else an `EntryRequest` holds stays on the server.
 */
const requestView = ({ id, name, state, expiresAt }: EntryRequest): AdmissionRequest => ({
  id,
  user: { name },
  state,
  expiresAt,
});

/**
 * Asks about each author once, not about each message: 200 messages by 6 people take at most 6
 * questions. Viewers keep their own messages.
 */
function messagesFor({ messages }: RoomRecord, viewerId: string, { isBlocked }: TalkRules): ChatMessage[] {
  const authorIds = new Set(messages.map(({ authorId }) => authorId));
  const hidden = [...authorIds].filter((id) => id !== viewerId && isBlocked(viewerId, id));
  return messages.filter(({ authorId }) => !hidden.includes(authorId));
}

/** While a game runs its salon stays. */
const decorOf = ({ selectedSalon: selected, proposals, game }: RoomRecord): RoomDecor =>
  game ? { selected, proposals: [], locked: true } : { selected, proposals: [...proposals], locked: false };

/** The room as one member may see it. Only absolute times stand in it, so that it changes by changes alone. */
export function roomView(room: RoomRecord, viewerId: string, serverTime: number, talkRules: TalkRules): Room {
  // Undefined when the viewer is not a participant; with a game running, `inLobby` is then true.
  const viewer = participantOf(room, viewerId);
  const { code, inviteCode, name, capacity, hostId, rules, deckCount, pace, difficulty, game } = room;
  // A robot's thinking time is nobody's business.
  const turn = room.turn?.robot ? null : room.turn;
  // With `turn` null all four turn fields are null together. In `discovery` the room's own values
  // come after the spread, so they win over fields of the same name.
  return {
    code,
    inviteCode,
    name,
    capacity,
    hostId,
    members: room.participants.map((person) => memberView(room, person)),
    rules,
    deckCount,
    pace,
    difficulty,
    game: game && viewFor(game, viewerId, viewer?.watchId),
    inLobby: game !== null && !viewer?.atTable,
    tournamentId: room.tournamentId ?? undefined,
    canStartNextRound: canStartNextRound(room, viewerId),
    canJoinTable: canJoinTable(room, viewerId),
    canReclaim: canReclaim(room, viewerId),
    temporaryBotIds: [...room.standInIds],
    turnPlayerId: turn?.playerId ?? null,
    turnWindow: turn?.window ?? null,
    turnStartedAt: turn?.startedAt ?? null,
    turnDeadline: turn?.deadline ?? null,
    serverTime,
    ...(room.discovery && {
      discovery: {
        ...room.discovery,
        voice: voiceOf(room),
        name,
        capacity,
        ready: [...room.readyIds],
        revision: room.revision,
        invitesOpen: true,
      },
    }),
    admission: {
      ...room.admission,
      requests: viewerId === hostId ? room.entryRequests.map(requestView) : [],
    },
    invitesOpen: true,
    messages: messagesFor(room, viewerId, talkRules),
    voice: {
      allowed: !talkRules.isMuted(viewerId),
      iceServers: talkRules.iceServers(viewerId, serverTime),
      participants: voicesFor(room, viewerId, talkRules),
    },
    conversation: room.conversation,
    decor: decorOf(room),
  };
}
