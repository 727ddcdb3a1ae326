/** A day and an hour, as people say them. */
export const dayAndHour = (moment: number): string =>
  new Date(moment).toLocaleString('fr-FR', {
    day: 'numeric',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });
