/*
 * Turns the full game state into what a single participant may know: other players shrink to card
 * counts and flags, and the rights to draw, pass or play are worked out for the viewer alone.
 * viewFor asks canObserveHands first and only then lets observedHand pick a hand to reveal.
 * Nothing here changes the game.
 */
import { topCard } from './cards';
import { legalCards } from './legality';
import { isActivePlayer } from './standing';
import { activePlayers } from './turns';
import type { GameState, GameView, ObservedHand, Player } from './types';

/** Only players who are out of the round, and still at the table, may look into other hands. */
export function canObserveHands(game: GameState, viewerId: string): boolean {
  const viewer = game.players.find(({ id }) => id === viewerId);
  if (!viewer || viewer.withdrawn) return false;
  // An eliminated player may watch whatever the own hand holds, while a finished one must also
  // have no cards left.
  if (game.eliminatedIds.includes(viewerId)) return true;
  return game.finishedIds.includes(viewerId) && viewer.hand.length === 0;
}

export function canUseVoice(game: GameState | GameView | null | undefined, playerId: string): boolean {
  // Without a game there are no seats to check, so everybody may speak. Once one exists, an id
  // without a seat is refused.
  if (!game?.players) return true;
  return game.players.some(({ id, withdrawn }) => id === playerId && !withdrawn);
}

function observedHand(game: GameState, viewerId: string, watchId?: string | null): ObservedHand | null {
  const watchable = activePlayers(game).filter(({ id }) => id !== viewerId);
  const chosen = watchable.find(({ id }) => id === watchId);
  // A wish for someone who is not active, or for the viewer, falls back to the player on turn. If
  // P4 has finished and P2 is on turn, asking for P4 shows P2 with followingTurn true.
  const watched = chosen ?? watchable.find(({ id }) => id === game.currentPlayerId);
  if (!watched) return null;
  return {
    playerId: watched.id,
    name: watched.name,
    cards: watched.hand.map((card) => ({ ...card })),
    followingTurn: !chosen,
  };
}

/** Cuts out of the game what one participant may see; lists may be shared with the game. */
export function viewFor(game: GameState, viewerId: string, watchId?: string | null): GameView {
  const viewer = game.players.find(({ id }) => id === viewerId);
  // Applies the duel rule to the view without touching the game: with two active players a pending
  // block reads as null and skipTurns as 0, even if the state still holds them.
  const crowded = activePlayers(game).length > 2;
  const aceAttack = crowded ? game.aceAttack : null;
  const canWatchHands = canObserveHands(game, viewerId);
  const onTurn = game.currentPlayerId === viewerId && isActivePlayer(game, viewerId);
  const seat = (player: Player) => ({
    id: player.id,
    name: player.name,
    avatar: player.avatar,
    bot: player.bot,
    cardCount: player.hand.length,
    withdrawn: Boolean(player.withdrawn),
    skipTurns: crowded ? player.skipTurns : 0,
    finished: game.finishedIds.includes(player.id),
    eliminated: game.eliminatedIds.includes(player.id),
  });
  // On turn, canDraw and canPass are exact opposites, so one of them is always open; keep both
  // conditions in step. A block alone means pass, but a block together with a penalty means draw.
  return {
    duelFinish: game.duelFinish,
    canWatchHands,
    observedHand: canWatchHands ? observedHand(game, viewerId, watchId) : null,
    version: game.version,
    rules: game.rules,
    players: game.players.map(seat),
    // A robot plays on with the hand of whoever has left, who could tell the others about it.
    hand: viewer && !viewer.withdrawn && !game.eliminatedIds.includes(viewerId) ? viewer.hand : [],
    currentPlayerId: game.currentPlayerId,
    top: topCard(game),
    round: game.round,
    bankCount: game.drawPile.length,
    requiredSuit: game.requiredSuit,
    freePlay: game.freePlay,
    attack: game.attack,
    aceAttack,
    phase: game.phase,
    finishedIds: game.finishedIds,
    eliminatedIds: game.eliminatedIds,
    loserId: game.loserId,
    winnerId: game.winnerId,
    events: game.events,
    legalIds: onTurn ? legalCards(game, viewerId).map(({ id }) => id) : [],
    canDraw: onTurn && !game.duelFinish && !game.drawnCardId && (!aceAttack || Boolean(game.attack)),
    canPass: onTurn && Boolean(game.duelFinish || game.drawnCardId || (aceAttack && !game.attack)),
    drawnCardId: onTurn ? game.drawnCardId : null,
  };
}
