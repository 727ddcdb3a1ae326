/*
 * Moves cards from the bank to a hand and rebuilds the bank from the discard when it runs dry.
 * Callers must use the returned cards, not the number they asked for, since fewer may come.
 */
import { addEvent, plural } from './events';
import { shuffle } from './random';
import type { Card, GameState, Player } from './types';

/** Gives the player up to `count` cards. What an exhausted reserve cannot give is cancelled, not owed. */
export function takeCards(game: GameState, player: Player, count: number): Card[] {
  const taken: Card[] = [];
  while (taken.length < count) {
    // Refilling can happen in the middle of a draw: with 1 card in the bank and 5 in the discard,
    // a draw of 3 takes 1, recycles 4 and takes 2 more.
    if (game.drawPile.length === 0 && game.discard.length > 1) recycle(game);
    const card = game.drawPile.pop();
    if (!card) break;
    player.hand.push(card);
    taken.push(card);
  }
  if (taken.length < count) {
    const received = `${taken.length} carte${plural(taken.length)}`;
    const requested = `${count} demandée${plural(count)}`;
    const missing = `les ${count - taken.length} restantes sont annulées`;
    const event = addEvent(
      game,
      `${player.name} reçoit ${received} sur ${requested}. La réserve est épuisée après recyclage : ${missing}.`,
      'system',
      player.id,
    );
    event.cue = 'draw-shortage';
    event.amount = taken.length;
    event.requestedAmount = count;
    event.receivedAmount = taken.length;
  }
  return taken;
}

/**
 * Expects an empty bank, which it replaces, and a discard that is not empty. The top card comes
 * off first because the next play is judged against it.
 */
function recycle(game: GameState): void {
  const top = game.discard.pop()!;
  game.drawPile = shuffle(game, game.discard);
  game.discard = [top];
  const event = addEvent(
    game,
    'Pimlo mélange les cartes jouées et reforme la banque. La dernière carte reste sur la table.',
    'recycle',
  );
  event.amount = game.drawPile.length;
}
