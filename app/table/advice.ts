/*
 * Chooses the help text for the page or the table on show. At a table, control passes from
 * mascotHint through tableHint and gameGuidance to turnGuidance, and on to attackGuidance or
 * duelGuidance where those apply. Each step returns at the first case that fits, so the order of
 * the tests is the order of importance: the end of the game comes before elimination, and a
 * pending penalty before any ordinary move. The functions keep nothing between calls; the answer
 * follows from the page state, the turn clock state and the game view at that moment.
 */
import { canDoubleAtTwo, cardColor, type GameView, type Rank, SUIT_NAME } from '../../shared/game';
import { gameView } from '../core/game-view';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { canReclaimTurn } from '../core/turn-clock-state';
import { handsInPlay, isPlayable } from './hand/selection';
import { cardCount } from './seat-labels';

const SETUP_HINT =
  'Plus la banque est fournie, plus la partie sera confortable. Le calcul se met à jour dès que vous changez la distribution.';
const SALON_HINT =
  'Certains objets sont offerts. Vous pouvez prévisualiser les objets premium avant tout achat. Je reste toujours à vos côtés !';
/**
 * Pages that share a text point to the same constant. A route without an entry, including "game"
 * while no view exists, gets the general text in mascotHint.
 */
const HINTS: Record<string, string> = {
  rules: SETUP_HINT,
  setup: SETUP_HINT,
  salon: SALON_HINT,
  shop: SALON_HINT,
};

/** What Pimlo says on the page on show. */
export function mascotHint(): string {
  // Off the game route this is false and gameView() is not called. On it, a missing view also
  // falls through to the hints by route.
  const game = state.page.route === 'game' && gameView();
  if (game) return tableHint(game, currentIdentity());
  return (
    HINTS[state.page.route] ??
    'Besoin d’un coup de main ? Le didacticiel vous apprend les règles avec des cartes à essayer. Vous pouvez aussi lancer une partie contre les robots.'
  );
}

/** Who comes back to a hand that a robot plays learns first how to have it again. */
export const tableHint = (game: GameView, me: string): string =>
  canReclaimTurn()
    ? 'Un robot joue votre main pendant votre absence. Touchez « Reprendre » pour jouer de nouveau.'
    : gameGuidance(game, me);

/** One sentence for the player's present situation. */
export function gameGuidance(game: GameView, me: string): string {
  // An id that matches no player in the view still gives a readable sentence, thanks to the
  // general word for an opponent.
  const nameOf = (id: string) => game.players.find((player) => player.id === id)?.name ?? 'votre adversaire';
  const { phase, duelFinish, currentPlayerId } = game;
  if (phase === 'tournamentOver') {
    return 'La partie est terminée. Retrouvez le résultat et lancez une nouvelle partie.';
  }
  // With the end of the game handled above, this takes every other phase but play. Everything
  // below can rely on a round in progress.
  if (phase !== 'playing') {
    return 'La manche est terminée. Les joueurs qualifiés peuvent reprendre la manche suivante.';
  }
  // Tested before the pending Zobra, so an eliminated player reads the spectator text even while
  // two others settle a duel.
  if (game.eliminatedIds.includes(me)) {
    return 'Vous êtes éliminé de cette partie. Vous pouvez suivre les joueurs encore à la table.';
  }
  // Without a pending finish the optional chaining gives undefined, which equals no player id, so
  // the test fails as it should.
  if (duelFinish?.responderId === me) {
    return 'Vous avez 20 secondes pour répondre au Zobra avec votre dernière carte. Pimlo donne deux cartes à chacun, pénalités et blocages effacés ; le premier finissant reprend. Le jeu libre d’un dernier Valet reste acquis. Vous pouvez aussi laisser la victoire à votre adversaire.';
  }
  // Reached by everyone but the responder. It must stay above the finishedIds test: a player who
  // has just emptied their hand would otherwise read that the others play on, with no word of the
  // possible answer.
  if (duelFinish) {
    return `Zobra en attente : ${nameOf(duelFinish.responderId)} peut encore poser sa dernière carte. Réponse possible pendant 20 secondes. Deux mains vides : deux cartes à chacun, pénalités et blocages effacés, puis le premier finissant reprend.`;
  }
  if (game.finishedIds.includes(me)) {
    return 'Votre main est vide ! Les autres joueurs continuent ; le dernier avec des cartes sera éliminé.';
  }
  // From here on the player is the one whose turn it is. turnGuidance takes no identity and
  // depends on this test having been made.
  if (currentPlayerId !== me) {
    return `Au tour de ${nameOf(currentPlayerId)}. Vos cartes seront disponibles à votre tour.`;
  }
  return turnGuidance(game);
}

/**
 * Expects the view of the player on turn. The special situations come first, then single cards
 * worth explaining, then the suit or joker to follow, and last the general rule for the number of
 * active hands.
 */
function turnGuidance(game: GameView): string {
  const { rules, attack, aceAttack, drawnCardId, requiredSuit, top } = game;
  const legal = game.hand.filter((card) => isPlayable(game, card));
  // Asks for a playable card of that rank, not just one in the hand. A 7 that isPlayable refuses
  // is not offered as an answer.
  const holds = (rank: Rank) => legal.some((card) => card.rank === rank);
  if (attack) return attackGuidance(game, attack.amount, holds);
  if (aceAttack) {
    const answer = holds('A')
      ? 'Vous pouvez répondre avec un As pour transférer et augmenter le blocage, ou passer.'
      : 'Passez ce tour ; seuls vos propres tours comptent pour ce blocage.';
    return `Vous êtes visé par ${aceAttack.count} tour(s) de blocage. ${answer}`;
  }
  if (drawnCardId) {
    // If the drawn id is not in the hand, drawn is undefined and the ordinary sentence for a drawn
    // card is used.
    const drawn = game.hand.find(({ id }) => id === drawnCardId);
    return drawn?.rank === 'A' && handsInPlay(game) === 2
      ? 'Cet As pioché peut être posé seul, même avec un compagnon en main. Cela impose une autre pioche d’une carte et termine le tour sans rejouer. Vous pouvez aussi garder l’As.'
      : 'La carte que vous venez de piocher est jouable. Posez-la seule immédiatement ou gardez-la pour terminer votre tour.';
  }
  if (game.freePlay) {
    return 'Le dernier valet laisse le jeu libre : choisissez une carte autorisée de votre main pour repartir.';
  }
  // Stands above the tests for a 2 and for a requested suit. With a playable joker and a playable
  // 2 in hand, only the joker is explained.
  if (holds('JOKER')) {
    return 'Hors pénalité, le joker rouge se pose sur cœur ou carreau, le noir sur trèfle ou pique. En défense sur un 7 ou un joker, les deux jokers répondent sans condition de famille ou de couleur.';
  }
  if (rules.twoWild && holds('2')) {
    return 'Votre 2 passe-partout peut être posé seul sous la pile. La carte visible et la famille demandée restent la référence. Avec un As de sa famille à deux mains actives, le 2 reste au-dessus comme un 2 ordinaire. Vous pouvez aussi piocher.';
  }
  // The tests above for a joker and a 2 need a playable card, so an empty list always gets this
  // far. The texts below may therefore speak of choosing a card.
  if (!legal.length) {
    const after = rules.playDrawnCard
      ? 'Vous pourrez la poser tout de suite si elle convient.'
      : 'Votre tour se terminera après la pioche.';
    return `Aucune carte jouable : piochez une seule carte. ${after}`;
  }
  if (requiredSuit) {
    return `Famille demandée : ${SUIT_NAME[requiredSuit]}. Choisissez une carte éclairée de votre main ; les cartes non autorisées sont désactivées.`;
  }
  if (top.rank === 'JOKER') {
    // The colour word and its two suits are picked as a pair, so they cannot disagree: a red joker
    // gives "rouge" with hearts and diamonds.
    const [colour, families] =
      cardColor(top) === 'red' ? ['rouge', 'cœur ou de carreau'] : ['noir', 'pique ou de trèfle'];
    return `Le joker ${colour} laisse jouer une carte de ${families}, quelle que soit sa valeur. Les cartes passe-partout autorisées restent possibles.`;
  }
  return handsInPlay(game) === 2
    ? duelGuidance(game)
    : 'Continuez la famille ou changez avec une valeur identique. À plus de deux mains actives, posez une seule carte par tour, sans enchaînement. Exemple : joker noir → le joueur visé paie et passe → le suivant peut poser un 7 noir pour une nouvelle attaque de deux cartes. Vous pouvez aussi choisir de piocher une carte.';
}

/**
 * Lists the defences that the hand really offers. The 7 and the joker need only a playable card;
 * king, queen and jack also need their rule switched on.
 */
function attackGuidance({ rules }: GameView, amount: number, holds: (rank: Rank) => boolean): string {
  // Each entry is either a phrase or a falsy value, and the filter removes the latter before the
  // join. With a sevenPenalty of 2, a playable 7 and a playable king under kingTransfers, the list
  // reads "le 7 ajoute 2 cartes ; le roi transmet au joueur suivant".
  const answers = [
    holds('7') && `le 7 ajoute ${rules.sevenPenalty} cartes`,
    holds('JOKER') && `le joker ajoute ${rules.jokerPenalty} cartes`,
    rules.kingTransfers && holds('K') && 'le roi transmet au joueur suivant',
    rules.queenTargets && holds('Q') && 'la reine choisit la cible',
    rules.jackBlocksJoker && holds('J') && 'le valet annule cette attaque',
  ].filter(Boolean);
  const advice = answers.length
    ? `Dans votre main : ${answers.join(' ; ')}. Toutes les défenses répondent sans famille ni couleur. Les transmissions conservent le montant ; après une Dame, le jeu reprend après la cible.`
    : 'Aucune défense jouable dans votre main : piochez la pénalité pour terminer votre tour.';
  return `Vous recevez ${cardCount(amount)} de pénalité. ${advice}`;
}

function duelGuidance(game: GameView): string {
  const { doubleAtTwo, aceChainsAtTwo } = game.rules;
  // The default holds when doubles are not allowed although the rule was not switched off. The two
  // branches below replace it.
  let doubles =
    'Cette manche a commencé à plus de deux : aucune double pose, même lorsqu’il ne reste que deux mains actives.';
  if (canDoubleAtTwo(game)) {
    doubles =
      'Cette manche commencée à deux autorise deux cartes de même valeur, sauf les Valets et les jokers. Les défenses Valet, Roi et Dame se posent seules.';
  } else if (doubleAtTwo === false) {
    doubles = 'La double pose est désactivée : posez une carte à la fois, sauf l’accompagnement d’un As.';
  }
  // Of chain and noChain exactly one is filled: either the way to chain aces is inserted, or a
  // sentence says that chains are off.
  const chain = aceChainsAtTwo
    ? ', ou sélectionnez un As par famille (quatre maximum) puis une carte de la famille du dernier As'
    : '';
  const noChain = aceChainsAtTwo ? '' : ' Les chaînes de plusieurs As sont désactivées.';
  return `${doubles} L’As ne bloque personne. Accompagnez-le avec une carte de sa famille ou le joker de sa couleur${chain}. Sans accompagnement possible, piochez une carte et passez, même après votre dernier As.${noChain} Vous pouvez aussi choisir une pioche normale.`;
}
