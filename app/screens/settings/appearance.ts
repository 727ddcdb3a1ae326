/*
 * Draws the choice of style and, while glass is in effect, its transparency and quality. The style
 * and transparency displayed are what `appearancePolicy` makes of the settings, not the raw
 * values. Moving the slider tries each value at once, and letting go stores the last one.
 */
import { registerControls, registerFields } from '../../core/actions';
import { appearancePolicy } from '../../core/appearance';
import { changeSetting, trySetting } from '../../core/change-setting';
import { state } from '../../core/state';
import { choices, field, html, icon, type Markup, range } from '../../kit';
import './appearance.css';

const STYLES = [
  ['classic', 'Classique', 'Le club, en bleu et or.'],
  ['glass', 'Liquid Glass', 'Des surfaces en verre, légères et transparentes.'],
] as const;

const QUALITIES = [
  ['auto', 'Automatique · recommandé'],
  ['full', 'Reflets et flou'],
  ['light', 'Allégé · sans flou'],
] as const;

export function appearanceSettings(): Markup {
  const { appearance, transparency } = appearancePolicy(state.settings);
  return html`<section class="panel stitched stack"><h3>Style de l’application</h3><div class="choices" role="group" aria-label="Style de l’application">${STYLES.map(
    ([id, name, text]) => {
      const isChosen = id === appearance;
      return html`<button type="button" class="choice" data-appearance-choice="${id}" aria-pressed="${String(isChosen)}"><span class="style-sample ${id}">${icon('diamond')}</span><b>${name}</b><small>${text}</small>${isChosen && icon('check')}</button>`;
    },
  )}</div>${appearance === 'glass' && glassControls(transparency)}</section>`;
}

/**
 * Expects the transparency already settled by the policy, in percent, within the slider's 60 to
 * 90.
 */
const glassControls = (transparency: number) =>
  html`${range('Transparence', transparency, {
    min: 60,
    max: 90,
    attrs: html`data-glass-transparency`,
    output: html`data-glass-output`,
    hint: 'Un fond plus présent garde les textes lisibles.',
  })}${field(
    'Effet de verre',
    html`<select data-glass-quality>${choices(QUALITIES, state.settings.glassQuality)}</select>`,
    'Le mode allégé reste disponible pour les appareils moins puissants.',
  )}`;

registerControls({
  // Anything but `glass` counts as classic, so an unknown id can't reach the settings.
  appearanceChoice: (style) => changeSetting('appearance', style === 'glass' ? 'glass' : 'classic'),
});
registerFields({
  glassTransparency: {
    // The number passes through the same policy as the drawing does, so slider text and surface
    // agree. The text is set by hand because a render could replace the slider in mid-drag.
    input(_, field) {
      const { transparency } = appearancePolicy({ glassTransparency: Number(field.value) });
      trySetting('glassTransparency', transparency);
      const output = document.querySelector('[data-glass-output]');
      if (output) output.textContent = `${transparency} %`;
    },
    // Stores what the last input left in the state, already adjusted by the policy, rather than
    // the raw field value.
    change: () => changeSetting('glassTransparency', state.settings.glassTransparency),
  },
  glassQuality: (_, { value }) =>
    changeSetting('glassQuality', value === 'full' || value === 'light' ? value : 'auto'),
});
