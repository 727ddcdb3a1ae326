import { saveOfflineState, setPimloSpeech } from './page';
import { playSynthSound } from './sound';
import {
  appState,
  type Card,
  type CardColor,
  isDuelMode,
  logPublicEvent,
  type Match,
  type Player,
  RANKS,
  type Rank,
  type Rules,
  SUITS,
  type Suit,
} from './state';

let uniqueCardCounter = 1;

export function createCardObject(rank: Rank, suit: Suit): Card {
  return {
    id: `c_${uniqueCardCounter++}`,
    isJoker: false,
    jokerColor: null,
    rank,
    suit: suit.id,
    suitSymbol: suit.symbol,
    suitName: suit.name,
    color: suit.color,
  };
}

function createJoker(color: CardColor): Card {
  return {
    id: `c_${uniqueCardCounter++}`,
    isJoker: true,
    jokerColor: color,
    rank: 'JOKER',
    suit: color === 'red' ? 'hearts' : 'spades',
    suitSymbol: '🃏',
    suitName: color === 'red' ? 'Joker Rouge' : 'Joker Noir',
    color,
  };
}

/** Cards by their signs, as in `7♥ J♣ JOKER♠`; a joker is named by the suit that it carries. */
export const cardsNamed = (text: string): Card[] =>
  text.split(' ').map((name) => {
    const suit = SUITS.find(({ symbol }) => name.endsWith(symbol))!;
    const rank = name.slice(0, -1) as Rank | 'JOKER';
    return rank === 'JOKER' ? createJoker(suit.color) : createCardObject(rank, suit);
  });

function shuffle(cards: Card[]): Card[] {
  for (let last = cards.length - 1; last > 0; last--) {
    const other = Math.floor(Math.random() * (last + 1));
    [cards[last], cards[other]] = [cards[other]!, cards[last]!];
  }
  return cards;
}

export function buildDecks(deckCount: number): Card[] {
  const packs = Array.from({ length: deckCount }, () => [
    ...SUITS.flatMap((suit) => RANKS.map((rank) => createCardObject(rank, suit))),
    createJoker('red'),
    createJoker('black'),
  ]);
  return shuffle(packs.flat());
}

const FRENCH_RANKS: Partial<Record<Card['rank'], string>> = { J: 'V', Q: 'D', K: 'R' };

export const frenchRank = ({ rank }: Card): string => FRENCH_RANKS[rank] ?? rank;

export function formatCardShort(card: Card | null): string {
  if (!card) return '—';
  if (card.isJoker) return `🃏 ${card.suitName}`;
  return `${frenchRank(card)}${card.suitSymbol} (${card.suitName})`;
}

function answersPenalty({ rank }: Card, match: Match, rules: Rules): boolean {
  if (rank === '7' || rank === 'JOKER') return rules.mixedPenalties || match.penaltySourceType === rank;
  if (rank === 'J') return rules.jackDefense && match.penaltyHasJoker;
  return (rank === 'K' && rules.kingDefense) || (rank === 'Q' && rules.queenDefense);
}

export const suitOf = (id: Card['suit']) => SUITS.find((suit) => suit.id === id)!;

export function isSingleCardPlayableOnReference(card: Card, match: Match, rules: Rules): boolean {
  const { referenceCard: reference, demandedSuit, jokerColorConstraint } = match;
  if (!reference) return true;
  if (match.activeAceBlocks > 0) return card.rank === 'A';
  if (match.activePenalty > 0) return answersPenalty(card, match, rules);
  if ((rules.twoWild && card.rank === '2') || match.freePlay) return true;
  if (card.isJoker) {
    const wanted = demandedSuit ? suitOf(demandedSuit).color : (jokerColorConstraint ?? reference.color);
    return card.color === wanted;
  }
  if (demandedSuit) return card.suit === demandedSuit || card.rank === 'J';
  if (jokerColorConstraint) return card.color === jokerColorConstraint;
  return card.suit === reference.suit || card.rank === reference.rank;
}

export type Validation = { valid: true } | { valid: false; reason: string };

const SPECIAL_RANKS = new Set<Card['rank']>(['JOKER', '7', 'J', 'K', 'Q', 'A', '2']);

function whyFirstCardFails(card: Card, match: Match): string {
  if (match.activeAceBlocks > 0) return 'Tu es ciblé par un blocage d’As : seul un As peut contrer !';
  if (match.activePenalty > 0)
    return `Pénalité de +${match.activePenalty} cartes en cours : réponds avec une défense autorisée (7, Joker, Valet contre Joker, Roi, Dame) ou pioche la pénalité.`;
  if (match.demandedSuit)
    return `Famille imposée par le Valet : tu dois jouer du ${suitOf(match.demandedSuit).name} (ou un Valet / Joker de bonne couleur).`;
  return `La première carte (${formatCardShort(card)}) ne correspond ni à la famille ni à la valeur de la référence (${formatCardShort(match.referenceCard)}).`;
}

/** Several cards in a duel: a pair, or aces closed by a card of the last one's suit. */
function whyDuelFails(cards: Card[], rules: Rules): string | null {
  if (cards[0]!.rank !== 'A') {
    if (cards.length > 2) return 'En duel, le doublage ordinaire est limité à 2 cartes de même valeur.';
    if (cards[0]!.rank !== cards[1]!.rank) return 'Les cartes doublées en duel doivent avoir la même valeur.';
    return null;
  }
  const end = cards.findIndex(({ rank }) => rank !== 'A');
  const aces = end < 0 ? cards : cards.slice(0, end);
  const [closing, ...more] = cards.slice(aces.length);
  const lastAce = aces.at(-1)!;
  if (new Set(aces.map(({ suit }) => suit)).size < aces.length)
    return 'Dans une chaîne d’As en duel, les As successifs doivent appartenir à des familles différentes.';
  if (aces.length > 1 && !rules.duelAceChain)
    return 'Les chaînes de plusieurs As en duel sont désactivées dans les règles.';
  if (!closing)
    return 'Une chaîne d’As en duel doit être fermée par une carte non-As de la famille du dernier As.';
  if (more.length > 0)
    return 'En duel, une seule carte d’accompagnement doit fermer l’As (ou la chaîne d’As).';
  if (closing.suit !== lastAce.suit)
    return `La carte d’accompagnement (${formatCardShort(closing)}) doit être de la même famille que le dernier As (${lastAce.suitName}).`;
  return null;
}

/** Several cards among more than two players: one rank, each suit once. */
function whyChainFails(cards: Card[], rules: Rules): string | null {
  const { rank } = cards[0]!;
  const suits = new Set<Card['suit']>();
  for (const card of cards) {
    if (card.rank !== rank)
      return 'À plus de deux joueurs, toutes les cartes enchaînées doivent avoir la même valeur.';
    if (suits.has(card.suit))
      return 'À plus de deux joueurs, chaque carte d’un enchaînement doit appartenir à une famille différente (max 1 carte par famille).';
    suits.add(card.suit);
  }
  if (rank === 'A' && cards.length > rules.maxAcesMultiplayer)
    return `La limite d’As par tour à plus de deux joueurs est réglée sur ${rules.maxAcesMultiplayer}.`;
  return null;
}

function whyRefused(cards: Card[], hand: Card[]): string | null {
  const { match, rules } = appState;
  const [first] = cards;
  if (!first) return 'Sélectionne au moins une carte à poser.';
  if (match.justDrewCardId && (cards.length > 1 || first.id !== match.justDrewCardId))
    return 'Après une pioche normale, seule la carte venant d’être piochée peut être jouée immédiatement.';
  if (!isSingleCardPlayableOnReference(first, match, rules)) return whyFirstCardFails(first, match);
  if (cards.length === 1) {
    return hand.length === 1 && !rules.finishOnSpecial && SPECIAL_RANKS.has(first.rank)
      ? 'L’option « Fin sur carte spéciale » est désactivée pour cette table.'
      : null;
  }
  if (cards.some(({ isJoker }) => isJoker)) return 'Les Jokers doivent obligatoirement se jouer un par un.';
  if (match.activePenalty > 0 && cards.some(({ rank }) => ['J', 'K', 'Q'].includes(rank)))
    return 'Les défenses avec un Valet, un Roi ou une Dame se jouent toujours une par une.';
  if (
    first.rank === '2' &&
    rules.twoWild &&
    !isSingleCardPlayableOnReference(first, match, { ...rules, twoWild: false })
  )
    return 'Le 2 passe-partout doit obligatoirement se poser seul.';
  return isDuelMode() ? whyDuelFails(cards, rules) : whyChainFails(cards, rules);
}

/** Whether these cards, laid in this order from this hand, are a legal play now. */
export function validateMoveSelection(selectedCards: Card[], playerHand: Card[]): Validation {
  const reason = whyRefused(selectedCards, playerHand);
  return reason === null ? { valid: true } : { valid: false, reason };
}

/** Shuffles the played cards back onto a bank that runs short; the reference stays on the table. */
export function ensureBankCardsAvailable(neededCount: number): void {
  const { bank, discardPile, referenceCard } = appState.match;
  if (bank.length >= neededCount || discardPile.length === 0) return;
  const recycled = shuffle(discardPile.splice(0));
  bank.push(...recycled);
  logPublicEvent(
    `🔄 Pimlo a reconstitué la banque avec ${recycled.length} carte(s) jouée(s) en conservant la référence ${formatCardShort(referenceCard)}.`,
  );
  setPimloSpeech(
    'Recyclage de la banque ! La dernière carte reste sur la table et je mélange les autres cartes jouées.',
  );
}

/** Gives the cards drawn: fewer than asked for when the reserve runs out. */
export function drawCardsForPlayer(player: Player, count: number, reasonLabel: string): Card[] {
  ensureBankCardsAvailable(count);
  const { bank } = appState.match;
  const drawn = bank.splice(Math.max(0, bank.length - count)).reverse();
  player.hand.push(...drawn);
  playSynthSound('draw');
  logPublicEvent(
    drawn.length < count
      ? `⚠️ Réserve épuisée : ${player.name} a pioché ${drawn.length} carte(s) (${reasonLabel}).`
      : `📥 ${player.name} pioche ${drawn.length} carte(s) (${reasonLabel}).`,
  );
  saveOfflineState();
  return drawn;
}
