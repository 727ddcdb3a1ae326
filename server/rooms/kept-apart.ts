import type { Relations } from '../community/relations';
import { humansOf, type RoomRecord } from './record';

/** Whether the player would meet somebody in this room whom one of the two has blocked. */
export const isKeptApart = (
  { isBlocked }: Pick<Relations, 'isBlocked'>,
  room: RoomRecord,
  playerId: string,
): boolean => humansOf(room).some(({ id }) => isBlocked(playerId, id));
