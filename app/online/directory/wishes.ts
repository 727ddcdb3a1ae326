/*
 * Turns the search and public room forms into plain strings and back: `valuesOf` reads a form, the
 * selects draw such values again, and `discoveryPayload` converts them for the server.
 */
import { clamp } from '../../../shared/values';
import { state } from '../../core/state';
import { choices, field, html, type Markup } from '../../kit';

/** What a form holds, field by field. */
export type Values = Record<string, string>;

/**
 * If two fields share a name, the later one wins. Disabled fields and unchecked boxes are absent
 * from `FormData`, so readers of the result need defaults.
 */
export const valuesOf = (form: HTMLFormElement): Values =>
  Object.fromEntries([...new FormData(form)].map(([name, value]) => [name, String(value)]));

const MOST_DECKS = 8;

const RULES = [
  ['classic', 'Classiques'],
  ['custom', 'Mes règles actuelles'],
] as const;
const VOICES = [
  ['optional', 'Vocal facultatif'],
  ['off', 'Sans vocal'],
] as const;
const LANGUAGES = [
  ['any', 'Toutes langues'],
  ['fr', 'Français'],
  ['en', 'Anglais'],
] as const;

export const rulesSelect = ({ rules = 'classic' }: Values, attrs: Markup): Markup =>
  field('Règles', html`<select name="rules" ${attrs}>${choices(RULES, rules)}</select>`);
export const voiceSelect = ({ voice = 'optional' }: Values, attrs: Markup): Markup =>
  field('Conversation', html`<select name="voice" ${attrs}>${choices(VOICES, voice)}</select>`);
export const languageSelect = ({ language = 'any' }: Values, attrs: Markup): Markup =>
  field(
    'Langue de discussion',
    html`<select name="language" ${attrs}>${choices(LANGUAGES, language)}</select>`,
  );

/**
 * The player can offer at most the packs they own, within 1 to 8: owning 0 still gives one entry,
 * owning 12 gives eight.
 */
export function decksSelect({ decks = '1' }: Values, attrs: Markup): Markup {
  const counts = Array.from({ length: clamp(state.ownedDecks, 1, MOST_DECKS) }, (_, index) => index + 1);
  const entries = counts.map((count) => [String(count), `${count} paquet${count > 1 ? 's' : ''}`] as const);
  return field('Paquets', html`<select name="decks" ${attrs}>${choices(entries, decks)}</select>`);
}

export const languageName = (language: string): string =>
  LANGUAGES.find(([value]) => value === language)?.[1] ?? 'Toutes langues';

/** A search or a public room as the server wants it. The player's own rules always travel along. */
export function discoveryPayload(values: Values) {
  // The spread comes first so that the numbers replace the strings of the same name. `{ seats:
  // '4', decks: '2' }` yields `players: 4` and `decks: 2`, and `seats` still travels as `'4'`.
  return {
    ...values,
    players: Number(values.players ?? values.seats),
    decks: Number(values.decks ?? state.setup.decks ?? 1),
    customRules: state.rules,
  };
}
