import { MODEL_CATEGORIES } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { ownSalon } from '../../core/rights';
import { getLibraryContext } from '../../library/library';
import { assignModel, categoryModels, selectedModel } from '../../library/model-catalog';
import { kindOf } from './catalog';

/** Where objects of a kind go in a salon. */
interface Place {
  has(salon: Salon, item: LibraryItem): boolean;
  /** The salon with the object in it; undefined when it isn't on offer. */
  put(salon: Salon, item: LibraryItem): Salon | undefined;
  /** The salon without the object. Some things can only be exchanged: there is always a table. */
  clear?(salon: Salon, item: LibraryItem): Salon;
}

const valueOf = ({ id, value }: LibraryItem) => value || id;

const field = (name: 'mascot' | 'background' | 'chair'): Place => ({
  has: (salon, item) => salon[name] === valueOf(item),
  put: (salon, item) => ({ ...salon, [name]: valueOf(item) }),
});

const cardBack: Place = {
  has: (salon, item) => (salon.cardBack || salon.back) === valueOf(item),
  put(salon, item) {
    const next = { ...salon, cardBack: valueOf(item) };
    // What older saves call it.
    delete (next as { cardTier?: string }).cardTier;
    return next;
  },
};

const amongObjects: Place = {
  has: ({ objects }, { id }) => objects.includes(id),
  put: (salon, { id }) => ({ ...salon, objects: [...new Set([...salon.objects, id])] }),
  clear: (salon, { id }) => ({ ...salon, objects: salon.objects.filter((other) => other !== id) }),
};

/** One of the library's categories, which know themselves what having none of them means. */
function category(kind: string): Place {
  const assigned = (salon: Salon, value: string) => {
    const next = structuredClone(salon);
    return assignModel(next, kind, value, getLibraryContext()) ? next : undefined;
  };
  const none = categoryModels(kind).find((choice) => choice.none)?.value;
  return {
    has: (salon, item) => selectedModel(salon, kind) === valueOf(item),
    put: (salon, item) => assigned(salon, valueOf(item)),
    ...(none && { clear: (salon) => assigned(salon, none) ?? salon }),
  };
}

const PLACES = new Map<string, Place>([
  ...MODEL_CATEGORIES.map(({ id }) => [id, category(id)] as const),
  ...['cards', 'back', 'classicBacks'].map((kind) => [kind, cardBack] as const),
  ...(['mascot', 'background', 'chair'] as const).map((kind) => [kind, field(kind)] as const),
  ['object', amongObjects],
]);

const placeOf = (item: LibraryItem) => PLACES.get(kindOf(item));

/** The salon with the object in it; undefined when it has no place there. */
export const setObject = (salon: Salon, item: LibraryItem): Salon | undefined =>
  placeOf(item)?.put(salon, item);

/** Whether a salon can do without such an object. */
export const isRemovable = (item: LibraryItem): boolean => Boolean(placeOf(item)?.clear);

export const withoutObject = (salon: Salon, item: LibraryItem): Salon =>
  placeOf(item)?.clear?.(salon, item) ?? salon;

export const equippedObject = (item: LibraryItem, salon = ownSalon()): boolean =>
  placeOf(item)?.has(salon, item) ?? false;
