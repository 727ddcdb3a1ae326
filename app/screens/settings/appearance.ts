import { appearancePolicy } from '../../core/appearance';
import { emit } from '../../core/events';
import { persist } from '../../core/persist';
import { state } from '../../core/state';
import { theme } from '../../core/theme';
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

document.addEventListener('click', ({ target }) => {
  const { appearanceChoice } =
    (target as Element).closest<HTMLElement>('[data-appearance-choice]')?.dataset ?? {};
  if (!appearanceChoice) return;
  state.settings.appearance = appearanceChoice === 'glass' ? 'glass' : 'classic';
  theme();
  persist();
  emit('korvane-refresh');
});

// The page follows the slider while it is dragged; it is saved when it is let go.
document.addEventListener('input', ({ target }) => {
  const slider = target as HTMLInputElement;
  if (slider.dataset.glassTransparency === undefined) return;
  const { transparency } = appearancePolicy({ glassTransparency: slider.valueAsNumber });
  state.settings.glassTransparency = transparency;
  const output = document.querySelector('[data-glass-output]');
  if (output) output.textContent = `${transparency} %`;
  theme();
});
document.addEventListener('change', ({ target }) => {
  const { dataset, value } = target as HTMLSelectElement;
  if (dataset.glassTransparency !== undefined) persist();
  if (dataset.glassQuality === undefined) return;
  state.settings.glassQuality = value === 'full' || value === 'light' ? value : 'auto';
  theme();
  persist();
});
