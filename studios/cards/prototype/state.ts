export type SuitId = 'hearts' | 'diamonds' | 'clubs' | 'spades';
export type CardColor = 'red' | 'black';
export type Rank = 'A' | '2' | '3' | '4' | '5' | '6' | '7' | '8' | '9' | '10' | 'J' | 'Q' | 'K';

export interface Suit {
  id: SuitId;
  name: string;
  symbol: string;
  color: CardColor;
}

/** One card. The same record moves between bank, hands and table and is never copied. */
export interface Card {
  id: string;
  isJoker: boolean;
  jokerColor: CardColor | null;
  rank: Rank | 'JOKER';
  /** A red joker carries hearts and a black one spades, and matches by it like any card. */
  suit: SuitId;
  suitSymbol: string;
  suitName: string;
  color: CardColor;
}

export interface SalonTheme {
  id: string;
  name: string;
  owner: string;
  cssClass: string;
  owned: boolean;
  price: string;
}

export interface Rules {
  playerCount: number;
  cardsPerPlayer: number;
  deckCount: number;
  penalty7: number;
  penaltyJoker: number;
  maxAcesMultiplayer: number;
  /** Shown on the table; no turn is timed. */
  turnTimerSec: number;
  mixedPenalties: boolean;
  jackDefense: boolean;
  kingDefense: boolean;
  queenDefense: boolean;
  duelAceChain: boolean;
  twoWild: boolean;
  playDrawnCard: boolean;
  finishOnSpecial: boolean;
  safeStartCard: boolean;
  /** Shown only: the robots play the same way at every difficulty. */
  botDifficulty: 'detente' | 'equilibre' | 'stratege';
  botPaceMs: number;
}

type Timer = ReturnType<typeof setTimeout>;

export interface Voice {
  micOpen: boolean;
  speakerOpen: boolean;
  hostAllowText: boolean;
  hostAllowVoiceNotes: boolean;
  hostAllowLiveVoice: boolean;
  hostAllowReactions: boolean;
  hostAllMicsLocked: boolean;
  recordingActive: boolean;
  recordedSeconds: number;
  hasRecordedClip: boolean;
  recInterval: Timer | null;
}

export interface Profile {
  isPermanentAccount: boolean;
  pseudo: string;
  bio: string;
  email: string;
  friendCode: string;
  /** Shown to its owner only and never stored. */
  recoveryCode: string;
  stats: { games: number; wins: number; rounds: number };
}

export interface Friend {
  code: string;
  name: string;
  status: 'accepted' | 'pending_sent';
  online: boolean;
  salonName: string;
}

export interface SalonProposal {
  id: string;
  salonId: string;
  title: string;
  author: string;
  cssClass: string;
  selected: boolean;
}

export interface ChatMessage {
  author: string;
  time: string;
  text: string;
  type: 'system' | 'text' | 'voice';
}

export type DrillId = 'drill7' | 'drillKing' | 'drillQueen' | 'drillDuelAce';

export interface Player {
  id: string;
  name: string;
  isHuman: boolean;
  isBot: boolean;
  /** A robot plays this seat for the human. */
  tempBotRelay: boolean;
  /** The human gave the seat up: the robot keeps it until the tournament ends. */
  forfeited: boolean;
  /** Still holding cards, hand emptied in this round, or out of the tournament. */
  status: 'ACTIVE' | 'ZOBRA' | 'ELIMINATED';
  /** What an ace block still costs this player. */
  turnsToMiss: number;
  hand: Card[];
}

export interface Match {
  isDrill: boolean;
  drillId: DrillId | null;
  roundNumber: number;
  /** The last card is the top one. */
  bank: Card[];
  discardPile: Card[];
  referenceCard: Card | null;
  /** The last wild 2; the card itself lies in the discard pile. */
  underPileCard: Card | null;
  demandedSuit: SuitId | null;
  freePlay: boolean;
  /** The colour asked for after a penalty was paid under a joker. */
  jokerColorConstraint: CardColor | null;
  activePenalty: number;
  penaltyHasJoker: boolean;
  penaltySourceType: '7' | 'JOKER' | null;
  activeAceBlocks: number;
  players: Player[];
  currentTurnIdx: number;
  /** In the order of selection, which is the order of play. */
  selectedCardIds: string[];
  justDrewCardId: string | null;
  observedPlayerId: string | null;
  publicLog: string[];
  botTimeoutId: Timer | null;
}

export const SUITS: readonly Suit[] = [
  { id: 'hearts', name: 'Cœur', symbol: '♥', color: 'red' },
  { id: 'diamonds', name: 'Carreau', symbol: '♦', color: 'red' },
  { id: 'clubs', name: 'Trèfle', symbol: '♣', color: 'black' },
  { id: 'spades', name: 'Pique', symbol: '♠', color: 'black' },
];

export const RANKS: readonly Rank[] = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'];

export const SALON_THEMES: SalonTheme[] = [
  {
    id: 'salon-emerald',
    name: 'Émeraude Royal',
    owner: 'Vous (Hôte)',
    cssClass: 'salon-emerald',
    owned: true,
    price: 'Inclus',
  },
  {
    id: 'salon-royal',
    name: 'Bleu Nuit Impérial',
    owner: 'Amina (Proposé)',
    cssClass: 'salon-royal',
    owned: false,
    price: '2,99 €',
  },
  {
    id: 'salon-velvet',
    name: 'Velours Rubis',
    owner: 'Lucas (Proposé)',
    cssClass: 'salon-velvet',
    owned: false,
    price: '3,49 €',
  },
  {
    id: 'salon-cyber',
    name: 'Néon CyberTinka',
    owner: 'Catalogue Premium',
    cssClass: 'salon-cyber',
    owned: false,
    price: '4,99 €',
  },
];

/** Levels from 0 to 1. */
export const audioSettings = {
  sfx: 0.8,
  pimlo: 0.85,
  react: 0.75,
  music: 0.5,
  voice: 0.9,
  reduceAnim: false,
  autoDucking: true,
};

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';
const DIGITS = '0123456789';

/** Three letters, four digits, then three letters or digits, from the secure random source. */
export function newRecoveryCode(): string {
  const draw = (signs: string, length: number) =>
    Array.from(crypto.getRandomValues(new Uint32Array(length)), (value) => signs[value % signs.length]).join(
      '',
    );
  return [draw(LETTERS, 3), draw(DIGITS, 4), draw(LETTERS + DIGITS, 3)].join('-');
}

const rules: Rules = {
  playerCount: 4,
  cardsPerPlayer: 4,
  deckCount: 1,
  penalty7: 2,
  penaltyJoker: 4,
  maxAcesMultiplayer: 1,
  turnTimerSec: 0,
  mixedPenalties: true,
  jackDefense: true,
  kingDefense: true,
  queenDefense: true,
  duelAceChain: true,
  twoWild: false,
  playDrawnCard: true,
  finishOnSpecial: true,
  safeStartCard: true,
  botDifficulty: 'equilibre',
  botPaceMs: 1200,
};

const voice: Voice = {
  micOpen: false,
  speakerOpen: true,
  hostAllowText: true,
  hostAllowVoiceNotes: true,
  hostAllowLiveVoice: true,
  hostAllowReactions: true,
  hostAllMicsLocked: false,
  recordingActive: false,
  recordedSeconds: 0,
  hasRecordedClip: false,
  recInterval: null,
};

const profile: Profile = {
  isPermanentAccount: false,
  pseudo: 'Joueur_Tinka',
  bio: 'Amateur de contres au Valet et de Double Zobra !',
  email: '',
  friendCode: 'WZ79Y41N',
  recoveryCode: newRecoveryCode(),
  stats: { games: 12, wins: 5, rounds: 31 },
};

const friends: Friend[] = [
  { code: 'AM91K20L', name: 'Amina', status: 'accepted', online: true, salonName: 'Bleu Nuit Impérial' },
  { code: 'LC77P14Z', name: 'Lucas', status: 'accepted', online: true, salonName: 'Velours Rubis' },
  { code: 'SO38N82V', name: 'Sofia', status: 'pending_sent', online: false, salonName: 'Émeraude Classique' },
];

const salonProposals: SalonProposal[] = [
  {
    id: 'prop-host',
    salonId: 'salon-emerald',
    title: 'Émeraude Royal',
    author: 'Vous (Hôte)',
    cssClass: 'salon-emerald',
    selected: true,
  },
  {
    id: 'prop-amina',
    salonId: 'salon-royal',
    title: 'Bleu Nuit Impérial',
    author: 'Amina',
    cssClass: 'salon-royal',
    selected: false,
  },
  {
    id: 'prop-lucas',
    salonId: 'salon-velvet',
    title: 'Velours Rubis',
    author: 'Lucas',
    cssClass: 'salon-velvet',
    selected: false,
  },
];

const chatMessages: ChatMessage[] = [
  {
    author: 'Pimlo 🤖',
    time: '05:00',
    text: 'Bienvenue dans le salon privé ! Le micro est coupé par défaut à l’entrée.',
    type: 'system',
  },
  {
    author: 'Amina',
    time: '05:01',
    text: 'J’ai proposé mon salon Bleu Nuit si l’hôte veut le prévisualiser !',
    type: 'text',
  },
  {
    author: 'Lucas',
    time: '05:01',
    text: 'Prêt pour le tournoi, on joue avec les pénalités mixtes ?',
    type: 'text',
  },
];

const match: Match = {
  isDrill: false,
  drillId: null,
  roundNumber: 1,
  bank: [],
  discardPile: [],
  referenceCard: null,
  underPileCard: null,
  demandedSuit: null,
  freePlay: false,
  jokerColorConstraint: null,
  activePenalty: 0,
  penaltyHasJoker: false,
  penaltySourceType: null,
  activeAceBlocks: 0,
  players: [],
  currentTurnIdx: 0,
  selectedCardIds: [],
  justDrewCardId: null,
  observedPlayerId: null,
  publicLog: [],
  botTimeoutId: null,
};

/** All that the page knows, for as long as it is open. */
export const appState = {
  androidPreview: false,
  connectionMode: 'offline' as 'offline' | 'online',
  tableCode: 'RW7G9X',
  selectedSalonClass: 'salon-emerald',
  selectedSalonName: 'Émeraude Royal (Hôte)',
  rules,
  voice,
  profile,
  friends,
  salonProposals,
  completedDrills: {} as Partial<Record<DrillId, true>>,
  chatMessages,
  match,
};

export const getActivePlayersInRound = (): Player[] =>
  appState.match.players.filter(({ status }) => status === 'ACTIVE');

export const isDuelMode = (): boolean => getActivePlayersInRound().length === 2;

/** What the bank keeps after the deal and the opening card; zero or less: the packs don't suffice. */
export const calculateBankReserve = (decks: number, players: number, cardsPerPlayer: number): number =>
  54 * decks - players * cardsPerPlayer - 1;

/** The next seat still in the round; the seat itself when no other is. */
export function findNextActivePlayerIndex(fromIdx: number): number {
  const { players } = appState.match;
  for (let step = 1; step <= players.length; step++) {
    const seat = (fromIdx + step) % players.length;
    if (players[seat]!.status === 'ACTIVE') return seat;
  }
  return fromIdx;
}

/** Announces something to the whole table, with the hour. */
export function logPublicEvent(text: string): void {
  const now = new Date();
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
  appState.match.publicLog.push(`[${time}] ${text}`);
}
