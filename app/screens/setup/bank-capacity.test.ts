// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { html } from '../../kit';
import { element } from '../../kit/fill';
import { canDeal, navigationCapacity } from './bank-capacity';

// Each case starts from a fresh state with no stored data, because the tests below write into the
// shared one.
beforeEach(() => void Object.assign(state, initialState({ data: {}, recovered: false })));

const locked = 'Le paquet choisi doit être débloqué.';
const more = 'Un paquet ajoute 54 cartes à votre collection.';

// The bank is 54 cards a pack, less the hands and one card in the middle. Ten players with 5 cards
// leave 54 - 50 - 1 = 3. Twenty with 4 would need 81, so the count is negative and shown as 0. A
// row without `offer` expects no pack button at all.
test.each([
  { players: 4, cards: 4, decks: 1, bank: '37', verdict: 'Confortable', deal: true },
  { players: 10, cards: 5, decks: 1, bank: '3', verdict: 'Banque réduite', offer: more, deal: true },
  { players: 13, cards: 4, decks: 1, bank: '1', verdict: 'Banque réduite', offer: more, deal: true },
  { players: 20, cards: 4, decks: 1, bank: '0', verdict: 'Insuffisant', offer: more, deal: false },
  { players: 4, cards: 4, decks: 3, bank: '145', verdict: 'Confortable', offer: locked, deal: false },
])('$players players with $cards cards from $decks packs: $verdict', (table) => {
  found.setup = { ...state.setup, players: table.players, decks: table.decks };
  found.rules.cardsPerPlayer = table.cards;
  const shown = element(html`<div>${navigationCapacity()}</div>`);
  expect(shown.querySelector('b')!.textContent).toBe(table.bank);
  expect(shown.querySelector('.pill')!.textContent).toBe(table.verdict);
  expect(shown.querySelector('.bank-action span')?.textContent).toBe(table.offer);
  // Only the fourth row runs out of cards: 81 are needed, and two packs hold 108.
  expect(shown.textContent.includes('Il faut au moins 2 paquet(s).')).toBe(table.bank === '0');
  expect(canDeal()).toBe(table.deal);
});
