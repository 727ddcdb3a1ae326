/*
 * Picks the key of one voice clip from the global state. The tutorial comes first and takes its
 * lesson number; pages without a running game are looked up in a table and otherwise get the
 * welcome. In a game the checks run from the broadest situation to the narrowest, and the first
 * match wins, so their order is part of the result.
 */
import { gameView } from '../app/core/game-view';
import { currentIdentity } from '../app/core/server';
import { state } from '../app/core/state';
import { LESSONS } from '../app/screens/learning/lessons';
import { clamp } from '../shared/values';

const ON_PAGES: Record<string, string> = {
  rules: 'hint-bank',
  setup: 'hint-bank',
  salon: 'hint-salon',
  shop: 'hint-salon',
};

/** Each lesson was read aloud in a clip of its own. */
const voiceKey = (lesson: number) => `rules-2.8.15-${clamp(Math.floor(lesson), 0, LESSONS.length - 1)}`;

/** The clip of the guide's voice that suits the page on show. */
export function guideKey(): string {
  const { tutorial } = state;
  const { route } = state.page;
  if (route === 'tutorial') return voiceKey(tutorial);
  // On other pages this is false, so a game still in progress does not change their hints.
  const game = route === 'game' && gameView();
  if (!game) return ON_PAGES[route] ?? 'welcome';
  const me = currentIdentity();
  if (game.phase !== 'playing') return 'hint-over';
  // Asked before the turn: a player who is out would otherwise be told to wait.
  if (game.finishedIds.includes(me)) return 'hint-finished';
  if (game.currentPlayerId !== me) return 'hint-wait';
  // With both attacks open, this one is announced.
  if (game.attack) return 'hint-attack';
  if (game.aceAttack) return 'hint-ace';
  if (game.drawnCardId) return 'hint-drawn';
  if (game.freePlay) return 'hint-free';
  return game.requiredSuit ? 'hint-family' : 'hint-turn';
}
