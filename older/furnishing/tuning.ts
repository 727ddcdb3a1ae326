/*
 * Lets the player tune how the materials of a table are rendered. `tuningOf` lays the salon's own
 * numbers over `ORIGINAL_TUNING`, and `textureControls` draws a slider for each result. A moved
 * slider and the reset both go through `tune`, which stores a full set of values for the table,
 * sends the same set to the studio and then keeps the salon.
 */
import { registerControls, registerFields } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { displaySalon, type ShownSalon } from '../../app/core/game-salon';
import { toast } from '../../app/core/toast';
import { html, icon, type Markup, range } from '../../app/kit';
import { editedSalon, keepSalon, setTableLook } from '../../app/salon/edited-salon';
import { studioCommand } from '../../app/salon/host/studio-state';
import { studioTable } from '../../app/salon/host/tables';
import type { StudioTable } from '../../shared/catalog';
import type { Salon } from '../../shared/salon';
import './furnishing.css';

type Tuning = Record<string, number>;

/**
 * Keyed by the theme of a signature table. A theme without an entry would leave `bloom` undefined,
 * and `toFixed` would fail on it when the sliders are drawn.
 */
const BLOOM: Record<string, number> = { casino: 0.42, tavern: 0.68, cyber: 0.92, zen: 0.35, occult: 0.78 };

const isSignature = ({ studio }: StudioTable) => studio.collection === 'signature';

/** How the makers of a table have lit it. */
export const ORIGINAL_TUNING = (table: StudioTable): Tuning =>
  isSignature(table)
    ? { exposure: 1.25, env: 1.6, normal: 1.2, bloom: BLOOM[table.studio.theme]! }
    : { exposure: 1.2, env: 1.35, bump: 1 };

type Slider = readonly [key: string, label: string, min: number, max: number, step: number];

/**
 * The keys here and in `INTERACTIVE` must match those of `ORIGINAL_TUNING` for the same kind of
 * table, because `tuningOf` passes on no others.
 */
const SIGNATURE: readonly Slider[] = [
  ['normal', 'Relief des textures', 0.2, 2.5, 0.1],
  ['env', 'Reflets des matières', 0.2, 3, 0.1],
  ['exposure', 'Exposition', 0.6, 2.2, 0.05],
  ['bloom', 'Intensité du bloom', 0, 1.6, 0.05],
];
const INTERACTIVE: readonly Slider[] = [
  ['bump', 'Relief des textures', 0.1, 2, 0.1],
  ['env', 'Reflets des matières', 0, 2.5, 0.05],
  ['exposure', 'Exposition', 0.5, 2, 0.05],
];

/** The makers' values, and over them what the salon says of the same things. */
function tuningOf(salon: ShownSalon, table: StudioTable): Tuning {
  const original = ORIGINAL_TUNING(table);
  // The later spread wins: an original exposure of 1.25 with 2 in `tableTuning` and 1.5 in
  // `modelSettings` gives 1.5. What is not a number falls back to the original.
  const own: Record<string, unknown> = {
    ...salon.tableTuning?.[table.id],
    ...salon.modelSettings?.[table.id],
  };
  return Object.fromEntries(
    Object.entries(original).map(([key, value]) => [key, typeof own[key] === 'number' ? own[key] : value]),
  );
}

const shown = (value: number) => value.toFixed(2);

/** How the materials of a table look. */
export function textureControls(table: StudioTable): Markup {
  const values = tuningOf(displaySalon(), table);
  const sliders = (isSignature(table) ? SIGNATURE : INTERACTIVE).map(([key, label, min, max, step]) => {
    // Rounding to a number drops closing zeros, and `unit` gives them back: 1.2 gets "0", and 2
    // gets ".00".
    const value = Number(shown(values[key]!));
    return range(label, value, {
      ...{
        min,
        max,
        step,
        attrs: html`data-table-texture="${key}"`,
        output: html`data-texture-output="${key}"`,
      },
      // Two decimals, whatever the number itself needs.
      unit: shown(value).slice(String(value).length),
    });
  });
  return html`<section class="stack texture-controls"><button type="button" class="btn wide" data-studio-action="advanced">${icon('settings')}Réglages complets du modèle</button>
<header class="furnishing-head"><h2>Les matières de votre table</h2><button type="button" class="btn link" data-reset-textures>Réglages d’origine</button><p class="muted">Les mêmes réglages de texture et de rendu que dans votre studio 3D.</p></header>
<div class="texture-sliders">${sliders}</div></section>`;
}

/**
 * `change` returns the whole set, not just the value that moved.
 */
function tune(change: (salon: Salon, table: StudioTable) => Tuning): void {
  const salon = editedSalon();
  const table = studioTable(salon.table);
  const values = change(salon, table);
  setTableLook(salon, table.id, { tuning: values });
  studioCommand('tuning', { values });
  keepSalon();
}

registerFields({
  tableTexture: {
    // The other values come from `tuningOf`, so one slider leaves them as they are. The output is
    // rewritten by hand, as nothing here draws the controls again.
    input(key, field) {
      const value = Number(field.value);
      tune((salon, table) => ({ ...tuningOf(salon, table), [key]: value }));
      const output = field.closest('.range')?.querySelector('[data-texture-output]');
      if (output) output.textContent = shown(value);
    },
  },
});
registerControls({
  resetTextures() {
    // Several sliders change at once here, so a `korvane-refresh` event follows instead of a new
    // text for one output.
    tune((_, table) => ORIGINAL_TUNING(table));
    emit('korvane-refresh');
    toast('Réglages de texture d’origine rétablis.');
  },
});
