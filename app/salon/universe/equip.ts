import { needsWall } from '../../../shared/decor-kinds';
import { salonModelIds } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { emit } from '../../core/events';
import { canUseCosmetic, ownSalon } from '../../core/rights';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { libraryModel } from '../../library/library';
import { chooseSalon } from '../edited-salon';
import { kindOf, publicObject } from './catalog';
import { setObject } from './places';

export const usable = (item: LibraryItem | null): item is LibraryItem =>
  publicObject(item, { inventory: true, includeArchived: true }) && canUseCosmetic(item.id, item.productId);

/** Whether everything in the salon may be used, so that it can be kept. */
export const salonCanSave = (salon: Salon): boolean =>
  salonModelIds(salon).every((id) => {
    const item = libraryModel(id);
    return item ? usable(item) : canUseCosmetic(id);
  });

/** Says why the object will not be seen yet; nothing when it will. */
export const waitsForWall = (item: LibraryItem, salon: Salon): string =>
  needsWall(kindOf(item)) && salon.interior === 'studio'
    ? 'Pour l’accrocher, il faut un mur : choisissez un intérieur dans « Salons ».'
    : '';

/** Puts the object into the saved salon at once, and into the one that is being tried out. */
export function equipUniverseObject(id: string): boolean {
  const item = libraryModel(id);
  if (!usable(item)) {
    toast('Cet objet ne peut pas être équipé.', 'error');
    return false;
  }
  const salon = setObject(ownSalon(), item);
  if (!salon || !salonCanSave(salon)) {
    toast('Un objet de ce salon n’est plus disponible.', 'error');
    return false;
  }
  chooseSalon(salon);
  const { studio } = state;
  studio.preview &&= setObject(studio.preview, item);
  emit('korvane-refresh');
  toast(waitsForWall(item, salon) || 'L’objet est équipé dans votre salon.');
  return true;
}
