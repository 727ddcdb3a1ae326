import { html, type Markup } from '../../shared/markup';

/** A day and an hour, as people say them. */
const dayAndHour = (time: number): string =>
  new Date(time).toLocaleString('fr-FR', { dateStyle: 'medium', timeStyle: 'short' });

/** The same for what has just happened or is about to: nobody asks in which year. */
export const shortMoment = (time: number): string =>
  new Date(time).toLocaleString('fr-FR', {
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });

/** Nothing for what is no moment, like one that was saved as null. */
function dateOf(time?: number | null): Date | undefined {
  const date = new Date(time ?? Number.NaN);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

export const day = (time?: number | null): string | undefined => dateOf(time)?.toLocaleDateString('fr-FR');

/** A day and an hour for machines too. */
export function moment(time?: number | null, say = dayAndHour): Markup | undefined {
  const date = dateOf(time);
  return date && html`<time datetime="${date.toISOString()}">${say(date.getTime())}</time>`;
}
