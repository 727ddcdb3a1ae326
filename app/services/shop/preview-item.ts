/*
 * Applies a catalogue item to the player's salon if it is owned, or to a separate preview if it
 * isn't, and then offers to buy it. Both ways use place to work out the new salon and emit a
 * refresh; only the owned way hands the result to chooseSalon.
 */
import { CATALOG, type CatalogItem } from '../../../shared/catalog';
import type { Salon } from '../../../shared/salon';
import { emit } from '../../core/events';
import { feedback } from '../../core/feedback';
import { hub } from '../../core/hub';
import { owned, ownSalon } from '../../core/rights';
import { state } from '../../core/state';
import { button, html } from '../../kit';
import { chooseSalon } from '../../salon/edited-salon';
import { prices } from './prices';

/**
 * Objects accumulate in a list, and the Set keeps one from standing there twice. For other kinds
 * the id replaces the previous one under the kind's own key, and a new chair also drops the
 * separate seat styles.
 */
function place(salon: Salon, { id, kind }: CatalogItem): Salon {
  if (kind === 'object') return { ...salon, objects: [...new Set([...salon.objects, id])] };
  // The backs of the shop's own cards stand above the plain ones.
  return {
    ...salon,
    [kind]: id,
    ...(kind === 'chair' && { seatStyles: {} }),
    ...(kind === 'back' && { cardBack: id }),
  };
}

const without = (salon: Salon, id: string): Salon => ({
  ...salon,
  objects: salon.objects.filter((other) => other !== id),
});

/** Puts a piece of the catalogue into the salon, or takes it out; what isn't owned yet is only tried on. */
export function previewItem(id: string): void {
  const item = CATALOG.find((other) => other.id === id);
  if (!item) return;
  if (owned(item)) {
    const salon = ownSalon();
    // Objects toggle: one already in the salon is taken out, so a second call undoes the first.
    // Other kinds are simply set again.
    chooseSalon(
      item.kind === 'object' && salon.objects.includes(id) ? without(salon, id) : place(salon, item),
    );
    // Ends an earlier try-on, which would otherwise remain in the state beside the salon just
    // chosen.
    state.studio.preview = undefined;
    feedback();
    emit('korvane-refresh');
    return;
  }
  // The copy keeps the preview from sharing nested values with the player's own salon.
  state.studio.preview = place(structuredClone(ownSalon()), item);
  emit('korvane-refresh');
  // Without a known price the button offers to check availability instead.
  const price = prices.get(item.productId!);
  hub.modal(
    item.name,
    html`<p>${item.description}</p><p class="notice">L’aperçu est actif dans le salon. Il ne débloque pas cet objet.</p>${button(
      'Voir l’aperçu',
      'close-modal',
      { class: 'wide', icon: 'eye' },
    )}${button(price ? `Acheter · ${price}` : 'Vérifier la disponibilité', 'purchase-item', {
      ...{ class: 'wide primary', icon: 'shop', attrs: html`data-product="${item.productId}"` },
    })}`,
    'item',
  );
}
