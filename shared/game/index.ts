export { resolveAutomaticTurns, setTemporaryBot, timeoutAction, withdrawPlayer } from './absence';
export { applyAction } from './actions';
export { cardColor, cardLabel, makeDeck, RANK_NAME, SPECIAL, SUIT_NAME, SUIT_SYMBOL, SUITS } from './cards';
export { createGame } from './deal';
export {
  canAccompanyAce,
  canDoubleAtTwo,
  isForbiddenEnd,
  isLegalFirst,
  legalCards,
  refusalTogether,
} from './legality';
export { withDealTime } from './overlong';
export { chooseBotAction } from './robots';
export { RuleError } from './rule-error';
export { DEFAULT_RULES, normalizeRules } from './rules';
export { type AnyGame, hasWithdrawn, isActivePlayer, isSpectator, LOCAL_PLAYER } from './standing';
export { activePlayers } from './turns';
export type * from './types';
export { canObserveHands, canUseVoice, viewFor } from './view';
