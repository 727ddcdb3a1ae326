/*
 * Builds the tutorial tab: a progress line, one panel per drill and three notes on the rules. Each
 * row of DRILLS becomes a list item with its text, a launch button and a picture of its cards. The
 * cards go from a short string through cardsNamed to card objects, then through renderCardHTML to
 * markup. The launch button carries the drill's id in data-drill, which is how a click can tell
 * which exercise to start.
 */
import { html } from '../../../../shared/markup';
import { renderCardHTML } from '../card-face';
import { cardsNamed } from '../rules';
import type { DrillId } from '../state';

/**
 * DrillId makes a misspelt id a compile error. The cards are names separated by spaces and should
 * illustrate the lesson: in 'A♥ A♠ 9♠' the last ace is a spade, so the 9 of spades is the card
 * that closes the chain.
 */
const DRILLS: [id: DrillId, cards: string, label: string, title: string, description: string][] = [
  [
    'drill7',
    '7♥ 7♠',
    'Exercice 1 • Attaque & Cumul',
    'Répondre à une attaque au 7',
    "Un adversaire t'attaque avec un 7 de Cœur (+2 cartes). Cumule avec un autre 7 ou utilise un Joker si le cumul mixte est actif !",
  ],
  [
    'drillKing',
    'K♦',
    'Exercice 2 • Défense Royale',
    'Transmettre avec un Roi',
    'Tu subis une pénalité de 4 cartes. Pose ton Roi pour transmettre la pénalité intacte au joueur actif suivant sans piocher !',
  ],
  [
    'drillQueen',
    'Q♠',
    'Exercice 3 • Redirection Ciblée',
    'Rediriger avec une Dame',
    "Une attaque de 6 cartes arrive sur toi. Utilise ta Dame (Reine) et choisis l'adversaire actif vers qui rediriger la pénalité !",
  ],
  [
    'drillDuelAce',
    'A♥ A♠ 9♠',
    'Exercice 4 • Règle du Duel',
    "Terminer une chaîne d'As en Duel",
    "En duel, l'As ne bloque pas et interdit de gagner seul ! Sélectionne ton As ET une carte non-As de la même famille pour fermer la chaîne.",
  ],
];

/**
 * The button counts from the row's position, so the first row, at place 0, reads "Exercice 1". The
 * number in the label and the total in "0 / 4" are written by hand and need changing when rows are
 * added or moved. The arrow around renderCardHTML passes the card alone, keeping map's index from
 * arriving as a second argument.
 */
export const tutorialTab = html`<div class="tutorial">
  <header class="tab-title">
    <h2>🎓 Centre d'Apprentissage Pimlo &amp; Exercices Interactifs</h2>
    <p class="muted">Ces exercices utilisent le vrai moteur de règles Korvane mais restent strictement isolés de tes tournois et de tes statistiques.</p>
    <span class="pill warn">Progression Didacticiel : <b id="tutorialProgressCount">0 / 4</b> exercices validés</span>
  </header>
  <ol class="drills">
    ${DRILLS.map(
      ([id, cards, label, title, description], place) => html`<li class="panel drill">
        <div>
          <small>${label}</small>
          <h3>${title}</h3>
          <p>${description}</p>
          <button type="button" class="btn tutorial-launch-btn" data-drill="${id}">▶️ Lancer l'Exercice ${place + 1}</button>
        </div>
        <div class="drill-cards" aria-hidden="true">${cardsNamed(cards).map((card) => renderCardHTML(card))}</div>
      </li>`,
    )}
  </ol>
  <div class="rule-notes">
    <section>
      <h3>⚡ Règle du Double Zobra (Duel)</h3>
      <p>En duel, ton adversaire pose sa dernière carte et la tienne lui répond ? Pose-la aussi : Pimlo distribue <b>deux cartes de plus à chacun</b> et le duel continue dans la même manche.</p>
    </section>
    <section>
      <h3>🃏 Jokers Rouge/Noir &amp; Contre du Valet</h3>
      <p>Hors défense, le Joker Rouge se pose sur du Cœur ou du Carreau, le Joker Noir sur du Trèfle ou du Pique. En défense, les deux s'additionnent librement. Si la règle est active, le Valet annule une pénalité qui contient un Joker, jamais une pénalité faite de 7 seuls.</p>
    </section>
    <section>
      <h3>👁️ Confidentialité &amp; Observation</h3>
      <p>Personne ne connaît tes cartes ni leur nombre, pas même l'hôte ou les robots. Seul celui qui a vidé sa main peut regarder une main encore active, en lecture seule et jusqu'à la manche suivante.</p>
    </section>
  </div>
</div>`;
