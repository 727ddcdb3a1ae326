import type { RecordOnItsWay, Room, RoomMessage } from '../../shared/protocol/room';
import { api, apiOnce } from './api';
import { emit } from './events';
import { arrivalOf, installRoom } from './room-record';
import { currentSession, serverUrl } from './server';
import { unchanged } from './stale';
import { state } from './state';

/** Asks something of the room that the player is in; the answer is the newest record of that room. */
export async function roomMessage(message: RoomMessage): Promise<Room> {
  const { room } = state.online;
  if (!room) throw new Error('Rejoignez d’abord un salon.');
  const { code, serverTime } = room;
  const leavesWaitingRoom = message.type === 'leaveSalon' && !room.game;
  const samePlayer = unchanged(() => [serverUrl(), currentSession()?.id]);
  // What the player had in view already is no answer to this press: they want a second robot.
  const isInView = (answer: Room) => answer.serverTime <= serverTime;
  const reply = await recordOf(await apiOnce(`/v1/rooms/${code}/message`, message, isInView));
  // The stream may already have told that a waiting room is closed, and the room is gone with good reason.
  const sameRoom = state.online.room ? state.online.room.code === code : leavesWaitingRoom;
  if (!samePlayer() || !sameRoom)
    throw new Error('La connexion à la table a changé. Relancez votre demande.');
  if (state.online.room && reply?.code === code) installRoom(reply);
  return state.online.room ?? reply!;
}

/** The record that an answer stands for; nothing when the stream has brought it. */
async function recordOf(answer: Room | RecordOnItsWay): Promise<Room | undefined> {
  if (!('isOnItsWay' in answer)) return answer;
  if (await arrivalOf(answer)) return undefined;
  // The stream only looks open.
  emit('korvane-unreachable');
  return api(`/v1/rooms/${answer.code}/presence`);
}
