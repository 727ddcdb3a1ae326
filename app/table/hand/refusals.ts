/*
 * Puts the rules of the game into sentences for the player: why a tapped card is refused, and what
 * the selected cards would bring about. Both functions read a game view and return text without
 * changing anything. Each is a chain of tests from the most pressing situation to the ordinary
 * case, so moving a test changes which sentence is shown.
 */
import {
  type Card,
  canAccompanyAce,
  cardColor,
  type GameView,
  isForbiddenEnd,
  SUIT_NAME,
} from '../../../shared/game';
import { handsInPlay, selectedCards } from './selection';

const FORBIDDEN_END =
  'La fin par 7, Valet, As ou joker est désactivée pour cette partie. Gardez une autre carte pour terminer.';

/** Why the tapped card can't be used now. */
export function unavailableCard(game: GameView, me: string, card?: Card): string {
  // Expects a card that has already been found unusable: no test here asks whether it could be
  // played, and the last sentence is given when nothing more specific applies.
  const { phase, currentPlayerId, duelFinish, drawnCardId, attack, aceAttack, requiredSuit, hand } = game;
  if (phase !== 'playing') return 'La manche est terminée.';
  if (currentPlayerId !== me) return 'Vos cartes seront disponibles à votre tour.';
  // Comes before the duel and attack answers, since a card barred from ending the hand would not
  // be explained by either of them.
  if (card && isForbiddenEnd(game, hand.length, [card])) return FORBIDDEN_END;
  if (duelFinish) {
    return 'Répondez au Zobra avec votre dernière carte ou laissez la victoire à votre adversaire.';
  }
  if (drawnCardId) return 'Seule la carte que vous venez de piocher peut être posée maintenant.';
  if (attack) {
    return `Cette carte ne défend pas contre les ${attack.amount} cartes de pénalité. Choisissez une défense éclairée ou piochez.`;
  }
  // Stands after the attack and before the ace block: a refused joker is explained by its colour
  // even while an ace must be answered.
  if (card?.rank === 'JOKER') {
    const [colour, families] =
      cardColor(card) === 'red' ? ['rouge', 'cœur ou carreau'] : ['noir', 'trèfle ou pique'];
    return `Le joker ${colour} se pose sur ${families}. En défense, il répond à un 7 ou à un joker sans condition de famille ou de couleur.`;
  }
  if (aceAttack) return 'Répondez avec un As ou passez votre tour.';
  // The suit is named only when one is required; otherwise the sentence speaks of the family in
  // general.
  const family = requiredSuit ? `famille ${SUIT_NAME[requiredSuit]}` : 'famille';
  return `Cette carte ne correspond pas à la ${family} ou à la valeur demandée. Choisissez une carte éclairée ou piochez.`;
}

/** What the selected cards will do; empty when nothing of the hand is selected. */
export function selectionPreview(game: GameView, selected: readonly string[]): string {
  const cards = selectedCards(game, selected);
  // The first card decides most effects, the last one what is left on top. The order of the
  // selection therefore matters.
  const [first] = cards;
  const last = cards.at(-1);
  // Also the way out when none of the selected ids belongs to a card of the hand.
  if (!first || !last) return '';
  if (isForbiddenEnd(game, game.hand.length, cards)) return FORBIDDEN_END;
  const { rules, attack, duelFinish, currentPlayerId, hand } = game;
  const duel = handsInPlay(game) === 2;
  const emptiesHand = cards.length === hand.length;

  if (duelFinish && duelFinish.responderId === currentPlayerId) {
    return 'Double Zobra : deux cartes à chacun, pénalités et blocages effacés. Le premier finissant reprend ; le jeu libre d’un dernier Valet reste acquis.';
  }
  if (first.rank === '7' || first.rank === 'JOKER') {
    // Sevens add up, a joker counts once. Two sevens at a penalty of 2 add 4, and on top of an
    // attack of 2 the sentence announces 6.
    const added = first.rank === '7' ? cards.length * rules.sevenPenalty : rules.jokerPenalty;
    const passedOn = `L’attaque passe à ${(attack?.amount ?? 0) + added} cartes.`;
    // With more than two hands in play, emptying the hand this way is confirmed at once. In a duel
    // that addition is left out.
    const qualifies = emptiesHand && handsInPlay(game) > 2;
    return qualifies ? `${passedOn} Zobra validé : seuls les autres joueurs répondront.` : passedOn;
  }
  // Each of these defences depends on a rule of the game. With its rule off, the card falls
  // through to the ordinary sentences below.
  if (attack) {
    if (first.rank === 'K' && rules.kingTransfers) {
      return `Les ${attack.amount} cartes passent au joueur suivant.`;
    }
    if (first.rank === 'Q' && rules.queenTargets) {
      return `Vous choisirez qui recevra les ${attack.amount} cartes. Le tour reprendra après cette cible.`;
    }
    if (first.rank === 'J' && rules.jackBlocksJoker) return 'Le valet annule cette attaque.';
  }
  if (last.rank === 'J') {
    return emptiesHand
      ? 'Votre dernier valet laisse la famille libre.'
      : 'Vous choisirez la famille après validation.';
  }
  // Must come before the test for an empty hand: a last ace played alone in a duel forces a draw,
  // so announcing a Zobra would be wrong.
  if (first.rank === 'A') return acePreview(game, cards, last);
  if (emptiesHand) {
    return duel
      ? 'Zobra ! L’adversaire a 20 secondes pour répondre avec sa dernière carte si elle convient : deux cartes à chacun, puis reprise sans pénalité ni blocage.'
      : 'Votre main sera vide : Zobra !';
  }
  return `${cards.length} carte${cards.length > 1 ? 's' : ''} dans l’ordre indiqué. Confirmez pour les poser.`;
}

function acePreview(game: GameView, cards: Card[], last: Card): string {
  const { rules, hand, aceAttack, drawnCardId } = game;
  // With more than two hands the blocks add up and move on: one pending block and one ace give 2.
  // The companion rules below are for duels only.
  if (handsInPlay(game) > 2) {
    return `Blocage de ${(aceAttack?.count ?? 0) + cards.length} tour(s) transmis au suivant.`;
  }
  if (drawnCardId) {
    return 'As pioché seul : une nouvelle carte est piochée obligatoirement, puis le tour finit sans la rejouer.';
  }
  if (last.rank === 'A') {
    // Looks for a companion among the cards not yet selected. The comparison is by object, so it
    // relies on the selection holding the same card objects as the hand.
    return hand.some((card) => !cards.includes(card) && canAccompanyAce(last, card))
      ? 'Ajoutez une carte de la famille du dernier As, ou le joker de sa couleur, pour accompagner la pose.'
      : 'Sans compagnon : pioche obligatoire d’une carte puis fin du tour, sans rejouer.';
  }
  if (last.rank === 'JOKER') {
    return `Le joker de même couleur accompagne le dernier As. Il crée une attaque de ${rules.jokerPenalty} cartes.`;
  }
  if (last.rank === '7') {
    return `Le 7 de même famille accompagne le dernier As. Il crée une attaque de ${rules.sevenPenalty} cartes.`;
  }
  if (last.rank === '2' && rules.twoWild) {
    return 'Le 2 de même famille accompagne l’As et reste visible comme une carte ordinaire.';
  }
  // Also reached by a 2 when twoWild is off, which then counts as any other card of the suit.
  return 'La carte de même famille ferme la chaîne d’As ; aucun blocage en duel.';
}
