import type { Room } from './record';
import { isSalonView } from './salon';

/** The part of the table screen in which names and piles lie. */
export const tableArena = () => document.querySelector<HTMLElement>('.table-arena');

/** What the room stands behind or in: it hides its flat pieces while the room is on show. */
export const surfaceOf = ({ mode, host }: Pick<Room, 'mode' | 'host'>) =>
  isSalonView({ mode }) ? host?.closest<HTMLElement>('.room-stage') : tableArena();
