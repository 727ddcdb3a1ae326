/*
 * Builds the three-column lobby where a table is set up: mode and dealing, special-card rules and
 * robots, then salons and launch. Controls take their starting values from appState while the
 * module is being evaluated, so appState has to be filled before this module is first imported.
 * The markup is a snapshot: later changes to the state do not reach it by themselves and have to
 * be written to the elements by id. Tables of tuples drive the repeated sliders and switches, and
 * select builds the drop-down lists.
 */
import { html } from '../../../../shared/markup';
import { appState, type Rules } from '../state';
import { slider } from './slider';

/**
 * Holds the rules object found at load time. If appState.rules were later replaced by a new
 * object, this constant would still point to the old one.
 */
const { rules } = appState;

/**
 * The ranges appear twice, in the text for the player and as the numbers for the input, and both
 * have to be changed together. The rule may be any key of Rules, so the compiler would also accept
 * one that holds no number.
 */
const SLIDERS: [id: string, text: string, min: number, max: number, rule: keyof Rules][] = [
  ['CfgPlayers', 'Nombre de joueurs (2 à 20) :', 2, 20, 'playerCount'],
  ['CfgCardsPerPlayer', 'Cartes distribuées / joueur (2 à 10, déf. 4) :', 2, 10, 'cardsPerPlayer'],
  ['CfgDecks', 'Nombre de paquets de 54 cartes (1 à 8) :', 1, 8, 'deckCount'],
];

/**
 * Number narrows the rule's value to what slider accepts; a word such as 'equilibre' would become
 * NaN. For 'CfgPlayers' the row gives rngCfgPlayers running from 2 to 20 and set to playerCount,
 * while the empty last argument leaves lblCfgPlayers blank until something writes to it.
 */
const firstColumn = html`<section class="panel stitched lobby-table">
  <h2>⚙️ 1. Mode, Table Privée &amp; Calcul de Banque</h2>
  <div class="choices">
    <button type="button" id="btnSelectModeOffline" class="choice" aria-pressed="true">
      <b>📴 Mode Hors-Ligne</b> <small>Humain vs Robots • Sauvegarde appareil</small>
    </button>
    <button type="button" id="btnSelectModeOnline" class="choice" aria-pressed="false">
      <b>🌐 Table Privée En Ligne</b> <small>Serveur autoritatif + Code 6 car.</small>
    </button>
  </div>
  <div class="table-code">
    <p>Code de Table Privée (6 car.) : <b id="tableInviteCodeDisplay">${appState.tableCode}</b></p>
    <div class="cluster">
      <button type="button" id="btnCopyTableCode" class="btn small">📋 Copier Code / Lien</button>
      <button type="button" id="btnRegenTableCode" class="btn small">🔄 Nouveau Code</button>
      <button
        type="button"
        id="btnSimulateIncomingInvite"
        class="btn small"
        title="Tester une invitation reçue pendant une partie (mise en attente sans quitter la main active)"
      >📩 Simuler Invitation</button>
    </div>
  </div>
  <h3>📐 Dimensionnement &amp; Calculateur de Banque</h3>
  ${SLIDERS.map(([id, text, min, max, rule]) => slider(id, text, min, max, Number(rules[rule]), ''))}
  <div id="bankFormulaStatusBox" class="bank-status" role="status">
    <b id="bankCalcResultTitle"></b>
    <span id="bankCalcFormulaText"></span>
  </div>
</section>`;

/**
 * Restricts a switch to rules that are true or false, so tying a checkbox to a number or a word
 * fails to compile.
 */
type SwitchRule = {
  /**
   * Maps each key to its own name if its value is boolean and to never otherwise, then indexes by
   * all keys to get a union, from which never vanishes. Thus mixedPenalties stays
   * 'mixedPenalties', while turnTimerSec drops out.
   */
  [Name in keyof Rules]: Rules[Name] extends boolean ? Name : never;
}[keyof Rules];

/**
 * Pairs each checkbox id with the rule it stands for. It is exported, so the same pairs can serve
 * to read the boxes back, and a new row here adds a switch to the lobby without touching the
 * markup.
 */
export const RULE_SWITCHES: [id: string, text: string, rule: SwitchRule][] = [
  ['chkRuleMixedPenalties', 'Pénalités mixtes (Cumuler 7 + Joker, ex. 2+4 = 6)', 'mixedPenalties'],
  ['chkRuleJackDefense', 'Défense du Valet (Annule une attaque contenant un Joker)', 'jackDefense'],
  ['chkRuleKingDefense', 'Défense du Roi (Transmet la pénalité au joueur suivant)', 'kingDefense'],
  [
    'chkRuleQueenDefense',
    'Défense de la Dame (Redirige la pénalité vers un adversaire choisi)',
    'queenDefense',
  ],
  [
    'chkRuleDuelAceChain',
    'Chaîne de plusieurs As en Duel (fermée par la famille du dernier As)',
    'duelAceChain',
  ],
  ['chkRuleTwoWild', 'Variante « 2 Passe-partout » (glissé sous la pile hors attaque)', 'twoWild'],
  ['chkRulePlayDrawnCard', 'Jouer immédiatement la carte piochée si elle est autorisée', 'playDrawnCard'],
  [
    'chkRuleFinishSpecial',
    'Autoriser la fin de main (Zobra) sur une carte spéciale (hors As duel)',
    'finishOnSpecial',
  ],
  ['chkRuleSafeStartCard', 'Carte de départ restreinte (ni 7, ni Valet, ni As, ni Joker)', 'safeStartCard'],
];

/**
 * The comparison is strict, so the chosen value needs the same type as the option: 30 selects the
 * entry [30, '30 secondes'], the string '30' would not. When nothing matches, no option is marked
 * and the browser shows the first one, which may then differ from the rule in force.
 */
const select = (id: string, text: string, chosen: string | number, options: [string | number, string][]) =>
  html`<label class="field">
    <span>${text}</span>
    <select id="${id}">${options.map(([value, name]) => html`<option value="${value}" ${value === chosen && 'selected'}>${name}</option>`)}</select>
  </label>`;

/**
 * The min and max of the two number fields bound the arrows and the browser's validity check, but
 * not typing: a typed 20 remains the field's value. Each switch is checked when its rule is true;
 * otherwise the expression yields false instead of the attribute's name.
 */
const secondColumn = html`<section class="panel lobby-rules">
  <h2>🃏 2. Règles des Cartes Spéciales &amp; Robots</h2>
  <div class="field-pair">
    <label class="field">
      <span>Pénalité du 7 (1–8, déf. 2) :</span>
      <input type="number" id="numPenalty7" min="1" max="8" value="${rules.penalty7}" />
    </label>
    <label class="field">
      <span>Pénalité Joker (1–12, déf. 4) :</span>
      <input type="number" id="numPenaltyJoker" min="1" max="12" value="${rules.penaltyJoker}" />
    </label>
  </div>
  ${select('selMaxAcesMultiplayer', "Limite d'As (>2 joueurs) :", rules.maxAcesMultiplayer, [
    [1, '1 As max / tour (Défaut)'],
    [2, '2 As max / tour'],
    [3, '3 As max / tour'],
    [4, '4 As max / tour'],
  ])}
  ${select('selTurnTimer', 'Chronomètre réflexion :', rules.turnTimerSec, [
    [0, 'Désactivé (Partie privée)'],
    [30, '30 secondes'],
    [45, '45 secondes'],
    [60, '60 secondes'],
  ])}
  <div class="rule-switches">
    ${RULE_SWITCHES.map(
      ([id, text, rule]) => html`<label class="switch-row">
        <span>${text}</span> <input type="checkbox" role="switch" id="${id}" ${rules[rule] && 'checked'} />
      </label>`,
    )}
  </div>
  ${select('selBotDifficulty', 'Difficulté des Robots :', rules.botDifficulty, [
    ['detente', 'Détente (Accessible)'],
    ['equilibre', 'Équilibré (Standard)'],
    ['stratege', 'Stratège (Optimisé sans triche)'],
  ])}
  ${select('selBotPace', 'Rythme des Robots :', rules.botPaceMs, [
    [1200, 'Rapide (~1.2 s)'],
    [2200, 'Normal (~2.2 s)'],
    [4500, 'Détendu (4 à 7 s)'],
  ])}
</section>`;

/**
 * The "4/4" summary is literal text, not computed from rules.playerCount. As a status region, it
 * has its later changes announced by screen readers.
 */
const thirdColumn = html`<section class="panel lobby-salons">
  <h2>🏛️ 3. Propositions de Salon &amp; Validation « Prêt »</h2>
  <p class="muted">Le salon de l'hôte s'applique par défaut. Les participants peuvent proposer leur salon : l'hôte prévisualise et valide une <b>copie figée</b> pour toute la table.</p>
  <ul id="salonProposalsContainer" class="rows"></ul>
  <div class="ready">
    <p>Statut « Prêt » des Participants <b id="readyStatusSummary" class="good" role="status">Tous prêts (4/4)</b></p>
    <small>Toute modification importante des règles réinitialise la confirmation « Prêt » des participants avant le lancement.</small>
  </div>
  <div class="cluster">
    <button type="button" id="btnConfirmReady" class="btn">✋ Confirmer « Je suis Prêt »</button>
    <button
      type="button"
      id="btnHostTransferSim"
      class="btn"
      title="Simuler le départ de l'hôte avant le lancement (rétablit le salon du nouvel hôte)"
    >👑 Simuler Départ Hôte</button>
  </div>
  <button type="button" id="btnApplyRulesAndLaunch" class="btn primary big wide">🚀 Appliquer les Règles &amp; Lancer le Tournoi</button>
</section>`;

export const lobbyTab = html`<div class="three-columns">${firstColumn} ${secondColumn} ${thirdColumn}</div>`;
