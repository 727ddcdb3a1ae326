import type { Salon } from '../../shared/salon';
import { merge } from '../core/merge';
import { change } from '../core/persist';
import { ownSalon, usableSalon } from '../core/rights';
import { state } from '../core/state';

/** The salon that the player is changing: a draft when there is one. */
export const editedSalon = (): Salon => state.studio.preview ?? ownSalon();

/**
 * From now on the player's salon looks like this one. What was chosen and is not seen here, because this page doesn't know
 * it yet, stays.
 */
export const chooseSalon = (salon: Salon): boolean =>
  change((shared) => {
    shared.salon = structuredClone(merge(usableSalon(shared.salon), salon, shared.salon));
  });

/** Keeps what was changed in the salon on show. A draft is kept only when the player says so. */
export const keepSalon = (): void => {
  if (!state.studio.preview) chooseSalon(ownSalon());
};

interface TableLook {
  tuning?: Record<string, number>;
  effects?: Record<string, boolean>;
}

/**
 * Changes how a table is lit and made. Two maps of the salon hold that, and a third one for all models stands above
 * them: what it says of the table is brought along, or the next save would take the change back.
 */
export function setTableLook(salon: Salon, id: string, { tuning, effects }: TableLook): void {
  salon.tableTuning = { ...salon.tableTuning, [id]: { ...salon.tableTuning?.[id], ...tuning } };
  salon.tableEffects = { ...salon.tableEffects, [id]: { ...salon.tableEffects?.[id], ...effects } };
  const settings = salon.modelSettings?.[id];
  if (settings)
    salon.modelSettings = { ...salon.modelSettings, [id]: { ...settings, ...tuning, ...effects } };
}
