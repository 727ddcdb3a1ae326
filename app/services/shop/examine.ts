import { hub } from '../../core/hub';
import { html, type Markup } from '../../kit';
import { libraryModel } from '../../library/library';
import { publicObject } from '../../salon/universe/catalog';
import { equippedObject } from '../../salon/universe/equip';
import { libraryImage } from '../../salon/universe/picture';
import { allStoreItems } from './items';
import { commerceObjectAction } from './price';
import './examine.css';

const stage = (pictures: Markup[]): Markup => html`<div class="large-picture">${pictures}</div>`;

/** The object as large as the window allows. */
export function examine(id: string): void {
  const item = allStoreItems().find((other) => other.id === id);
  if (!item || !publicObject(item, { inventory: true })) throw new Error('Cet objet n’est pas disponible.');
  const isEquipped = equippedObject(item);
  const equip = html`<button type="button" class="btn primary" data-store-equip="${id}"${
    isEquipped && html` disabled`
  }>${isEquipped ? 'Équipé' : 'Équiper'}</button>`;
  hub.modal(
    item.name,
    html`${stage([libraryImage(item)])}<p>${item.description}</p>${
      item.owned ? equip : commerceObjectAction(item, true)
    }`,
    'object',
  );
}

/** The objects of a pack beside each other. */
export function examineTogether(name: string, objectIds: string[]): void {
  const items = objectIds.flatMap((id) => libraryModel(id) ?? []);
  if (items.length < objectIds.length) throw new Error('Un objet de ce pack est indisponible.');
  hub.modal(name, stage(items.map((item) => libraryImage(item))), 'object');
}
