/*
 * Decides what an emptied hand leads to. finishIfEmpty either holds the finish open for a duel
 * opponent's last card, restarts the duel when that answer comes, or confirms the finish.
 * Confirming may end the round, which eliminates the last player holding out and ends the
 * tournament when one survivor is left.
 */
import { SPECIAL } from './cards';
import { takeCards } from './drawing';
import { addEvent } from './events';
import { isLegalFirst } from './legality';
import { activePlayers } from './turns';
import type { GameState, Player } from './types';

/** After a play: an emptied hand ends the player's round, unless a duel opponent may still answer. */
export function finishIfEmpty(game: GameState, player: Player): void {
  if (player.hand.length > 0 || game.finishedIds.includes(player.id)) return;
  if (game.duelFinish?.responderId === player.id) {
    restartDuel(game, player);
    return;
  }
  // The finisher is not in finishedIds yet and so must be left out by id.
  const opponent = activePlayers(game).find(({ id }) => id !== player.id);
  if (opponent && canAnswerFinish(game, opponent)) {
    // While the answer is pending the finisher stays out of finishedIds; a pass by the responder
    // leads to confirmEmptyHand, an emptied hand to restartDuel.
    game.duelFinish = { playerId: player.id, responderId: opponent.id };
    addEvent(
      game,
      `Zobra ! ${player.name} a vidé sa main. ${opponent.name} peut encore poser sa dernière carte.`,
      'zobra',
      player.id,
    );
    return;
  }
  confirmEmptyHand(game, player);
}

/**
 * The opponent must hold exactly one card, and one that may end a hand. Legality is tested on a
 * shallow copy with the turn handed over and no drawn card, so the real game keeps its turn; a
 * pending attack still counts.
 */
function canAnswerFinish(game: GameState, opponent: Player): boolean {
  const [card, ...others] = opponent.hand;
  if (activePlayers(game).length !== 2 || !card || others.length) return false;
  if (card.rank === 'A' || (!game.rules.finishSpecial && SPECIAL.includes(card.rank))) return false;
  return isLegalFirst({ ...game, currentPlayerId: opponent.id, drawnCardId: null }, opponent.id, card);
}

/** Both hands of a duel are empty: each gets two cards and the duel goes on. */
function restartDuel(game: GameState, responder: Player): void {
  const finisher = game.players.find(({ id }) => id === game.duelFinish!.playerId)!;
  addEvent(game, `Zobra ! ${responder.name} pose aussi sa dernière carte.`, 'zobra', responder.id);
  game.duelFinish = null;
  game.attack = null;
  game.aceAttack = null;
  game.drawnCardId = null;
  const restart = addEvent(game, 'Double Zobra ! Pimlo donne deux cartes à chacun. Le duel continue.');
  restart.cue = 'duel-restart';
  restart.effect = { kind: 'double-zobra', amount: 2 };
  // The finisher is served first, which matters when cards run short: with three to be had, the
  // finisher gets 2 and the responder 1.
  for (const player of [finisher, responder]) {
    player.skipTurns = 0;
    const { length } = takeCards(game, player, 2);
    const text = `Pimlo donne ${length} cartes à ${player.name} pour poursuivre le duel.`;
    addEvent(game, text, 'draw', player.id).amount = length;
  }
}

/** `call` is false when the player's "Zobra" was already announced. */
export function confirmEmptyHand(game: GameState, player: Player, call = true): void {
  if (player.hand.length > 0 || game.finishedIds.includes(player.id)) return;
  // Recorded before activePlayers is asked, so that the count below reflects this finish.
  game.finishedIds.push(player.id);
  if (call) addEvent(game, `Zobra ! ${player.name} a terminé sa main.`, 'zobra', player.id);
  const remaining = activePlayers(game);
  if (remaining.length <= 1) endRound(game, remaining[0]);
}

/**
 * Without a loser nobody is eliminated and loserId becomes null.
 */
function endRound(game: GameState, loser: Player | undefined): void {
  game.loserId = loser?.id ?? null;
  if (loser) {
    game.eliminatedIds.push(loser.id);
    addEvent(game, `${loser.name} est éliminé de la prochaine manche.`, 'finish', loser.id);
  }
  game.attack = null;
  game.aceAttack = null;
  game.drawnCardId = null;
  for (const player of game.players) player.skipTurns = 0;

  // Counted after the loser was added to eliminatedIds: from three players two survive and another
  // round can follow, from two players one survives and wins.
  const survivors = game.players.filter(({ id }) => !game.eliminatedIds.includes(id));
  const [winner, ...others] = survivors;
  game.phase = 'roundOver';
  if (!winner || others.length) return;
  game.phase = 'tournamentOver';
  game.winnerId = winner.id;
  addEvent(game, `${winner.name} remporte la partie !`, 'finish', winner.id);
}
