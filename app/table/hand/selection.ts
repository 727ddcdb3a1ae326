import { type Card, type GameView, isForbiddenEnd, refusalTogether } from '../../../shared/game';

/** How many players still hold a hand in this round; two of them make a duel. */
export const handsInPlay = ({ players }: Pick<GameView, 'players'>): number =>
  players.filter(({ finished, eliminated }) => !finished && !eliminated).length;

export const selectedCards = ({ hand }: Pick<GameView, 'hand'>, ids: readonly string[]): Card[] =>
  ids.flatMap((id) => hand.find((card) => card.id === id) ?? []);

const onlyAces = (cards: readonly Card[]) => cards.every(({ rank }) => rank === 'A');

/** Whether the card may be played after the selected ones. Only the first card of a play must be legal by itself. */
export const canAppendSelection = (game: GameView, selected: readonly Card[], card: Card): boolean =>
  selected.length > 0 &&
  !selected.some(({ id }) => id === card.id) &&
  !game.duelFinish &&
  !refusalTogether(game, [...selected, card]);

/** Whether the card may be played by itself: some games don't let a special one end the hand. */
export const isPlayable = (game: GameView, card: Card): boolean =>
  game.legalIds.includes(card.id) && !isForbiddenEnd(game, game.hand.length, [card]);

/** Whether the table lights the card up: a tap adds it, takes it back, or chooses it instead of the others. */
export function isSelectableCard(game: GameView, selected: readonly string[], card: Card): boolean {
  if (selected.includes(card.id)) return true;
  const cards = selectedCards(game, selected);
  const closesFamily = card.rank === 'A' && cards.some(({ suit }) => suit === card.suit);
  if (cards.length && closesFamily && onlyAces(cards) && handsInPlay(game) === 2) return false;
  return canAppendSelection(game, cards, card) || isPlayable(game, card);
}

/** Whether what is selected can be played. */
export const canPlaySelected = (game: GameView, selected: readonly string[]): boolean =>
  selected.length > 0 && !isForbiddenEnd(game, game.hand.length, selectedCards(game, selected));
