/*
 * Assembles the mockups tab from a title with two frame buttons, a gallery of three picture
 * boards, the simulator panel and an explorer of screens. The gallery is complete as soon as the
 * module loads, because BOARDS holds its whole content. The explorer is only a frame: its list,
 * title, device and notes are empty and have ids, so a chosen screen can be shown by filling them
 * in place.
 */
import { html } from '../../../../shared/markup';
import { simulatorPanel } from './simulator';

const header = html`<header class="tab-title">
  <span class="pill warn">Design System &amp; Maquettes UI/UX</span>
  <h2>📐 Maquettes Complètes de l'Application Korvane (Android, Tablette &amp; Navigateur Web)</h2>
  <p class="muted">Explorez les 3 planches de maquettes haute fidélité ainsi que le simulateur interactif des 10 écrans fonctionnels du cahier des charges.</p>
  <div class="stage-buttons" role="group" aria-label="Châssis des maquettes">
    <button type="button" id="btnMockupFormatPhone" class="btn small">📱 Châssis Mobile Android</button>
    <button type="button" id="btnMockupFormatWeb" class="btn small">🖥️ Châssis Web &amp; Tablette</button>
  </div>
</header>`;

/**
 * The file entry is only the middle of the image's name: 'key-screens' becomes
 * board-key-screens.webp. The description is the image's alternative text, whereas the caption is
 * visible below it, so the two should complement each other rather than repeat. These strings use
 * a plain &, while text written directly in the markup uses the entity.
 */
const BOARDS: [file: string, title: string, badge: string, description: string, caption: string][] = [
  [
    'key-screens',
    'Planche 1 • Style Ludo (4 Écrans Clés)',
    'Façon jeux de plateau mobiles',
    "Quatre téléphones : l'accueil, le salon privé, le plateau et le Double Zobra",
    "L'accueil et sa grille 2×2 de boutons 3D bombés (en ligne, hors ligne, duel, didacticiel), le salon vocal privé (code à 6 caractères, QR code, banque 37/54), le plateau à quatre coins et le podium du Double Zobra (+2 cartes).",
  ],
  [
    'four-corners',
    'Planche 2 • Plateau "Arène Ludo" (Mobile & Web)',
    '4 Coins Colorés + Hub Or',
    'Le plateau à quatre coins sur un téléphone et dans un navigateur',
    'Quatre bases de couleur (Lucas en rouge, Amina en bleu, Sofia en violet, vous en vert) et leur anneau lumineux de tour, le badge 🔥 de la dernière carte, un éventail masqué sans compteur et le cœur octogonal doré : Pimlo, la banque, la carte de référence et les quatre familles.',
  ],
  [
    'together',
    'Planche 3 • Salon Vocal, Boutique 3D & Amis',
    'Façon soirée entre amis',
    "Quatre téléphones : le salon vocal, la boutique, les amis et l'observation",
    "Le salon vocal en direct, ses ondes vertes, les propositions de salon et l'enregistreur de 45 secondes ; la boutique aux étagères 3D (Free → Mythique 24K) ; le code ami à 8 caractères et la visite en lecture seule ; l'observation après un Zobra.",
  ],
];

/**
 * Width and height give the browser the 880 to 1152 ratio before a lazy image arrives, which keeps
 * the page from jumping while scrolling. They are shared by all boards, so a picture of another
 * shape would need its own numbers in BOARDS.
 */
const gallery = html`<div class="boards">
  ${BOARDS.map(
    ([file, title, badge, description, caption]) => html`<figure>
      <h3>${title}</h3>
      <span class="pill">${badge}</span>
      <img src="/studios/cards/images/board-${file}.webp" width="880" height="1152" loading="lazy" alt="${description}" />
      <figcaption>${caption}</figcaption>
    </figure>`,
  )}
</div>`;

/**
 * The headings name their regions through aria-labelledby, so mockupScreens and mockupActiveTitle
 * have to change in both places at once. The title is also a polite live region: replacing its
 * text announces the newly chosen screen, whereas replacing the element itself could lose the
 * announcement.
 */
const explorer = html`<div class="explorer">
  <section class="explorer-list">
    <h2 id="mockupScreens">📱 Sélectionner un Écran de l'Application (1 à 10)</h2>
    <div id="mockupScreenSelectorList" role="group" aria-labelledby="mockupScreens"></div>
  </section>
  <section class="panel stitched explorer-screen" aria-labelledby="mockupActiveTitle">
    <header>
      <div>
        <span id="mockupActiveBadge" class="pill"></span>
        <h2 id="mockupActiveTitle" aria-live="polite"></h2>
      </div>
      <button type="button" id="btnJumpToRealScreen" class="btn primary">⚡ Tester cet écran en direct dans l'application</button>
    </header>
    <div id="mockupDeviceContainer" class="device"></div>
    <div class="explorer-words">
      <section>
        <h3>🎯 Objectif UX &amp; Hiérarchie Visuelle</h3>
        <p id="mockupActiveUxGoal"></p>
      </section>
      <section>
        <h3>✅ Composants &amp; Règles du Cahier des Charges Intégrés</h3>
        <ul id="mockupActiveComponentsList"></ul>
      </section>
      <section>
        <h3>🛡️ Garde-fou Ergonomique &amp; Sécurité Serveur</h3>
        <p id="mockupActiveSecurityNote"></p>
      </section>
    </div>
  </section>
</div>`;

/**
 * The simulator has its own stage, separate from the explorer's device container, so drawing in
 * one leaves the other as it is.
 */
export const mockupsTab = html`<div class="mockups">${header} ${gallery} ${simulatorPanel} ${explorer}</div>`;
