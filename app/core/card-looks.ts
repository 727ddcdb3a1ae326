import { CATALOG, type CatalogItem } from '../../shared/catalog';
import { isCardTier } from '../../shared/catalog-tiers';
import type { Salon } from '../../shared/salon';
import { libraryIfLoaded } from '../library/lazy';
import { isObjectBack } from '../library/object-back-id';

export { CARD_TIERS, SHOP_BACKS } from '../../shared/catalog-tiers';
export { classicFaceName, classicFaceSrc } from './card-faces';

/** Old saves name a tier in a field of its own. */
export type BackChoice = Partial<Pick<Salon, 'cardBack' | 'back'>> & { cardTier?: string };

export interface BackProperties {
  id: string;
  color: string;
  accent: string;
  /** Without one, the theme prints a pattern in the two colours. */
  image?: string;
}

export const equippedBack = (salon: BackChoice): string =>
  salon.cardBack || (isCardTier(salon.cardTier) ? salon.cardTier : salon.back) || 'back-classic';

/** The theme is applied at every drawing: a back that could not be had is asked for again after this long. */
const PAUSE = 30_000;
let failed = { id: '', at: 0 };

function preparedBack(id: string, salon: BackChoice): BackProperties {
  const library = libraryIfLoaded();
  const palette = library?.libraryModel(id)?.palettes?.[0];
  const image = library?.peekObjectBack(salon) ?? undefined;
  // Drawing it raises an event, after which the theme asks again.
  if (!image && (failed.id !== id || Date.now() - failed.at > PAUSE))
    library?.ensureObjectBack(salon).catch(() => {
      failed = { id, at: Date.now() };
    });
  return {
    id,
    color: String(palette?.primary ?? '#13284b'),
    accent: String(palette?.accent ?? '#ffd16b'),
    image,
  };
}

export function backProperties(salon: BackChoice, catalog: readonly CatalogItem[] = CATALOG): BackProperties {
  const id = equippedBack(salon);
  if (isObjectBack(id)) return preparedBack(id, salon);
  const find = (name: string) => catalog.find((item) => item.kind === 'back' && item.id === name);
  const item = find(id) ?? find(salon.back || 'back-classic');
  const drawn = item?.image && `assets/${item.image}.svg`;
  return {
    id,
    color: item?.color ?? '#7b3141',
    accent: item?.accent ?? '#e9d6aa',
    image: isCardTier(id) ? `studios/cards/backs/${id}.png` : drawn,
  };
}
