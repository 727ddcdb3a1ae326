import { type Card, canAccompanyAce, canDoubleAtTwo, type GameView } from '../../../shared/game';

const FAMILIES = 4;
const NEVER_DOUBLED = ['A', 'J', 'JOKER'];
const DEFENCES = ['J', 'Q', 'K'];

/** How many players still hold a hand in this round; two of them make a duel. */
export const handsInPlay = ({ players }: Pick<GameView, 'players'>): number =>
  players.filter(({ finished, eliminated }) => !finished && !eliminated).length;

export const selectedCards = ({ hand }: Pick<GameView, 'hand'>, ids: readonly string[]): Card[] =>
  ids.flatMap((id) => hand.find((card) => card.id === id) ?? []);

const onlyAces = (cards: readonly Card[]) => cards.every(({ rank }) => rank === 'A');

/** Whether the card may be played after the selected ones. Only the first card of a play must be legal by itself. */
export function canAppendSelection(game: GameView, selected: readonly Card[], card: Card): boolean {
  const last = selected.at(-1);
  if (!last || selected.some(({ id }) => id === card.id)) return false;
  if (game.drawnCardId || game.duelFinish || handsInPlay(game) !== 2) return false;
  if (game.attack || !onlyAces(selected)) return canDouble(game, selected, card);
  if (card.rank !== 'A') return canAccompanyAce(last, card);
  const isNewFamily = selected.every(({ suit }) => suit !== card.suit);
  return game.rules.aceChainsAtTwo && selected.length < FAMILIES && isNewFamily;
}

function canDouble(game: GameView, selected: readonly Card[], { rank }: Card): boolean {
  if (!canDoubleAtTwo(game) || selected.length !== 1 || selected[0]!.rank !== rank) return false;
  if (NEVER_DOUBLED.includes(rank) || (game.attack && DEFENCES.includes(rank))) return false;
  return rank !== '2' || !game.rules.twoWild;
}

/** Whether the table lights the card up: a tap adds it, takes it back, or chooses it instead of the others. */
export function isSelectableCard(game: GameView, selected: readonly string[], card: Card): boolean {
  if (selected.includes(card.id)) return true;
  const cards = selectedCards(game, selected);
  const closesFamily = card.rank === 'A' && cards.some(({ suit }) => suit === card.suit);
  if (cards.length && closesFamily && onlyAces(cards) && handsInPlay(game) === 2) return false;
  return canAppendSelection(game, cards, card) || game.legalIds.includes(card.id);
}
