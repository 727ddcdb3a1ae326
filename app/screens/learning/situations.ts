/*
 * Holds the practice exercises, deals the game for each one and judges the attempts. An exercise
 * names its cards by id; practiceGame takes them out of a fresh pack and shares out what is left.
 * evaluatePractice plays the attempt on such a game, so the shared rules decide whether it is
 * legal, then compares it with the listed answer. No game is kept between calls: each deal starts
 * from the exercise data, which must therefore stay unchanged.
 */
import {
  type Attack,
  applyAction,
  createGame,
  type GameState,
  makeDeck,
  type Suit,
} from '../../../shared/game';

export interface PracticeSituation {
  id: string;
  title: string;
  goal: string;
  /** Ids of one pack's cards, as in a game. */
  top: string;
  /**
   * Must not repeat a card or contain top, since each id is taken out of the same pack. The order
   * is kept in the dealt hand.
   */
  hand: readonly string[];
  attack?: Attack;
  /** Two seats instead of three. */
  duel?: boolean;
  /** The card of the hand that was just drawn. */
  drawn?: string;
  /** Who must receive the penalty. */
  target?: string;
  /** What a jack asks for, so that the player isn't asked. */
  suit?: Suit;
  /** The cards of the expected move, in their order. */
  answer: readonly string[];
  /**
   * Shown on success alone; a legal move that misses the goal gets a general sentence instead.
   */
  explanation: string;
}

export interface Evaluation {
  success: boolean;
  explanation: string;
}

/**
 * The seat that evaluatePractice plays for. practiceGame puts it first, and the page reads its
 * hand from players[0].
 */
const YOU = 'you';
export const OPPONENTS = [
  { id: 'coach', name: 'Pimlo', bot: true },
  { id: 'ines', name: 'Zivi', bot: true },
] as const;

/**
 * hasJoker follows from the last rank: attackOf(2, '7') gives false and attackOf(6, 'JOKER') gives
 * true. The source is the first opponent, who has a seat in duels too.
 */
const attackOf = (amount: number, lastRank: Attack['lastRank']): Attack => ({
  amount,
  hasJoker: lastRank === 'JOKER',
  lastRank,
  sourceId: 'coach',
});

/**
 * The order is that of the menu and of the next button, and the first entry is also the fallback
 * for an unknown id.
 */
export const PRACTICES: readonly PracticeSituation[] = [
  {
    id: 'seven',
    title: 'Répondre à une attaque',
    goal: 'Un 7 vient d’être posé contre vous. Répondez avec le vôtre : le joueur suivant sera face à quatre cartes.',
    top: '0-hearts-7',
    hand: ['0-clubs-7', '0-spades-9'],
    attack: attackOf(2, '7'),
    answer: ['0-clubs-7'],
    explanation:
      'Votre 7 ajoute deux cartes aux deux déjà dues : le joueur suivant est face à quatre cartes.',
  },
  {
    id: 'king',
    title: 'Transmettre avec le Roi',
    goal: 'Six cartes de pénalité vous attendent. Passez-les telles quelles au joueur suivant.',
    top: '0-joker-0',
    hand: ['0-hearts-K', '0-clubs-9'],
    attack: attackOf(6, 'JOKER'),
    answer: ['0-hearts-K'],
    explanation: 'Le Roi passe les six mêmes cartes au joueur suivant et n’en ajoute aucune.',
  },
  {
    id: 'queen',
    title: 'Choisir avec la Dame',
    goal: 'Avec votre Dame, envoyez la pénalité de quatre cartes à Zivi.',
    top: '0-joker-0',
    hand: ['0-spades-Q', '0-clubs-9'],
    attack: attackOf(4, 'JOKER'),
    target: 'ines',
    answer: ['0-spades-Q'],
    explanation:
      'Zivi reçoit les quatre cartes. Après sa réponse, le jeu repart du joueur suivant, sans revenir sur le joueur sauté.',
  },
  {
    id: 'duel',
    title: 'Fermer une chaîne d’As',
    goal: 'Vous n’êtes plus que deux. Sélectionnez l’As de cœur, l’As de pique, puis le 6 de pique.',
    top: '0-hearts-9',
    hand: ['0-hearts-A', '0-spades-A', '0-spades-6', '0-clubs-4'],
    duel: true,
    answer: ['0-hearts-A', '0-spades-A', '0-spades-6'],
    explanation:
      'Un As par famille au plus, quatre en tout, même avec plusieurs paquets. Le 6 de pique ferme la chaîne dans la famille du dernier As. En duel, personne n’est bloqué.',
  },
  {
    id: 'jack-seven',
    title: 'Un Valet contre un 7',
    goal: 'Annulez le 7 de cœur avec le Valet de trèfle. L’exercice demande ensuite du pique pour vous.',
    top: '0-hearts-7',
    hand: ['0-clubs-J', '0-spades-9'],
    attack: attackOf(2, '7'),
    suit: 'spades',
    answer: ['0-clubs-J'],
    explanation:
      'Un Valet annule aussi un 7, quelles que soient sa famille et sa couleur. La famille demandée vaut pour la carte suivante.',
  },
  {
    id: 'paid-joker',
    title: 'Après le paiement du joker',
    goal: 'Le joueur précédent a déjà payé le joker noir. Lancez une nouvelle attaque avec votre 7 noir.',
    top: '0-joker-0',
    hand: ['0-spades-7', '0-hearts-7', '0-clubs-9'],
    answer: ['0-spades-7'],
    explanation:
      'La pénalité du joker est payée : elle ne compte plus. Le 7 de pique convient au joker noir et lance une nouvelle attaque de deux cartes. Hors attaque, le 7 rouge ne convient pas.',
  },
  {
    id: 'double-jack',
    title: 'Un Valet à la fois',
    goal: 'Les Valets ne se doublent pas. Posez seulement le Valet de cœur : l’exercice demande du cœur pour vous.',
    top: '0-hearts-9',
    hand: ['0-hearts-J', '0-spades-J', '0-clubs-4'],
    duel: true,
    suit: 'hearts',
    answer: ['0-hearts-J'],
    explanation:
      'Un seul Valet à la fois, même en duel. Il choisit une famille tant qu’il vous reste des cartes. Poser un As avec le Valet de sa famille est une règle à part.',
  },
  {
    id: 'ace-two',
    title: 'Le 2 visible après l’As',
    goal: 'Posez le 2 de cœur avec l’As de cœur. Le 2 passe-partout est activé.',
    top: '0-hearts-9',
    hand: ['0-hearts-A', '0-hearts-2', '0-clubs-4'],
    duel: true,
    answer: ['0-hearts-A', '0-hearts-2'],
    explanation:
      'Ce 2 accompagne l’As de sa famille. Il reste visible comme un 2 ordinaire et ne se glisse pas sous la pile.',
  },
  {
    id: 'drawn-ace',
    title: 'L’As reçu à la pioche',
    goal: 'Vous venez de piocher l’As de cœur. Posez-le seul, même si le 6 de cœur est dans votre main.',
    top: '0-hearts-9',
    hand: ['0-hearts-A', '0-hearts-6', '0-clubs-4'],
    duel: true,
    drawn: '0-hearts-A',
    answer: ['0-hearts-A'],
    explanation:
      'Seul l’As pioché peut être joué maintenant : le 6 déjà en main ne peut pas l’accompagner. Vous piochez ensuite une autre carte, que vous gardez, et votre tour se termine.',
  },
];

/**
 * An unknown id gives the first exercise, so callers don't have to handle a missing one.
 */
export const situationOf = (id: string): PracticeSituation =>
  PRACTICES.find((situation) => situation.id === id) ?? PRACTICES[0]!;

/** A game of its own for each attempt, whatever rules the player has chosen. */
export function practiceGame(id: string): GameState {
  const situation = situationOf(id);
  // createGame supplies a complete state, whose cards are replaced below. Nothing here assigns the
  // turn, so that stays as createGame leaves it for this seed and these seats. A duel keeps the
  // first opponent alone.
  const game = createGame({
    players: [{ id: YOU, name: 'Vous' }, ...OPPONENTS.slice(0, situation.duel ? 1 : 2)],
    rules: { twoWild: situation.id === 'ace-two' },
    seed: 112,
  });
  const pack = makeDeck();
  // Removes the card from the pack while handing it over, so it can't turn up again in another
  // hand or in the draw pile. The id must still be there: for a missing one findIndex gives -1,
  // and splice would take the last card.
  const take = (cardId: string) =>
    pack.splice(
      pack.findIndex((card) => card.id === cardId),
      1,
    )[0]!;
  // The named cards are taken before the opponents draw. Otherwise the three cards cut from the
  // front of the pack could include one that the exercise needs. What remains afterwards is the
  // draw pile.
  game.discard = [take(situation.top)];
  const [you, ...robots] = game.players;
  you!.hand = situation.hand.map(take);
  for (const robot of robots) robot.hand = pack.splice(0, 3);
  game.drawPile = pack;
  // A copy, because the entry in PRACTICES serves every attempt: a change to the game's attack
  // must not reach it.
  game.attack = situation.attack ? { ...situation.attack } : null;
  game.drawnCardId = situation.drawn ?? null;
  game.events = [];
  return game;
}

/** The rules judge the move first, and refuse with a sentence; a legal one may still miss the goal. */
export function evaluatePractice(id: string, cardIds: readonly string[], targetId?: string): Evaluation {
  const { answer, target, suit, explanation } = situationOf(id);
  // Called for its refusal alone: an illegal move throws, which ends the function before the
  // comparison, and the resulting state isn't used. The suit comes from the exercise, not from the
  // player.
  applyAction(practiceGame(id), YOU, { type: 'play', cardIds: [...cardIds], targetId, suit });
  // Same cards in the same order. In the duel exercise the ace of hearts alone fails on length, 1
  // against 3.
  const isMove = cardIds.length === answer.length && answer.every((card, place) => card === cardIds[place]);
  // Exercises without a target ignore the given one. For the queen, 'ines' succeeds, while 'coach'
  // is a legal move that misses the goal.
  const success = isMove && (!target || target === targetId);
  return {
    success,
    explanation: success ? explanation : 'Ce coup est autorisé, mais essayez de réaliser l’objectif indiqué.',
  };
}
