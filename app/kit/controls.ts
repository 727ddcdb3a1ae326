import { type Content, html, type Markup } from '../../shared/markup';
import { decimal } from '../core/typography';
import { icon } from './icon';

export interface ButtonOptions {
  class?: string;
  /** Drawn before the label. */
  icon?: string;
  /** Drawn after the label, an arrow for most. */
  iconAfter?: string;
  disabled?: boolean;
  /** More attributes, made with `html` so that their values are escaped. */
  attrs?: Markup;
}

/** A button bound to the dispatcher. Plain it is secondary; `primary` makes it the view's one gold button. */
export function button(label: Content, action: string, options: ButtonOptions = {}): Markup {
  const classes = options.class ? `btn ${options.class}` : 'btn';
  return html`<button type="button" class="${classes}" data-action="${action}"${
    options.disabled && html` disabled`
  }${options.attrs && html` ${options.attrs}`}>${options.icon && icon(options.icon)}${label}${
    options.iconAfter && icon(options.iconAfter)
  }</button>`;
}

export function header(title: Content, text?: Content, action?: Markup): Markup {
  return html`<div class="page-title"><h1>${title}</h1>${text && html`<p>${text}</p>`}${action}</div>`;
}

export const switchRow = (setting: string, title: Content, text: Content, checked: boolean): Markup =>
  switchLabel(html`data-setting="${setting}"`, title, text && html`<small>${text}</small>`, checked);

export const ruleSwitch = (rule: string, title: Content, text: Content, checked: boolean): Markup =>
  switchLabel(html`data-rule="${rule}"`, title, html`<small>${text}</small>`, checked);

/** The row behind both switches, for fields that other attributes bind. */
export function switchLabel(
  attrs: Markup,
  title: Content,
  small: Content,
  checked: boolean,
  disabled = false,
): Markup {
  return html`<label class="switch-row"><span><b>${title}</b>${small}</span><input type="checkbox" role="switch" ${attrs}${
    checked && html` checked`
  }${disabled && html` disabled`}></label>`;
}

/** Options that are their own text; "4" is selected by the number 4. */
export const options = (values: readonly (string | number)[], selected: string | number): Markup =>
  html`${values.map((value) => option(String(value), String(value), Number(value) === Number(selected)))}`;

/** Options with a value and a text of their own. */
export const choices = (
  entries: readonly (readonly [value: string, text: string])[],
  selected: unknown,
): Markup => html`${entries.map(([value, text]) => option(value, text, value === selected))}`;

const option = (value: string, text: string, selected: boolean): Markup =>
  html`<option value="${value}"${selected && html` selected`}>${text}</option>`;

/** A labelled field: the control is an input, a textarea or a select. */
export const field = (label: Content, control: Markup, hint?: Content): Markup =>
  html`<label class="field"><span>${label}</span>${control}${hint && html`<small>${hint}</small>`}</label>`;

/** Buttons that choose what a page shows, one of them pressed; `attribute` tells the page which. */
export const filters = (
  label: string,
  attribute: string,
  entries: readonly (readonly [value: string, text: string])[],
  chosen: string,
): Markup =>
  html`<div class="cluster filters" role="group" aria-label="${label}">${entries.map(
    ([value, text]) =>
      html`<button type="button" class="btn small" ${attribute}="${value}" aria-pressed="${String(value === chosen)}">${value === chosen && icon('check')}${text}</button>`,
  )}</div>`;

/** The same in one row on a stitch, for more entries than a phone is wide; it scrolls sideways. */
export const tabs = (
  label: string,
  attribute: string,
  entries: readonly (readonly [value: string, text: string, symbol?: string])[],
  chosen: string,
): Markup =>
  html`<div class="sewn-tabs" role="group" aria-label="${label}">${entries.map(
    ([value, text, symbol]) =>
      html`<button type="button" ${attribute}="${value}" aria-pressed="${String(value === chosen)}">${symbol && icon(symbol)}${text}</button>`,
  )}</div>`;

export interface RangeOptions {
  min?: number;
  max: number;
  step?: number;
  /** The attributes that bind the slider. */
  attrs: Markup;
  /** Attributes of the element that shows the value. */
  output?: Markup;
  unit?: string;
  hint?: Content;
  disabled?: boolean;
}

/** A slider with its value at the right of the label; an `<output>` there would take the label for itself. */
export function range(label: Content, value: number, options: RangeOptions): Markup {
  const { min = 0, max, step = 1, attrs, output, unit = ' %', hint, disabled } = options;
  return html`<label class="field range"><span>${label}<span class="range-value" aria-hidden="true" ${output}>${decimal(value)}${unit}</span></span><input type="range" min="${min}" max="${max}" step="${step}" value="${value}" ${attrs}${
    disabled && html` disabled`
  }>${hint && html`<small>${hint}</small>`}</label>`;
}

export interface RowOptions {
  icon?: string;
  text?: Content;
  /** `arrow` for a way to another page, `chevron` inside settings. */
  end?: string;
  class?: string;
}

/** A full-width button without a box: title, secondary line, gold arrow. `attrs` says where it leads. */
export const listRow = (title: Content, attrs: Markup, options: RowOptions = {}): Markup =>
  html`<button type="button" class="${options.class ? `list-row ${options.class}` : 'list-row'}" ${attrs}>${rowContent(title, options)}</button>`;

/** What a list row and a disclosure's summary show. */
export const rowContent = (title: Content, options: RowOptions = {}): Markup =>
  html`${options.icon && icon(options.icon)}<span><b>${title}</b>${
    options.text && html`<small>${options.text}</small>`
  }</span>${icon(options.end ?? 'arrow', 'row-end')}`;

/** `good`, `warn` and `bad` colour a pill; without a tone it is quiet. */
export const pill = (text: Content, tone = '', symbol?: string): Markup =>
  html`<span class="${tone ? `pill ${tone}` : 'pill'}">${symbol && icon(symbol)}${text}</span>`;

/** Something to know, beside its sign. */
export const fact = (symbol: string, title: Content, text: Content): Markup =>
  html`<div class="fact">${icon(symbol)}<p><b>${title}</b><small>${text}</small></p></div>`;

/** An icon alone, named for whoever can't see it. */
export const iconButton = (label: string, symbol: string, attrs: Markup, className = ''): Markup =>
  html`<button type="button" class="${className ? `icon-button ${className}` : 'icon-button'}" aria-label="${label}" ${attrs}>${icon(symbol)}</button>`;
