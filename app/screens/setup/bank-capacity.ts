import { deckCapacity } from '../../../shared/catalog';
import { state } from '../../core/state';
import { button, html, type Markup, pill } from '../../kit';
import './bank-capacity.css';

function outlook() {
  const { setup, rules, ownedDecks } = state;
  const capacity = deckCapacity(setup.players, rules.cardsPerPlayer, setup.decks);
  return { ...capacity, locked: setup.decks > ownedDecks };
}

/** The next game can be dealt: cards remain in the bank, and the player may use all of the packs. */
export function canDeal(): boolean {
  const { bank, locked } = outlook();
  return bank > 0 && !locked;
}

/** How the next game is dealt, as a closed section says it; the fields inside change it without a new drawing. */
export const dealSummary = (): string =>
  `${state.rules.cardsPerPlayer} cartes par joueur · ${state.setup.decks} paquet(s)`;

export function navigationCapacity(): Markup {
  const { total, distributed, bank, minimumDecks, comfortable, locked } = outlook();
  return html`<section class="bank-capacity" aria-label="Banque de cartes"><span class="deck-back" aria-hidden="true"></span>
<p>Cartes dans la banque<span><b>${Math.max(0, bank)}</b>${verdict(bank, comfortable)}</span></p>
<small>${total} cartes au total · ${distributed} distribuées · 1 au milieu</small></section>${advice(bank, comfortable, minimumDecks)}${
    (locked || !comfortable) &&
    html`<div class="bank-action"><span>${
      locked ? 'Le paquet choisi doit être débloqué.' : 'Un paquet ajoute 54 cartes à votre collection.'
    }</span>${addDeckButton()}</div>`
  }`;
}

function verdict(bank: number, comfortable: boolean): Markup {
  if (bank <= 0) return pill('Insuffisant', 'bad');
  return comfortable ? pill('Confortable', 'good') : pill('Banque réduite', 'warn');
}

/** Why no game can be dealt, and what helps. */
export const emptyBank = (minimumDecks: number): Markup =>
  html`<p class="notice error" role="status">Il faut au moins ${minimumDecks} paquet(s). Ajoutez un paquet ou distribuez moins de cartes.</p>`;

export const addDeckButton = (): Markup =>
  button('Ajouter un paquet', 'buy-deck', { class: 'small', icon: 'plus' });

function advice(bank: number, comfortable: boolean, minimumDecks: number): Markup | undefined {
  if (bank <= 0) return emptyBank(minimumDecks);
  if (comfortable) return undefined;
  return html`<p class="muted">Une banque plus fournie permet de jouer plus confortablement.</p>`;
}
