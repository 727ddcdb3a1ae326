/*
 * Draws the card table from appState.match and turns the human player's clicks into changes of
 * that state. The drawing functions keep nothing of their own: a handler alters the match first,
 * then asks for a redraw, and renderGameTable rebuilds each area from what it finds. Playing and
 * drawing cards are handed to the players module, and keeping a drawn card ends in advanceTurn.
 * Leaving or retaking the seat flips flags on the player, redraws everything and then lets the
 * bots be scheduled.
 */
import { type Content, html, type Markup } from '../../../shared/markup';
import { cardFace, colourName, renderCardHTML } from './card-face';
import { advanceTurn } from './match';
import {
  byId,
  closeModal,
  onClick,
  onRowClick,
  openModal,
  renderAll,
  setPimloSpeech,
  show,
  write,
} from './page';
import { handleHumanDrawClick, handleHumanPlaySelected, scheduleBotIfNeeded } from './players';
import { redraw } from './redraw';
import { formatCardShort } from './rules';
import { playSynthSound } from './sound';
import {
  appState,
  getActivePlayersInRound,
  isDuelMode,
  logPublicEvent,
  type Match,
  type Player,
  SUITS,
} from './state';

/**
 * Undefined when no seat is human, so callers test for it before they touch the hand.
 */
const humanSeat = (): Player | undefined => appState.match.players.find(({ isHuman }) => isHuman);

/**
 * A seat relayed by a robot doesn't count as the human's turn, even when its index is current.
 * Boolean turns the undefined of an index without a player into false.
 */
function isHumanTurn(): boolean {
  const { players, currentTurnIdx } = appState.match;
  const player = players[currentTurnIdx];
  return Boolean(player?.isHuman && !player.tempBotRelay);
}

function drawBadges(match: Match): void {
  write(
    'badgeTournamentRound',
    match.isDrill ? '🎓 Mode Exercice Pimlo (Isolé)' : `🏆 Tournoi • Manche ${match.roundNumber}`,
  );
  const mode = byId('badgeActivePlayersMode');
  mode.textContent = isDuelMode()
    ? '⚔️ DUEL ACTIF (2 joueurs — As accompagné & Double Zobra)'
    : `👥 ${getActivePlayersInRound().length} Joueurs actifs (Mode >2 joueurs)`;
  // Replaces the whole class list, so the look of the previous mode can't linger beside the new
  // one.
  mode.className = `pill ${isDuelMode() ? 'warn' : 'good'}`;
  write('badgeSalonName', `🏛️ Salon : ${appState.selectedSalonName}`);
}

function drawPiles({ bank, underPileCard, referenceCard }: Match): void {
  write('bankCountLabel', `${bank.length} carte(s)`);
  show(byId('underPileBadge'), underPileCard !== null);
  if (underPileCard) write('underPileCardText', formatCardShort(underPileCard));
  // Without a reference card the box keeps its last look and content; the bank and the under-pile
  // badge are already up to date by then.
  if (!referenceCard) return;
  byId('referenceCardBox').className =
    `playing-card reference ${referenceCard.color} ${referenceCard.isJoker ? 'joker' : ''}`;
  redraw(
    'referenceCardBox',
    html`<span class="laid" data-laid="${referenceCard.id}">${cardFace(referenceCard, `JOKER ${colourName(referenceCard)}`)}</span>`,
  );
}

/**
 * Several pills can stand together, in the order of this list. An unmet condition leaves a falsy
 * entry, and the counts are compared with 0 so that this entry is false and not the number 0.
 */
function constraints(match: Match): Content {
  const { activePenalty, activeAceBlocks, demandedSuit, jokerColorConstraint } = match;
  const suit = SUITS.find(({ id }) => id === demandedSuit);
  const pill = (look: string, text: string) => html`<span class="constraint ${look}">${text}</span>`;
  return [
    activePenalty > 0 &&
      pill(
        'penalty',
        `⚠️ PÉNALITÉ ACTIVE : +${activePenalty} cartes (${match.penaltyHasJoker ? 'Contient Joker — Valet/Roi/Dame possibles' : 'Attaque 7'})`,
      ),
    activeAceBlocks > 0 && pill('aces', `🛑 BLOCAGE AS : ${activeAceBlocks} tour(s)`),
    suit && pill('suit', `📢 FAMILLE DEMANDÉE : ${suit.symbol} ${suit.name}`),
    match.freePlay && pill('free', '✨ JEU LIBRE (Dernier Valet)'),
    jokerColorConstraint &&
      pill(
        'colour',
        `🎨 CONTINUATION JOKER : Couleur ${jokerColorConstraint === 'red' ? 'ROUGE (♥/♦)' : 'NOIRE (♣/♠)'}`,
      ),
  ];
}

/** By the opponent's place, whatever his name. */
const POD_PORTRAITS = ['texImg_lucas', 'texImg_amina', 'texImg_sofia', 'texImg_karim'];

const cardBack = html`<i class="card-back">🂠</i>`;

/**
 * Status goes before the hand, so a finished player is never announced as holding a last card.
 * Among players still in the round, one card left is the only hand size that shows.
 */
function stateOf({ status, hand }: Player): Content {
  if (status === 'ZOBRA') return '🏆 ZOBRA (Qualifié)';
  if (status === 'ELIMINATED') return '❌ Éliminé';
  return hand.length === 1 ? '🔥 TINKA !' : html`${cardBack} Éventail privé (Sans compteur)`;
}

/** Tells how a player stands, never how many cards he holds. */
function pod(player: Player, place: number): Markup {
  const { players, currentTurnIdx } = appState.match;
  // The place counts opponents only, and the remainder reuses the four themes: place 4, the fifth
  // opponent, gets theme 0 and the first portrait again.
  const theme = place % POD_PORTRAITS.length;
  const portrait = byId<HTMLImageElement>(POD_PORTRAITS[theme]!).src;
  // Compares the player itself, because the place among opponents differs from the index in
  // players once the human seat is left out.
  const hasTurn = players[currentTurnIdx] === player;
  return html`<div class="pod theme-${theme} ${hasTurn && 'on-turn'} ${player.status.toLowerCase()}">
    <span class="pod-portrait">${portrait ? html`<img src="${portrait}" alt="" />` : '🤖'}</span>
    <span class="pod-words">
      <b>${player.name}</b>${hasTurn && html`<em>⏱️ TOUR</em>`}
      <small>${stateOf(player)}</small>
    </span>
    <span class="pod-signs"><span class="fan" title="Cartes privées en éventail">${cardBack}${cardBack}</span><span>🎙️ 🔊</span></span>
  </div>`;
}

function drawOpponents({ players }: Match): void {
  const opponents = players.filter(({ isHuman }) => !isHuman);
  const ring = byId('opponentsRingContainer');
  ring.classList.toggle('crowd', opponents.length > 6);
  redraw('opponentsRingContainer', html`${opponents.map(pod)}`);
  // Looked up after the redraw, so that it finds the pod that has the turn now. On the human's
  // turn there is none, and the ring keeps its scroll position.
  const playing = ring.querySelector<HTMLElement>('.on-turn');
  // Brings the pod a third of the way down the ring. With the pod at 500, the ring at 100 and a
  // height of 300, it scrolls to 500 - 100 - 100 = 300; the browser takes a negative result as 0.
  if (playing) ring.scrollTop = playing.offsetTop - ring.offsetTop - ring.clientHeight / 3;
}

function drawObserver(match: Match): void {
  const active = getActivePlayersInRound();
  // Other hands open up only once the human has reached ZOBRA and somebody is still playing. The
  // second test also guarantees that active[0] exists below.
  const isWatching = humanSeat()?.status === 'ZOBRA' && active.length > 0;
  show(byId('observerPanel'), isWatching);
  if (!isWatching) return;
  // Falls back to the first active player when the observed one has left the round or none was
  // chosen; the fallback isn't written to the match.
  const watched = active.find(({ id }) => id === match.observedPlayerId) ?? active[0]!;
  redraw(
    'observerTargetButtons',
    html`${active.map(
      ({ id, name }) =>
        html`<button type="button" class="btn small ${id === match.observedPlayerId && 'primary'}" data-obs-id="${id}">👁️ Voir ${name}</button>`,
    )}`,
  );
  redraw(
    'observerCardsView',
    html`<b>Cartes de ${watched.name} (Lecture seule) :</b>${watched.hand.map((card) => html` <span class="observed-card ${card.color}">${formatCardShort(card)}</span>`)}`,
  );
}

/**
 * The order counts: forfeit sets tempBotRelay as well, so testing the relay first would offer a
 * return to a player who has given up.
 */
function humanStatus({ tempBotRelay, forfeited, status }: Player): string {
  if (forfeited) return '🤖 Un robot joue jusqu’à la fin du tournoi';
  if (tempBotRelay) return '🤖 Relais Robot actif (Clique sur Reconnecter)';
  if (status === 'ZOBRA') return '🏆 ZOBRA validé (Qualifié)';
  if (status === 'ELIMINATED') return '❌ Éliminé';
  return isHumanTurn() ? 'À ton tour de jouer' : 'En attente du tour adverse';
}

function drawHumanArea(human: Player, { selectedCardIds, justDrewCardId }: Match): void {
  const isTurn = isHumanTurn();
  byId('humanTurnIndicator').classList.toggle('on-turn', isTurn);
  const badge = byId('humanStatusBadge');
  badge.textContent = humanStatus(human);
  badge.classList.toggle('warn', isTurn);
  // Needs both a card just drawn and the human's turn, so it disappears when a robot takes the
  // seat.
  show(byId('btnKeepDrawnCard'), justDrewCardId !== null && isTurn);
  write('btnPlaySelected', `▶️ Poser la sélection (${selectedCardIds.length})`);
  redraw(
    'humanHandContainer',
    human.hand.length === 0
      ? html`<p class="emptied">${human.status === 'ELIMINATED' ? '❌ Tu es éliminé de ce tournoi.' : '🏆 Tu as vidé ta main (Zobra) !'}</p>`
      : html`${human.hand.map((card) => {
          const place = selectedCardIds.indexOf(card.id) + 1;
          return renderCardHTML(card, place > 0, true, place > 0 ? `#${place}` : '');
        })}`,
  );
  const cut = byId<HTMLButtonElement>('btnSimulateDisconnect');
  // A forfeited seat is relayed too, but must not show the reconnect label; its button is disabled
  // below.
  const isCut = human.tempBotRelay && !human.forfeited;
  cut.textContent = isCut ? '🔌 Se Reconnecter (Reprendre le siège)' : '📡 Coupure 60s';
  cut.classList.toggle('success', isCut);
  cut.disabled = human.forfeited;
  byId<HTMLButtonElement>('btnForfeitModal').disabled = human.forfeited;
}

export function renderGameTable(): void {
  const { match } = appState;
  drawBadges(match);
  drawPiles(match);
  redraw('tableConstraintBanner', html`${constraints(match)}`);
  drawOpponents(match);
  drawObserver(match);
  const human = humanSeat();
  if (human) drawHumanArea(human, match);
  // Newest entry first. reverse works in place, so it gets a copy and the log keeps its own order.
  redraw(
    'publicHistoryList',
    html`${[...match.publicLog].reverse().map((entry) => html`<li>${entry}</li>`)}`,
  );
}

/**
 * Builds a new list in order of clicking. From a, b, a click on a leaves b, and another gives b,
 * a, so b is now #1.
 */
function toggleCard(id: string): void {
  const { match } = appState;
  const { selectedCardIds } = match;
  match.selectedCardIds = selectedCardIds.includes(id)
    ? selectedCardIds.filter((selected) => selected !== id)
    : [...selectedCardIds, id];
  playSynthSound('card');
  renderGameTable();
}

/**
 * Both fields are cleared before the turn passes on, so neither the keep button nor an old
 * selection carries over.
 */
function keepDrawnCard(): void {
  appState.match.justDrewCardId = null;
  appState.match.selectedCardIds = [];
  logPublicEvent('✋ Vous conservez la carte piochée et terminez votre tour.');
  advanceTurn();
}

/** A click stands for a cut whose minute of grace has already run out, the next one for the return. */
function toggleDisconnection(): void {
  const human = humanSeat();
  if (!human) return;
  // Only the flag flips; the hand and the moves already made stay as they are, which is what makes
  // the return possible.
  human.tempBotRelay = !human.tempBotRelay;
  if (human.tempBotRelay) {
    logPublicEvent(
      `📡 Coupure réseau détectée : délai de 60s expiré, un robot temporaire prend le relais pour ${human.name}.`,
    );
    setPimloSpeech(
      'Relais robot temporaire activé après 60s de coupure. Clique sur « Se Reconnecter » pour reprendre ta place et ta main courante immédiatement !',
    );
  } else {
    logPublicEvent(
      `✅ Reconnexion réussie : ${human.name} reprend son siège et sa main actuelle (réflexion robot annulée).`,
    );
    setPimloSpeech('Bon retour ! Tu as repris le contrôle de ton siège sans annuler les coups déjà joués.');
  }
  // Needed for a cut and a return alike, since isHumanTurn depends on the flag. The scheduling
  // comes last, when the seat's new state is settled.
  renderAll();
  scheduleBotIfNeeded();
}

function forfeit(): void {
  closeModal();
  const human = humanSeat();
  if (!human) return;
  // The relay ends the human's turn, and forfeited disables the reconnect button, so the next
  // click can't give the seat back.
  human.tempBotRelay = true;
  human.forfeited = true;
  logPublicEvent(
    `🏳️ Abandon volontaire confirmé par ${human.name} : un robot poursuit le tournoi à sa place.`,
  );
  setPimloSpeech('Un robot a pris le relais jusqu’à la fin du tournoi.');
  renderAll();
  scheduleBotIfNeeded();
}

/**
 * Nothing changes until the first button is pressed; cancelling just closes the dialog.
 */
const askForfeit = () =>
  openModal(
    '🚪 Confirmation d’Abandon Volontaire',
    'Attention : si tu confirmes ton abandon volontaire d’une main active, un robot prendra définitivement le relais pour la suite de ce tournoi et tu devras attendre la fin du tournoi pour rejouer comme joueur actif.',
    [
      { label: 'Confirmer l’abandon (Relais Robot)', className: 'danger', onClick: forfeit },
      { label: 'Annuler et continuer la main', onClick: closeModal },
    ],
  );

export function wireTable(): void {
  // Bound by container and selector, because each redraw may bring other cards. data-card-id is
  // read back as dataset.cardId.
  onRowClick('humanHandContainer', '[data-card-id]', ({ dataset }) => toggleCard(dataset.cardId!));
  onRowClick('observerTargetButtons', '[data-obs-id]', ({ dataset }) => {
    appState.match.observedPlayerId = dataset.obsId!;
    renderGameTable();
  });
  onClick('btnClearSelection', () => {
    appState.match.selectedCardIds = [];
    renderGameTable();
  });
  onClick('btnKeepDrawnCard', keepDrawnCard);
  onClick('btnPlaySelected', handleHumanPlaySelected);
  onClick('btnDrawCard', handleHumanDrawClick);
  onClick('btnSimulateDisconnect', toggleDisconnection);
  onClick('btnForfeitModal', askForfeit);
}
