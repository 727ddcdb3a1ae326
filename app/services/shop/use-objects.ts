import type { LibraryItem } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { hub } from '../../core/hub';
import { sameOwner } from '../../core/owner';
import { ownSalon } from '../../core/rights';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { ensureObjectResources, libraryModel } from '../../library/library';
import { chooseSalon } from '../../salon/edited-salon';
import { kindOf } from '../../salon/universe/catalog';
import { universeUI } from '../../salon/universe/draft';
import { salonCanSave, usable } from '../../salon/universe/equip';
import { setObject } from '../../salon/universe/places';

export const itemAvailable = (id: string): boolean => {
  const item = libraryModel(id);
  return !!item && item.published !== false && !['blocked', 'removed'].includes(item.availability);
};

/** The player's salon with the objects in it; nothing when somebody else plays by the time they are here. */
async function furnished(objectIds: string[], mayUse: (item: LibraryItem | null) => boolean) {
  const isSame = sameOwner();
  const items = objectIds.flatMap((id) => libraryModel(id) ?? []);
  // The offer itself may have been withdrawn meanwhile, and names no objects then.
  if (!objectIds.length || !objectIds.every(itemAvailable))
    throw new Error('Un objet de ce pack est indisponible.');
  if (!items.every(mayUse)) throw new Error('Un objet de ce pack n’est pas disponible pour votre compte.');
  await Promise.all(items.map(({ id }) => ensureObjectResources(id)));
  if (!isSame()) return undefined;
  const salon = items.reduce<Salon | undefined>(
    (before, item) => before && setObject(before, item),
    structuredClone(ownSalon()),
  );
  if (!salon) throw new Error('Un objet ne peut pas être placé dans ce salon.');
  return { salon, items };
}

/** Puts the objects of a pack or an order into the salon, all of them or none. */
export async function equipObjects(objectIds: string[]): Promise<void> {
  const salon = (await furnished(objectIds, usable))?.salon;
  if (!salon) return;
  if (!salonCanSave(salon)) throw new Error('Votre salon contient un objet qui n’est plus disponible.');
  chooseSalon(salon);
  state.studio.preview = undefined;
  toast('Les objets du pack sont équipés.');
  hub.navigate('salon');
}

/** Shows the objects of a pack in the salon, whoever they belong to. */
export async function tryObjects(objectIds: string[]): Promise<void> {
  const tried = await furnished(objectIds, () => true);
  if (!tried) return;
  const subject = tried.items.find((item) => kindOf(item) === 'table') ?? tried.items[0];
  state.studio.preview = tried.salon;
  state.studio.libraryInspect = undefined;
  Object.assign(universeUI(), { panel: 'choose', open: false, focusId: subject?.id });
  hub.navigate('salon');
}
