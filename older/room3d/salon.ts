import { gameSalon } from '../../app/core/game-salon';
import { state } from '../../app/core/state';
import { editedSalon } from '../../app/salon/edited-salon';
import type { Salon } from '../../shared/salon-record';
import type { Room } from './record';

export const isSalonView = ({ mode }: Pick<Room, 'mode'>): boolean => mode !== 'game';

/** The salon that the room shows. The one of a game may still be on its way. */
export function shownSalon({ mode }: Pick<Room, 'mode'>): Salon {
  const salon =
    mode === 'game' ? gameSalon() : (mode === 'visit' && state.online.visitingSalon?.salon) || editedSalon();
  if (!salon) throw new Error('Le salon de cette partie n’est pas encore arrivé.');
  return salon;
}
