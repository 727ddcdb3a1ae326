import { html, type Markup } from '../../shared/markup';

/** A day and an hour, as people say them. */
export const dayAndHour = (time: number): string =>
  new Date(time).toLocaleString('fr-FR', { dateStyle: 'medium', timeStyle: 'short' });

/** The same for machines too; nothing for what is no moment, like one that was saved as null. */
export function moment(time?: number | null): Markup | undefined {
  const date = new Date(time ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return undefined;
  return html`<time datetime="${date.toISOString()}">${dayAndHour(date.getTime())}</time>`;
}
