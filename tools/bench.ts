/*
 * Measures how fast the rules of the game compute, and prints the figures without judging them.
 * Robots play until a game has some history; then one action is timed against a plain copy of the
 * same state, at a small and a large table. After that whole tournaments are timed from start to
 * end.
 */
import { applyAction, chooseBotAction, createGame, type GameState } from '../shared/game';

function start(playerCount: number, deckCount: number, seed = 5): GameState {
  const players = Array.from({ length: playerCount }, (_, index) => ({
    id: `P${index}`,
    name: `Robot ${index}`,
  }));
  return createGame({ players, deckCount, seed });
}

function step(game: GameState): GameState {
  const action =
    game.phase === 'roundOver'
      ? ({ type: 'nextRound' } as const)
      : chooseBotAction(game, game.currentPlayerId, 'hard');
  return applyAction(game, game.currentPlayerId, action);
}

/** The median of many short runs, so that other work on the machine does not count. */
function microseconds(task: () => unknown): number {
  const runs = Array.from({ length: 60 }, () => {
    const begun = performance.now();
    for (let i = 0; i < 100; i++) task();
    // Milliseconds for 100 calls, times 1000 and divided by 100: 3 ms make 30 µs per call.
    return (performance.now() - begun) * 10;
  });
  return runs.sort((a, b) => a - b)[30]!;
}

for (const [playerCount, deckCount] of [
  [4, 1],
  [20, 4],
] as const) {
  let game = start(playerCount, deckCount);
  while (game.events.length < 70 || game.phase !== 'playing') game = step(game);
  const action = chooseBotAction(game, game.currentPlayerId);
  const clone = microseconds(() => structuredClone(game));
  // The same state and action are timed over and over, which needs `applyAction` to leave its
  // argument unchanged.
  const apply = microseconds(() => applyAction(game, game.currentPlayerId, action));
  const ratio = (apply / clone).toFixed(2);
  console.log(
    `${playerCount} players: ${action.type} ${apply.toFixed(0)} µs, structuredClone ${clone.toFixed(0)} µs, ratio ${ratio}`,
  );
}

/**
 * The index is the seed, so the tournaments run with seeds 0 to 99.
 */
const times = Array.from({ length: 100 }, (_, seed) => {
  const begun = performance.now();
  let game = start(4, 1, seed);
  while (game.phase !== 'tournamentOver') game = step(game);
  return performance.now() - begun;
});
const mean = times.reduce((sum, time) => sum + time) / times.length;
console.log(
  `tournament of four hard robots: ${mean.toFixed(0)} ms on average, ${Math.max(...times).toFixed(0)} ms at most`,
);
