/*
 * Draws an emoji picker for the chat or for reactions and keeps it up to date. A picker's state
 * lives in its own element: mode and category in data attributes, favourites mode in the presence
 * of another, the query in the search field. Listeners on the document, added once when the module
 * loads, find the picker around an event, change that state and redraw from it. Pickers can
 * therefore come and go without any setup, and several can be shown without sharing a category or
 * search.
 */
import { REACTIONS } from '../../../shared/conversation';
import { html, type Markup } from '../../../shared/markup';
import { fill } from '../../kit/fill';
import { icon } from '../../kit/icon';
import {
  CHAT_EMOJI_GROUPS,
  type EmojiGroup,
  emojiPreferences,
  searchEmojis,
  toggleEmojiFavorite,
} from './emojis';
import './react.css';

/**
 * What differs between the two uses of the picker; search, categories and favourites work alike in
 * both.
 */
interface Mode {
  title: string;
  groups: readonly EmojiGroup[];
  /** Attributes that bind the buttons to whoever shows the picker. */
  close: Markup;
  /**
   * Clicks on a choice are not handled here outside favourites mode: these attributes are what
   * other listeners can recognise them by.
   */
  choice: (emoji: string) => Markup;
}

const reactions = new Set(REACTIONS.map(({ emoji }) => emoji));

/**
 * The reaction mode offers only emojis from `REACTIONS`, and groups left without any disappear, so
 * they get no filter button either.
 */
const MODES = {
  chat: {
    title: 'Émojis',
    groups: CHAT_EMOJI_GROUPS,
    close: html`data-social="close-emojis"`,
    choice: (emoji) => html`data-social="insert-emoji" data-emoji="${emoji}"`,
  },
  reaction: {
    title: 'Réactions',
    groups: CHAT_EMOJI_GROUPS.map((group) => ({
      ...group,
      items: group.items.filter(([emoji]) => reactions.has(emoji)),
    })).filter(({ items }) => items.length),
    close: html`data-emoji-close`,
    choice: (emoji) => html`data-reaction="${emoji}"`,
  },
} satisfies Record<string, Mode>;

type ModeName = keyof typeof MODES;

interface View {
  category: string;
  query: string;
  editing: boolean;
}

/**
 * Shown only when nothing was typed; a search without results gets its own message, even among the
 * favourites.
 */
const EMPTY: Record<string, string> = {
  favorites: 'Choisissez l’étoile, puis les émojis à garder ici.',
  recent: 'Vos prochains émojis apparaîtront ici.',
};

/**
 * The preferences are read once and used for both the search and the marks, so the two cannot
 * disagree within one drawing.
 */
function results(mode: Mode, { category, query, editing }: View) {
  const preferences = emojiPreferences();
  const found = searchEmojis(mode.groups, query, category, preferences);
  const count = `${found.length} ${mode.title.toLowerCase()}`;
  if (!found.length) {
    const message = query.trim()
      ? 'Aucun émoji trouvé. Essayez un autre mot.'
      : (EMPTY[category] ?? 'Aucun émoji dans cette catégorie.');
    return { count, content: html`<p class="muted">${message}</p>` };
  }
  const buttons = found.map(({ emoji, label }) => {
    const isFavorite = preferences.favorites.includes(emoji);
    // Goes before the name in favourites mode, as in "Retirer des favoris : Joie", because a click
    // then marks the emoji instead of choosing it.
    const intent = editing ? `${isFavorite ? 'Retirer des' : 'Ajouter aux'} favoris : ` : '';
    return html`<button type="button" data-emoji-choice="${emoji}" ${mode.choice(emoji)} aria-label="${intent}${label}"${
      editing && html` aria-pressed="${String(isFavorite)}"`
    }${isFavorite && html` class="favorite"`}>${emoji}</button>`;
  });
  return { count, content: html`<div class="emoji-grid">${buttons}</div>` };
}

/** A picker that keeps its own category, search and favourites mode for as long as it is shown. */
export function emojiPicker(name: ModeName = 'chat'): Markup {
  const mode: Mode = MODES[name];
  // This first view must agree with the markup below: category "all", an empty search field and no
  // editing attribute. `refresh` reads its state from there.
  const { count, content } = results(mode, { category: 'all', query: '', editing: false });
  const filters = [
    ['all', 'Tout'],
    ['recent', 'Récents'],
    ['favorites', 'Favoris'],
    ...mode.groups.map(({ id, label }) => [id, label]),
  ];
  return html`<div class="emoji-picker" data-emoji-picker="${name}" data-emoji-category="all">
    <div class="emoji-heading"><h3>${mode.title}</h3>
      <button type="button" class="icon-button" data-emoji-favorite-mode aria-pressed="false" aria-label="Choisir mes favoris" title="Choisir mes favoris">${icon('star')}</button>
      <button type="button" class="icon-button" ${mode.close} aria-label="Fermer les ${mode.title.toLowerCase()}">${icon('close')}</button>
    </div>
    <label class="emoji-search">${icon('search')}<input type="search" data-emoji-search autocomplete="off" placeholder="Rechercher un émoji" aria-label="Rechercher un émoji"></label>
    <div class="emoji-filters" role="group" aria-label="Catégories d’émojis">${filters.map(
      ([id, label]) =>
        html`<button type="button" data-emoji-filter="${id}" aria-pressed="${String(id === 'all')}">${label}</button>`,
    )}</div>
    <small data-emoji-count aria-live="polite">${count}</small>
    <div data-emoji-results>${content}</div>
    <small data-emoji-edit-hint hidden>Choisissez les émojis à ajouter ou retirer de vos favoris.</small>
  </div>`;
}

const isEditing = (picker: HTMLElement) => picker.hasAttribute('data-emoji-editing');

/**
 * Redraws from the state in the element, so callers change the attributes first and then call
 * this.
 */
function refresh(picker: HTMLElement) {
  const part = <E extends HTMLElement>(name: string) => picker.querySelector<E>(`[data-emoji-${name}]`)!;
  const category = picker.dataset.emojiCategory!;
  const editing = isEditing(picker);
  const view = { category, editing, query: part<HTMLInputElement>('search').value };
  const { count, content } = results(MODES[picker.dataset.emojiPicker as ModeName], view);
  // Only the results are filled again. The search field stays the same element, so it keeps its
  // text and the cursor while someone types.
  fill(part('results'), content);
  part('count').textContent = count;
  part('edit-hint').hidden = !editing;
  part('favorite-mode').setAttribute('aria-pressed', String(editing));
  for (const filter of picker.querySelectorAll<HTMLElement>('[data-emoji-filter]'))
    filter.setAttribute('aria-pressed', String(filter.dataset.emojiFilter === category));
}

const closestPicker = (event: Event) =>
  (event.target as Element | null)?.closest<HTMLElement>('[data-emoji-picker]');

document.addEventListener('input', (event) => {
  const picker = closestPicker(event);
  if (picker && (event.target as Element).matches('[data-emoji-search]')) refresh(picker);
});

// Before the listeners of the conversation and of the tray, which would send what is only being marked.
document.addEventListener(
  'click',
  (event) => {
    const picker = closestPicker(event);
    const button = (event.target as Element | null)?.closest<HTMLElement>('button');
    // Clicks outside a picker, or beside its buttons, pass on untouched.
    if (!picker || !button) return;
    const { emojiFilter, emojiChoice } = button.dataset;
    // The typed query stays when the category changes, so it now searches within the new one.
    if (emojiFilter) {
      picker.dataset.emojiCategory = emojiFilter;
      refresh(picker);
    } else if (button.hasAttribute('data-emoji-favorite-mode')) {
      picker.toggleAttribute('data-emoji-editing');
      refresh(picker);
    } else if (emojiChoice && isEditing(picker)) {
      // Stopped while still on its way down, the click reaches neither the button nor listeners
      // added later to the document. Outside favourites mode this branch is skipped and the click
      // goes on to them.
      event.preventDefault();
      event.stopImmediatePropagation();
      toggleEmojiFavorite(emojiChoice);
      refresh(picker);
      // The results were just drawn anew, so the button is looked up again to keep the keyboard's
      // place. Among the favourites, an emoji just removed has no button any more, and nothing is
      // focused.
      picker
        .querySelector<HTMLElement>(`[data-emoji-choice="${emojiChoice}"]`)
        ?.focus({ preventScroll: true });
    }
  },
  true,
);
