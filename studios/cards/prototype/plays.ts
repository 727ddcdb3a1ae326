/*
 * Carries out a play already found legal, then its consequences. `executePlayCards` takes the
 * cards from the hand, puts them on the table and runs the one effect that fits; `finishPlay`
 * makes the calls for a hand of one or no cards and passes the turn on. A `Play` record carries
 * the facts between these steps, while the effects change `appState.match` in place. In an
 * exercise the human's play pauses between the two halves, and a possible Double Zobra takes over
 * the passing of the turn.
 */
import { advanceTurn, clearPenalty, giveTurn } from './match';
import { closeModal, openModal, renderAll, setPimloSpeech } from './page';
import { drawCardsForPlayer, formatCardShort, suitOf, validateMoveSelection } from './rules';
import { playSynthSound } from './sound';
import {
  appState,
  type Card,
  findNextActivePlayerIndex,
  getActivePlayersInRound,
  isDuelMode,
  logPublicEvent,
  type Player,
  type Suit,
  type SuitId,
} from './state';

/**
 * Until somebody registers, the match simply goes on.
 */
let drillPlayed = (goOn: () => void) => goOn();

/** Hears of the human's move in an exercise; `goOn` lets the match continue after it. */
export const onDrillPlay = (run: (goOn: () => void) => void) => {
  // There is room for one listener; a later one replaces it. It must call `goOn` sooner or later,
  // or the turn is never passed on.
  drillPlayed = run;
};

interface Play {
  /**
   * The hand has already lost the played cards when an effect sees it.
   */
  player: Player;
  /** In the order of play; the last one decides what happens. */
  cards: Card[];
  /**
   * Becomes the new reference card, except when a wild 2 goes under the pile.
   */
  last: Card;
  /**
   * Matters only for a Jack; null there means hearts.
   */
  chosenSuit: SuitId | null;
  /** Who has the turn next, when it isn't simply the next seat. */
  targetIdx: number | null;
  /**
   * Settled before the play changes anything, so that the effect and `finishPlay` judge by the
   * same mode.
   */
  inDuel: boolean;
  /** A lone ace of a duel: its player draws and can't finish with it. */
  isLoneAce: boolean;
}

const shortTexts = (cards: Card[], between: string) => cards.map(formatCardShort).join(between);

/** The suit that a Jack asks for; none when it was its player's last card, which sets the next one free. */
function demandSuit({ player, chosenSuit }: Play): Suit | null {
  const { match } = appState;
  // The Jack has already left the hand, so an empty hand means that it was the last card.
  match.freePlay = player.hand.length === 0;
  if (match.freePlay) return null;
  match.demandedSuit = chosenSuit ?? 'hearts';
  return suitOf(match.demandedSuit);
}

function cancelPenalty(play: Play): void {
  const { name } = play.player;
  // Kept for the announcement, since `clearPenalty` comes first.
  const amount = appState.match.activePenalty;
  clearPenalty();
  playSynthSound('defense');
  logPublicEvent(`🛡️ ANNONCE PUBLIQUE : ${name} a contré la pénalité de ${amount} cartes avec un Valet !`);
  setPimloSpeech(`${name} a contré la pénalité avec un Valet !`);
  const suit = demandSuit(play);
  logPublicEvent(
    suit
      ? `📢 ${name} demande la famille : ${suit.name} ${suit.symbol}.`
      : `✨ Dernier Valet posé par ${name} : le joueur suivant est en JEU LIBRE.`,
  );
}

/**
 * Only announces. The penalty stays as it is and `targetIdx` stays null, so the ordinary change of
 * turn brings it to the next seat.
 */
function passPenaltyOn({ player: { name } }: Play): void {
  const { activePenalty, players, currentTurnIdx } = appState.match;
  const next = players[findNextActivePlayerIndex(currentTurnIdx)]!;
  playSynthSound('defense');
  logPublicEvent(
    `👑 ${name} utilise un Roi et transmet la pénalité de +${activePenalty} cartes à ${next.name} !`,
  );
  setPimloSpeech(`${name} transmet la pénalité de +${activePenalty} cartes au joueur suivant avec un Roi !`);
}

function redirectPenalty(play: Play): void {
  const { activePenalty, players, currentTurnIdx } = appState.match;
  // Keeps a target that was chosen, seat 0 included, and fills in the next active seat otherwise.
  // It is written into the play because `finishPlay` hands it to `advanceTurn`.
  play.targetIdx ??= findNextActivePlayerIndex(currentTurnIdx);
  const { name } = play.player;
  const target = players[play.targetIdx]!;
  playSynthSound('defense');
  logPublicEvent(
    `👸 ${name} utilise une Dame et redirige la pénalité de +${activePenalty} cartes vers ${target.name} !`,
  );
  setPimloSpeech(`${name} redirige la pénalité de +${activePenalty} cartes vers ${target.name} !`);
}

function attackWithSevens({ player, cards }: Play): void {
  const { match, rules } = appState;
  // Adds to what is pending: with 2 cards a seven, two sevens on a penalty of 2 make 2 + 2 × 2 =
  // 6. Only sevens count, as an ace may have been laid before one in a duel.
  match.activePenalty += rules.penalty7 * cards.filter(({ rank }) => rank === '7').length;
  // A source already noted stays, so a seven on top of a joker leaves it at `JOKER`.
  match.penaltySourceType ??= '7';
  playSynthSound('penalty');
  logPublicEvent(
    `⚔️ ${player.name} pose ${shortTexts(cards, ' + ')} : pénalité cumulée de +${match.activePenalty} cartes !`,
  );
  setPimloSpeech(`Attaque au 7 ! La pénalité monte à +${match.activePenalty} cartes.`);
}

function attackWithJoker({ player, last }: Play): void {
  const { match, rules } = appState;
  match.activePenalty += rules.penaltyJoker;
  // Stays set when sevens are added later; `effectOf` lets a Jack cancel a penalty only while it
  // is.
  match.penaltyHasJoker = true;
  match.penaltySourceType = 'JOKER';
  playSynthSound('penalty');
  logPublicEvent(
    `🃏 ${player.name} attaque avec ${formatCardShort(last)} : pénalité cumulée de +${match.activePenalty} cartes !`,
  );
  setPimloSpeech(`Attaque au Joker ! Pénalité cumulée : +${match.activePenalty} cartes.`);
}

function imposeSuit(play: Play): void {
  const { name } = play.player;
  playSynthSound('card');
  // Comes before the messages because it also decides which one applies: it returns no suit when
  // the Jack emptied the hand.
  const suit = demandSuit(play);
  if (!suit) {
    logPublicEvent(`✨ ${name} termine sa main avec un Valet : le joueur suivant est en JEU LIBRE !`);
    return;
  }
  logPublicEvent(
    `📢 ${name} pose ${shortTexts(play.cards, ' + ')} et impose la famille ${suit.name} ${suit.symbol}.`,
  );
  setPimloSpeech(`${name} impose la famille ${suit.name} !`);
}

function layAces({ player, cards, last, inDuel, isLoneAce }: Play): void {
  const { match } = appState;
  const { name } = player;
  // Holds for several aces without a companion as well; they cost one card in all. No block is
  // added in a duel, with or without a companion.
  if (isLoneAce) {
    drawCardsForPlayer(player, 1, 'As sans accompagnement en Duel');
    logPublicEvent(
      `⚠️ En duel, ${name} a posé un As sans carte d’accompagnement : pioche obligatoire d’1 carte et fin du tour !`,
    );
    setPimloSpeech(
      'En duel, un As sans accompagnement oblige à piocher 1 carte et interdit de gagner dessus !',
    );
  } else if (inDuel) {
    playSynthSound('card');
    logPublicEvent(`⚔️ En duel, ${name} joue une chaîne d’As accompagnée : ${shortTexts(cards, ' → ')}.`);
    setPimloSpeech(`Belle maîtrise de l’As en duel avec son accompagnement ${formatCardShort(last)} !`);
  } else {
    // Adds up over an unbroken chain: two aces laid on a block of 1 make 3.
    match.activeAceBlocks += cards.length;
    playSynthSound('penalty');
    logPublicEvent(
      `🛑 ${name} pose ${cards.length} As : blocage cumulé de ${match.activeAceBlocks} tour(s) !`,
    );
    setPimloSpeech(
      `As posé ! Le joueur suivant doit contrer avec un As ou sauter ${match.activeAceBlocks} tour(s).`,
    );
  }
}

function layPlainCards({ player, cards }: Play): void {
  playSynthSound('card');
  logPublicEvent(`🃏 ${player.name} pose ${shortTexts(cards, ' + ')}.`);
}

/** What these cards do; against a penalty a Jack, a King and a Queen defend. */
function effectOf({ cards, last }: Play): (play: Play) => void {
  const { match, rules } = appState;
  // Defences are looked at before the ordinary effects, or a Queen would be laid as a plain card
  // and a Jack would only impose a suit. A Jack against a penalty without a joker is no defence
  // here and falls through to `imposeSuit`, which leaves the penalty standing.
  if (match.activePenalty > 0) {
    if (last.rank === 'J' && rules.jackDefense && match.penaltyHasJoker) return cancelPenalty;
    if (last.rank === 'K' && rules.kingDefense) return passPenaltyOn;
    if (last.rank === 'Q' && rules.queenDefense) return redirectPenalty;
  }
  // The last card is asked before the first: A♥ with 7♥ attacks as a seven, while A♥ with 5♥ gets
  // to the aces.
  if (last.rank === '7') return attackWithSevens;
  if (last.isJoker) return attackWithJoker;
  if (last.rank === 'J') return imposeSuit;
  return cards[0]!.rank === 'A' ? layAces : layPlainCards;
}

/** A wild 2 goes under the pile: the table stays as it was. */
function slideUnderPile({ player, last }: Play): void {
  const { match } = appState;
  // The reference card isn't touched, nor are a demanded suit, a joker's colour or free play, so
  // the next player faces the same demands as this one did.
  match.discardPile.push(last);
  match.underPileCard = last;
  const reference = formatCardShort(match.referenceCard);
  playSynthSound('card');
  logPublicEvent(
    `🃏 ${player.name} glisse un ${formatCardShort(last)} (2 passe-partout) sous la pile. La référence ${reference} est conservée.`,
  );
  setPimloSpeech(
    `${player.name} a utilisé un 2 passe-partout sous la pile ! La carte de référence reste ${reference}.`,
  );
}

function layOnTable(cards: Card[]): void {
  const { match } = appState;
  // The reference card is kept apart from the pile and joins it only when replaced. With 4♣ on the
  // table, playing A♣ and 9♣ puts 4♣ and A♣ on the pile and makes 9♣ the reference.
  if (match.referenceCard) match.discardPile.push(match.referenceCard);
  match.discardPile.push(...cards.slice(0, -1));
  match.referenceCard = cards.at(-1)!;
}

/** Carries out a play that has been found legal. */
export function executePlayCards(
  player: Player,
  cards: Card[],
  chosenSuit: SuitId | null = null,
  chosenTargetIdx: number | null = null,
): void {
  const { match, rules } = appState;
  const last = cards.at(-1)!;
  const inDuel = isDuelMode();
  // First and last both aces means that no companion follows, which also covers an ace played by
  // itself.
  const isLoneAce = inDuel && cards[0]!.rank === 'A' && last.rank === 'A';
  const play: Play = { player, cards, last, chosenSuit, targetIdx: chosenTargetIdx, inDuel, isLoneAce };
  const isWild = rules.twoWild && cards.length === 1 && last.rank === '2';
  match.selectedCardIds = [];
  match.justDrewCardId = null;
  // Compares the objects themselves, so `cards` must hold the very cards of the hand and not
  // copies. It has to happen before the effect, which reads from the hand whether this was the
  // last card.
  player.hand = player.hand.filter((card) => !cards.includes(card));
  // While a penalty or a block is pending, a 2 is laid on the table like other cards.
  if (isWild && match.activePenalty === 0 && match.activeAceBlocks === 0) slideUnderPile(play);
  else {
    layOnTable(cards);
    // Old demands end here, before the effect runs; done afterwards, this would wipe out the suit
    // or the free play that a Jack has just set.
    Object.assign(match, {
      underPileCard: null,
      freePlay: false,
      jokerColorConstraint: null,
      demandedSuit: null,
    });
    effectOf(play)(play);
  }
  // Robots' moves in an exercise don't wait; only the human's are handed to the listener.
  if (match.drillId && player.isHuman) drillPlayed(() => finishPlay(play));
  else finishPlay(play);
}

/** The calls that a play brings about, and the next turn. */
function finishPlay(play: Play): void {
  const { player, inDuel, isLoneAce } = play;
  // Counted after the effect, so the card drawn for a lone ace is included: a player who lays the
  // last ace that way and draws one calls Tinka. Should the draw bring nothing, the empty hand
  // still doesn't win.
  if (player.hand.length === 1) {
    playSynthSound('tinka');
    logPublicEvent(`🔥 ANNONCE PUBLIQUE : ${player.name} annonce TINKA (dernière carte) !`);
    setPimloSpeech(`🔥 TINKA pour ${player.name} ! Il ne lui reste plus qu’une seule carte !`);
  } else if (player.hand.length === 0 && !isLoneAce) {
    const opponent = getActivePlayersInRound().find((other) => other !== player);
    // The reference card is already the new one, so this asks whether the opponent's last card
    // answers the play just made.
    if (inDuel && opponent?.hand.length === 1 && validateMoveSelection(opponent.hand, opponent.hand).valid) {
      // Returns without `advanceTurn`, because the handler passes the turn on itself, perhaps only
      // after a dialog.
      handlePotentialDoubleZobra(player, opponent, opponent.hand[0]!);
      return;
    }
    callZobra(player);
  }
  advanceTurn(play.targetIdx);
}

function callZobra(player: Player): void {
  // Set first, so that the active players asked for below reflect it.
  player.status = 'ZOBRA';
  playSynthSound('zobra');
  logPublicEvent(`🏆 ANNONCE PUBLIQUE : ${player.name} annonce ZOBRA et vide sa main !`);
  setPimloSpeech(`🏆 ZOBRA validé pour ${player.name} ! Qualifié pour la suite.`);
  const active = getActivePlayersInRound();
  // With fewer than two players still active there is no play left to watch. Otherwise the first
  // of them is shown to the human.
  if (!player.isHuman || active.length < 2) return;
  appState.match.observedPlayerId = active[0]!.id;
  logPublicEvent(`👁️ Droit d’observation Post-Zobra activé en lecture seule pour ${player.name}.`);
}

/** The last card of a duel can be answered by the opponent's last one. */
export function handlePotentialDoubleZobra(
  firstFinisher: Player,
  responder: Player,
  responderCard: Card,
): void {
  const card = formatCardShort(responderCard);
  logPublicEvent(
    `⚡ Situation de DOUBLE ZOBRA détectée ! ${firstFinisher.name} a posé sa dernière carte, mais ${responder.name} détient une réponse légale (${card}) !`,
  );
  // Robots and players who have given up aren't asked; the answer is laid for them at once.
  if (responder.isBot || responder.forfeited) {
    triggerDoubleZobraRedistribution(firstFinisher, responder, responderCard);
    return;
  }
  // The turn hasn't moved on, so the table is drawn here to show the last card behind the
  // question.
  renderAll();
  openModal(
    '⚡ DOUBLE ZOBRA POSSIBLE !',
    `${firstFinisher.name} vient de poser sa dernière carte (${formatCardShort(appState.match.referenceCard)}). Ta dernière carte (${card}) est une réponse légale ! Veux-tu la poser pour déclencher le Double Zobra (Pimlo distribuera +2 cartes à chacun et la manche continuera) ou laisser la victoire à ton adversaire ?`,
    [
      {
        label: '⚡ Répondre & Déclencher Double Zobra (+2 cartes)',
        className: 'primary',
        onClick() {
          closeModal();
          triggerDoubleZobraRedistribution(firstFinisher, responder, responderCard);
        },
      },
      {
        label: `🏳️ Laisser la victoire à ${firstFinisher.name}`,
        onClick() {
          closeModal();
          // The status was held back until this answer, since a Double Zobra would have kept the
          // first player in the round.
          firstFinisher.status = 'ZOBRA';
          advanceTurn();
        },
      },
    ],
  );
}

export function triggerDoubleZobraRedistribution(
  firstFinisher: Player,
  responder: Player,
  responderCard: Card,
): void {
  const { match } = appState;
  // The responder held only this card and the first finisher none, so after the draws below each
  // has up to 2 cards.
  responder.hand = [];
  layOnTable([responderCard]);
  // The answering card goes on the table without passing through `effectOf`: a seven or a joker
  // adds no penalty and an ace no block. A Jack alone has a consequence, free play.
  clearPenalty();
  match.underPileCard = null;
  match.activeAceBlocks = 0;
  if (responderCard.rank === 'J') {
    match.freePlay = true;
    match.demandedSuit = null;
  }
  drawCardsForPlayer(firstFinisher, 2, 'Double Zobra Pimlo');
  drawCardsForPlayer(responder, 2, 'Double Zobra Pimlo');
  playSynthSound('zobra');
  logPublicEvent(
    `⚡ DOUBLE ZOBRA ! ${responder.name} a répondu avec ${formatCardShort(responderCard)}. Pimlo distribue 2 cartes supplémentaires à chacun et ${firstFinisher.name} reprend le tour !`,
  );
  setPimloSpeech(
    `⚡ DOUBLE ZOBRA ! Personne ne lâche rien : je donne 2 cartes supplémentaires à chacun et ${firstFinisher.name} reprend la main !`,
  );
  // The seat on turn is still the first finisher's, as `finishPlay` returned before advancing; the
  // turn is given again without moving it.
  giveTurn();
}
