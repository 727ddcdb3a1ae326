import { html } from '../../../../shared/markup';

/** A slider `rng…` under its text, with what it stands at in `lbl…`. */
export const slider = (
  id: string,
  text: string,
  min: number,
  max: number,
  value: number,
  shown: string,
) => html`<label class="field">
  <span>${text} <span id="lbl${id}" class="range-value">${shown}</span></span>
  <input type="range" id="rng${id}" min="${min}" max="${max}" step="1" value="${value}" />
</label>`;
