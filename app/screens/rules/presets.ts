/*
 * Draws a panel in which the current rules, setup and bot pace are stored under a name, then
 * loaded or deleted by row. Each row carries its index in a data attribute, and the click handlers
 * look that index up in `shown`, the list as last drawn, rather than in the live state. Stored
 * entries are of unknown shape and pass through `readPreset` before they are displayed or applied.
 * Changes to the shared state go through `keep`, which persists them and then renders.
 */
import { type GameRules, normalizeRules } from '../../../shared/game';
import type { BotPace } from '../../../shared/protocol/room';
import { asRecord, isText } from '../../../shared/values';
import { registerControls, registerFields, registerForms } from '../../core/actions';
import { changeSetting } from '../../core/change-setting';
import { hub } from '../../core/hub';
import { over } from '../../core/initial-state';
import { without } from '../../core/merge';
import { type Change, change } from '../../core/persist';
import { SETTINGS } from '../../core/settings';
import { type Setup, state } from '../../core/state';
import { toast } from '../../core/toast';
import { field, html, iconButton, listRow, type Markup } from '../../kit';
import './presets.css';

/**
 * The message in `save` spells this number out, so the two change together.
 */
const MOST_PRESETS = 12;

interface RulePreset {
  name: string;
  rules: GameRules;
  setup: Setup;
  botPace: BotPace;
}

/** Presets also come from older saves and from other devices; what one doesn't say stays as it is. */
function readPreset(saved: unknown): RulePreset {
  const { name, rules, setup, botPace } = asRecord(saved);
  // Setup and pace fall back on the current state, while the rules rely on `normalizeRules` alone
  // and a name that isn't text becomes empty. The setup is cloned so that loading it doesn't tie
  // the live setup to the stored entry.
  return {
    name: isText(name) ? name : '',
    rules: normalizeRules(rules),
    setup: over(state.setup, structuredClone(setup)),
    botPace: SETTINGS.botPace.isValid(botPace) ? (botPace as BotPace) : state.settings.botPace,
  };
}

/** The other fields of the screen draw it anew, and the name must survive that. */
let typedName = '';

/** The configurations as they stand on the page, where the player may still be typing when another window adds one. */
let shown: readonly unknown[] = [];

/** The panel that keeps whole configurations, on the new-game screen and on the rules screen. */
export function configurationControls(): Markup {
  // Taken at each draw, so an index on the page keeps meaning the same entry. If another window
  // puts a preset in front, row 0 of this page is entry 1 of the live list.
  shown = state.rulePresets;
  return html`<section class="rule-presets stack"><h2>Mes configurations de partie</h2><p class="muted">Gardez vos règles, la distribution et le rythme des robots pour une prochaine partie.</p>
<form id="rule-preset-form" class="stack">${field(
    'Nom de la configuration',
    html`<input type="text" name="name" data-rule-preset-name required maxlength="40" placeholder="Ma partie entre amis" autocomplete="off" value="${typedName}">`,
  )}<button type="submit" class="btn">Enregistrer cette configuration</button></form>${
    state.rulePresets.length
      ? html`<ul class="rows">${state.rulePresets.map(presetRow)}</ul>`
      : html`<p class="muted">Vos configurations enregistrées apparaîtront ici.</p>`
  }</section>`;
}

function presetRow(saved: unknown, index: number): Markup {
  const { name, rules, setup } = readPreset(saved);
  return html`<li>${listRow(name, html`data-rule-preset-load="${index}"`, {
    icon: 'settings',
    text: `${rules.cardsPerPlayer} cartes · ${setup.players} joueurs`,
  })}${iconButton(`Supprimer ${name}`, 'close', html`data-rule-preset-delete="${index}"`)}</li>`;
}

function save(_: HTMLFormElement, values: FormData): void {
  const name = String(values.get('name')).trim();
  // A name of spaces satisfies `required` but is empty once trimmed, and then nothing is saved.
  if (!name) return;
  // Checked before `typedName` is cleared, so the name typed survives the refusal.
  if (state.rulePresets.length >= MOST_PRESETS)
    throw new Error(
      'Vous pouvez conserver 12 configurations. Supprimez une configuration pour en ajouter une.',
    );
  const preset: RulePreset = {
    name,
    rules: normalizeRules(state.rules),
    setup: structuredClone(state.setup),
    botPace: state.settings.botPace,
  };
  // Cleared before `keep`, because `keep` renders and the form would put the old name back into
  // the field.
  typedName = '';
  if (keep((shared) => (shared.rulePresets = [preset, ...shared.rulePresets])))
    toast('La configuration est enregistrée.');
}

function load(index: number): void {
  // Tests the position, not the value, so an index that is out of range or NaN does nothing.
  if (!(index in shown)) return;
  // Read before anything changes, since gaps are filled from the current state.
  const { rules, setup, botPace } = readPreset(shown[index]);
  changeSetting('botPace', botPace);
  keep((shared) => Object.assign(shared, { rules, setup }));
  toast('La configuration a été chargée.');
}

function remove(index: number): void {
  // Passes the entry itself instead of its index, which may have shifted in the shared list.
  keep((shared) => (shared.rulePresets = without(shared.rulePresets, shown[index])));
}

/**
 * Renders whether or not the change was kept; the result lets the caller decide on a message.
 */
function keep(alter: Change): boolean {
  const isKept = change(alter);
  hub.render();
  return isKept;
}

registerForms({ '#rule-preset-form': save });
registerFields({
  rulePresetName: {
    // Stores the text without rendering, so typing doesn't replace the field under the cursor.
    input(_, { value }) {
      typedName = value;
    },
  },
});
registerControls({
  rulePresetLoad: (index) => load(Number(index)),
  rulePresetDelete: (index) => remove(Number(index)),
});
