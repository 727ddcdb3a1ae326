import { cardColor, SUITS, suitColor } from './cards';
import { RuleError } from './rule-error';
import { activePlayers } from './turns';
import type { Card, GameState, GameView, Player } from './types';

/** Doubles belong to rounds dealt to two, not to every duel that a bigger round ends in. */
export function canDoubleAtTwo(game: GameState | GameView): boolean {
  const participants = game.players.filter(({ id }) => !game.eliminatedIds.includes(id));
  return game.rules.doubleAtTwo !== false && participants.length === 2;
}

export function canAccompanyAce(ace: Card, card: Card): boolean {
  if (ace.rank !== 'A' || card.rank === 'A') return false;
  return card.suit ? card.suit === ace.suit : cardColor(card) === cardColor(ace);
}

/** Whether the player may now play this card, alone or as the first of several. */
export function isLegalFirst(game: GameState, playerId: string, card: Card): boolean {
  const { rules, attack, aceAttack, requiredSuit } = game;
  const { rank } = card;
  if (game.phase !== 'playing' || game.currentPlayerId !== playerId) return false;
  if (game.drawnCardId && game.drawnCardId !== card.id) return false;
  if (attack) {
    if (rank === 'J') return rules.jackBlocksJoker;
    if (rank === 'K') return rules.kingTransfers;
    if (rank === 'Q') return rules.queenTargets;
    return rank === '7' || rank === 'JOKER';
  }
  if (aceAttack?.targetId === playerId && activePlayers(game).length > 2) return rank === 'A';
  if (rank === 'J' || game.freePlay || (rank === '2' && rules.twoWild)) return true;

  const top = game.discard[game.discard.length - 1];
  const suit = requiredSuit ?? top.suit;
  if (rank === 'JOKER') return cardColor(card) === (suit ? suitColor(suit) : cardColor(top));
  if (top.rank === 'JOKER') return cardColor(card) === cardColor(top);
  return rank === top.rank || card.suit === suit;
}

export function legalCards(game: GameState, playerId: string): Card[] {
  const player = game.players.find(({ id }) => id === playerId);
  return player ? player.hand.filter((card) => isLegalFirst(game, playerId, card)) : [];
}

function refuseIf(condition: boolean, message: string): void {
  if (condition) throw new RuleError(message);
}

/** Refuses cards that may not be played together in this order. */
export function validateSequence(game: GameState, player: Player, cards: readonly Card[]): void {
  refuseIf(cards.length === 0, 'Sélectionnez une carte.');
  const [first] = cards;
  if (!isLegalFirst(game, player.id, first)) {
    refuseIf(game.attack !== null, 'Répondez à l’attaque avec une carte de défense autorisée.');
    refuseIf(game.aceAttack !== null, 'Répondez avec un As ou passez votre tour.');
    throw new RuleError('Cette carte ne peut pas être posée.');
  }
  if (cards.length === 1) return;
  refuseIf(game.drawnCardId !== null, 'Seule la carte qui vient d’être piochée peut être jouée.');
  refuseIf(
    first.rank === '2' && game.rules.twoWild,
    'Le 2 passe-partout se pose seul et glisse sous la pile.',
  );
  refuseIf(
    game.attack !== null && ['J', 'Q', 'K'].includes(first.rank),
    'Posez une seule carte de défense pour transmettre ou bloquer.',
  );
  refuseIf(
    activePlayers(game).length > 2,
    'À plus de deux joueurs, posez une seule carte par tour, sans enchaînement.',
  );
  if (cards.slice(0, -1).every(({ rank }) => rank === 'A')) validateAceChain(game, cards);
  else validateDouble(game, cards);
}

function validateAceChain(game: GameState, cards: readonly Card[]): void {
  const aces = cards.filter(({ rank }) => rank === 'A');
  const suits = new Set(aces.map(({ suit }) => suit));
  refuseIf(aces.length > 1 && !game.rules.aceChainsAtTwo, 'Les chaînes de plusieurs As sont désactivées.');
  refuseIf(
    aces.length > SUITS.length || suits.size < aces.length,
    'Une chaîne contient au maximum un As de chaque famille (quatre As).',
  );
  refuseIf(
    aces.length < cards.length && !canAccompanyAce(aces[aces.length - 1], cards[cards.length - 1]),
    'Accompagnez le dernier As avec sa famille ou le joker de sa couleur.',
  );
}

function validateDouble(game: GameState, cards: readonly Card[]): void {
  const [{ rank }] = cards;
  refuseIf(game.rules.doubleAtTwo === false, 'La double pose est désactivée pour ce duel.');
  refuseIf(!canDoubleAtTwo(game), 'La double pose est réservée aux manches à deux participants.');
  refuseIf(cards.length > 2, 'À deux, posez au maximum deux cartes ordinaires.');
  refuseIf(cards[1].rank !== rank, 'En duel, doublez uniquement deux cartes de même valeur.');
  refuseIf(rank === 'JOKER', 'Posez les jokers un par un.');
  refuseIf(rank === 'J', 'Les Valets ne se doublent pas. Posez un seul Valet.');
}
