/*
 * Decides what is done on a turn, for robots and for the human. A robot's turn starts from a
 * timer, set whenever a turn is ready; the human's starts from a click, and a Jack or a Queen may
 * first ask a question in a dialog. Both ways lead to `executePlayCards`, or to a draw that is
 * mostly followed by `advanceTurn`. They share `appState.match`, where `justDrewCardId` marks a
 * drawn card that may still be played in the same turn.
 */
import { advanceTurn, cancelRobotMove, clearPenalty, onTurnReady } from './match';
import { closeModal, openModal, renderAll, setPimloSpeech } from './page';
import { executePlayCards } from './plays';
import { drawCardsForPlayer, formatCardShort, validateMoveSelection } from './rules';
import { playSynthSound } from './sound';
import { appState, type Card, isDuelMode, type Player, SUITS, type SuitId } from './state';

/** Arms the next move when a robot plays the seat whose turn it is. */
export function scheduleBotIfNeeded(): void {
  const { match, rules } = appState;
  // Comes before the checks, so that a move armed earlier is dropped even when the seat now on
  // turn needs no robot.
  cancelRobotMove();
  const player = match.players[match.currentTurnIdx];
  if (player?.status !== 'ACTIVE' || !(player.isBot || player.tempBotRelay)) return;
  // A pace of 0 counts as not set and gives 1200 ms. The timer keeps the player and not the seat,
  // and `executeBotTurn` checks that it is still that player's turn.
  match.botTimeoutId = setTimeout(() => executeBotTurn(player), rules.botPaceMs || 1200);
}

onTurnReady(scheduleBotIfNeeded);

const isLegal = (cards: Card[], { hand }: Player) => validateMoveSelection(cards, hand).valid;

/** Draws what the pending penalty asks for; a joker on the table then asks for its colour. */
function payPenalty(player: Player, reason: string): number {
  const { match } = appState;
  // Read before `clearPenalty`, because the draw and the caller's message still need the number.
  const amount = match.activePenalty;
  clearPenalty();
  if (match.referenceCard?.isJoker) match.jokerColorConstraint = match.referenceCard.color;
  drawCardsForPlayer(player, amount, reason);
  return amount;
}

/** Draws one card, which may be played at once when the rules say so. */
function drawOne(player: Player): Card | undefined {
  // The draw may bring nothing, so callers must expect `undefined`. Without the rule
  // `playDrawnCard` the id isn't noted, and the card can't be played this turn.
  const [card] = drawCardsForPlayer(player, 1, 'Pioche normale');
  if (card && appState.rules.playDrawnCard) appState.match.justDrewCardId = card.id;
  return card;
}

/** The suit that a robot holds most of; the first in its hand among equals. */
function commonestSuit(hand: Card[]): SuitId | null {
  // With 5♥ 6♠ 9♠ the counts are 1, 2, 2, so spades wins; with 5♥ 6♠ hearts does, being first. A
  // hand of nothing but jokers finds no suit and gives null, which `demandSuit` turns into hearts.
  const suits = hand.filter(({ isJoker }) => !isJoker).map(({ suit }) => suit);
  const count = (wanted: SuitId) => suits.filter((suit) => suit === wanted).length;
  const most = Math.max(...suits.map(count));
  return suits.find((suit) => count(suit) === most) ?? null;
}

function answerPenalty(bot: Player): void {
  // The first legal card in hand order is taken, whether it defends or adds to the penalty. No
  // target is passed on, so a Queen sends the penalty to the next active seat.
  const answer = bot.hand.find((card) => isLegal([card], bot));
  if (answer) {
    executePlayCards(bot, [answer], answer.rank === 'J' ? commonestSuit(bot.hand) : null);
    return;
  }
  payPenalty(bot, 'Pénalité');
  advanceTurn();
}

/** The first play that a hand offers: one card, or in a duel an ace with its companion. */
function firstPlay(bot: Player): Card[] | undefined {
  // In a duel an ace is tried only with the first plain card of its own suit; without one it is
  // passed over, since a lone ace would cost a card.
  const isDuel = isDuelMode();
  for (const card of bot.hand) {
    if (!isDuel || card.rank !== 'A') {
      if (isLegal([card], bot)) return [card];
      continue;
    }
    const companion = bot.hand.find(
      ({ isJoker, rank, suit }) => !isJoker && rank !== 'A' && suit === card.suit,
    );
    if (companion && isLegal([card, companion], bot)) return [card, companion];
  }
  return undefined;
}

function playOrDraw(bot: Player): void {
  const cards = firstPlay(bot);
  if (cards) {
    const [first] = cards;
    // The suit of the first other card that is no joker: with J♣, a joker and 8♦ the Jack asks for
    // diamonds. If nothing else is left, spades is passed.
    const next = bot.hand.find((card) => card !== first && !card.isJoker);
    executePlayCards(bot, cards, first!.rank === 'J' ? (next?.suit ?? 'spades') : null);
    return;
  }
  // A robot that takes over after the human has drawn doesn't draw again.
  const drawn = appState.match.justDrewCardId ? undefined : drawOne(bot);
  // An ace drawn in a duel is kept, as it would be played alone. A drawn Jack is played without a
  // suit, so `demandSuit` asks for hearts.
  const mayPlay = drawn && appState.match.justDrewCardId && !(isDuelMode() && drawn.rank === 'A');
  if (mayPlay && isLegal([drawn], bot)) executePlayCards(bot, [drawn]);
  else advanceTurn();
}

export function executeBotTurn(bot: Player): void {
  const { match } = appState;
  // The turn may have moved on between the arming of the timer and now.
  if (match.players[match.currentTurnIdx] !== bot) return;
  // Blocks come before a penalty. A robot without an ace just ends its turn; one whose aces are
  // all refused draws a card first.
  if (match.activeAceBlocks > 0) {
    const aces = bot.hand.filter(({ rank }) => rank === 'A');
    const ace = aces.find((card) => isLegal([card], bot));
    if (ace) {
      executePlayCards(bot, [ace]);
      return;
    }
    if (aces.length > 0) drawCardsForPlayer(bot, 1, 'Pioche normale');
    advanceTurn();
  } else if (match.activePenalty > 0) answerPenalty(bot);
  else playOrDraw(bot);
}

/** The human, when it is for them to act. */
function humanToAct(): Player | null {
  const { players, currentTurnIdx } = appState.match;
  const player = players[currentTurnIdx];
  return player?.isHuman && !player.tempBotRelay && player.status === 'ACTIVE' ? player : null;
}

export function handleHumanDrawClick(): void {
  const { match } = appState;
  const human = humanToAct();
  if (!human) {
    setPimloSpeech('Patiente un instant : ce n’est pas ton tour d’agir.');
    return;
  }
  if (match.justDrewCardId) {
    setPimloSpeech(
      'Tu as déjà pioché une carte ce tour-ci : joue-la si elle est valide ou clique sur « Garder la carte & Finir le tour ».',
    );
    return;
  }
  // Paying takes the whole turn: none of the cards drawn can be played before the next player's.
  if (match.activePenalty > 0) {
    const amount = payPenalty(human, 'Règlement de la pénalité');
    setPimloSpeech(`Tu as pioché la pénalité de ${amount} cartes. Ton tour est terminé.`);
    advanceTurn();
    return;
  }
  const card = drawOne(human);
  // The turn stays open here. The card is already selected, and the noted id makes a second click
  // on the pile be refused.
  if (card && match.justDrewCardId && isLegal([card], human)) {
    match.selectedCardIds = [card.id];
    setPimloSpeech(
      `Tu as pioché ${formatCardShort(card)} ! Comme elle est jouable, tu peux la poser immédiatement ou la garder.`,
    );
    renderAll();
    return;
  }
  setPimloSpeech('Carte piochée conservée en main. Fin de ton tour.');
  advanceTurn();
}

function askSuit(human: Player, cards: Card[]): void {
  openModal(
    '🃏 Choix de la Famille (Valet)',
    'Quelle famille souhaites-tu imposer au joueur suivant ?',
    SUITS.map(({ id, name, symbol, color }) => ({
      label: `${symbol} ${name}`,
      className: color === 'red' ? 'danger' : undefined,
      onClick() {
        // All dialogs share one overlay, so closing after the play would also take away a dialog
        // that the play had opened.
        closeModal();
        executePlayCards(human, cards, id);
      },
    })),
  );
}

function askTarget(human: Player, cards: Card[], targets: Player[]): void {
  const { activePenalty, players } = appState.match;
  openModal(
    '👸 Redirection de Pénalité (Dame)',
    `Choisis l’adversaire actif vers qui rediriger la pénalité de +${activePenalty} cartes :`,
    targets.map((target) => ({
      label: `🎯 ${target.name}`,
      onClick() {
        closeModal();
        // The seat in `players` is needed, not the place among the targets: if seat 1 is out, the
        // first button stands for seat 2.
        executePlayCards(human, cards, null, players.indexOf(target));
      },
    })),
  );
}

export function handleHumanPlaySelected(): void {
  const { match, rules } = appState;
  const human = humanToAct();
  if (!human) {
    setPimloSpeech('Ce n’est pas ton tour de jouer !');
    return;
  }
  // Goes through the selection and not the hand, because the order of choosing is the order of
  // play and the last card decides. Ids that are no longer in the hand drop out.
  const cards = match.selectedCardIds.flatMap((wanted) => human.hand.filter(({ id }) => id === wanted));
  const result = validateMoveSelection(cards, human.hand);
  if (!result.valid) {
    playSynthSound('penalty');
    setPimloSpeech(`⚠️ Coup refusé : ${result.reason}`);
    return;
  }
  // Relies on `validateMoveSelection` having refused an empty selection.
  const { rank } = cards.at(-1)!;
  // Questions are asked only where the answer matters: a Jack that empties the hand demands no
  // suit, and with a single opponent a Queen has nowhere else to go.
  const targets = match.players.filter((player) => player.status === 'ACTIVE' && player !== human);
  if (rank === 'J' && cards.length < human.hand.length) askSuit(human, cards);
  else if (rank === 'Q' && match.activePenalty > 0 && rules.queenDefense && targets.length > 1)
    askTarget(human, cards, targets);
  else executePlayCards(human, cards);
}
