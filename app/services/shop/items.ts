/*
 * Copies each library object and adds whether the player can use it and whether it is premium,
 * worked out afresh on each call.
 */
import type { LibraryItem } from '../../../shared/object-registry';
import { libraryItems } from '../../library/library';
import { usable } from '../../salon/universe/equip';

export interface StoreItem extends LibraryItem {
  owned: boolean;
  premium: boolean;
}

export const isOwned = ({ owned }: StoreItem): boolean => owned;

export const allStoreItems = (): StoreItem[] =>
  libraryItems().map((item) => ({
    ...item,
    owned: usable(item),
    premium: item.availability === 'premium',
  }));
