/*
 * Plays 60 random tournaments and checks after each accepted change that no card is lost or
 * doubled, that a player's view holds no hidden card, and that the version rises by one. Players,
 * rules and steps come from one seeded generator, so a failing seed can be run again. Robot moves
 * are mixed with timeouts, withdrawals and nonsense; a refusal leaves the state as it was and the
 * loop goes on.
 */
import { expect, it, vi } from 'vitest';
import {
  applyAction,
  chooseBotAction,
  createGame,
  type Difficulty,
  type GameAction,
  type GameState,
  makeDeck,
  RuleError,
  SUITS,
  setTemporaryBot,
  timeoutAction,
  viewFor,
  withdrawPlayer,
} from '.';
import { random } from './random';

// Some seconds of pure computing, which a busy machine stretches.
vi.setConfig({ testTimeout: 90_000 });

/** Whoever does anything at all may go on for ever. */
const STEPS = 250;

function tournament(seed: number) {
  // The dice are separate from the seed of the game; random writes its next value back into this
  // object.
  const dice = { seed: seed * 7919 };
  const below = (limit: number) => Math.floor(random(dice) * limit);
  const pick = <T>(items: readonly T[]) => items[below(items.length)];
  const coin = () => below(2) === 1;
  // Three seeds in four give 2 to 5 players, every fourth gives 2 to 20.
  const players = Array.from({ length: 2 + below(seed % 4 ? 4 : 19) }, (_, i) => ({
    id: `P${i}`,
    name: `P${i}`,
  }));
  const rules = {
    cardsPerPlayer: 2 + below(4),
    sevenPenalty: 1 + below(8),
    jokerPenalty: 1 + below(12),
    playDrawnCard: coin(),
    finishSpecial: coin(),
    aceChainsAtTwo: coin(),
    restrictedOpening: coin(),
    jackBlocksJoker: coin(),
    kingTransfers: coin(),
    queenTargets: coin(),
    twoWild: coin(),
    doubleAtTwo: coin(),
  };
  // One deck for each eight players begun, and sometimes one more: 9 players get 2 or 3.
  const game = createGame({ players, rules, deckCount: Math.ceil(players.length / 8) + below(2), seed });

  /** A robot's move, what a timed-out turn does, or anything a careless client may send. */
  function action(state: GameState, difficulty: Difficulty): GameAction {
    if (state.phase === 'roundOver') return { type: 'nextRound' };
    const roll = below(10);
    if (roll < 6) return chooseBotAction(state, state.currentPlayerId, difficulty);
    if (roll === 6) return timeoutAction(state, state.currentPlayerId);
    if (roll === 7) return { type: pick(['draw', 'pass', 'nextRound'] as const) };
    const { hand } = state.players.find(({ id }) => id === state.currentPlayerId)!;
    // The same card may come up twice, and an empty hand gives undefined, so refusals are tried as
    // well.
    const cardIds = Array.from({ length: 1 + below(3) }, () => pick(hand)?.id);
    return { type: 'play', cardIds, suit: pick(SUITS), targetId: pick(players).id };
  }

  function step(state: GameState): GameState {
    const someone = pick(players).id;
    // Three rolls in sixty are special: a withdrawal, a switch of the temporary robot, or a move
    // by any seat, whoever's turn it is.
    const roll = below(60);
    if (roll === 0) return withdrawPlayer(state, someone);
    if (roll === 1) return setTemporaryBot(state, someone, coin());
    const actor = roll === 2 ? someone : state.currentPlayerId;
    return applyAction(state, actor, action(state, pick(['easy', 'normal', 'hard'])));
  }
  return { game, step };
}

/** A change to the given game, accepted or refused, would now throw. */
function freeze<T>(value: T): T {
  // Stopping at what is already frozen saves walking again through parts shared with the state
  // before.
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value);
    Object.values(value).forEach(freeze);
  }
  return value;
}

function cardIds(game: GameState): string[] {
  return [...game.drawPile, ...game.discard, ...game.players.flatMap(({ hand }) => hand)].map(({ id }) => id);
}

function hiddenFrom(game: GameState, viewerId: string): string[] {
  const others = game.players.filter(({ id }) => id !== viewerId).flatMap(({ hand }) => hand);
  // The top of the pile is open to all and left out. The quotes keep an id from matching inside a
  // longer one.
  return [...game.drawPile, ...game.discard.slice(0, -1), ...others].map(({ id }) => `"${id}"`);
}

it('keeps every card, every secret and the given game through tournaments of all kinds', () => {
  let finished = 0;
  let refused = 0;
  for (let seed = 1; seed <= 60; seed++) {
    const { game, step } = tournament(seed);
    // Both lists are sorted before they are compared, since cards change places all the time.
    const deck = makeDeck(game.deckCount)
      .map(({ id }) => id)
      .sort();
    let state = freeze(game);
    for (let steps = 0; steps < STEPS && state.phase !== 'tournamentOver'; steps++) {
      const before = state;
      try {
        state = freeze(step(before));
      } catch (error) {
        if (!(error instanceof RuleError)) throw error;
        refused++;
        continue;
      }
      // The same object back means that nothing changed, so the version is not expected to rise.
      if (state === before) continue;
      expect(state.version).toBe(before.version + 1);
      expect(cardIds(state).sort()).toEqual(deck);
      const viewer = state.players[steps % state.players.length].id;
      // Events and the observed hand are taken out first; the search covers the rest of the view.
      const { events, observedHand, ...view } = viewFor(state, viewer);
      const shown = JSON.stringify(view);
      expect(hiddenFrom(state, viewer).filter((id) => shown.includes(id))).toEqual([]);
      expect(view).not.toHaveProperty('seed');
    }
    if (state.phase === 'tournamentOver') finished++;
  }
  // Guards against a run that proves little: enough tournaments must reach their end and enough
  // steps be refused.
  expect(finished).toBeGreaterThan(10);
  expect(refused).toBeGreaterThan(100);
});
