import { html, icon, type Markup } from '../app/kit';
import './strip.css';

interface Strip {
  icon: string;
  title: string;
  text?: string;
  buttons?: Markup[];
}

/** Something that was begun and waits for the player; it looks as on the first page, whose styles are always there. */
export const strip = ({ icon: symbol, title, text, buttons = [] }: Strip): Markup =>
  html`<section class="panel resume">${icon(symbol)}<div><h2>${title}</h2>${text && html`<p class="muted">${text}</p>`}</div>${
    buttons.length > 0 && html`<div class="strip-buttons">${buttons}</div>`
  }</section>`;
