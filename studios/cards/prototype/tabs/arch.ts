/*
 * Builds the fixed French text of the architecture tab: a heading above three columns on the
 * rules, the server, and voice and privacy. It reads no state and carries no ids or data
 * attributes, only classes for the layout.
 */
import { html } from '../../../../shared/markup';

/**
 * A value rather than a function: it is made once, when the module is first imported, and each use
 * gets the same markup. The text sits directly in the template, so an ampersand has to be written
 * as an entity.
 */
export const archTab = html`<div class="architecture">
  <header class="tab-title">
    <h2>🏗️ Architecture Technique Unifiée (Web &amp; Android) et Feuille de Route</h2>
    <p class="muted">Un seul moteur de règles, un serveur qui arbitre, et la même table sur tous les écrans : voici comment Korvane tient ensemble.</p>
  </header>
  <div class="columns">
    <section>
      <h3>Règles et clients</h3>
      <p>Les règles sont écrites une seule fois. Le navigateur, l'application Android et le serveur appellent le même moteur : un coup refusé ici l'est partout, avec la même phrase.</p>
      <p>Hors ligne, le moteur et les robots tournent sur l'appareil. En ligne, le client propose un coup et montre ce que le serveur en fait.</p>
    </section>
    <section>
      <h3>Serveur arbitre et anti-triche</h3>
      <p>Le serveur mélange, distribue et valide. Chaque joueur ne reçoit que ses propres cartes et ce que toute la table peut voir : rien ne sert de fouiller la page.</p>
      <p>Chaque coup porte un numéro. Envoyé deux fois, il ne compte qu'une fois ; après une coupure, le joueur retrouve sa main telle quelle.</p>
    </section>
    <section>
      <h3>Voix, codes et vie privée</h3>
      <p>La voix passe directement entre les joueurs d'une table. Le micro est fermé à l'entrée, et lui seul décide de ce que les autres entendent.</p>
      <p>Six caractères ouvrent une table, huit désignent un ami. Les données personnelles s'exportent et s'effacent à la demande, comme le veut le RGPD.</p>
    </section>
  </div>
</div>`;
