import { html } from '../../../../shared/markup';

/** The game laid out like a board game with four corners; its views are drawn into the stage. */
export const simulatorPanel = html`<section class="panel simulator" aria-labelledby="simulatorTitle">
  <header>
    <span class="pill warn">Maquette interactive façon jeu de plateau</span>
    <h2 id="simulatorTitle">Testez en direct l'Ergonomie "Style Ludo" appliquée à Korvane (Accueil 2×2 Bombé &amp; Plateau 4 Coins Colorés)</h2>
    <div class="filters" role="group" aria-label="Vue de la maquette">
      <button type="button" id="btnLudoSimTabHome" class="btn small">🏠 1. Accueil Style Ludo (2×2)</button>
      <button type="button" id="btnLudoSimTabBoard" class="btn small">🎲 2. Plateau 4 Coins Style Ludo</button>
      <button type="button" id="btnLudoSimTabVoice" class="btn small">🎙️ 3. Salon Vocal Style Soirée entre Amis</button>
    </div>
  </header>
  <div id="ludoInteractiveStage"></div>
</section>`;
