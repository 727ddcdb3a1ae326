import { html, icon, type Markup } from '../../kit';

/** A failed request, and the way to repeat it. */
export const failure = (text: string): Markup =>
  html`<div class="notice error" role="alert"><p>${text}</p><button type="button" class="btn small" data-commerce-retry>${icon('refresh')}Réessayer</button></div>`;

export const empty = (symbol: string, title: string, text: string): Markup =>
  html`<div class="empty-state">${icon(symbol)}<h2>${title}</h2><p class="muted">${text}</p></div>`;
