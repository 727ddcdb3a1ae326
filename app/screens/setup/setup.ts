/*
 * Draws the new-game screen: the table with its bank, the rules of the deal, the robots and the
 * saved configurations. It is built from `state` in one go, and later edits to the deal are
 * patched in by `updateCapacity`. That function finds its targets by the ids `bank-capacity`,
 * `deal-summary` and `launch-game`, so these must stay in the markup. The configurations come from
 * a module loaded on demand, which fills its own section once it arrives.
 */
import { registerForms } from '../../core/actions';
import { onDemand } from '../../core/on-demand';
import { state } from '../../core/state';
import { button, choices, field, header, html, icon, type Markup, options } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { fill } from '../../kit/fill';
import { canDeal, dealSummary, navigationCapacity } from './bank-capacity';
import { rosterEditor } from './panels';
import './setup.css';

/**
 * The first of each pair goes into `setup.difficulty` as it stands, so it must be a valid
 * `Difficulty`.
 */
const LEVELS = [
  ['easy', 'Détente'],
  ['normal', 'Équilibré'],
  ['hard', 'Stratège'],
] as const;

export const CARDS_PER_PLAYER = [2, 3, 4, 5, 6, 7, 8, 9, 10];
/**
 * Fixed, whatever the player owns; `packOptions` marks those above `ownedDecks`, and `canDeal`
 * refuses them.
 */
const PACKS = [1, 2, 3, 4, 5, 6, 7, 8];

/**
 * `min` and `max` make a number invalid but don't stop it from being typed, and it reaches
 * `setup.players` as it is. Readers of that number can't count on 2 to 20.
 */
export const playersInput = (): Markup =>
  html`<input type="number" inputmode="numeric" min="2" max="20" step="1" required value="${state.setup.players}" data-input="players">`;

/** Packs that the player doesn't have yet can be chosen, to see what they would change. */
export function packOptions(): Markup {
  const { setup, ownedDecks } = state;
  // With one pack owned, 1 gives "1 paquet" and 3 gives "3 paquets · à débloquer".
  const name = (count: number) =>
    `${count} ${count > 1 ? 'paquets' : 'paquet'}${count > ownedDecks ? ' · à débloquer' : ''}`;
  // The saved count is a number and option values are text, so both sides are turned into strings.
  return choices(
    PACKS.map((count) => [String(count), name(count)]),
    String(setup.decks),
  );
}

/** Whoever plays at once needs none. They come into their section, and the field in use is not drawn anew for them. */
const presets = onDemand(() => import('../rules/presets'));

function configurations(): Markup {
  // Before the module has come, `now` has nothing to give: the section is drawn empty and the load
  // is started. If it fails, the section stays empty and the rest of the screen works on.
  const panel = presets.now();
  if (!panel) presets.load().then(showConfigurations, () => {});
  return html`<div class="stack" id="configurations">${panel?.configurationControls()}</div>`;
}

function showConfigurations({ configurationControls }: typeof import('../rules/presets')): void {
  // The section is looked up when the module arrives, as the player may have left the screen by
  // then.
  const section = document.getElementById('configurations');
  if (section) fill(section, configurationControls());
}

/** The new-game screen, for a game against robots. */
export const navigationSetup = (): Markup =>
  html`<div class="stack">${header('Nouvelle partie', 'Jouez face aux robots, même sans connexion.')}
<div class="screen-grid"><div class="stack">${table()}<div class="rows">${distribution()}${disclosure(
    'setup-robots',
    'Personnaliser les adversaires',
    'Noms, portraits et rythme des robots',
    rosterEditor(),
  )}</div></div>
<div class="stack"><div class="rows">${disclosure(
    'setup-presets',
    'Mes configurations',
    'Enregistrer ou retrouver vos réglages',
    configurations(),
  )}</div>${savedHere()}</div></div></div>`;

/**
 * The launch button starts out with the same `canDeal` answer that `updateCapacity` gives it after
 * each edit.
 */
const table = () => html`<form class="new-game panel stitched stack"><h2>Votre table</h2>
${field('Nombre de joueurs', playersInput(), 'Vous compris · 2 à 20 joueurs')}
${field(
  'Difficulté des robots',
  html`<select data-input="difficulty">${choices(LEVELS, state.setup.difficulty)}</select>`,
  'Les robots suivent vos règles',
)}
<div id="bank-capacity">${navigationCapacity()}</div>
${button('Lancer la partie', 'start-offline', {
  class: 'primary big wide',
  icon: 'play',
  attrs: html`id="launch-game"`,
  disabled: !canDeal(),
})}</form>`;

// Sending the form, for instance with Enter in the number field, goes through the launch button. A
// disabled button ignores `click()`, so this way can't start a game that can't be dealt.
registerForms({ '.new-game': (form) => form.querySelector<HTMLElement>('#launch-game')!.click() });

/**
 * The summary is wrapped in a span with an id so that its text can be replaced while a field
 * inside the section is in use.
 */
function distribution(): Markup {
  const { rules, ownedDecks } = state;
  return disclosure(
    'setup-distribution',
    'Distribution et règles',
    html`<span id="deal-summary">${dealSummary()}</span>`,
    html`${field(
      'Cartes par joueur',
      html`<select data-input="cards">${options(CARDS_PER_PLAYER, rules.cardsPerPlayer)}</select>`,
      '4 dans les règles classiques',
    )}${field(
      'Paquets de cartes',
      html`<select data-input="decks">${packOptions()}</select>`,
      `${ownedDecks} paquet(s) disponible(s)`,
    )}<button type="button" class="btn link" data-route="rules">${icon('settings')}Toutes les règles</button>`,
  );
}

const savedHere = () =>
  html`<div class="saved-here">${icon('offline')}<div><b>Votre partie reste ici</b><p class="muted">Votre main et votre salon sont sauvegardés sur cet appareil. Vous pourrez reprendre depuis l’accueil.</p><button type="button" class="btn link" data-route="tutorial">Apprendre à jouer${icon('arrow')}</button></div></div>`;
