import { addEvent, plural } from './events';
import { RuleError } from './rule-error';
import type { GameState, Player } from './types';

/** The players who still hold a hand in this round, in seat order; two of them make a duel. */
export function activePlayers<P extends { id: string }>(
  game: Pick<GameState, 'eliminatedIds' | 'finishedIds'> & { players: P[] },
): P[] {
  return game.players.filter(({ id }) => !game.eliminatedIds.includes(id) && !game.finishedIds.includes(id));
}

/** A duel knows neither ace blocks nor skipped turns. */
export function clearBlocksInDuel(game: GameState): void {
  if (activePlayers(game).length > 2) return;
  game.aceAttack = null;
  for (const player of game.players) player.skipTurns = 0;
}

/** Walks on from the player who acted, or from `startId` when given, consuming skipped turns on the way. */
export function nextActive(game: GameState, actorId: string, startId?: string): Player {
  const { players } = game;
  const active = new Set(activePlayers(game));
  if (active.size === 0) throw new RuleError('La manche est terminée.');
  const seatOf = (wanted: string) => players.findIndex(({ id }) => id === wanted);
  const start = startId === undefined ? seatOf(actorId) + 1 : seatOf(startId);
  for (let visit = 0; visit < 10000; visit++) {
    const player = players[(start + visit) % players.length];
    if (!player || !active.has(player)) continue;
    if (player.skipTurns <= 0) return player;
    player.skipTurns--;
    addEvent(game, `${player.name} passe un tour (${player.skipTurns} restant).`, 'skip', player.id);
  }
  throw new RuleError('Impossible de déterminer le joueur suivant.');
}

export function goNext(game: GameState, actorId: string, targetId?: string): void {
  if (game.phase !== 'playing') return;
  clearBlocksInDuel(game);
  // A penalty that a queen sends reaches its target even through skipped turns.
  game.currentPlayerId =
    targetId !== undefined && game.attack ? targetId : nextActive(game, actorId, targetId).id;
  game.drawnCardId = null;
}

/** A blocked player without an ace has no choice to make, so the turn moves on by itself. */
export function skipUncounteredAce(game: GameState): boolean {
  const block = game.aceAttack;
  if (game.phase !== 'playing' || !block || activePlayers(game).length <= 2) return false;
  const blocked = game.players.find(({ id }) => id === block.targetId);
  if (!blocked || blocked.hand.some(({ rank }) => rank === 'A')) return false;
  serveBlock(game, blocked);
  const turns = `${block.count} tour${plural(block.count)}`;
  addEvent(game, `${blocked.name} est sauté automatiquement par l’As (${turns}).`, 'skip', blocked.id);
  goNext(game, blocked.id);
  return true;
}

/** The current turn is the first of those that the block costs. */
export function serveBlock(game: GameState, blocked: Player): void {
  blocked.skipTurns += Math.max(0, game.aceAttack!.count - 1);
  game.aceAttack = null;
}
