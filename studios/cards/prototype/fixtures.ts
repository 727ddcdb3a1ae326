import { clearTable, seatPlayer } from './match';
import { cardsNamed } from './rules';
import { appState, type Match, type Player, type Rules } from './state';

const usualRules = { ...appState.rules };

interface Position extends Partial<Match> {
  /** The first one is the human's; `…` stands for a player who has emptied the hand. */
  hands: string[];
  reference: string;
  pile?: string;
  rules?: Partial<Rules>;
}

/** A match in the middle of a round, with the usual rules but for those given. */
export function position({ hands, reference, pile, rules, ...match }: Position): Player[] {
  Object.assign(appState.rules, usualRules, rules);
  clearTable();
  const players = hands.map((hand, at): Player => {
    const id = at === 0 ? 'p_human' : `p_bot_${at}`;
    if (hand === '…') return { ...seatPlayer(id, id), status: 'ZOBRA' };
    return seatPlayer(id, id, cardsNamed(hand));
  });
  Object.assign(appState.match, {
    ...{ isDrill: false, drillId: null, roundNumber: 1, currentTurnIdx: 0, players },
    bank: cardsNamed('3♣ 3♠ 4♣ 4♠ 5♣ 5♠ 6♣ 6♠ 8♣ 8♠'),
    discardPile: pile ? cardsNamed(pile) : [],
    referenceCard: cardsNamed(reference)[0],
    ...match,
  });
  return players;
}
