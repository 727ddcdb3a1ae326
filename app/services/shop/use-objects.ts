import { salonModelIds } from '../../../shared/object-library';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { persist } from '../../core/persist';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { ensureObjectResources, libraryModel } from '../../library/library';
import { setObject, usable } from '../../salon/universe/equip';
import { samePlayer } from './commerce';

export const itemAvailable = (id: string): boolean => {
  const item = libraryModel(id);
  return !!item && item.published !== false && !['blocked', 'removed'].includes(item.availability);
};

/** Puts the objects of a pack or an order into the salon, all of them or none. */
export async function equipObjects(objectIds: string[]): Promise<void> {
  const isSame = samePlayer();
  const items = objectIds.map(libraryModel);
  if (!objectIds.every(itemAvailable)) throw new Error('Un objet de ce pack est indisponible.');
  if (!items.every(usable)) throw new Error('Un objet de ce pack n’est pas disponible pour votre compte.');
  await Promise.all(items.map(({ id }) => ensureObjectResources(id)));
  if (!isSame()) return;
  const salon = structuredClone(state.salon);
  if (!items.every((item) => setObject(salon, item))) {
    throw new Error('Un objet ne peut pas être placé dans ce salon.');
  }
  const known = salonModelIds(salon).map(libraryModel);
  if (!known.every((item) => !item || usable(item))) {
    throw new Error('Votre salon contient un objet qui n’est plus disponible.');
  }
  state.salon = salon;
  state.preview = undefined;
  persist();
  toast('Les objets du pack sont équipés.');
  if (hub.isReady('salon')) hub.navigate('salon');
  else emit('korvane-refresh');
}
