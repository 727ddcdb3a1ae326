/*
 * Chooses a robot's move by trying plays out. Legal cards are extended to sequences, given a suit
 * or target where needed, and kept if applyAction accepts them; playsTowardsEnd may then narrow
 * the list, and scorePlay ranks what is left. The easy level skips the ranking and takes the first
 * choice. The trials share one game, so applyAction must leave the game it is given unchanged.
 */
import { applyAction } from './actions';
import { SUITS } from './cards';
import { canAccompanyAce, canDoubleAtTwo, legalCards } from './legality';
import { playsTowardsEnd } from './overlong';
import { scorePlay } from './robot-score';
import { RuleError } from './rule-error';
import { activePlayers } from './turns';
import type { Card, Difficulty, GameAction, GameState, Player, Suit } from './types';

type PlayAction = Extract<GameAction, { type: 'play' }>;

/** How many accepted plays a robot compares before it decides. */
const CANDIDATES: Record<Difficulty, number> = { easy: 32, normal: 96, hard: 256 };
const FIRST_CARDS = 32;

/** The move of the robot on turn. */
export function chooseBotAction(
  game: GameState,
  playerId: string,
  difficulty: Difficulty = 'normal',
): GameAction {
  const player = game.players.find(({ id }) => id === playerId)!;
  // An unknown level gets the limit of the easy one.
  const limit = CANDIDATES[difficulty] ?? CANDIDATES.easy;
  const candidates: PlayAction[] = [];
  for (const first of legalCards(game, playerId).slice(0, FIRST_CARDS)) {
    for (const cards of sequencesFrom(game, player, first, difficulty)) {
      // Leaves the inner loop only; for further cards the sequences are still built, but none is
      // tried.
      if (candidates.length >= limit) break;
      const action = playOf(game, player, cards);
      if (isAccepted(game, playerId, action)) candidates.push(action);
    }
  }

  const choices = playsTowardsEnd(game, player, candidates);
  const [first] = choices;
  // With a card already drawn the robot passes. Otherwise an ace block alone means a pass, but a
  // block together with a penalty means a draw.
  if (!first) return { type: game.drawnCardId || (game.aceAttack && !game.attack) ? 'pass' : 'draw' };
  if (difficulty === 'easy') return first;
  const scores = choices.map((action) => scorePlay(game, player, action, difficulty === 'hard'));
  // indexOf finds the first of equal best scores, so the order of the candidates settles ties.
  return choices[scores.indexOf(Math.max(...scores))] ?? first;
}

function isAccepted(game: GameState, playerId: string, action: GameAction): boolean {
  try {
    applyAction(game, playerId, action);
    return true;
  } catch (error) {
    // Only a refusal marks the play as illegal; any other error is passed on rather than hidden as
    // one.
    if (error instanceof RuleError) return false;
    throw error;
  }
}

/** The plays worth trying that begin with this card, in the order in which ties are settled. */
function sequencesFrom(game: GameState, player: Player, first: Card, difficulty: Difficulty): Card[][] {
  const duel = activePlayers(game).length === 2;
  const free = !game.attack && !game.drawnCardId;
  const { hand } = player;
  if (duel && free && first.rank === 'A') {
    const chains = closings(hand, [first]);
    if (difficulty === 'hard' && game.rules.aceChainsAtTwo) chains.push(...longerChains(hand, first));
    return chains;
  }
  const plays = [[first]];
  const isWildTwo = game.rules.twoWild && first.rank === '2';
  const single = isWildTwo || ['A', 'J', 'JOKER'].includes(first.rank);
  if (difficulty !== 'easy' && duel && free && !single && canDoubleAtTwo(game)) {
    for (const card of hand) {
      if (card !== first && card.rank === first.rank) plays.push([first, card]);
    }
  }
  return plays;
}

/** The chain with each card that may close it, or bare when none can. */
function closings(hand: Card[], chain: Card[]): Card[][] {
  const companions = hand.filter((card) => canAccompanyAce(chain.at(-1)!, card));
  return companions.length ? companions.map((card) => [...chain, card]) : [chain];
}

function longerChains(hand: Card[], first: Card): Card[][] {
  const sequences: Card[][] = [];
  let chain = [first];
  while (chain.length < SUITS.length) {
    // Takes one ace for each suit, in the order of the hand, so a second ace of the same suit is
    // passed over.
    const ace = hand.find(({ rank, suit }) => rank === 'A' && !chain.some((card) => card.suit === suit));
    if (!ace) break;
    chain = [...chain, ace];
    sequences.push(...closings(hand, chain));
  }
  return sequences;
}

function playOf(game: GameState, player: Player, cards: Card[]): PlayAction {
  const action: PlayAction = { type: 'play', cardIds: cards.map(({ id }) => id) };
  if (cards.at(-1)?.rank === 'J') {
    action.suit = commonestSuit(player.hand.filter((card) => !cards.includes(card)));
  }
  if (game.attack && cards[0]?.rank === 'Q') {
    const opponents = activePlayers(game).filter(({ id }) => id !== player.id);
    // The penalty goes back to its source if that player is still active, otherwise to the first
    // other active player.
    const source = opponents.find(({ id }) => id === game.attack!.sourceId);
    action.targetId = (source ?? opponents[0])?.id;
  }
  return action;
}

function commonestSuit(cards: Card[]): Suit {
  const counts = SUITS.map((suit) => cards.filter((card) => card.suit === suit).length);
  // On a tie the earlier suit wins; with no cards left all counts are 0, which gives the first
  // suit.
  return SUITS[counts.indexOf(Math.max(...counts))]!;
}
