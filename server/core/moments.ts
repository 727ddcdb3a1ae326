import { z } from 'zod';

const MOMENT =
  /^(\d{4})-(\d\d?)-(\d\d?)(?:[ T](\d\d?:\d\d(?::\d\d(?:\.\d+)?)?))?(?: ?([+-]\d\d:\d\d|[A-Za-z][\w/+-]*))?$/;

/** Where the people who look into the server have their clocks. */
export const OWN_ZONE = Intl.DateTimeFormat().resolvedOptions().timeZone;

const clocks = new Map<string, Intl.DateTimeFormat>();

/** To make one takes longer than to read a hundred moments from it. Throws when there is no such zone. */
function clockIn(timeZone: string): Intl.DateTimeFormat {
  const clock =
    clocks.get(timeZone) ?? new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
  clocks.set(timeZone, clock);
  return clock;
}

/** How far a zone is from Greenwich at a moment, like "+02:00". */
const offsetOf = (zone: string, moment: number): string =>
  clockIn(zone).format(moment).split('GMT')[1] || 'Z';

/** Twice, because the clocks may change between the first guess and the moment that is meant. */
const inZone = (local: string, zone: string): number =>
  [0, 1].reduce((guess) => Date.parse(local + offsetOf(zone, guess)), Date.parse(`${local}Z`));

/** Nothing for a day that no calendar has: the language would take the 31st of February for the 3rd of March. */
function momentOf(text: string): number | undefined {
  const [, year, month = '', day = '', time = '00:00', zone = ''] = MOMENT.exec(text) ?? [];
  const date = `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
  if (new Date(`${date}T00:00Z`).getUTCDate() !== Number(day)) return undefined;
  const local = `${date}T${time.replace(/^\d:/, '0$&')}`;
  try {
    const moment = /^[a-z]{2}/i.test(zone) ? inZone(local, zone) : Date.parse(local + zone.toUpperCase());
    return Number.isNaN(moment) ? undefined : moment;
  } catch {
    return undefined;
  }
}

/** A moment as people write it. Without a zone it is in the time of the server's machine. */
export const writtenMoment = z.string().transform((text, context) => {
  const moment = momentOf(text.trim());
  if (moment !== undefined) return moment;
  context.addIssue(`"${text}" is no moment like "2027-01-31 18:00 Europe/Paris"`);
  return z.NEVER;
});

/** Whether a published file leaves it to the server's machine which hour is meant. */
export const lacksZone = (text: string): boolean => /"\d{4}-\d\d?-\d\d?([ T][\d:.]+)?"/.test(text);

/** A moment for people to read, as they can write it into a published file. */
export const readableMoment = (moment: number): string =>
  `${new Date(moment).toLocaleString('sv', { dateStyle: 'short', timeStyle: 'short' })} ${OWN_ZONE}`;
