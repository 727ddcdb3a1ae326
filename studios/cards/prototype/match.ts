/*
 * Carries a tournament from deal to deal: it seats the players, deals a round, passes the turn on
 * and eliminates whoever is last to hold cards. startNewMatch sets up the shared match and ends in
 * giveTurn, which saves, renders and then calls the registered listener. After a move advanceTurn
 * looks for the next seat, skipping players blocked by aces, or closes the round when at most one
 * active player is left. The end of a round opens a dialog whose button deals again, so nothing
 * moves until somebody answers.
 */
import { closeModal, openModal, renderAll, saveOfflineState, setPimloSpeech, updateStatsUI } from './page';
import { buildDecks, formatCardShort } from './rules';
import { playSynthSound } from './sound';
import {
  appState,
  type Card,
  calculateBankReserve,
  findNextActivePlayerIndex,
  getActivePlayersInRound,
  isDuelMode,
  logPublicEvent,
  type Player,
} from './state';

const HUMAN = 'p_human';

const ROBOTS = [
  ...['Amina', 'Lucas', 'Sofia', 'Karim', 'Chloé', 'Yanis', 'Zivi', 'Hugo', 'Léa', 'Mehdi'],
  ...['Clara', 'Nolan', 'Sarah', 'Enzo', 'Maya', 'anis', 'Jade', 'Léo', 'Zoé'],
];

/**
 * Does nothing until onTurnReady is called. There is room for one listener, and a second
 * registration replaces the first.
 */
let turnReady = () => {};

/** Tells whoever moves the robots that a seat has the turn. */
export const onTurnReady = (run: () => void) => {
  turnReady = run;
};

export function cancelRobotMove(): void {
  const { match } = appState;
  clearTimeout(match.botTimeoutId ?? undefined);
  match.botTimeoutId = null;
}

export const seatPlayer = (id: string, name: string, hand: Card[] = []): Player => ({
  id,
  name,
  isHuman: id === HUMAN,
  isBot: id !== HUMAN,
  tempBotRelay: false,
  forfeited: false,
  status: 'ACTIVE',
  turnsToMiss: 0,
  hand,
});

/**
 * The three fields describe one attack and are reset together, so that no source remains without a
 * penalty.
 */
export function clearPenalty(): void {
  Object.assign(appState.match, { activePenalty: 0, penaltyHasJoker: false, penaltySourceType: null });
}

/** An empty table on which nothing is asked of anybody. */
export function clearTable(): void {
  clearPenalty();
  // Changes the match in place, since other modules keep a reference to it. The compiler does not
  // check these names against the match, so a misspelt one would pass unnoticed. Players, bank and
  // reference card are not touched.
  Object.assign(appState.match, {
    observedPlayerId: null,
    selectedCardIds: [],
    justDrewCardId: null,
    underPileCard: null,
    demandedSuit: null,
    freePlay: false,
    jokerColorConstraint: null,
    activeAceBlocks: 0,
    discardPile: [],
    publicLog: [],
  });
}

function seatTournament(): void {
  const { match, rules, profile } = appState;
  match.roundNumber = 1;
  // playerCount includes the human, who takes seat 0. The 19 names are enough for 20 seats; beyond
  // that they would repeat.
  match.players = [
    seatPlayer(HUMAN, profile.pseudo || 'Vous'),
    ...Array.from({ length: rules.playerCount - 1 }, (_, at) =>
      seatPlayer(`p_bot_${at + 1}`, `${ROBOTS[at % ROBOTS.length]} 🤖`),
    ),
  ];
}

function seatQualified(): void {
  const { match } = appState;
  match.roundNumber++;
  for (const player of match.players) {
    // Eliminated players keep their status and their seat, so the indexes of the others do not
    // shift between rounds.
    if (player.status !== 'ELIMINATED') player.status = 'ACTIVE';
    player.hand = [];
    player.turnsToMiss = 0;
  }
}

/** Turns up the first card; a card with a power goes under the bank, but not for ever. */
function openTable(): void {
  const { match, rules } = appState;
  const isUnsafe = ({ rank }: Card) => rules.safeStartCard && ['JOKER', '7', 'J', 'A'].includes(rank);
  let opening = match.bank.pop()!;
  for (let tries = 0; tries < 40 && isUnsafe(opening); tries++) {
    // The end of the array is the top of the bank, where cards are taken, and the start is the
    // bottom. The card goes back, so none is lost; after 40 tries whatever comes up is accepted.
    match.bank.unshift(opening);
    opening = match.bank.pop()!;
  }
  match.referenceCard = opening;
}

/** Deals a new tournament, or the next round among those still in it. */
export function startNewMatch(preserveQualifiers = false): void {
  const { match, rules } = appState;
  // Comes first, because a robot's move still waiting from the old table would otherwise be played
  // on the new one.
  cancelRobotMove();
  match.isDrill = false;
  match.drillId = null;
  if (preserveQualifiers) seatQualified();
  else seatTournament();
  // Also empties the public log, so it has to precede the announcement of the round.
  clearTable();
  const active = getActivePlayersInRound();
  let decks = rules.deckCount;
  // Adds packs, up to 8, until the bank keeps a card; the chosen rule itself is not changed. With
  // 12 players and 7 cards, one pack gives 54 − 84 − 1 = −31 and two give 23.
  while (decks < 8 && calculateBankReserve(decks, active.length, rules.cardsPerPlayer) <= 0) decks++;
  match.bank = buildDecks(decks);
  // Takes the top cards, reversed into the order in which they would have been drawn.
  // cardsPerPlayer must be at least 1, since a count of 0 would make splice take the whole bank.
  for (const player of active) player.hand = match.bank.splice(-rules.cardsPerPlayer).reverse();
  openTable();
  match.currentTurnIdx = match.players.indexOf(active[0]!);
  const mode = isDuelMode() ? '⚔️ Mode DUEL activé (2 joueurs actifs)' : `👥 ${active.length} joueurs actifs`;
  const reference = formatCardShort(match.referenceCard);
  logPublicEvent(`🏁 Manche ${match.roundNumber} lancée ! ${mode}. Carte de départ : ${reference}.`);
  setPimloSpeech(
    `Manche ${match.roundNumber} distribuée ! Référence : ${reference}. Banque : ${match.bank.length} cartes.`,
  );
  playSynthSound('card');
  giveTurn();
}

export function giveTurn(): void {
  saveOfflineState();
  renderAll();
  // Called last, so the listener finds the turn already saved and drawn. It runs for the human's
  // seat as well and has to tell the seats apart.
  turnReady();
}

/** Whether an ace keeps this player from the turn that has just reached him. */
function missesTurn(player: Player): boolean {
  const { match } = appState;
  const blocks = match.activeAceBlocks;
  if (blocks > 0) {
    // An ace in hand is enough to get the turn, and the block stays on the table for the player to
    // deal with.
    if (player.hand.some(({ rank }) => rank === 'A')) return false;
    // The whole block becomes the player's own debt, and the turn being missed is taken off below:
    // a block of 2 leaves 1 to miss at the next passage.
    player.turnsToMiss += blocks;
    match.activeAceBlocks = 0;
    logPublicEvent(
      `⛔ ${player.name} ne possède pas d’As pour contrer et passe son tour (blocage de ${blocks} tour(s)).`,
    );
  } else {
    // A penalty reaches its target all the same; the turns owed are missed afterwards.
    if (player.turnsToMiss === 0 || match.activePenalty > 0) return false;
    logPublicEvent(`⛔ ${player.name} est encore bloqué par l’As et passe son tour.`);
  }
  player.turnsToMiss--;
  setPimloSpeech(`${player.name} est bloqué par l’As et saute automatiquement son tour !`);
  return true;
}

/** A duel knows no ace blocks. */
function liftBlocks(): void {
  const { match } = appState;
  // Without this exit the change to a duel would be logged again at each turn between two players.
  if (match.activeAceBlocks === 0 && match.players.every(({ turnsToMiss }) => turnsToMiss === 0)) return;
  match.activeAceBlocks = 0;
  for (const player of match.players) player.turnsToMiss = 0;
  logPublicEvent('⚔️ Passage à 2 joueurs actifs (Duel) : les blocages d’As ne s’appliquent plus.');
}

/** Ends the turn and gives it to a chosen seat, or to the next one in the round. */
export function advanceTurn(targetOverrideIdx: number | null = null): void {
  const { match } = appState;
  match.selectedCardIds = [];
  match.justDrewCardId = null;
  const active = getActivePlayersInRound().length;
  if (active <= 2) liftBlocks();
  if (active <= 1) {
    handleEndOfRound();
    return;
  }
  // Seat 0 is a valid target, hence the test for null and not for a falsy value.
  let seat = targetOverrideIdx ?? findNextActivePlayerIndex(match.currentTurnIdx);
  // A chosen target can be blocked too. The loop ends because each seat skipped pays off one of
  // the turns it owes.
  while (missesTurn(match.players[seat]!)) seat = findNextActivePlayerIndex(seat);
  match.currentTurnIdx = seat;
  giveTurn();
}

/** Whoever still holds cards leaves the tournament; the others play on until one is left. */
export function handleEndOfRound(): void {
  const { match, profile } = appState;
  const { roundNumber: round, players, isDrill } = match;
  // Can be missing when nobody holds cards any more; the round then closes without an elimination
  // and the loser is shown as a dash.
  const eliminated = getActivePlayersInRound()[0];
  if (eliminated) {
    eliminated.status = 'ELIMINATED';
    logPublicEvent(
      `❌ Fin de la Manche ${round} : ${eliminated.name} possède encore des cartes et est éliminé du tournoi.`,
    );
  }
  if (!isDrill) profile.stats.rounds++;
  // Four players leave three qualified and another round; two leave one, and the tournament is
  // over.
  const qualified = players.filter(({ status }) => status === 'ZOBRA');
  const loser = eliminated?.name ?? '—';
  if (qualified.length > 1) {
    openModal(
      `✅ Manche ${round} terminée !`,
      `Qualifiés pour la Manche ${round + 1} : ${qualified.map(({ name }) => name).join(', ')}. Éliminé : ${loser}. Les droits d’observation Post-Zobra vont être réinitialisés pour la nouvelle distribution.`,
      [
        {
          label: `▶️ Distribuer la Manche ${round + 1}`,
          className: 'primary',
          onClick() {
            closeModal();
            startNewMatch(true);
          },
        },
      ],
    );
  } else endTournament(qualified[0] ?? players[0]!, loser);
  renderAll();
}

function endTournament(winner: Player, loser: string): void {
  const { match, profile } = appState;
  // Exercises end through the same path but must not count in the player's record.
  if (!match.isDrill) {
    profile.stats.games++;
    if (winner.isHuman) profile.stats.wins++;
  }
  updateStatsUI();
  playSynthSound('zobra');
  openModal(
    `🏆 Fin du Tournoi — Vainqueur : ${winner.name}`,
    `${winner.name} remporte le tournoi après ${match.roundNumber} manche(s) ! Le dernier joueur (${loser}) a été éliminé. Souhaitez-vous relancer une revanche avec le même groupe et le même salon ?`,
    [
      {
        label: '🔄 Relancer une Revanche (Même configuration)',
        className: 'primary',
        onClick() {
          closeModal();
          // Without the argument everybody is seated again, the eliminated included, and the
          // rounds restart at 1.
          startNewMatch();
        },
      },
      {
        label: 'Fermer et consulter le bilan',
        onClick() {
          closeModal();
          renderAll();
        },
      },
    ],
  );
}
