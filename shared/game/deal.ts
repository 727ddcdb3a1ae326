/*
 * Builds a game from the caller's input and deals its rounds. createGame checks the players, fills
 * in a blank state and passes it to dealRound, which applyAction also uses for later rounds. The
 * shuffle works on the game's own seed, so one starting seed determines the whole series of deals.
 */
import { makeDeck, SPECIAL } from './cards';
import { addEvent } from './events';
import { shuffle } from './random';
import { RuleError } from './rule-error';
import { normalizeRules } from './rules';
import type { GameRules, GameState, PlayerInput } from './types';

interface GameInput {
  players: readonly PlayerInput[];
  rules?: Partial<GameRules>;
  deckCount?: number;
  seed?: number;
}

export function createGame(input: GameInput): GameState {
  const { players } = input;
  if (players.length < 2 || players.length > 20) throw new RuleError('Choisissez entre 2 et 20 joueurs.');
  // Players are looked up by id everywhere, so a shared id would make the second one unreachable.
  if (new Set(players.map(({ id }) => id)).size < players.length) {
    throw new RuleError('Identifiants de joueurs dupliqués.');
  }
  // deckCount is brought into 1 to 8: 0 or nothing gives 1, 2.9 gives 2 and 12 gives 8. A seed of
  // 0 is kept, because only a missing one falls back to the clock.
  const game: GameState = {
    version: 1,
    rules: normalizeRules(input.rules),
    players: players.map((player) => ({ ...player, bot: Boolean(player.bot), hand: [], skipTurns: 0 })),
    currentPlayerId: players[0]!.id,
    round: 1,
    drawPile: [],
    discard: [],
    requiredSuit: null,
    freePlay: false,
    attack: null,
    aceAttack: null,
    finishedIds: [],
    eliminatedIds: [],
    phase: 'playing',
    loserId: null,
    winnerId: null,
    drawnCardId: null,
    events: [],
    deckCount: Math.min(8, Math.max(1, Math.floor(input.deckCount || 1))),
    seed: (input.seed ?? Date.now()) >>> 0,
    duelFinish: null,
  };
  dealRound(game);
  return game;
}

/** Deals the game's current round from fresh packs; the random generator simply continues. */
export function dealRound(game: GameState): void {
  const { cardsPerPlayer, restrictedOpening } = game.rules;
  const participants = game.players.filter(({ id }) => !game.eliminatedIds.includes(id));
  if (participants.length < 2) throw new RuleError('Il faut au moins deux joueurs.');
  // One card opens the round and at least one must stay in the bank.
  if (participants.length * cardsPerPlayer + 1 >= 54 * game.deckCount) {
    throw new RuleError('Pas assez de cartes. Réduisez la distribution ou ajoutez un paquet.');
  }

  game.drawPile = shuffle(game, makeDeck(game.deckCount));
  game.finishedIds = [];
  game.attack = null;
  game.aceAttack = null;
  game.requiredSuit = null;
  game.drawnCardId = null;
  game.loserId = null;
  game.duelFinish = null;
  game.freePlay = false;
  game.phase = 'playing';
  // Eliminated players lose their old cards too, though the loop below deals them none.
  for (const player of game.players) {
    player.hand = [];
    player.skipTurns = 0;
  }
  for (let pass = 0; pass < cardsPerPlayer; pass++) {
    for (const player of participants) player.hand.push(game.drawPile.pop()!);
  }

  // The search runs from the front, the end opposite to the one cards are drawn from. Special
  // cards passed over keep their place in the bank.
  const opening = game.drawPile.findIndex((card) => !restrictedOpening || !SPECIAL.includes(card.rank));
  if (opening < 0) throw new RuleError('Aucune carte autorisée pour commencer.');
  game.discard = game.drawPile.splice(opening, 1);
  // The start moves one seat a round among those still in: in round 5 with three participants, 4 %
  // 3 = 1 picks the second.
  game.currentPlayerId = participants[(game.round - 1) % participants.length]!.id;
  const text = `Manche ${game.round} : ${participants.length} joueurs, ${cardsPerPlayer} cartes chacun.`;
  addEvent(game, text);
}
