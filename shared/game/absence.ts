import { copy } from './copy';
import { addEvent } from './events';
import { RuleError } from './rule-error';
import { activePlayers, skipUncounteredAce } from './turns';
import type { GameAction, GameState, Player } from './types';

/** What a player's turn does when its time runs out; the caller applies it. */
export function timeoutAction(game: GameState, playerId: string): GameAction {
  if (game.phase !== 'playing') throw new RuleError('La manche est terminée.');
  if (game.currentPlayerId !== playerId) throw new RuleError('Ce n’est pas votre tour.');
  const blocked = !game.attack && game.aceAttack?.targetId === playerId && activePlayers(game).length > 2;
  const type = game.duelFinish || game.drawnCardId || blocked ? 'pass' : 'draw';
  return { type, version: game.version };
}

function playerOf(game: GameState, playerId: string): Player {
  const player = game.players.find(({ id }) => id === playerId);
  if (!player) throw new RuleError('Joueur introuvable.');
  return player;
}

/** Lets a robot play an absent player's current hand, or gives the seat back as the robot left it. */
export function setTemporaryBot(state: GameState, playerId: string, bot: boolean): GameState {
  const seat = playerOf(state, playerId);
  if (seat.withdrawn) throw new RuleError('Ce joueur a abandonné le tournoi.');
  if (seat.bot === bot) return state;
  const game = copy(state);
  const player = playerOf(game, playerId);
  player.bot = bot;
  game.version++;
  const text = bot
    ? `${player.name} est absent. Un robot joue temporairement à sa place.`
    : `${player.name} reprend sa place et sa main actuelle.`;
  addEvent(game, text, 'system', playerId);
  return game;
}

/** The seat stays in the game: a robot plays it until it is eliminated or the tournament ends. */
export function withdrawPlayer(state: GameState, playerId: string): GameState {
  if (state.phase === 'tournamentOver') throw new RuleError('Le tournoi est déjà terminé.');
  if (playerOf(state, playerId).withdrawn) throw new RuleError('Vous avez déjà quitté ce tournoi.');
  const game = copy(state);
  const player = playerOf(game, playerId);
  player.withdrawn = true;
  player.bot = true;
  game.version++;
  const text = `${player.name} quitte le tournoi. Un robot prend le relais jusqu’à la fin des manches.`;
  addEvent(game, text, 'withdraw', playerId);
  return game;
}

/** A game saved by an older version may wait for a skip that now happens by itself. */
export function resolveAutomaticTurns(state: GameState): GameState {
  const game = copy(state);
  if (!skipUncounteredAce(game)) return state;
  game.version++;
  return game;
}
