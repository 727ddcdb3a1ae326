/*
 * Puts the rules of a room into words: one line with the numbers that differ most visibly, and
 * behind a disclosure a list of yes or no for each switch, followed by terms that are the same in
 * every room. It works from its arguments alone, and the directory passes the room's id as the
 * key.
 */
import type { GameRules } from '../../../shared/game';
import { html, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';

/**
 * The order here is the order on the page. The type ties each key to `GameRules`, so a misspelt
 * one doesn't compile.
 */
const SWITCHES: readonly [rule: keyof GameRules, name: string][] = [
  ['twoWild', '2 passe-partout'],
  ['jackBlocksJoker', 'Valet contre les attaques'],
  ['kingTransfers', 'Roi transmet la pénalité'],
  ['queenTargets', 'Reine choisit sa cible'],
  ['mixedPenalties', 'Cumul des pénalités'],
  ['playDrawnCard', 'Pose après pioche'],
  ['finishSpecial', 'Sortie avec carte spéciale'],
  ['restrictedOpening', 'Ouverture sans carte spéciale'],
  ['doubleAtTwo', 'Double pose (manche commencée à deux)'],
  ['aceChainsAtTwo', 'Chaînes d’As (deux mains actives)'],
];
/**
 * Fixed words, not read from the rules: whoever changes these terms in the game has to change them
 * here too.
 */
const ALWAYS = [
  ['As à trois mains actives ou plus', '1 par tour'],
  ['Chaîne à deux mains actives', '1 As par famille, 4 maximum'],
  ['Réponse Double Zobra', '20 secondes'],
];

/** A room's rules in a line, and all of them for whoever wants to know. `key` tells one list from another. */
export function discoveryRules(rules: GameRules, deckCount: number, key = 'room'): Markup {
  // The 45 seconds stand in when the rules name no time; a 0 would be shown as 0.
  const { cardsPerPlayer, sevenPenalty, jokerPenalty, turnSeconds = 45 } = rules;
  const decks = `${deckCount} paquet${deckCount > 1 ? 's' : ''}`;
  // A switch that is missing from the rules reads "Non", just like one that is off.
  const terms = [...SWITCHES.map(([rule, name]) => [name, rules[rule] ? 'Oui' : 'Non']), ...ALWAYS];
  return html`<p class="muted">${cardsPerPlayer} cartes par joueur · ${decks} · 7 : +${sevenPenalty} · joker : +${jokerPenalty} · ${turnSeconds} s par tour</p>${disclosure(
    `rules-${key}`,
    'Voir toutes les règles',
    undefined,
    html`<dl class="rule-list">${terms.map(([name, answer]) => html`<div><dt>${name}</dt><dd>${answer}</dd></div>`)}</dl>`,
  )}`;
}
