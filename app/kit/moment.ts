import { html, type Markup } from '../../shared/markup';

/** A day with its hour, as people read it and as machines do; nothing for what is no moment. */
export function moment(time: number): Markup | undefined {
  const date = new Date(time);
  if (Number.isNaN(date.getTime())) return undefined;
  const text = date.toLocaleString('fr-FR', {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
  return html`<time datetime="${date.toISOString()}">${text}</time>`;
}
