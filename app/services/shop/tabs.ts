/*
 * Renders the shop's view tabs and the button that leads between the shop and the player's own
 * objects. A chosen tab goes through the `commerceView` control to `showCommerce`, while the tabs
 * take the current view from `commerceView()`.
 */
import { registerControls } from '../../core/actions';
import { html, icon, type Markup, tabs } from '../../kit';
import { type CommerceView, commerceView, showCommerce } from './commerce';

const VIEWS = [
  ['', 'Objets', 'layers'],
  ['packs', 'Packs', 'home'],
  ['orders', 'Mes commandes', 'book'],
] as const;

export const commerceTabs = (): Markup =>
  tabs('Parcourir la boutique', 'data-commerce-view', VIEWS, commerceView());

/** The way from the shop to what one owns, and back. */
export const otherPage = (inventory: boolean): Markup =>
  html`<button type="button" class="btn link" data-route="${inventory ? 'shop' : 'inventory'}">${
    inventory ? 'Boutique' : 'Mes objets'
  }${icon('arrow')}</button>`;

registerControls({ commerceView: (value) => showCommerce(value as CommerceView) });
