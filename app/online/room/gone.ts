import type { Room } from '../../../shared/protocol/room';
import { api } from '../../core/api';
import { codeOf, type FailureCode } from '../../core/server-errors';

const GONE: readonly (FailureCode | undefined)[] = ['room-missing', 'room-gone', 'code-replaced'];

/** For this player the room that was asked about exists no longer. */
export const saysRoomIsGone = (error: unknown): boolean => GONE.includes(codeOf(error));

/** Nothing leads this player into the room any more: it is gone, or goes on without them. */
export const isShutOut = (error: unknown): boolean =>
  saysRoomIsGone(error) || codeOf(error) === 'room-moderated';

/** Whether a room that was opened earlier exists no longer. */
export const hasEnded = ({ code }: Pick<Room, 'code'>): Promise<boolean> =>
  api(`/v1/rooms/${code}/presence`).then(
    () => false,
    (error) => {
      if (!saysRoomIsGone(error)) throw error;
      return true;
    },
  );
