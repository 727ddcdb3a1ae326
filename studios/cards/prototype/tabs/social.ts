/*
 * Builds the social tab in three columns: the player's account, friends with visits to their
 * salons, and the catalogue. The account column is filled from appState.profile when the module
 * loads, so the profile has to be ready by then and later changes have to be written into the
 * elements. Friends and catalogue items start as empty lists to be filled by id.
 */
import { html } from '../../../../shared/markup';
import { appState } from '../state';

const { profile } = appState;

/**
 * The numbers are copied when this array is built, so a game finished later changes neither the
 * array nor the page. The ids are what allows a single figure to be updated in place.
 */
const STATISTICS: [id: string, text: string, value: number][] = [
  ['statGamesPlayed', 'Parties finies', profile.stats.games],
  ['statWins', 'Victoires', profile.stats.wins],
  ['statRoundsPlayed', 'Manches jouées', profile.stats.rounds],
];

/**
 * Pseudonym and presentation sit outside accountForm and are saved by a plain button, so pressing
 * Enter in them does not submit the account form. The button in that form has no type and
 * therefore submits it. With novalidate the browser does not check the address before the submit
 * event, which leaves the check and its message to the handler.
 */
const account = html`<section class="panel stitched account">
  <h2>👤 Compte &amp; Identité</h2>
  <span id="accountTypeBadge" class="pill warn">Profil Invité Local</span>
  <label class="field">
    <span>Pseudonyme public :</span>
    <input id="inpProfilePseudo" value="${profile.pseudo}" maxlength="40" autocomplete="nickname" />
  </label>
  <label class="field">
    <span>Présentation courte :</span>
    <input id="inpProfileBio" value="${profile.bio}" autocomplete="off" />
  </label>
  <dl class="codes">
    <div><dt>Code Ami (8 caractères)</dt><dd id="myFriendCodeText">${profile.friendCode}</dd></div>
    <div><dt>Code Récupération Privé</dt><dd id="myRecoveryCodeText">${profile.recoveryCode}</dd></div>
  </dl>
  <button type="button" id="btnSaveProfile" class="btn primary wide">💾 Enregistrer le Profil</button>
  <form id="accountForm" class="attach" novalidate>
    <h3>🔐 Rattacher le profil Invité à un Compte Permanent</h3>
    <p class="muted">Conserve tes statistiques, ta collection et tes droits sans doublon.</p>
    <input
      id="inpAccountEmail"
      type="email"
      autocomplete="email"
      placeholder="Adresse e-mail privée (non visible des joueurs)"
      aria-label="Adresse e-mail"
    />
    <input
      id="inpAccountPassword"
      type="password"
      autocomplete="new-password"
      placeholder="Mot de passe protégé (Argon2id)"
      aria-label="Mot de passe"
    />
    <button id="btnUpgradeGuestAccount" class="btn wide">✨ Créer / Rattacher le Compte Permanent</button>
  </form>
  <h3>📊 Statistiques Séparées (Anti-doublon reconnexion)</h3>
  <dl class="statistics">
    ${STATISTICS.map(([id, text, value]) => html`<div><dd id="${id}">${value}</dd><dt>${text}</dt></div>`)}
  </dl>
  <div class="cluster">
    <button type="button" id="btnExportGdpr" class="btn small">📥 Exporter Données</button>
    <button type="button" id="btnDeleteAccountModal" class="btn small">🗑️ Supprimer Compte</button>
  </div>
</section>`;

/**
 * The button has no type, so a click and the Enter key both lead to the form's submit event, the
 * one place to listen. The capitals hint affects on-screen keyboards only; a code typed on a
 * physical keyboard may arrive in lower case. The visit banner stays hidden until a salon is being
 * visited.
 */
const friends = html`<section class="panel friends">
  <h2>🤝 Amis (Code 8 caractères) &amp; Visites</h2>
  <form id="friendAddForm">
    <input
      id="inpFriendCode"
      maxlength="8"
      placeholder="Code ami 8 car. (ex: LK92M41Q)"
      aria-label="Code ami"
      autocomplete="off"
      autocapitalize="characters"
      spellcheck="false"
    />
    <button class="btn">+ Demander</button>
  </form>
  <ul id="friendsListContainer" class="rows"></ul>
  <div id="friendSalonVisitBanner" class="visit hidden">
    <b id="friendSalonVisitTitle" role="status"></b>
    <small>Visite en lecture seule : elle ne modifie pas ton salon et ne te fait pas rejoindre sa partie sans invitation de table (code 6 car.).</small>
    <button type="button" id="btnCloseFriendVisit" class="btn small">Fermer</button>
  </div>
</section>`;

const catalogue = html`<section class="panel catalogue">
  <h2>🎨 Collection &amp; Catalogue (Google Play)</h2>
  <p class="muted">Essaie gratuitement n'importe quel élément en prévisualisation (sans accorder la propriété permanente). Aucun achat ne donne d'avantage en jeu.</p>
  <ul id="catalogueItemsContainer" class="rows"></ul>
  <button type="button" id="btnRestorePurchases" class="btn small">🔄 Restaurer Achats</button>
</section>`;

export const socialTab = html`<div class="three-columns">${account} ${friends} ${catalogue}</div>`;
