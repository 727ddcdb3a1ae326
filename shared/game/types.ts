export type Suit = 'hearts' | 'diamonds' | 'clubs' | 'spades';
export type CardColor = 'red' | 'black';
export type Rank = 'A' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '10' | 'J' | 'Q' | 'K' | 'JOKER';

export interface Card {
  /** "{pack}-{suit}-{rank}" or "{pack}-joker-0" (black) and "{pack}-joker-1" (red), packs counted from 0. */
  id: string;
  rank: Rank;
  /** null for a joker */
  suit: Suit | null;
}

export interface GameRules {
  cardsPerPlayer: number;
  sevenPenalty: number;
  jokerPenalty: number;
  mixedPenalties: boolean;
  playDrawnCard: boolean;
  finishSpecial: boolean;
  aceChainsAtTwo: boolean;
  maxAcesAboveTwo: number;
  restrictedOpening: boolean;
  jackBlocksJoker: boolean;
  kingTransfers: boolean;
  queenTargets: boolean;
  twoWild: boolean;
  doubleAtTwo: boolean;
  turnSeconds: number;
}

export type Difficulty = 'easy' | 'normal' | 'hard';
export type Phase = 'playing' | 'roundOver' | 'tournamentOver';

/** What a caller knows of a player before the game exists. */
export interface PlayerInput {
  id: string;
  name: string;
  avatar?: string;
  bot?: boolean;
}

export interface Player extends PlayerInput {
  /** A robot plays this seat, for good or for the moment. */
  bot: boolean;
  hand: Card[];
  skipTurns: number;
  withdrawn?: boolean;
}

export interface Attack {
  amount: number;
  hasJoker: boolean;
  lastRank: '7' | 'JOKER';
  /** whose card last raised the penalty */
  sourceId: string;
}

export interface AceAttack {
  /** turns of block */
  count: number;
  targetId: string;
  sourceId: string;
}

/** A duel player emptied the hand and the opponent may still answer with a last card. */
export interface DuelFinish {
  playerId: string;
  responderId: string;
}

export type GameEventKind =
  | 'system'
  | 'play'
  | 'draw'
  | 'penalty'
  | 'skip'
  | 'recycle'
  | 'command'
  | 'finish'
  | 'withdraw'
  | 'tinka'
  | 'zobra';

/**
 * What an event means to the program that shows it; its text is for people. Only the deal has none: the beginning of its
 * sentence tells it.
 */
export type GameEventCue =
  | 'draw-shortage'
  | 'duel-restart'
  | 'jack-defense'
  | 'defense'
  | 'transfer'
  | 'redirect'
  | 'attack-joker'
  | 'attack-seven'
  | 'ace';

export type GameEffectKind =
  'attack' | 'counterattack' | 'cancel' | 'transfer' | 'redirect' | 'ace' | 'paid' | 'double-zobra';

export interface GameEffect {
  kind: GameEffectKind;
  /** cards of the penalty, or turns of an ace block */
  amount: number;
  previousAmount?: number;
  attackRank?: '7' | 'JOKER';
  requestedAmount?: number;
  /** who now faces the effect */
  targetId?: string;
}

export interface GameEvent {
  /** rises by one over the whole game */
  id: number;
  text: string;
  kind: GameEventKind;
  /** absent for events of the table */
  playerId?: string;
  /** the played cards in order; on a play only */
  cards?: Card[];
  amount?: number;
  cue?: GameEventCue;
  effect?: GameEffect;
  /** the suit that a jack asks for */
  family?: Suit;
  /** a wild 2 slipped under the top card */
  underPile?: boolean;
  requestedAmount?: number;
  receivedAmount?: number;
}

export type TurnWindow = 'turn' | 'doubleZobra';

export interface ClockTurn {
  key: string;
  drawnCardId: string | null;
  playerId: string;
  version: number;
  round: number;
  window: TurnWindow;
  startedAt: number;
  deadline: number;
}

/** The offline turn clock's own record; it travels inside the game so that a reload keeps the deadline. */
export interface TurnClockState {
  gameId: string;
  turn: ClockTurn | null;
  /** consecutive time-outs by player id */
  inactivity: Record<string, number>;
  temporaryBotIds: string[];
  pausedAt: number | null;
}

/** What a page shows of a running turn; times in milliseconds. */
export interface TurnClockFields {
  turnDeadline: number | null;
  turnStartedAt: number | null;
  turnPlayerId: string | null;
  turnWindow: TurnWindow | null;
  temporaryBotIds: string[];
  /** the local player may take the seat back from the robot */
  canReclaim: boolean;
}

/** The offline clock as the page reads it. */
export interface TurnClockSnapshot extends TurnClockFields {
  inactivity: Record<string, number>;
}

/** The clock of an online table, at the top level of its room record. */
export interface RoomClockFields extends TurnClockFields {
  /** the server's time when it built the record */
  serverTime: number;
}

export interface GameState {
  /** rises by one with every accepted change */
  version: number;
  rules: GameRules;
  players: Player[];
  currentPlayerId: string;
  round: number;
  /** the last card is the next one drawn */
  drawPile: Card[];
  /** the last card is on top */
  discard: Card[];
  requiredSuit: Suit | null;
  freePlay: boolean;
  attack: Attack | null;
  aceAttack: AceAttack | null;
  finishedIds: string[];
  eliminatedIds: string[];
  phase: Phase;
  loserId: string | null;
  winnerId: string | null;
  /** the card just drawn that may still be played */
  drawnCardId: string | null;
  events: GameEvent[];
  deckCount: number;
  /** state of the random generator, saved so that a restored game continues the same shuffle */
  seed: number;
  duelFinish: DuelFinish | null;
  /** the version at which the current round was dealt; absent in the first */
  dealtAt?: number;
  turnClockState?: TurnClockState;
}

export type GameAction =
  | { type: 'nextRound'; version?: number }
  | { type: 'draw'; version?: number }
  | { type: 'pass'; version?: number }
  | {
      type: 'play';
      /** in the order of play */
      cardIds: string[];
      /** asked for when the last card is a jack */
      suit?: Suit;
      /** who receives the penalty that a queen sends on */
      targetId?: string;
      version?: number;
    };

export interface PlayerView {
  id: string;
  name: string;
  avatar?: string;
  bot: boolean;
  cardCount: number;
  withdrawn: boolean;
  skipTurns: number;
  finished: boolean;
  eliminated: boolean;
}

export interface ObservedHand {
  playerId: string;
  name: string;
  cards: Card[];
  /** whoever is on turn is watched, not a chosen player */
  followingTurn: boolean;
}

/** All that one participant may see of a game. */
export interface GameView {
  duelFinish: DuelFinish | null;
  canWatchHands: boolean;
  observedHand: ObservedHand | null;
  version: number;
  rules: GameRules;
  players: PlayerView[];
  hand: Card[];
  currentPlayerId: string;
  top: Card;
  round: number;
  bankCount: number;
  requiredSuit: Suit | null;
  freePlay: boolean;
  attack: Attack | null;
  aceAttack: AceAttack | null;
  phase: Phase;
  finishedIds: string[];
  eliminatedIds: string[];
  loserId: string | null;
  winnerId: string | null;
  events: GameEvent[];
  legalIds: string[];
  canDraw: boolean;
  canPass: boolean;
  drawnCardId: string | null;
}
