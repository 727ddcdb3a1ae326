import type { CatalogItem } from '../../shared/catalog';
import { catalogTokens, cosmeticRule, cosmeticUsable } from '../../shared/cosmetic-access';
import {
  effectiveInventoryItems,
  type InventoryReply,
  inventoryRevision,
  latestInventoryScope,
} from '../../shared/inventory-policy';
import { salonModelIds } from '../../shared/object-library-ids';
import type { LibraryContext, LibraryItem } from '../../shared/object-registry';
import type { Salon } from '../../shared/salon';
import { libraryIfLoaded } from '../library/lazy';
import { change } from './persist';
import { currentSession, serverUrl } from './server';
import { state } from './state';

const currentUser = () => currentSession()?.id ?? '';

/**
 * Takes the account's inventory overrides out of a server answer. False when the answer is older than what is
 * held: its catalogue data must then be left alone too.
 */
export function applyInventoryState(
  reply: InventoryReply | null | undefined,
  origin = serverUrl(),
  userId = currentUser(),
): boolean {
  if (!Array.isArray(reply?.inventoryOverrides)) return true;
  const latest = latestInventoryScope(reply, state.inventoryAccess, origin, userId);
  change((shared) => (shared.inventoryAccess = latest));
  return latest.revision <= inventoryRevision(reply.inventoryRevision);
}

let remembered: { inputs: readonly unknown[]; rights: readonly string[] } | undefined;

/**
 * What the player may use on the current server, computed anew only when one of its sources is replaced:
 * whoever changes those lists puts new ones into the state.
 */
export function cosmeticRights(): readonly string[] {
  const origin = serverUrl();
  const userId = currentUser();
  const { catalogPublication: publication, entitlements, inventoryAccess } = state;
  const items =
    publication?.server === origin && publication.userId === userId ? publication.items : undefined;
  const inputs = [items, entitlements, origin, inventoryAccess, userId];
  if (!remembered?.inputs.every((input, index) => input === inputs[index])) {
    const published = effectiveInventoryItems(items ?? [], inventoryAccess, origin, userId);
    remembered = { inputs, rights: [...entitlements, ...catalogTokens(published)] };
  }
  return remembered!.rights;
}

export const cosmeticStatus = (id: string): string => cosmeticRule(id, cosmeticRights()).availability;

export const canUseCosmetic = (id: string, productId = ''): boolean =>
  cosmeticUsable(id, cosmeticRights(), productId);

export const owned = (item: Pick<CatalogItem, 'id' | 'productId'>): boolean =>
  canUseCosmetic(item.id, item.productId);

/** The prepared models that the salon names anywhere, those of a decoration that is put away included. */
function preparedChoices(salon: Salon, assumed: (id: string) => LibraryItem | null): LibraryItem[] {
  const named = [
    ...salonModelIds(salon),
    ...Object.values(salon.decorModels ?? {}),
    ...Object.keys(salon.modelSettings ?? {}),
  ];
  return [...new Set(named)].flatMap((id) => {
    const item = assumed(id);
    return item && !item.legacy ? [item] : [];
  });
}

/**
 * Until the server has confirmed its library in this page, nothing is known against the prepared models that
 * the player chose earlier: a device that could not store the library must not cost them their salon.
 */
function assumeChoices(context: LibraryContext, choices: LibraryItem[]): LibraryContext {
  const ids = new Set(choices.map((item) => item.id));
  return { ...context, items: [...context.items.filter((item) => !ids.has(item.id)), ...choices] };
}

/**
 * The salon as far as the player may use it. Without the descriptions of the objects nothing can be told of their
 * settings, and the salon waits for them as it is.
 */
export function usableSalon(salon: Salon): Salon {
  const library = libraryIfLoaded();
  if (!library) return salon;
  const context = library.getLibraryContext();
  const choices = context.confirmed ? [] : preparedChoices(salon, library.libraryAssumedItem);
  // The first token of an item is the one that counts.
  const rights = [...catalogTokens(choices), ...cosmeticRights()];
  return library.normalizeSalon(salon, rights, assumeChoices(context, choices));
}

let own: { choice: Salon; rights: readonly string[]; salon: Salon } | undefined;

/** Works out anew what the player may use of the salon. What they have chosen stays: more may be known tomorrow. */
export function reconcileCatalogAccess(): void {
  own = undefined;
}

/** The player's salon, as far as they may use it now. Without the library it is shown as it was chosen. */
export function ownSalon(): Salon {
  const { salon: choice } = state;
  if (!libraryIfLoaded()) return choice;
  const rights = cosmeticRights();
  if (own?.choice !== choice || own.rights !== rights) {
    const salon = { ...choice, ...usableSalon(choice) };
    delete (salon as { cardTier?: string }).cardTier;
    own = { choice, rights, salon };
  }
  return own.salon;
}
