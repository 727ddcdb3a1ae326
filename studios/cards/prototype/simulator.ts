import { html, type Markup } from '../../../shared/markup';
import { byId, fill, onClick, onRowClick, switchTab, type TabId } from './page';
import { playSynthSound } from './sound';
import { appState } from './state';
import { storedPicture } from './stored-picture';

/** A button that opens the tab where its feature works. */
const jump = (tab: TabId, style: string, content: Markup | string) =>
  html`<button type="button" class="ludo-jump-btn ${style}" data-jump="${tab}">${content}</button>`;

const mode = (tab: TabId, colour: string, mark: string, title: string, subtitle: string) =>
  jump(
    tab,
    `dome ${colour}`,
    html`<span aria-hidden="true">${mark}</span><b>${title}</b><small>${subtitle}</small>`,
  );

const home = () => html`<div class="sim-home">
  <div class="sim-phone">
    <header>
      ${storedPicture('texImg_lucas')}
      <p>
        <b>${appState.profile.pseudo}</b>
        <small>⭐ Niv. 15 • Code: ${appState.profile.friendCode}</small>
      </p>
      <span class="pill warn">👑 Salon Royal</span>
    </header>
    <div class="sim-brand">
      <b>KORVANE</b>
      ${storedPicture('texImg_pimlo', 'figure')}
      <p>Vide ta main avant les autres • 2 à 20 Joueurs !</p>
    </div>
    <div class="domes">
      ${mode('lobby', 'green', '🌐', 'EN LIGNE', 'Table Privée (Code 6)')}
      ${mode('game', 'blue', '🤖', 'HORS LIGNE', 'Contre Robots IA')}
      ${mode('game', 'red', '⚔️', 'DUEL & TOURNOI', 'Élimination & Double Zobra')}
      ${mode('tutorial', 'violet', '🎓', 'PIMLO TUTO', 'Règles & 4 Exercices')}
    </div>
    <div class="sim-dock">
      ${jump('cards3d', '', html`<span>🛒</span> Boutique`)}
      ${jump('social', '', html`<span>🤝</span> Amis`)}
      ${jump('game', 'gold', html`<span>▶️</span> Jouer`)}
      ${jump('avatars3d', '', html`<span>🧊</span> Avatars`)}
      ${jump('lobby', '', html`<span>⚙️</span> Règles`)}
    </div>
  </div>
  <div class="sim-words">
    <h3>🎯 Pourquoi ce Design "Style Ludo" fonctionne idéalement pour Korvane</h3>
    <p>Sur mobile comme sur le web, ceux qui ont grandi avec les grands jeux de plateau reconnaissent tout de suite la grille centrale 2×2 et ses gros boutons 3D bombés. Chaque mode du jeu (table privée en ligne, hors ligne, tournoi et duel, didacticiel de Pimlo) se trouve sous le pouce en moins d'une seconde.</p>
    <p class="sim-tip">👉 Astuce : Cliquez sur n'importe lequel des 4 gros boutons de la maquette à gauche pour ouvrir directement ce mode dans l'application !</p>
  </div>
</div>`;

const base = (colour: string, portrait: string, name: string, lines: [string, string?][], badge?: string) =>
  html`<div class="base ${colour}">
    <div class="medallion">${storedPicture(portrait)}${badge && html`<span class="call">${badge}</span>`}</div>
    <b>${name}</b>
    ${lines.map(([text, style = '']) => html`<small class="${style}">${text}</small>`)}
  </div>`;

const board = () => html`<div class="sim-halves">
  <div class="sim-board">
    ${base('red', 'texImg_karim', 'Karim', [['🂠🂠 Éventail privé'], ['😂 💬 🎙️']], '🔥 TINKA!')}
    ${base('blue has-turn', 'texImg_amina', 'Amina', [['🂠🂠🂠 Éventail privé'], ['⏱️ SON TOUR (42s)', 'turn']])}
    <div class="hub">
      ${storedPicture('texImg_pimlo', 'figure')}
      <span class="alarm">⚠️ PÉNALITÉ CUMULÉE : +6 CARTES</span>
      <div class="stacks">
        <span>${storedPicture('texCard_joker_red', 'card')}<small>BANQUE (37)</small></span>
        <span>${storedPicture('texCard_jack_club', 'card')}<small>RÉF : VALET ♣</small></span>
      </div>
      <p class="suits"><i>♥</i> <i>♦</i> <b>♣ Demandé</b> <span>♠</span></p>
    </div>
    ${base('violet', 'texImg_sofia', 'Sofia', [['🏆 ZOBRA (Qualifiée)'], ['👁️ Observe en lecture seule']])}
    ${base('green', 'texImg_lucas', `Vous (${appState.profile.pseudo})`, [['👍 😂 🔥 ❤️'], ['🎙️ Micro | 🔊 Écoute']])}
    <div class="strip">
      <div class="cards-held">
        ${['texCard_ace_spade', 'texCard_seven_heart', 'texCard_jack_club'].map((id) => storedPicture(id, 'card'))}
      </div>
      ${jump('game', 'btn primary', '▶️ PLAY (JOUER)')}
      ${jump('game', 'round', '45s🎙️')}
    </div>
  </div>
  <div class="sim-words">
    <h3>🎲 Adaptation du Plateau de Ludo aux Règles de Korvane</h3>
    <ul>
      <li><b>Quatre bases de couleur (rouge, bleue, violette, verte) :</b> chacun tient un coin du plateau avec son avatar 3D. Un anneau lumineux montre à qui c'est le tour (30, 45 ou 60 secondes), des bulles ses emojis et son micro.</li>
      <li><b>Des mains strictement privées :</b> là où le jeu de plateau pose quatre pions, chaque base montre un éventail de cartes retournées, sans aucun compteur. Le badge 🔥 annonce la dernière carte, le badge 🏆 une main vidée.</li>
      <li><b>Le cœur octogonal doré :</b> la maison centrale devient la banque 3D, la carte de référence (et le 2 passe-partout glissé dessous), les quatre familles et Pimlo en 3D.</li>
    </ul>
    ${jump('game', 'btn', '🎮 Jouer maintenant sur la Table Korvane avec les Bases Colorées Style Ludo')}
  </div>
</div>`;

const voice = () => html`<div class="sim-halves">
  ${storedPicture('boardVoiceRoom', 'sim-picture', 'Le salon vocal et la boutique sur deux téléphones')}
  <div class="sim-words">
    <h3>🎙️ Salon Vocal Style Soirée entre Amis &amp; Boutique d'Étagères 3D</h3>
    <p>Dès l'entrée par le code à 6 caractères ou le lien QR, les joueurs trouvent des médaillons vocaux aux ondes vertes, un enregistreur de 45 secondes à envoi direct (sans fouiller dans ses fichiers), les propositions de salon et l'étagère des cinq gammes de paquets 3D (Free → Mythique 24K).</p>
    <div class="sim-doors">
      ${jump('lobby', 'btn', '⚙️ Ouvrir le Salon Privé')}
      ${jump('cards3d', 'btn', '🃏 Ouvrir la Boutique 3D')}
    </div>
  </div>
</div>`;

const VIEWS = {
  home: { button: 'btnLudoSimTabHome', draw: home },
  board: { button: 'btnLudoSimTabBoard', draw: board },
  voice: { button: 'btnLudoSimTabVoice', draw: voice },
};

let currentLudoSimView: keyof typeof VIEWS = 'board';

export function renderLudoStyleSimulator(): void {
  fill('ludoInteractiveStage', VIEWS[currentLudoSimView].draw());
  for (const [view, { button }] of Object.entries(VIEWS))
    byId(button).ariaPressed = String(view === currentLudoSimView);
}

export function wireSimulator(): void {
  for (const view of Object.keys(VIEWS) as (keyof typeof VIEWS)[]) {
    onClick(VIEWS[view].button, () => {
      currentLudoSimView = view;
      renderLudoStyleSimulator();
    });
  }
  onRowClick('ludoInteractiveStage', '.ludo-jump-btn', (button) => {
    playSynthSound('zobra');
    switchTab(button.dataset.jump as TabId);
  });
  renderLudoStyleSimulator();
}
