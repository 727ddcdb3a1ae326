/*
 * Lays out the playing screen: the table surface on one side, and an aside with the small avatar
 * stage, voice, chat and round history on the other. The pieces are strings of markup built once
 * at load and nested into gameTab, with three of them taken from the talk module. What changes
 * during a game is left as empty elements or hidden ones, each with an id, so the markup holds no
 * game state and reads none.
 */
import { html } from '../../../../shared/markup';
import { chatPanel, reactionsBar, voicePanel } from './talk';

const topBar = html`<div class="table-badges" role="group" aria-label="État de la table" tabindex="0">
    <span id="badgeTournamentRound" class="pill"></span>
    <span id="badgeActivePlayersMode" class="pill"></span>
    <span id="badgeSalonName" class="pill"></span>
    <span id="turnTimerBadge" class="pill warn hidden"></span>
  </div>
  <div class="table-commands">
    <button type="button" id="btnSimulateDisconnect" class="btn small" title="Tester la règle des 60 secondes de reconnexion et le relais robot"></button>
    <button type="button" id="btnForfeitModal" class="btn small">🚪 Quitter / Abandon</button>
  </div>`;

/**
 * Starts hidden, since it concerns a player who has already emptied their hand. The target buttons
 * and the observed cards have separate containers, so the cards can be redrawn without rebuilding
 * the choice of player.
 */
const observer = html`<div id="observerPanel" class="observer hidden">
  <b class="pill warn">👁️ Observation Post-Zobra (Lecture Seule)</b>
  <p>Tu as fait Zobra ! Tu peux observer la main d'un joueur encore actif :</p>
  <div id="observerTargetButtons" class="cluster"></div>
  <div id="observerCardsView" class="observed-cards"></div>
</div>`;

/**
 * The banner has role="status", so a screen reader announces constraints written into it; it has
 * to stay in the page and have its text changed, as a live region inserted along with its text may
 * go unannounced.
 */
const centre = html`<div id="tableConstraintBanner" class="constraints" role="status"></div>
  <div class="piles">
    <div class="pile">
      <button type="button" id="btnDrawCard" class="bank-card">
        <span class="band">
          <i aria-hidden="true">🂠</i>
          <b>BANQUE</b>
          <span id="bankCountLabel"></span>
          <small>Cliquer pour piocher</small>
        </span>
      </button>
      <span class="pile-name">Pioche volontaire / Pénalité</span>
    </div>
    <div id="underPileBadge" class="under-pile hidden">
      <small>Sous la pile</small>
      <b id="underPileCardText"></b>
      <small>Passe-partout</small>
    </div>
    <div class="pile">
      <div id="referenceCardBox" class="playing-card reference"></div>
      <span class="pile-name">Carte de référence</span>
    </div>
  </div>`;

/**
 * Keeping a drawn card is hidden at first because it makes sense only after a draw. The play
 * button has no text here, so it stays blank until a label is written into it.
 */
const hand = html`<div class="hand-tray">
  <div class="hand-title">
    <span id="humanTurnIndicator" class="turn-dot"></span>
    <h2>Ta Main (Vous)</h2>
    <span id="humanStatusBadge" class="pill"></span>
  </div>
  <div id="humanHandContainer" class="hand"></div>
  <div class="hand-commands">
    <button type="button" id="btnClearSelection" class="btn">Effacer sélection</button>
    <button type="button" id="btnKeepDrawnCard" class="btn hidden">Garder la carte &amp; Finir le tour</button>
    <button type="button" id="btnPlaySelected" class="btn primary"></button>
  </div>
  ${reactionsBar}
</div>`;

const miniStage = html`<section class="panel mini-stage">
  <h2>🧊 Avatar 3D Actif (Glisser pour tourner)</h2>
  <p id="lblTableActiveAvatar3d">Pimlo Classique 3D • Rotation 360° tactile/souris</p>
  <div id="tableMini3dContainer" class="mini-canvas">
    <small>🔄 Glisse horizontalement/verticalement pour tourner en 3D</small>
  </div>
  <div class="cluster">
    <button type="button" id="btnTable3dAnimPose" class="btn small" title="Jouer une animation 3D">✨ Animer</button>
    <button type="button" id="btnTableGoStudio3d" class="btn small">Personnaliser 3D</button>
  </div>
</section>`;

const history = html`<section class="panel history">
  <h2>📜 Historique Public de la Manche</h2>
  <small>Mains privées masquées</small>
  <ol id="publicHistoryList"></ol>
</section>`;

/**
 * Source order inside the surface is also the keyboard and reading order: badges and commands,
 * opponents, observation, piles, then the hand. The reactions bar comes inside the hand, so adding
 * it to the aside as well would duplicate its ids.
 */
export const gameTab = html`<div class="game-columns">
  <div id="tableSalonSurface" class="table-surface salon-emerald">
    <div id="floatingReactionsContainer" class="floating-reactions"></div>
    ${topBar}
    <div id="opponentsRingContainer" class="opponents"></div>
    ${observer} ${centre} ${hand}
  </div>
  <aside class="game-side">${miniStage} ${voicePanel} ${chatPanel} ${history}</aside>
</div>`;
