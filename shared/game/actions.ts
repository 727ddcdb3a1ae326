/*
 * Applies one request to a game: it copies the state, lets the helpers change the copy and hands
 * it back with the version raised by one. A next-round request leads to a fresh deal, while a
 * draw, pass or play must first get through the checks on phase, turn and pending duel answer.
 * Refusals are thrown as RuleError, so a half-changed copy is simply dropped. The helpers edit
 * that one shared copy, which is why the order of their calls matters.
 */
import { copy } from './copy';
import { dealRound } from './deal';
import { takeCards } from './drawing';
import { addEvent, plural } from './events';
import { confirmEmptyHand } from './finish';
import { isLegalFirst } from './legality';
import { playCards } from './play';
import { RuleError } from './rule-error';
import { clearBlocksInDuel, goNext, serveBlock, skipUncounteredAce } from './turns';
import type { GameAction, GameState, Player } from './types';

/** Returns the game after the action; the given game is never changed, also when the action is refused. */
export function applyAction(state: GameState, playerId: string, action: GameAction): GameState {
  // An action that names version 7 is refused once the game is at 8; one without a version skips
  // this check.
  if (action.version !== undefined && action.version !== state.version) {
    throw new RuleError('La partie a évolué. Réessayez avec les cartes à jour.');
  }
  const game = copy(state);
  clearBlocksInDuel(game);
  if (action.type === 'nextRound') startNextRound(game);
  else takeTurn(game, playerId, action);
  game.version++;
  return game;
}

/** Who may start the next round is the caller's decision. */
function startNextRound(game: GameState): void {
  // This also refuses another round once the phase is tournamentOver.
  if (game.phase !== 'roundOver') throw new RuleError('Cette manche n’est pas terminée.');
  game.round++;
  // applyAction has not raised the version yet: a round started at version 41 gets dealtAt 41 and
  // is returned as version 42.
  game.dealtAt = game.version;
  dealRound(game);
}

function takeTurn(
  game: GameState,
  playerId: string,
  action: Exclude<GameAction, { type: 'nextRound' }>,
): void {
  if (game.phase !== 'playing') throw new RuleError('La manche est terminée.');
  const player = game.players.find(({ id }) => id === playerId);
  if (!player || game.currentPlayerId !== playerId) throw new RuleError('Ce n’est pas votre tour.');
  if (game.duelFinish && game.duelFinish.responderId !== playerId) {
    throw new RuleError('Attendez la réponse de votre adversaire.');
  }
  if (action.type === 'draw') draw(game, player);
  else if (action.type === 'pass') pass(game, player);
  else playCards(game, player, action);
  skipUncounteredAce(game);
}

function draw(game: GameState, player: Player): void {
  if (game.duelFinish) {
    throw new RuleError('Posez votre dernière carte ou passez pour laisser la victoire à votre adversaire.');
  }
  if (game.drawnCardId) {
    throw new RuleError('Une carte a déjà été piochée. Jouez-la ou terminez votre tour.');
  }
  // A pending attack turns the draw into its payment, which also ends the turn.
  if (game.attack) {
    payPenalty(game, player, game.attack.amount);
    return;
  }
  if (game.aceAttack) {
    throw new RuleError('Un As vous bloque : passez le tour ou répondez avec un As.');
  }
  const [card] = takeCards(game, player, 1);
  const outcome = card ? 'pioche une carte.' : 'ne peut piocher aucune carte : la réserve est épuisée.';
  addEvent(game, `${player.name} ${outcome}`, 'draw', player.id).amount = card ? 1 : 0;
  if (card && game.rules.playDrawnCard) {
    // Set before the legality test, which from then on accepts no other card. If this card fits,
    // the turn stays here until the player plays it or keeps it by passing.
    game.drawnCardId = card.id;
    if (isLegalFirst(game, player.id, card)) return;
  }
  goNext(game, player.id);
}

function payPenalty(game: GameState, player: Player, requestedAmount: number): void {
  // With an attack of 6 and 4 cards to be had, amount is 4 and requestedAmount stays 6; clearing
  // the attack drops the other two.
  const amount = takeCards(game, player, requestedAmount).length;
  game.attack = null;
  const text = `${player.name} pioche ${amount} carte${plural(amount)} de pénalité.`;
  const event = addEvent(game, text, 'penalty', player.id);
  event.amount = amount;
  event.effect = { kind: 'paid', amount, requestedAmount, targetId: player.id };
  goNext(game, player.id);
}

function pass(game: GameState, player: Player): void {
  if (game.duelFinish) {
    concedeDuel(game, player, game.duelFinish.playerId);
    return;
  }
  if (game.aceAttack?.targetId === player.id) {
    // Read before serveBlock, so the text keeps the count whatever that call does to the ace
    // attack.
    const { count } = game.aceAttack;
    serveBlock(game, player);
    addEvent(game, `${player.name} est bloqué pendant ${count} tour${plural(count)}.`, 'skip', player.id);
  } else if (game.drawnCardId) {
    addEvent(game, `${player.name} garde sa carte piochée.`, 'system', player.id);
  } else {
    throw new RuleError('Vous devez jouer ou piocher.');
  }
  goNext(game, player.id);
}

function concedeDuel(game: GameState, responder: Player, finisherId: string): void {
  game.duelFinish = null;
  addEvent(game, `${responder.name} renonce à répondre au Zobra.`, 'system', responder.id);
  // The last argument is false because finishIfEmpty announced this Zobra when it opened the duel
  // answer.
  confirmEmptyHand(game, game.players.find(({ id }) => id === finisherId)!, false);
}
