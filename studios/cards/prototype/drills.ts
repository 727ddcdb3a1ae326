/*
 * Sets up fixed positions for practising one rule each and rewards the player who solves them.
 * `startTutorialDrill` writes a position from `DRILLS` over the running match, and
 * `completeDrill`, handed to the plays module on loading, answers the right move. The two are tied
 * by `match.drillId`, which is set at the start and becomes null on completion. The match then
 * waits until the player picks a button in the dialog.
 */
import { cancelRobotMove, clearTable, seatPlayer } from './match';
import {
  closeModal,
  openModal,
  renderAll,
  setPimloSpeech,
  switchTab,
  updateTutorialProgressUI,
} from './page';
import { onDrillPlay } from './plays';
import { buildDecks, cardsNamed } from './rules';
import { playSynthSound } from './sound';
import { appState, type DrillId, logPublicEvent, type Match } from './state';

interface Drill {
  task: string;
  /** The first seat is the human's. */
  seats: [name: string, hand: string][];
  /**
   * One card in the notation of the hands; only the first card read from it is used.
   */
  reference: string;
  /**
   * Spread into the match when the exercise starts. The duel has none, and spreading undefined
   * adds nothing.
   */
  penalty?: Pick<Match, 'activePenalty' | 'penaltyHasJoker' | 'penaltySourceType'>;
}

/**
 * The record type demands an entry for each `DrillId`. Hands are written with Q and K, while the
 * French tasks call the same cards D and R, so `Q♠` in the hand is the `D♠` of the text.
 */
const DRILLS: Record<DrillId, Drill> = {
  drill7: {
    task: 'EXERCICE 1 : Tu subis une attaque au 7 (+2 cartes). Sélectionne ton 7♠ ou ton Joker Rouge (cumul mixte) pour surenchérir !',
    seats: [
      ['Vous (Élève)', '7♠ JOKER♥ 9♣'],
      ['Pimlo Bot 🤖', '10♥ 4♦'],
      ['Amina 🤖', '8♠ 5♣'],
    ],
    reference: '7♥',
    penalty: { activePenalty: 2, penaltyHasJoker: false, penaltySourceType: '7' },
  },
  drillKing: {
    task: 'EXERCICE 2 : Tu reçois +4 cartes de pénalité. Pose ton Roi (R♦) pour transmettre la pénalité intacte au joueur suivant (Lucas) !',
    seats: [
      ['Vous (Élève)', 'K♦ 6♣ 3♥'],
      ['Lucas 🤖', '9♠ 4♥'],
      ['Amina 🤖', '10♣ 2♦'],
    ],
    reference: 'JOKER♥',
    penalty: { activePenalty: 4, penaltyHasJoker: true, penaltySourceType: 'JOKER' },
  },
  drillQueen: {
    task: 'EXERCICE 3 : Pénalité de +6 cartes ! Pose ta Dame (D♠) et choisis vers quel adversaire actif (Lucas ou Sofia) rediriger la pénalité.',
    seats: [
      ['Vous (Élève)', 'Q♠ 5♥ 8♦'],
      ['Lucas 🤖', '10♠ 3♣'],
      ['Sofia 🤖', '6♥ 9♦'],
    ],
    reference: '7♠',
    penalty: { activePenalty: 6, penaltyHasJoker: true, penaltySourceType: 'JOKER' },
  },
  drillDuelAce: {
    task: 'EXERCICE 4 (DUEL) : Il ne reste que 2 joueurs actifs ! Sélectionne ta chaîne d’As (A♥ puis A♠) ET le 9♠ qui ferme la chaîne de la famille du dernier As.',
    seats: [
      ['Vous (Élève en Duel)', 'A♥ A♠ 9♠'],
      ['Pimlo Duel 🤖', '10♣ 4♦'],
    ],
    reference: '5♥',
  },
};

/** Puts the position of an exercise in place of the match under way. */
export function startTutorialDrill(drillId: DrillId): void {
  const { match } = appState;
  const { task, seats, reference, penalty } = DRILLS[drillId];
  // The old match is stopped and cleared before the new position is written. `Object.assign`
  // replaces only the fields it names, and clearing afterwards could undo them.
  cancelRobotMove();
  clearTable();
  // The match object is changed in place, so whoever holds it sees the exercise. Seat 0 becomes
  // `p_human` and has the turn; the others become `p_bot_1`, `p_bot_2` and so on.
  Object.assign(match, {
    isDrill: true,
    drillId,
    roundNumber: 1,
    bank: buildDecks(1),
    players: seats.map(([name, hand], at) =>
      seatPlayer(at === 0 ? 'p_human' : `p_bot_${at}`, name, cardsNamed(hand)),
    ),
    referenceCard: cardsNamed(reference)[0]!,
    currentTurnIdx: 0,
    ...penalty,
  });
  setPimloSpeech(task);
  logPublicEvent('🎓 Exercice Pimlo démarré : suis la consigne dans la bannière de Pimlo.');
  switchTab('game');
  renderAll();
}

/** The human has made a move of their own: the exercise is passed, once, and play may go on from there. */
function completeDrill(goOn: () => void): void {
  const { match, completedDrills } = appState;
  completedDrills[match.drillId!] = true;
  // Cleared only after it has served as the key above. `isDrill` stays true, so the match is still
  // marked as an exercise when play goes on.
  match.drillId = null;
  updateTutorialProgressUI();
  playSynthSound('zobra');
  setPimloSpeech('🎉 Exercice réussi ! Tu as appliqué la règle officielle de Korvane.');
  renderAll();
  openModal(
    '🎓 Exercice Pimlo Validé !',
    'Bravo ! Tu as correctement résolu cette situation avec le moteur officiel Korvane. Cet entraînement reste isolé de tes statistiques de tournoi.',
    [
      {
        label: 'Retour aux exercices',
        className: 'primary',
        // `goOn` is not called on this path, so the play that solved the exercise isn't carried
        // any further.
        onClick() {
          closeModal();
          switchTab('tutorial');
        },
      },
      {
        label: 'Continuer à jouer librement',
        onClick() {
          closeModal();
          goOn();
        },
      },
    ],
  );
}

// Runs when the module is loaded: importing it is enough to have exercises completed, and the
// plays module needn't know this one.
onDrillPlay(completeDrill);
