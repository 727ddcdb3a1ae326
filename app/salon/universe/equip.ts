import { needsWall } from '../../../shared/decor-kinds';
import { salonModelIds } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { emit } from '../../core/events';
import { persist } from '../../core/persist';
import { canUseCosmetic } from '../../core/rights';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { getLibraryContext, libraryModel } from '../../library/library';
import { assignModel, selectedModel } from '../../library/model-catalog';
import { kindOf, publicObject } from './catalog';

const CARD_KINDS = ['cards', 'back', 'classicBacks'];
type OwnField = 'mascot' | 'background' | 'chair';
const OWN_FIELDS = ['mascot', 'background', 'chair'];

const valueOf = ({ id, value }: LibraryItem) => value || id;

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

/** Puts the object into the salon; false when it has no place there. */
export function setObject(salon: Salon, item: LibraryItem): boolean {
  const kind = kindOf(item);
  if (CARD_KINDS.includes(kind)) {
    salon.cardBack = valueOf(item);
    delete (salon as { cardTier?: string }).cardTier;
  } else if (OWN_FIELDS.includes(kind)) salon[kind as OwnField] = valueOf(item);
  else if (kind === 'object') salon.objects = [...new Set([...salon.objects, item.id])];
  else return assignModel(salon, kind, valueOf(item), getLibraryContext());
  return true;
}

export function equippedObject(item: LibraryItem, salon = state.salon): boolean {
  const kind = kindOf(item);
  if (CARD_KINDS.includes(kind)) return (salon.cardBack || salon.back) === valueOf(item);
  if (OWN_FIELDS.includes(kind)) return salon[kind as OwnField] === valueOf(item);
  if (kind === 'object') return salon.objects.includes(item.id);
  return selectedModel(salon, kind) === valueOf(item);
}

/** Puts the object into the saved salon at once, and into the one that is being tried out. */
export function equipUniverseObject(id: string): boolean {
  const item = libraryModel(id);
  if (!usable(item)) {
    toast('Cet objet ne peut pas être équipé.', 'error');
    return false;
  }
  const salon = structuredClone(state.salon);
  if (!setObject(salon, item) || !salonCanSave(salon)) {
    toast('Un objet de ce salon n’est plus disponible.', 'error');
    return false;
  }
  state.salon = salon;
  if (state.studio.preview) setObject(state.studio.preview, item);
  persist();
  emit('korvane-refresh');
  toast(waitsForWall(item, salon) || 'L’objet est équipé dans votre salon.');
  return true;
}
