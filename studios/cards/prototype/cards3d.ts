import { CARD_TIERS } from '../../../shared/catalog-tiers';
import { SPECIAL_CARDS_3D } from '../specials';

export type CardsViewMode = 'specials' | 'decks' | 'tiers';

/** Where an item lies on the stage and how far it is turned, in radians. */
export interface ItemTransform {
  x: number;
  y: number;
  z: number;
  yaw: number;
  pitch: number;
}

/** Cards and tiers never share an id. A tier's box and its card lie the same way. */
export const restingItems = (): Record<string, ItemTransform> =>
  Object.fromEntries([
    ...SPECIAL_CARDS_3D.map(({ id, defaultX, defaultY }) => [
      id,
      { x: defaultX, y: defaultY, z: 0, yaw: 0, pitch: 0 },
    ]),
    ...CARD_TIERS.map(({ id }, index) => [id, { x: (index - 2) * 2.15, y: 0, z: 0, yaw: -0.25, pitch: 0.1 }]),
  ]);

export const cards3dState = {
  viewMode: 'specials' as CardsViewMode,
  /** Only the selected item, from close by. */
  soloFocus: false,
  selectedTierId: 'tier_5_mythic',
  /** The one on the game table. */
  equippedTierId: 'tier_5_mythic',
  selectedCardId: 'spec_joker_red',
  /** How far the boxes are open. */
  fanOpenPct: 35,
  /** The active item turns by itself. */
  autoSpin: true,
  isDragging: false,
  perItemTransform: restingItems(),
};

export const selectedTier = () => CARD_TIERS.find(({ id }) => id === cards3dState.selectedTierId)!;
export const selectedCard = () => SPECIAL_CARDS_3D.find(({ id }) => id === cards3dState.selectedCardId)!;

/** The one that turning, tilting and moving act on. */
export const getActiveManipulatedItemId = () =>
  cards3dState.viewMode === 'specials' ? cards3dState.selectedCardId : cards3dState.selectedTierId;
