/*
 * Runs the lobby where a table is prepared: form changes become entries of the shared rules, the
 * bank's starting reserve is shown, and the host picks a salon. wireLobby attaches the handlers
 * and needs the lobby's markup already in the page; renderLobby then redraws the bank and the
 * proposals from appState. A change made through set is written first, after which the ready
 * confirmation is withdrawn and the lobby redrawn. Choosing a salon stores its class and name in
 * appState, dresses the table and asks for a full render. launch passes on to startNewMatch only
 * while the bank would keep a card.
 */
import { html } from '../../../shared/markup';
import { startNewMatch } from './match';
import {
  byId,
  closeModal,
  onClick,
  onRowClick,
  onSlide,
  onSwitch,
  openModal,
  renderAll,
  setPimloSpeech,
  show,
  switchTab,
  write,
} from './page';
import { redraw } from './redraw';
import { playSynthSound } from './sound';
import { appState, calculateBankReserve, type Rules, type SalonProposal } from './state';
import { RULE_SWITCHES } from './tabs/lobby';

/**
 * Holds the very object in appState, so writes made here are seen by the deal. Its entries must be
 * changed in place; putting a new object in appState.rules would leave this constant on the old
 * one.
 */
const { rules } = appState;

const bankReserve = () => calculateBankReserve(rules.deckCount, rules.playerCount, rules.cardsPerPlayer);

/**
 * Three bands: 0 or less is refused, 1 to 15 is a warning, 16 and more is good. One pack for 6
 * players with 7 cards each leaves 54 − 42 − 1 = 11, hence the warning; two packs leave 65.
 */
function bankVerdict(reserve: number): [look: string, title: string] {
  if (reserve <= 0) {
    return ['bad', `✗ Configuration refusée : Banque insuffisante (${reserve} carte)`];
  }
  return reserve <= 15
    ? ['warn', `⚠ Réserve faible signalée : ${reserve} carte(s) dans la banque`]
    : ['good', `✓ Banque de départ valide : ${reserve} cartes`];
}

function drawBank(): void {
  const { playerCount, cardsPerPlayer, deckCount } = rules;
  write('lblCfgPlayers', `${playerCount} joueurs`);
  write('lblCfgCardsPerPlayer', `${cardsPerPlayer} cartes`);
  write('lblCfgDecks', `${deckCount} paquet(s) (${deckCount * 54} cartes)`);
  const reserve = bankReserve();
  const [look, title] = bankVerdict(reserve);
  byId('bankFormulaStatusBox').className = `bank-status ${look}`;
  write('bankCalcResultTitle', title);
  write(
    'bankCalcFormulaText',
    `Formule : ${deckCount} × 54 − ${playerCount} × ${cardsPerPlayer} − 1 = ${reserve} carte(s)`,
  );
  // Uses the same limit as the refusal in bankVerdict and the check in launch; the three have to
  // move together.
  byId<HTMLButtonElement>('btnApplyRulesAndLaunch').disabled = reserve <= 0;
}

/**
 * The row with this id gets no withdraw button, which keeps a proposal in the list for
 * withdrawProposal to fall back on.
 */
const HOST_PROPOSAL = 'prop-host';

export function renderLobby(): void {
  drawBank();
  redraw(
    'salonProposalsContainer',
    html`${appState.salonProposals.map(
      ({ id, title, author, cssClass, selected }) => html`<li class="salon-row ${selected && 'selected'}">
        <span class="salon-sample ${cssClass}"></span>
        <p><b>${title}</b> ${selected && html`<span class="pill warn">Copie retenue</span>`}<small>Proposé par : ${author}</small></p>
        <div class="cluster">
          <button type="button" class="btn small salon-select-btn" data-prop-id="${id}">Valider copie</button>
          ${
            id !== HOST_PROPOSAL &&
            html`<button type="button" class="btn small salon-withdraw-btn" data-prop-id="${id}" title="Simuler le retrait de la proposition par son propriétaire (rétablit le salon de l'hôte)">Retirer</button>`
          }
        </div>
      </li>`,
    )}`,
  );
}

function showReady(text: string, isReady: boolean): void {
  write('readyStatusSummary', text);
  byId('readyStatusSummary').className = isReady ? 'good' : 'warn';
}

/** Whoever said he was ready said so to other rules. */
export function markRulesModified(): void {
  showReady('⚠️ Règles modifiées : confirmation « Prêt » requise', false);
  renderLobby();
}

/** How the table looks; in amber while somebody only tries a salon on. */
export function dressTable(cssClass: string, isPreview = false): void {
  // Replaces the whole class list, so the previous salon and the preview mark go away without
  // being removed one by one.
  byId('tableSalonSurface').className = `table-surface ${cssClass} ${isPreview ? 'preview' : ''}`;
}

function applySalon(cssClass: string, name: string): void {
  appState.selectedSalonClass = cssClass;
  appState.selectedSalonName = name;
  dressTable(cssClass);
}

function choose(chosen: SalonProposal, note: string): void {
  // Compares objects, not ids, and writes the flag on each proposal, so that the former choice is
  // cleared in the same pass.
  for (const proposal of appState.salonProposals) proposal.selected = proposal === chosen;
  // Class and name are strings stored in appState, so a later change to the proposal object does
  // not reach the salon already chosen.
  applySalon(chosen.cssClass, `${chosen.title} (${note})`);
}

function validateProposal(id: string): void {
  const chosen = appState.salonProposals.find((proposal) => proposal.id === id);
  if (!chosen) return;
  choose(chosen, 'Copie validée');
  // Must come after choose: the name quoted here is the one just stored, note included, as in «
  // title (Copie validée) ».
  setPimloSpeech(
    `L’hôte a sélectionné une copie figée du salon « ${appState.selectedSalonName} » pour toute la table.`,
  );
  renderAll();
}

function withdrawProposal(id: string): void {
  const withdrawn = appState.salonProposals.find((proposal) => proposal.id === id);
  // An unknown id leaves withdrawn undefined, and then the filter removes nothing.
  appState.salonProposals = appState.salonProposals.filter((proposal) => proposal !== withdrawn);
  if (withdrawn?.selected) {
    // Reads the list after the filter, so the first entry is one that remains. Withdrawing a
    // proposal that was not selected skips this branch and leaves the table as it is.
    choose(appState.salonProposals[0]!, 'Hôte rétabli');
    setPimloSpeech(
      'Le propriétaire a retiré sa proposition avant le lancement : le salon de l’hôte est automatiquement rétabli.',
    );
  }
  renderAll();
}

function transferHost(): void {
  applySalon('salon-royal', 'Bleu Nuit Impérial (Nouvel Hôte : Amina)');
  setPimloSpeech(
    'Transfert d’hôte simulé : Amina devient le nouvel hôte, conserve les réglages de discussion et applique son salon par défaut.',
  );
  renderAll();
}

function selectMode(mode: 'offline' | 'online'): void {
  appState.connectionMode = mode;
  byId('btnSelectModeOffline').ariaPressed = String(mode === 'offline');
  byId('btnSelectModeOnline').ariaPressed = String(mode === 'online');
  write(
    'connectionModePill',
    mode === 'offline'
      ? 'Mode Hors-Ligne (Sauvegarde locale active)'
      : `Table Privée En Ligne • Code ${appState.tableCode} (Serveur autoritatif)`,
  );
}

/** Without the signs that are mistaken for one another. */
const CODE_SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

function drawTableCode(): void {
  // There are 32 signs and a byte has 256 values, an exact multiple, so the remainder favours no
  // sign. A byte of 35 gives 35 % 32 = 3, the sign D.
  appState.tableCode = Array.from(
    crypto.getRandomValues(new Uint8Array(6)),
    (value) => CODE_SIGNS[value % CODE_SIGNS.length],
  ).join('');
  write('tableInviteCodeDisplay', appState.tableCode);
}

async function copyInvitation(): Promise<void> {
  // Taken before the wait on the clipboard, so that link and message name the same code even if a
  // new one is drawn meanwhile.
  const { tableCode } = appState;
  // The leading slash makes the path start at the page's origin; the current path and query are
  // dropped.
  const link = new URL(`/join/${tableCode}`, location.href).href;
  try {
    await navigator.clipboard.writeText(link);
    setPimloSpeech(`Code de table ${tableCode} et lien d’invitation copiés !`);
  } catch {
    // Out of reach where the page comes over plain HTTP.
    openModal(
      '📋 Code et lien à copier',
      `La copie automatique n’a pas marché. Maintiens le texte pour le copier à la main. Code : ${tableCode} — Lien : ${link}`,
      [{ label: 'Fermer', className: 'primary', onClick: closeModal }],
    );
  }
}

const receiveInvitation = () =>
  openModal(
    '📩 Invitation Reçue en Attente',
    'Amina t’invite à rejoindre sa table privée (Code : 9K4M2P — En attente de joueurs). Conformément aux règles de Korvane, cette invitation est mise en attente et ne remplace pas automatiquement ta partie en cours.',
    [
      { label: 'Conserver pour plus tard', className: 'primary', onClick: closeModal },
      { label: 'Refuser l’invitation', onClick: closeModal },
    ],
  );

function launch(): void {
  // Repeats the button's condition on the current rules. Without it startNewMatch would add packs
  // by itself instead of refusing the configuration.
  if (bankReserve() <= 0) return;
  startNewMatch(false);
  switchTab('game');
}

/** What a field was changed to. */
const onChange = (id: string, run: (value: string) => void) => {
  const field = byId<HTMLInputElement | HTMLSelectElement>(id);
  field.addEventListener('change', () => run(field.value));
};

function wireRules(): void {
  // The type parameter ties the value to the rule's own type, so a number cannot be written to a
  // yes/no rule.
  const set = <Name extends keyof Rules>(rule: Name, value: Rules[Name]) => {
    rules[rule] = value;
    markRulesModified();
  };
  onSlide('rngCfgPlayers', (value) => set('playerCount', value));
  onSlide('rngCfgCardsPerPlayer', (value) => set('cardsPerPlayer', value));
  onSlide('rngCfgDecks', (value) => set('deckCount', value));
  // Rounds, then keeps the result from 1 to most. Empty text, words and 0 give the usual value:
  // for the 7, an empty field gives 2, 20 gives 8 and -3 gives 1.
  const within = (value: string, most: number, usual: number) =>
    Math.min(most, Math.max(1, Math.round(Number(value)) || usual));
  onChange('numPenalty7', (value) => set('penalty7', within(value, 8, 2)));
  onChange('numPenaltyJoker', (value) => set('penaltyJoker', within(value, 12, 4)));
  onChange('selMaxAcesMultiplayer', (value) => set('maxAcesMultiplayer', Number(value)));
  onChange('selTurnTimer', (value) => {
    // The value is still text here, hence the comparison with '0', the choice that hides the
    // badge.
    show(byId('turnTimerBadge'), value !== '0');
    write('turnTimerBadge', `⏱️ ${value}s`);
    set('turnTimerSec', Number(value));
  });
  for (const [id, , rule] of RULE_SWITCHES) onSwitch(id, (isOn) => set(rule, isOn));
  // Difficulty and pace are written directly, without set, so changing them does not withdraw the
  // ready confirmation.
  onChange('selBotDifficulty', (value) => {
    rules.botDifficulty = value as Rules['botDifficulty'];
  });
  onChange('selBotPace', (value) => {
    rules.botPaceMs = Number(value);
  });
}

export function wireLobby(): void {
  onClick('btnSelectModeOffline', () => selectMode('offline'));
  onClick('btnSelectModeOnline', () => selectMode('online'));
  onClick('btnCopyTableCode', copyInvitation);
  onClick('btnRegenTableCode', drawTableCode);
  onClick('btnSimulateIncomingInvite', receiveInvitation);
  wireRules();
  // renderLobby draws these rows again and again, so their buttons are named by container and
  // class; data-prop-id tells which proposal was meant.
  onRowClick('salonProposalsContainer', '.salon-select-btn', ({ dataset }) =>
    validateProposal(dataset.propId!),
  );
  onRowClick('salonProposalsContainer', '.salon-withdraw-btn', ({ dataset }) =>
    withdrawProposal(dataset.propId!),
  );
  onClick('btnConfirmReady', () => {
    showReady('✓ Tous les participants sont Prêts', true);
    playSynthSound('card');
  });
  onClick('btnHostTransferSim', transferHost);
  onClick('btnApplyRulesAndLaunch', launch);
}
