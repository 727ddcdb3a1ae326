import { codeOf, type FailureCode } from '../../core/server-errors';

const GONE: readonly (FailureCode | undefined)[] = ['room-missing', 'room-gone', 'code-replaced'];

/** For this player the room that was asked about exists no longer. */
export const saysRoomIsGone = (error: unknown): boolean => GONE.includes(codeOf(error));
