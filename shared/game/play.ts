/*
 * Carries out one play by changing the given game in place. The chosen ids become cards, the cards
 * are checked as a sequence, and what they mean is worked out once in a Move that the later steps
 * read. The checks here throw a RuleError before hand, pile or penalty change. Then the cards
 * move, the log entry is written, the penalty, the suit or an extra draw follows, and the turn
 * moves on last. The effect in the log entry is kept at hand, because its target may be known only
 * then.
 */
import { cardLabel, SUIT_NAME, SUITS } from './cards';
import { takeCards } from './drawing';
import { addEvent } from './events';
import { finishIfEmpty } from './finish';
import { canAccompanyAce, isForbiddenEnd, validateSequence } from './legality';
import { RuleError } from './rule-error';
import { activePlayers, goNext } from './turns';
import type { Attack, Card, GameAction, GameEffect, GameEventCue, GameState, Player } from './types';

type PlayAction = Extract<GameAction, { type: 'play' }>;

/** What a play means in its position, settled before any card moves. */
interface Move {
  cards: Card[];
  last: Card;
  duel: boolean;
  /** a duel ace without a companion: it costs a card and never ends a hand */
  unclosed: boolean;
  /**
   * The play uses up the whole hand. It stays false for a bare duel ace, because a draw for that
   * ace is still to come.
   */
  finishing: boolean;
  /** a jack, king or queen that answers a penalty */
  defence: 'J' | 'K' | 'Q' | null;
  /** the wild 2 slides under the top card */
  slips: boolean;
  /** turns of block that the aces of this play pass on */
  aceCount: number;
  /** the penalty after the 7s and jokers of this play, null when it holds none */
  raised: Attack | null;
}

const DEFENCES = {
  J: { cue: 'defense', effect: 'cancel' },
  K: { cue: 'transfer', effect: 'transfer' },
  Q: { cue: 'redirect', effect: 'redirect' },
} as const;

export function playCards(game: GameState, player: Player, action: PlayAction): void {
  const cards = chosenCards(player, action.cardIds);
  validateSequence(game, player, cards);
  // Has to come before the hand is filtered: whether the play finishes is read by comparing its
  // length with the full hand.
  const move = readMove(game, player, cards);
  validateMove(game, player, move, action);

  const handBefore = player.hand.length;
  player.hand = player.hand.filter((card) => !cards.includes(card));
  layDown(game, move);
  // Comes before settlePenalty, since the effect takes its previous amount from game.attack, which
  // the next step may replace or clear.
  const effect = announcePlay(game, player, move, action);
  settlePenalty(game, player, move, action.targetId);
  // A jack that does not finish has a known suit by now, because validateMove insists on one. A
  // finishing jack may come without, and commandSuit then never reads it.
  if (move.last.rank === 'J') commandSuit(game, player, move, action.suit!);
  if (move.unclosed) drawForAce(game, player);
  // A hand that goes from 5 cards to 1, or from 2 to none, is announced; playing one's only card
  // is not.
  if (handBefore > 1 && player.hand.length <= 1) {
    addEvent(game, `Tinka ! ${player.name} a posé son avant-dernière carte.`, 'tinka', player.id);
  }
  finishIfEmpty(game, player);
  if (game.phase !== 'playing') return;

  goNext(game, player.id, move.defence === 'Q' ? action.targetId : undefined);
  // This is the object that announcePlay put on the event, so the target appears there as well. A
  // cancel keeps the target that the action gave it, if any.
  if (effect && effect.kind !== 'cancel') effect.targetId = game.currentPlayerId;
  // The players are counted again, now that a hand may have been emptied: with only two left, no
  // block is set.
  if (move.aceCount > 0 && activePlayers(game).length > 2) {
    game.aceAttack = { count: move.aceCount, targetId: game.currentPlayerId, sourceId: player.id };
  }
}

function chosenCards(player: Player, cardIds: unknown): Card[] {
  if (!Array.isArray(cardIds) || cardIds.length > 12) throw new RuleError('Sélection de cartes invalide.');
  // Without this, one held card named twice would be found twice below and count as two.
  if (new Set(cardIds).size < cardIds.length) {
    throw new RuleError('Une carte ne peut pas être posée deux fois.');
  }
  // The cards keep the order of the ids, which decides the first and the last card of the move.
  return cardIds.map((cardId) => {
    const card = player.hand.find(({ id }) => id === cardId);
    if (!card) throw new RuleError('Cette carte ne vous appartient pas.');
    return card;
  });
}

function readMove(game: GameState, player: Player, cards: Card[]): Move {
  const { rank } = cards[0]!;
  const last = cards.at(-1)!;
  const duel = activePlayers(game).length === 2;
  const unclosed = duel && last.rank === 'A';
  const aces = cards.filter((card) => card.rank === 'A').length;
  // Only a block aimed at this player is added: with 2 inherited, one ace passes on 3. A play
  // without aces has a count of 0, whatever was inherited.
  const inherited = game.aceAttack?.targetId === player.id ? game.aceAttack.count : 0;
  return {
    cards,
    last,
    duel,
    unclosed,
    finishing: cards.length === player.hand.length && !unclosed,
    defence: game.attack && (rank === 'J' || rank === 'K' || rank === 'Q') ? rank : null,
    slips: game.rules.twoWild && cards.length === 1 && rank === '2',
    aceCount: aces && aces + inherited,
    raised: raisedAttack(game, player.id, cards),
  };
}

/**
 * Builds a new penalty and leaves game.attack alone, so that the log can still report the old
 * amount. With 2 for a 7 and 4 for a joker, a pending 4 answered by a 7 becomes 6.
 */
function raisedAttack(game: GameState, sourceId: string, cards: Card[]): Attack | null {
  let raised: Attack | null = null;
  for (const { rank } of cards) {
    if (rank !== '7' && rank !== 'JOKER') continue;
    // The first such card adds to the pending penalty and later ones to what this play has built
    // so far, so the pending amount is counted once.
    const pending: Attack | null = raised ?? game.attack;
    const added = rank === '7' ? game.rules.sevenPenalty : game.rules.jokerPenalty;
    raised = {
      amount: (pending?.amount ?? 0) + added,
      hasJoker: rank === 'JOKER' || Boolean(pending?.hasJoker),
      lastRank: rank,
      sourceId,
    };
  }
  return raised;
}

function validateMove(game: GameState, player: Player, move: Move, action: PlayAction): void {
  const { cards, last } = move;
  if (isForbiddenEnd(game, player.hand.length, cards)) {
    throw new RuleError('Vous ne pouvez pas terminer avec cette carte spéciale.');
  }
  if (move.defence === 'Q') {
    const target = activePlayers(game).find(({ id }) => id === action.targetId);
    // A missing or unknown id finds nobody and is refused just like the player's own.
    if (!target || target === player) throw new RuleError('Choisissez un adversaire encore en jeu.');
  }
  if (last.rank === 'J' && !move.finishing && !SUITS.includes(action.suit!)) {
    throw new RuleError('Choisissez la famille demandée par le valet.');
  }
  // A drawn ace is played alone, whatever else the hand holds.
  if (move.unclosed && !game.drawnCardId) {
    // Only cards that stay in the hand count as companions held back.
    const rest = player.hand.filter((card) => !cards.includes(card));
    if (rest.some((card) => canAccompanyAce(last, card))) {
      throw new RuleError('Accompagnez l’As avec une carte de sa famille ou le joker de sa couleur.');
    }
  }
}

function layDown(game: GameState, move: Move): void {
  // Cleared only now, because validateMove still needs it to let a drawn ace go alone.
  game.drawnCardId = null;
  if (move.slips) {
    // Goes in just before the last card: 9, K becomes 9, 2, K. The top card stays, and with it the
    // required suit and free play.
    game.discard.splice(-1, 0, move.last);
    return;
  }
  game.discard.push(...move.cards);
  game.requiredSuit = null;
  game.freePlay = false;
}

/** Returns the effect written to the log: whom it meets is known only once the turn has moved. */
function announcePlay(
  game: GameState,
  player: Player,
  move: Move,
  action: PlayAction,
): GameEffect | undefined {
  const labels = move.cards.map(cardLabel).join(' → ');
  const text = `${player.name} pose ${labels}${move.slips ? ' sous la pile' : ''}.`;
  const event = addEvent(game, text, 'play', player.id, move.cards);
  if (move.slips) event.underPile = true;
  const cue = cueOf(move);
  if (cue) event.cue = cue;
  const effect = effectOf(game, move, action);
  if (effect) event.effect = effect;
  return effect;
}

function cueOf(move: Move): GameEventCue | undefined {
  if (move.defence) return DEFENCES[move.defence].cue;
  if (move.raised) return move.cards.some(({ rank }) => rank === 'JOKER') ? 'attack-joker' : 'attack-seven';
  return move.aceCount > 0 && !move.duel ? 'ace' : undefined;
}

/**
 * The amount is the penalty that goes on: with 6 pending, a jack gives 0 and a king or queen 6,
 * with 6 as the previous amount in each case.
 */
function effectOf(game: GameState, move: Move, action: PlayAction): GameEffect | undefined {
  const pending = game.attack?.amount ?? 0;
  if (move.defence) {
    const kind = DEFENCES[move.defence].effect;
    const effect: GameEffect = { kind, amount: kind === 'cancel' ? 0 : pending, previousAmount: pending };
    if (kind === 'cancel' && action.targetId) effect.targetId = action.targetId;
    return effect;
  }
  if (move.raised) {
    return {
      kind: game.attack ? 'counterattack' : 'attack',
      amount: move.raised.amount,
      previousAmount: pending,
      attackRank: move.raised.lastRank,
    };
  }
  return move.aceCount > 0 && !move.duel ? { kind: 'ace', amount: move.aceCount } : undefined;
}

/**
 * A king or queen leaves game.attack as it is, source included; only the player who faces it
 * changes, when the turn moves.
 */
function settlePenalty(game: GameState, player: Player, move: Move, targetId: string | undefined): void {
  if (move.raised) game.attack = move.raised;
  if (move.defence === 'J') {
    game.attack = null;
    const text = `${player.name} a contré la pénalité avec un valet.`;
    addEvent(game, text, 'system', player.id).cue = 'jack-defense';
  }
  if (move.defence === 'K') {
    const { amount } = game.attack!;
    addEvent(game, `${player.name} transmet la pénalité de ${amount} cartes au joueur suivant.`);
  }
  if (move.defence === 'Q') {
    const target = game.players.find(({ id }) => id === targetId)!;
    addEvent(game, `${player.name} dirige la pénalité vers ${target.name}.`);
  }
}

function commandSuit(
  game: GameState,
  player: Player,
  move: Move,
  suit: NonNullable<PlayAction['suit']>,
): void {
  // layDown has cleared both fields, so a jack leaves either free play or a required suit, never
  // both.
  if (move.finishing) {
    game.freePlay = true;
    addEvent(game, `${player.name} termine avec un valet : jeu libre.`, 'command', player.id);
    return;
  }
  game.requiredSuit = suit;
  const text = `${player.name} demande la famille ${SUIT_NAME[suit]}.`;
  addEvent(game, text, 'command', player.id).family = suit;
}

function drawForAce(game: GameState, player: Player): void {
  // Nothing may be left to draw; the event then carries an amount of 0 and the turn ends all the
  // same.
  const { length } = takeCards(game, player, 1);
  const outcome = length
    ? 'pioche une carte pour accompagner son As'
    : 'ne peut piocher aucune carte pour accompagner son As : la réserve est épuisée';
  addEvent(game, `${player.name} ${outcome}. Son tour se termine.`, 'draw', player.id).amount = length;
}
