/*
 * Holds the catalogue of emojis and, in localStorage, which of them were used lately or marked as
 * favourites. Each change reads the stored record afresh, builds a new one and writes it back, so
 * no copy is kept in memory between calls. Whatever is read is filtered against the catalogue and
 * cut to its limits, so a damaged or outdated record yields shorter lists rather than an error.
 * The search walks the catalogue by group and uses the stored lists only to narrow or order what
 * it finds.
 */
import { asList, asRecord } from '../../../shared/values';

/**
 * The `id` is what a search category is compared with; the `label` is shown and also searched, so
 * a group's name finds all its items.
 */
export interface EmojiGroup {
  id: string;
  label: string;
  items: readonly (readonly [emoji: string, label: string])[];
}

/**
 * One catalogue item with its group written beside it, so that a flat list of results still tells
 * where each came from.
 */
export interface FoundEmoji {
  emoji: string;
  label: string;
  group: string;
  groupLabel: string;
}

export interface EmojiPreferences {
  /** The latest first. */
  recent: string[];
  /**
   * In the order of marking, the latest last: the opposite of `recent`.
   */
  favorites: string[];
}

/** Every emoji of the conversation with its name, by group. Only these can be written, sent or remembered. */
export const CHAT_EMOJI_GROUPS: readonly EmojiGroup[] = [
  {
    id: 'smiles',
    label: 'Sourires',
    items: [
      ['😀', 'Sourire'],
      ['😃', 'Heureux'],
      ['😄', 'Grand sourire'],
      ['😁', 'Joie'],
      ['😆', 'Rire aux éclats'],
      ['😅', 'Ouf'],
      ['😂', 'Rire'],
      ['🤣', 'Fou rire'],
      ['😊', 'Content'],
      ['🙂', 'Petit sourire'],
      ['🙃', 'À l’envers'],
      ['😉', 'Clin d’œil'],
      ['😍', 'Amoureux'],
      ['🥰', 'Tendresse'],
      ['😘', 'Bisou'],
      ['🤩', 'Émerveillé'],
      ['😎', 'Cool'],
      ['🥳', 'Fête'],
      ['😮', 'Surprise'],
      ['😲', 'Étonné'],
      ['🤔', 'Réflexion'],
      ['🤨', 'Sceptique'],
      ['🤯', 'Incroyable'],
      ['😢', 'Triste'],
      ['😭', 'Larmes'],
    ],
  },
  {
    id: 'feelings',
    label: 'Émotions',
    items: [
      ['😔', 'Déçu'],
      ['😞', 'Déception'],
      ['😟', 'Inquiet'],
      ['😕', 'Confus'],
      ['🙁', 'Pas content'],
      ['☹️', 'Chagrin'],
      ['😣', 'Difficile'],
      ['😖', 'Frustré'],
      ['😫', 'Épuisé'],
      ['😩', 'Fatigué'],
      ['🥺', 'S’il te plaît'],
      ['😤', 'Déterminé'],
      ['😠', 'Mécontent'],
      ['😡', 'Colère'],
      ['😴', 'Sommeil'],
      ['🥱', 'Bâillement'],
      ['😌', 'Soulagé'],
      ['😏', 'Malin'],
      ['🤭', 'Petit rire'],
      ['🤫', 'Chut'],
      ['🤗', 'Câlin'],
      ['🫡', 'Respect'],
      ['🥹', 'Ému'],
      ['😇', 'Ange'],
      ['🥲', 'Sourire ému'],
    ],
  },
  {
    id: 'gestures',
    label: 'Gestes',
    items: [
      ['👍', 'J’aime'],
      ['👎', 'Pas d’accord'],
      ['👏', 'Bravo'],
      ['🙌', 'Victoire'],
      ['👀', 'Je regarde'],
      ['🤲', 'Ensemble'],
      ['🤝', 'Bien joué'],
      ['🙏', 'Merci'],
      ['💪', 'Courage'],
      ['👌', 'Parfait'],
      ['🤌', 'Excellent'],
      ['✌️', 'Paix'],
      ['🤞', 'Bonne chance'],
      ['🤟', 'Amitié'],
      ['🤙', 'Ça roule'],
      ['👋', 'Salut'],
      ['🤚', 'Attends'],
      ['✋', 'Stop'],
      ['🖐️', 'Bonjour'],
      ['✊', 'Force'],
      ['👊', 'Complice'],
      ['🤛', 'Poing à gauche'],
      ['🤜', 'Poing à droite'],
      ['👉', 'À droite'],
      ['👈', 'À gauche'],
    ],
  },
  {
    id: 'hearts',
    label: 'Cœurs',
    items: [
      ['❤️', 'Cœur rouge'],
      ['🧡', 'Cœur orange'],
      ['💛', 'Cœur doré'],
      ['💚', 'Cœur vert'],
      ['💙', 'Cœur bleu'],
      ['💜', 'Cœur violet'],
      ['🖤', 'Cœur noir'],
      ['🤍', 'Cœur blanc'],
      ['🤎', 'Cœur marron'],
      ['💔', 'Cœur brisé'],
      ['❤️‍🔥', 'Cœur passionné'],
      ['💕', 'Deux cœurs'],
      ['💞', 'Cœurs ensemble'],
      ['💓', 'Cœur battant'],
      ['💗', 'Grand cœur'],
      ['💖', 'Cœur brillant'],
      ['💘', 'Coup de cœur'],
      ['💝', 'Cœur cadeau'],
      ['💟', 'Affection'],
      ['❣️', 'Cœur exclamation'],
      ['✨', 'Étincelles'],
      ['🌟', 'Étoile brillante'],
      ['⭐', 'Étoile'],
      ['💫', 'Ébloui'],
      ['🔥', 'En feu'],
    ],
  },
  {
    id: 'games',
    label: 'À la table',
    items: [
      ['🃏', 'Joker'],
      ['♠️', 'Pique'],
      ['♥️', 'Cœur de carte'],
      ['♣️', 'Trèfle'],
      ['♦️', 'Carreau'],
      ['🎲', 'Dé'],
      ['🎮', 'Jeu'],
      ['🏆', 'Trophée'],
      ['🥇', 'Première place'],
      ['🥈', 'Deuxième place'],
      ['🥉', 'Troisième place'],
      ['🏅', 'Médaille'],
      ['🎯', 'Dans le mille'],
      ['🎉', 'Célébration'],
      ['🎊', 'Confettis'],
      ['🎈', 'Ballon'],
      ['🎁', 'Cadeau'],
      ['🪄', 'Magie'],
      ['🎵', 'Musique'],
      ['🎶', 'Mélodie'],
      ['🎤', 'Micro'],
      ['🎧', 'Écouteurs'],
      ['🎺', 'Trompette'],
      ['🎸', 'Guitare'],
      ['🥁', 'Tambour'],
    ],
  },
  {
    id: 'life',
    label: 'Au quotidien',
    items: [
      ['🍀', 'Trèfle porte-bonheur'],
      ['☀️', 'Soleil'],
      ['🌙', 'Bonne nuit'],
      ['🌈', 'Arc-en-ciel'],
      ['⚡', 'Rapide'],
      ['🌧️', 'Pluie'],
      ['🌍', 'Monde'],
      ['🌻', 'Tournesol'],
      ['🌹', 'Rose'],
      ['🌴', 'Palmier'],
      ['☕', 'Pause café'],
      ['🍵', 'Thé'],
      ['🥤', 'Boisson'],
      ['🍕', 'Pizza'],
      ['🍿', 'Pop-corn'],
      ['🍰', 'Gâteau'],
      ['🍫', 'Chocolat'],
      ['🍹', 'Cocktail'],
      ['🪑', 'Ma place'],
      ['🏠', 'Salon'],
      ['✅', 'Prêt'],
      ['❌', 'Non'],
      ['⏳', 'Un instant'],
      ['💬', 'Discussion'],
      ['🔔', 'Notification'],
    ],
  },
];

/**
 * Follows the order of the groups. It is built once from them, so an emoji added to a group is
 * accepted everywhere without a second list to maintain.
 */
export const CHAT_EMOJIS: readonly string[] = CHAT_EMOJI_GROUPS.flatMap(({ items }) =>
  items.map(([emoji]) => emoji),
);

/**
 * Records already on devices are found by this key alone; under another key, the habits kept so
 * far would no longer be read.
 */
const STORED_AS = 'korvane.emoji-preferences.v1';
const MOST_RECENT = 24;
const MOST_FAVORITES = 60;

/**
 * The comparison is exact, variation selectors included: a red heart written without its selector
 * is another string and is not listed.
 */
const isListed = (emoji: unknown): emoji is string => CHAT_EMOJIS.includes(emoji as string);

/**
 * A missing entry reads as an empty record. Broken JSON and a storage that refuses access both
 * throw, and end as an empty record too.
 */
function readStored(): Record<string, unknown> {
  try {
    return asRecord(JSON.parse(localStorage.getItem(STORED_AS) ?? '{}'));
  } catch {
    return {};
  }
}

/** What this device knows of its players' habits; it belongs to no account. */
export function emojiPreferences(): EmojiPreferences {
  // Unlisted entries are dropped before the cut, so they take no place from valid ones: 30 stored
  // emojis of which 4 are unknown still give 24 recent ones.
  const { recent, favorites } = readStored();
  return {
    recent: asList(recent).filter(isListed).slice(0, MOST_RECENT),
    favorites: asList(favorites).filter(isListed).slice(0, MOST_FAVORITES),
  };
}

/**
 * Returns what it was given even when writing fails, so the caller can show the new state; the
 * next read then gives the old one again.
 */
function save(preferences: EmojiPreferences) {
  try {
    localStorage.setItem(STORED_AS, JSON.stringify(preferences));
  } catch {
    // A full or closed storage costs only the habit, not the emoji.
  }
  return preferences;
}

/**
 * An emoji that is used again moves to the front instead of standing twice. With 24 remembered, a
 * new one pushes out the last; an unlisted one writes nothing and gives the preferences back as
 * they were.
 */
export function rememberEmoji(emoji: string): EmojiPreferences {
  const preferences = emojiPreferences();
  if (!isListed(emoji)) return preferences;
  const others = preferences.recent.filter((known) => known !== emoji);
  return save({ ...preferences, recent: [emoji, ...others].slice(0, MOST_RECENT) });
}

/**
 * Adds the emoji or takes it away, depending on what is stored at this moment; an unlisted one
 * changes nothing.
 */
export function toggleEmojiFavorite(emoji: string): EmojiPreferences {
  const preferences = emojiPreferences();
  if (!isListed(emoji)) return preferences;
  const others = preferences.favorites.filter((known) => known !== emoji);
  // The list got shorter only if the emoji was in it: then it is being removed, otherwise it goes
  // to the end.
  const favorites = others.length < preferences.favorites.length ? others : [...others, emoji];
  // Counted from the end, so the oldest favourite gives way: marking a 61st drops the first of the
  // 60.
  return save({ ...preferences, favorites: favorites.slice(-MOST_FAVORITES) });
}

/** Without accents and capitals, as people type when they search. */
const fold = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();

/** `category` is a group, "recent", "favorites" or "all". */
export function searchEmojis(
  groups: readonly EmojiGroup[],
  query = '',
  category = 'all',
  preferences = emojiPreferences(),
): FoundEmoji[] {
  // The same folding is applied to the query and the searched text, or "FETE" would miss "Fête". A
  // blank query matches everything.
  const wanted = fold(query.trim());
  // Undefined for a group or "all". When it is set, the group filter below lets all groups through
  // and the list alone decides.
  const pool = category === 'recent' || category === 'favorites' ? preferences[category] : undefined;
  // Name, group and the emoji itself are searched as one text, so typing or pasting the emoji
  // finds it too. An unknown category simply gives an empty list.
  const found = groups
    .filter(({ id }) => pool || category === 'all' || id === category)
    .flatMap(({ id, label: groupLabel, items }) =>
      items.map(([emoji, label]) => ({ emoji, label, group: id, groupLabel })),
    )
    .filter(({ emoji }) => !pool || pool.includes(emoji))
    .filter(({ emoji, label, groupLabel }) => fold(`${label} ${groupLabel} ${emoji}`).includes(wanted));
  // Up to here the results stand in catalogue order, and favourites keep it; only recent ones are
  // put back in order of use. The array is fresh from the filters, so sorting it in place touches
  // neither the groups nor the preferences.
  if (category === 'recent') found.sort((a, b) => pool!.indexOf(a.emoji) - pool!.indexOf(b.emoji));
  return found;
}
