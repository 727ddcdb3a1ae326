/*
 * Opens a dialog for one object, with its picture, description and the action that fits: equipping
 * for an owned object, the shop's action for another. The dialog has to exist before the object
 * itself can be put on its stage.
 */
import { hub } from '../../core/hub';
import { html } from '../../kit';
import { publicObject } from '../../salon/universe/catalog';
import { equippedObject } from '../../salon/universe/equip';
import { libraryImage } from '../../salon/universe/picture';
import { allStoreItems } from './items';
import { showObject } from './object-frame';
import { commerceObjectAction } from './price';
import './examine.css';

/** The object as large as the window allows: its picture first, then the object itself. */
export function examine(id: string): void {
  const item = allStoreItems().find((other) => other.id === id);
  // An unknown id and an object that may not be shown end alike, before any dialog opens.
  if (!item || !publicObject(item, { inventory: true })) throw new Error('Cet objet n’est pas disponible.');
  const isEquipped = equippedObject(item);
  const equip = html`<button type="button" class="btn primary" data-store-equip="${id}"${
    isEquipped && html` disabled`
  }>${isEquipped ? 'Équipé' : 'Équiper'}</button>`;
  hub.modal(
    item.name,
    html`<div class="large-picture">${libraryImage(item)}</div><p>${item.description}</p>${
      item.owned ? equip : commerceObjectAction(item, true)
    }`,
    'object',
  );
  // Looked up only after hub.modal, which puts the element in the page.
  const stage = document.querySelector<HTMLElement>('.modal .large-picture');
  // The picture has been there all along.
  if (stage) showObject(stage, item).catch(() => {});
}
