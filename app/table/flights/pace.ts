import type { GameView } from '../../../shared/game';

const FACTORS: Record<string, number> = { fast: 0.9, slow: 1.2 };

/** What the card animations multiply their durations by. */
export const animationFactor = (speed: string | undefined): number => FACTORS[speed ?? ''] ?? 1;

/** Nothing has happened since the deal. */
export function isFreshRound(game: GameView | null | undefined): boolean {
  const last = game?.events.at(-1);
  if (!game || last?.kind !== 'system') return false;
  // Nothing else tells the deal, also in games that another server runs: its sentence begins the same everywhere.
  return last.text.startsWith(`Manche ${game.round} :`) && game.players.every(({ finished }) => !finished);
}
