/*
 * Builds the markup of the 3D avatar tab once, on import, from a header, a stage, a row of
 * animations and a side column. Short tables supply the repeated buttons, sliders and swatches,
 * and choices turns rows into groups whose first button starts pressed. Nothing here reacts to a
 * click: studio.ts finds the controls by id, class and data attribute, so those names and values
 * form a contract with it.
 */
import { html } from '../../../../shared/markup';
import { slider } from './slider';

/** Buttons of which one counts; the first does at the start. */
const choices = (className: string, data: string, rows: [value: string, text: string, id?: string][]) =>
  rows.map(
    ([value, text, id], index) =>
      html`<button type="button" ${id && html`id="${id}"`} class="btn small ${className}" data-${data}="${value}" aria-pressed="${String(!index)}">${text}</button>`,
  );

/**
 * The two scene buttons share a class, by which choose releases one when the other is pressed,
 * while their clicks are bound by id. The rotation button starts with the same text that
 * setAutoRotation writes for the off state, so the two should change together.
 */
const header = html`<header class="stage-header">
  <div class="cluster">
    <h2 id="studio3dCharTitle">Pimlo Classique 3D</h2>
    <span class="pill good">Rendu WebGL en temps réel</span>
  </div>
  <p id="studio3dCharSubtitle">Mascotte officielle &amp; arbitre IA • Glisse avec la souris ou le doigt pour tourner à 360° sous tous les angles.</p>
  <div class="stage-buttons">
    <button
      type="button"
      id="btn3dSceneModeAll"
      class="btn small scene-mode-btn"
      aria-pressed="true"
      title="Voir et manipuler chacun des 5 personnages individuellement sur le plateau 3D"
    >👥 Scène 5 Personnages (Individuel)</button>
    <button
      type="button"
      id="btn3dSceneModeSolo"
      class="btn small scene-mode-btn"
      aria-pressed="false"
      title="Focus 3D plein écran sur le personnage sélectionné"
    >🔍 Focus Solo 3D</button>
    <button type="button" id="btn3dToggleAutoRotate" class="btn small">🔄 Auto-Rotation : OFF</button>
    <button type="button" id="btn3dResetCamera" class="btn small">🎯 Recadrer</button>
  </div>
</header>`;

/**
 * Angles in degrees, turned into radians on click: 180 becomes about 3.14. The pitch isn't listed,
 * as the stage below gives all four buttons the same 0.12.
 */
const PRESETS: [text: string, yaw: number][] = [
  ['Face', 0],
  ['Gauche', -90],
  ['Droite', 90],
  ['Dos', 180],
];

/**
 * This wrapper is the drag surface and also the container in which clicks on the drag-mode and
 * preset buttons are caught, so moving those buttons out of it would silence them. The
 * data-dragmode values serve as keys of DRAGS and have to match them.
 */
const stage = html`<div id="studio3dCanvasWrapper" class="stage-3d">
  <div class="stage-bar">
    <span id="badge3dAngle" class="pill">Sélection : Pimlo | Angle: 0°</span>
    <span id="badge3dEquipped" class="pill">✓ Clique un personnage pour le bouger seul</span>
    <div class="stage-buttons">
      ${choices('drag-mode-btn', 'dragmode', [
        ['rotate', '🔄 Tourner 3D', 'btnDragModeRotate'],
        ['move', '🖐️ Déplacer (X/Y)', 'btnDragModeMove'],
        ['pose', '🦾 Articuler Tête/Bras', 'btnDragModePose'],
      ])}
    </div>
  </div>
  <div class="stage-bar">
    <label class="stage-slider">
      <span>🔄 Tourner 360° :</span>
      <input type="range" id="rng3dYawAngle" min="-180" max="180" value="0" />
    </label>
    <div class="stage-buttons">
      ${PRESETS.map(
        ([text, yaw]) =>
          html`<button type="button" class="btn small cam-preset-btn" data-yaw="${yaw}" data-pitch="0.12">${text}</button>`,
      )}
      <button type="button" id="btn3dZoomIn" class="btn small" title="Zoomer" aria-label="Zoomer">＋</button>
      <button type="button" id="btn3dZoomOut" class="btn small" title="Dézoomer" aria-label="Dézoomer">－</button>
    </div>
  </div>
</div>`;

/**
 * These lie outside the stage wrapper, so their clicks are caught on view-avatars3d. Each
 * data-anim value goes unchecked into the pose's animMode and must be one of its names. The rows
 * give no id, as the buttons are told apart by that value.
 */
const animations = html`<div class="stage-animations" role="group" aria-labelledby="animations3d">
  <span id="animations3d">Animations 3D :</span>
  ${choices('anim-3d-btn', 'anim', [
    ['idle', '✨ Respiration / Idle'],
    ['attack', '🃏 Attaque Carte / Joker'],
    ['shield', '🛡️ Contre au Valet'],
    ['victory', '🏆 Célébration ZOBRA'],
    ['laugh', '😂 Rire'],
  ])}
</div>`;

/**
 * Each row is the argument list of one slider: name, label, lower and upper limit, start value and
 * the text first shown. studio.ts divides positions and scale by 100, so -400 to 400 moves a
 * figure up to 4 units either way from its default X, and 60 to 150 means a scale of 0.6 to 1.5.
 * The last two stay in degrees.
 */
const SLIDERS: Parameters<typeof slider>[] = [
  ['IndPosX', 'Position X (Gauche/Droite)', -400, 400, 0, '0.00'],
  ['IndPosY', 'Position Y (Hauteur / Saut)', -150, 200, 0, '0.00'],
  ['IndPosZ', 'Profondeur Z (Avancer/Reculer)', -250, 220, 0, '0.00'],
  ['IndScale', 'Taille / Échelle 3D', 60, 150, 100, '100%'],
  ['IndHeadYaw', 'Tourner Tête / Regard', -45, 45, 0, '0°'],
  ['IndArmPose', 'Articuler Bras & Buste', -45, 45, 0, '0°'],
];

/**
 * The same colour fills the button and its data-color, which becomes the pose's tintColor, so the
 * swatch shows exactly what is stored. The first one starts pressed.
 */
const SWATCHES: [colour: string, name: string][] = [
  ['#10B981', 'Émeraude Royal'],
  ['#2563EB', 'Bleu Impérial'],
  ['#E11D48', 'Velours Rubis'],
  ['#F59E0B', 'Or Prestige'],
  ['#9333EA', 'Cyber Néon'],
  ['#F1F5F9', 'Blanc Nacré Pimlo'],
];

/**
 * The roster starts empty and is filled when the scenes are rebuilt; clicks on its cards are
 * caught on the container. In both selects the browser preselects the first option. Accessory
 * values are stored as they are, while the card values are turned into numbers, so "0" becomes 0.
 */
const side = html`<section class="panel">
    <h3>1. Choisir un Personnage ou Avatar 3D</h3>
    <div id="character3dRosterGrid" class="roster-3d"></div>
  </section>
  <section class="panel">
    <header class="panel-head">
      <h3>2. Bouger ce Personnage Individuellement</h3>
      <button type="button" id="btnResetSingleCharPose" class="btn small">Réinitialiser ce perso</button>
    </header>
    <div class="sliders-3d">
      ${SLIDERS.map((row) => slider(...row))}
    </div>
  </section>
  <section class="panel">
    <h3 id="swatches3d">Couleur principale du personnage 3D :</h3>
    <div id="colorSwatches3d" class="swatches-3d" role="group" aria-labelledby="swatches3d">
      ${SWATCHES.map(
        ([colour, name], index) =>
          html`<button type="button" class="color-3d-btn" data-color="${colour}" style="background: ${colour}" title="${name}" aria-label="${name}" aria-pressed="${String(!index)}"></button>`,
      )}
    </div>
    <label class="field">
      <span>Accessoire 3D :</span>
      <select id="sel3dAccessory">
        <option value="default">Accessoire signature</option>
        <option value="crown">👑 Couronne Royale Or</option>
        <option value="tophat">🎩 Haut-de-forme Duel</option>
        <option value="headset">🎧 Casque Vocal WebRTC</option>
        <option value="visor">🕶️ Visière Cyber LED</option>
        <option value="none">Aucun accessoire</option>
      </select>
    </label>
    <label class="field">
      <span>Cartes 3D en orbite :</span>
      <select id="sel3dCardAura">
        <option value="4">4 As en orbite</option>
        <option value="6">Tempête de 6 Cartes</option>
        <option value="2">Duel (2 Cartes)</option>
        <option value="0">Désactivé</option>
      </select>
    </label>
    <button type="button" id="btnEquip3dAvatar" class="btn primary wide">✅ Équiper cet Avatar 3D pour ma Partie &amp; mon Profil</button>
  </section>
  <section class="panel">
    <h3>🎨 Direction Artistique Officielle des Personnages 3D</h3>
    <img
      class="board-3d"
      src="/studios/cards/images/characters.webp"
      width="1000"
      height="480"
      loading="lazy"
      alt="Alignement des personnages 3D officiels de Korvane"
    />
    <p class="muted">Sofia • Amina • Pimlo • Lucas • Karim</p>
  </section>`;

/**
 * The side column is a run of sibling sections, so it needs this parent to lay out as one column.
 * The view-avatars3d element isn't part of this markup; it has to enclose it for the animation
 * buttons to work.
 */
export const avatars3dTab = html`<div class="columns-3d">
  <div class="main-3d">${header} ${stage} ${animations}</div>
  <div class="side-3d">${side}</div>
</div>`;
