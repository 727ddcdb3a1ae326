/*
 * Answers what may be played, without changing the game. isLegalFirst judges one card against the
 * table, and refusalTogether judges the cards that follow it; validateSequence runs them in that
 * order and throws the first refusal. isForbiddenEnd is a separate question, about the card a hand
 * would end on. Functions that also accept a GameView can be asked from a player's view of the
 * game.
 */
import { cardColor, SPECIAL, SUITS, suitColor, topCard } from './cards';
import { RuleError } from './rule-error';
import { activePlayers } from './turns';
import type { Card, GameState, GameView, Player } from './types';

/** Doubles belong to rounds dealt to two, not to every duel that a bigger round ends in. */
export function canDoubleAtTwo(game: GameState | GameView): boolean {
  // Players who have finished still count, so a round dealt to four has four participants even
  // when two are left playing. A missing doubleAtTwo counts as on.
  const participants = game.players.filter(({ id }) => !game.eliminatedIds.includes(id));
  return game.rules.doubleAtTwo !== false && participants.length === 2;
}

export function canAccompanyAce(ace: Card, card: Card): boolean {
  if (ace.rank !== 'A' || card.rank === 'A') return false;
  // The ace of spades takes another spade or the black joker.
  return card.suit ? card.suit === ace.suit : cardColor(card) === cardColor(ace);
}

/** Whether the player may now play this card, alone or as the first of several. */
export function isLegalFirst(game: GameState, playerId: string, card: Card): boolean {
  const { rules, attack, aceAttack, requiredSuit } = game;
  const { rank } = card;
  if (game.phase !== 'playing' || game.currentPlayerId !== playerId) return false;
  // After a draw that may be played, the rest of the hand is locked.
  if (game.drawnCardId && game.drawnCardId !== card.id) return false;
  // An attack is settled before anything else: a requested suit, free play or a wild 2 has no say
  // while it stands.
  if (attack) {
    if (rank === 'J') return rules.jackBlocksJoker;
    if (rank === 'K') return rules.kingTransfers;
    if (rank === 'Q') return rules.queenTargets;
    return rank === '7' || rank === 'JOKER';
  }
  // With two players left an ace attack does not narrow the choice, and the ordinary rules below
  // apply.
  if (aceAttack?.targetId === playerId && activePlayers(game).length > 2) return rank === 'A';
  if (rank === 'J' || game.freePlay || (rank === '2' && rules.twoWild)) return true;

  const top = topCard(game);
  // A requested suit replaces that of the top card. The result is null when a joker lies on top
  // and no suit was requested, so colours are compared instead.
  const suit = requiredSuit ?? top.suit;
  if (rank === 'JOKER') return cardColor(card) === (suit ? suitColor(suit) : cardColor(top));
  if (top.rank === 'JOKER') return cardColor(card) === cardColor(top);
  return rank === top.rank || card.suit === suit;
}

/** Whether these cards would end a hand of so many in a way that the rules of this game don't allow. */
export function isForbiddenEnd(game: GameState | GameView, held: number, cards: readonly Card[]): boolean {
  // Only the last card counts, and only if the play uses up the hand: holding two cards, a 9
  // followed by a 7 is a forbidden end, while a 7 followed by a 9 is not.
  const last = cards.at(-1);
  if (!last || game.rules.finishSpecial || cards.length < held || !SPECIAL.includes(last.rank)) return false;
  // In a duel an ace brings another card, and ends nothing.
  return last.rank !== 'A' || activePlayers<{ id: string }>(game).length !== 2;
}

export function legalCards(game: GameState, playerId: string): Card[] {
  // An unknown player gets an empty list, as does one who is not on turn.
  const player = game.players.find(({ id }) => id === playerId);
  return player ? player.hand.filter((card) => isLegalFirst(game, playerId, card)) : [];
}

/** Refuses cards that may not be played together in this order. */
export function validateSequence(game: GameState, player: Player, cards: readonly Card[]): void {
  const [first] = cards;
  if (!first) throw new RuleError('Sélectionnez une carte.');
  // Must come before refusalTogether, which takes the first card for granted. The messages test
  // the attack before the ace, in the same order as isLegalFirst.
  if (!isLegalFirst(game, player.id, first)) {
    if (game.attack) throw new RuleError('Répondez à l’attaque avec une carte de défense autorisée.');
    if (game.aceAttack) throw new RuleError('Répondez avec un As ou passez votre tour.');
    throw new RuleError('Cette carte ne peut pas être posée.');
  }
  const refusal = refusalTogether(game, cards);
  if (refusal) throw new RuleError(refusal);
}

/** Why cards may not be played together in this order, if the first of them may be played. */
export function refusalTogether(game: GameState | GameView, cards: readonly Card[]): string | null {
  // A single card or none has nothing to go together with, so it is not refused here.
  const [first, second] = cards;
  if (!first || !second) return null;
  if (game.drawnCardId) return 'Seule la carte qui vient d’être piochée peut être jouée.';
  if (first.rank === '2' && game.rules.twoWild)
    return 'Le 2 passe-partout se pose seul et glisse sous la pile.';
  if (game.attack && ['J', 'Q', 'K'].includes(first.rank))
    return 'Posez une seule carte de défense pour transmettre ou bloquer.';
  if (activePlayers<{ id: string }>(game).length > 2)
    return 'À plus de deux joueurs, posez une seule carte par tour, sans enchaînement.';
  // A play counts as a chain if all cards but the last are aces, so ace and 9 goes there, as do
  // two aces. Two 5s, or an ace followed by two 9s, are judged as a double.
  return cards.slice(0, -1).every(({ rank }) => rank === 'A')
    ? refusalOfChain(game, cards)
    : refusalOfDouble(game, first, second, cards.length);
}

/**
 * The caller ensures that only the last card can be something other than an ace. With the aces of
 * spades and hearts and then the 9 of hearts, the 9 is compared with the ace of hearts.
 */
function refusalOfChain({ rules }: GameState | GameView, cards: readonly Card[]): string | null {
  const aces = cards.filter(({ rank }) => rank === 'A');
  // Several packs hold several aces of one suit; fewer suits than aces means a repeat.
  const suits = new Set(aces.map(({ suit }) => suit));
  if (aces.length > 1 && !rules.aceChainsAtTwo) return 'Les chaînes de plusieurs As sont désactivées.';
  if (aces.length > SUITS.length || suits.size < aces.length)
    return 'Une chaîne contient au maximum un As de chaque famille (quatre As).';
  if (aces.length < cards.length && !canAccompanyAce(aces.at(-1)!, cards.at(-1)!))
    return 'Accompagnez le dernier As avec sa famille ou le joker de sa couleur.';
  return null;
}

function refusalOfDouble(
  game: GameState | GameView,
  { rank }: Card,
  second: Card,
  count: number,
): string | null {
  // canDoubleAtTwo would refuse this too; asking first gives the disabled rule its own message.
  if (game.rules.doubleAtTwo === false) return 'La double pose est désactivée pour ce duel.';
  if (!canDoubleAtTwo(game)) return 'La double pose est réservée aux manches à deux participants.';
  if (count > 2) return 'À deux, posez au maximum deux cartes ordinaires.';
  // With equal ranks ensured here, testing the first card's rank is enough to refuse a pair of
  // jokers or jacks.
  if (second.rank !== rank) return 'En duel, doublez uniquement deux cartes de même valeur.';
  if (rank === 'JOKER') return 'Posez les jokers un par un.';
  if (rank === 'J') return 'Les Valets ne se doublent pas. Posez un seul Valet.';
  return null;
}
