import type { Context } from 'hono';
import type { Env } from '../core/http';
import type { Services } from '../services';
import { participantOf, type RoomRecord, seatOf } from './record';
import { namedRefusal } from './refusals';
import type { TalkRules } from './talk/rules';

/** What the endpoints of the rooms are handed. */
export interface RoomServices extends Services {
  talkRules: TalkRules;
  /** The room that the request is about. To everybody but its members it is as if there were none. */
  roomOfMember(c: Context<Env>): RoomRecord;
}

/** The room's code in the address of the request. */
export const codeOf = (c: Context<Env>): string => c.req.param('code')!.trim().toUpperCase();

/** Answers with the room as the asking player sees it. */
export const showRoom = (c: Context<Env>, { rooms }: Pick<Services, 'rooms'>, room: RoomRecord): Response =>
  c.json(rooms.view(room, c.get('playerId')));

export const findRoomOfMember =
  ({ rooms, sanctions }: Pick<Services, 'rooms' | 'sanctions'>) =>
  (c: Context<Env>): RoomRecord => {
    const id = c.get('playerId');
    sanctions.requirePlay(id);
    const room = rooms.find(codeOf(c));
    if (room && participantOf(room, id)) return room;
    if (room?.excludedIds.includes(id)) throw namedRefusal('room-moderated');
    if (room && seatOf(room.game, id)?.withdrawn) throw namedRefusal('tournament-left');
    throw namedRefusal('room-gone');
  };
