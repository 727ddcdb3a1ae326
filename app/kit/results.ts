import { type Content, html, type Markup } from '../../shared/markup';
import { icon } from '.';
import './results.css';

export interface ResultRow {
  won: boolean;
  icon: string;
  title: string;
  text: Content;
  /** Stands at the right where there is room. */
  end: Markup;
}

/** Finished games, a victory on a card of gold. */
export const resultRows = (label: string, rows: readonly ResultRow[]): Markup =>
  html`<ul class="rows results" aria-label="${label}">${rows.map(
    ({ won, icon: symbol, title, text, end }) =>
      html`<li><span class="result${won && ' won'}">${icon(symbol)}</span><p><b>${title}</b><small>${text}</small></p>${end}</li>`,
  )}</ul>`;
