/*
 * Builds the markup of the 3D cards tab once, when the module loads. Header, stage, sliders and
 * side panel are separate constants that cards3dTab joins into two columns. No event is handled
 * here: buttons, ranges and empty containers carry ids by which they can be found once the markup
 * is in the page, so renaming an id breaks that link without a type error. The two boards of
 * images are drawn from CARD_TIERS.
 */
import { CARD_TIERS } from '../../../../shared/catalog-tiers';
import { html } from '../../../../shared/markup';
import { slider } from './slider';

const header = html`<header class="stage-header">
  <span id="cards3dTierPill" class="pill warn">Palier 5 • Mythique Or 24K &amp; Émeraude</span>
  <h2>Cartes Individuelles &amp; Paquets 3D (Free → Premium)</h2>
  <p>Clique sur n'importe quelle carte ou boîte de paquet 3D et glisse pour la tourner à 360° (Recto, Verso, Tranche métallisée) ou la déplacer individuellement !</p>
  <div class="stage-buttons">
    <button type="button" id="btnCards3dModeSpecials" class="btn small" aria-pressed="true">🃏 Cartes Spéciales 3D (8)</button>
    <button type="button" id="btnCards3dModeDecks" class="btn small" aria-pressed="false">📦 Paquets 54 Cartes 3D (5 Paliers)</button>
    <button type="button" id="btnCards3dModeTiers" class="btn small" aria-pressed="false">✨ Comparatif Free → Premium</button>
  </div>
</header>`;

/**
 * Badge text and control values are written separately and have to agree: the badge says "Angle:
 * 0°" because rngCard3dYaw starts at 0. That range puts 0 in the middle of a full turn, half a
 * turn to either side.
 */
const stage = html`<div id="cards3dCanvasWrapper" class="stage-3d stage-cards">
  <div class="stage-bar">
    <span id="badgeCard3dSelected" class="pill">Sélection : Joker Rouge (+4) | Angle: 0°</span>
    <span id="badgeCard3dSide" class="pill">Recto / Verso 3D Volumétrique</span>
    <div class="stage-buttons">
      <button type="button" id="btnCardFocusToggle" class="btn small">🔍 Vue Solo / Groupe</button>
      <button type="button" id="btnCardFlip180" class="btn small">🔄 Retourner Recto/Verso (180°)</button>
    </div>
  </div>
  <div class="stage-bar">
    <label class="stage-slider">
      <span>🔄 Rotation 360° :</span>
      <input type="range" id="rngCard3dYaw" min="-180" max="180" value="0" />
    </label>
    <label class="stage-slider">
      <span>📦 Ouverture / Éventail :</span>
      <input type="range" id="rngDeckFanOpen" min="0" max="100" value="35" />
    </label>
    <div class="stage-buttons">
      <button type="button" id="btnCardAutoSpin" class="btn small">Auto-Spin: ON</button>
      <button type="button" id="btnCardResetAll" class="btn small">Réinitialiser</button>
    </div>
  </div>
</div>`;

/**
 * slider prefixes the id, so 'CardIndX' gives the input rngCardIndX and the readout lblCardIndX.
 * The last argument is printed as it stands, not formatted from the value, which is why each call
 * passes both 0 and '0.0' or '0°'.
 */
const sliders = html`<div class="sliders-3d">
  ${slider('CardIndX', 'Déplacer X (Individuel)', -350, 350, 0, '0.0')}
  ${slider('CardIndY', 'Déplacer Y (Hauteur)', -150, 180, 0, '0.0')}
  ${slider('CardIndPitch', 'Inclinaison X (3D)', -65, 65, 0, '0°')}
</div>`;

/** All five, from the free one to the finest. */
const board = (folder: string, text: string) =>
  html`<div class="board-tiers" role="img" aria-label="${text}">
    ${CARD_TIERS.map(({ id }) => html`<img src="/studios/cards/${folder}/${id}.png" alt="" loading="lazy" />`)}
  </div>`;

/**
 * Four siblings without a wrapper; side-3d supplies one below. Each board call makes one image per
 * tier from its folder, so a tier needs a picture named after its id in both previews and backs.
 * The heading's left-to-right order holds only while CARD_TIERS runs from free to finest.
 */
const side = html`<section class="panel">
    <header class="panel-head">
      <h3>1. Gammes de Paquets &amp; Dos (Du Free au Plus Premium)</h3>
      <small>54 cartes / paquet</small>
    </header>
    <div id="deckTiersGrid" class="rows-3d"></div>
  </section>
  <section class="panel">
    <header class="panel-head">
      <h3>2. Modèles de Cartes Individuelles en 3D</h3>
      <small>Cliquer pour cibler &amp; tourner</small>
    </header>
    <div id="individualCards3dGrid" class="rows-3d specials-3d"></div>
  </section>
  <button type="button" id="btnEquipCardTierOnTable" class="btn primary wide">✅ Équiper ce Modèle de Paquet &amp; Cartes sur la Table de Jeu</button>
  <section class="panel">
    <h3>📐 Planches Officielles : Du Modèle Free (Gauche) au Mythique Or 24K (Droite)</h3>
    ${board('previews', 'Les boîtes des cinq paliers')} ${board('backs', 'Les dos des cinq paliers')}
  </section>`;

export const cards3dTab = html`<div class="columns-3d">
  <div class="main-3d">${header} ${stage} ${sliders}</div>
  <div class="side-3d">${side}</div>
</div>`;
