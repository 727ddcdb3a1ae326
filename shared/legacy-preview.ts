/*
 * Finds the model behind an older catalogue item and describes the studio page to open, with the
 * message that sets it up. Cards branch off to cardPreview and a page of their own; other kinds
 * are looked up among the model categories. An unknown kind gives null, whereas a known kind with
 * an unknown model throws, so callers must handle both outcomes.
 */
import { STUDIO_TABLES } from './catalog';
import { CARD_TIERS } from './catalog-tiers';
import { categoryModels, MODEL_CATEGORIES } from './object-library-categories';
import type { StudioTheme } from './object-registry';
import type { StudioConfiguration } from './protocol/studio';

/** The page that shows one object of the older catalogue by itself, and what it is told first. */
export type LegacyPreviewDescriptor =
  | {
      /** What the page's own messages call themselves. */
      source: 'korvane-cards';
      src: string;
      message: {
        source: 'korvane-cards-app';
        action: 'configure';
        config: { tier: string; mode: 'deck'; open: number };
      };
    }
  | ({
      source: 'korvane-studio';
      src: string;
      message: { source: 'korvane-app'; action: 'configure' } & Omit<StudioConfiguration, 'requestId'>;
    } & StudioTheme);

interface LegacyItem {
  kind?: string;
  id: string;
  value?: string;
}

/** For whatever is no table itself. */
const USUAL_PAGE: StudioTheme = { collection: 'signature', theme: 'casino' };
/**
 * These are shown with the room view and without an inspected piece, since the surroundings
 * themselves are the object.
 */
const WHOLE_ROOMS = ['interior', 'exterior'];

/** Nothing for objects that were only ever pictures. */
export function legacyObjectPreview(item: LegacyItem): LegacyPreviewDescriptor | null {
  const { kind = '' } = item;
  if (kind === 'cards') return cardPreview(item);
  const category = MODEL_CATEGORIES.find(({ id }) => id === kind);
  if (!category) return null;

  const models = categoryModels(kind).filter(({ none }) => !none);
  // The id is tried on all models before any value is, so an exact id beats a value that points to
  // another model.
  const model = models.find(({ id }) => id === item.id) ?? models.find(({ value }) => value === item.value);
  if (!model) throw new Error('Le modèle exact de cet objet est introuvable. Actualisez le catalogue.');

  const { value } = model;
  const { slot } = category;
  // Only a value that is the id of a studio table finds a page here; the rest take the usual one.
  const { collection, theme } = STUDIO_TABLES.find(({ id }) => id === value)?.studio ?? USUAL_PAGE;
  const isTable = kind === 'table';
  const isRoom = WHOLE_ROOMS.includes(kind);
  // Fills the one field that the item is about and empties its siblings: for velvet curtains,
  // curtains is velvet while exterior, furniture and carpet are none.
  const piece = (field: string) => (kind === field ? value : 'none');
  return {
    source: 'korvane-studio',
    src: `/studios/${collection}.html?theme=${encodeURIComponent(theme)}`,
    collection,
    theme,
    message: {
      source: 'korvane-app',
      action: 'configure',
      theme: theme as StudioConfiguration['theme'],
      mode: 'preview',
      view: isTable ? 'catalog' : isRoom ? 'room' : 'orbit',
      inspect: isTable || isRoom ? null : { category: kind, model: value },
      decor: {
        // With a room of its own around it, only the terrace of an exterior would be seen.
        interior: kind === 'interior' ? value : kind === 'exterior' ? 'studio' : 'atelier',
        exterior: piece('exterior'),
        furniture: piece('furniture'),
        curtains: piece('curtains'),
        carpet: piece('carpet'),
        decorations: slot ? [slot] : [],
        decorModels: slot ? { [slot]: value } : {},
        seats: 2,
        timeOfDay: value === 'courtyard' ? 'night' : 'day',
      },
      reduceMotion: false,
      graphics: 'auto',
    },
  };
}

/** It is known by this name too. */
export const modelPreview = legacyObjectPreview;

function cardPreview({ id, value }: LegacyItem): LegacyPreviewDescriptor {
  // Item ids carry a prefix that tier ids lack: cards-tier_3_epic selects tier_3_epic. The value
  // counts only when no id matches.
  const tier =
    CARD_TIERS.find((tier) => `cards-${tier.id}` === id) ?? CARD_TIERS.find((tier) => tier.id === value);
  if (!tier) throw new Error('Ce modèle de cartes est indisponible.');
  return {
    source: 'korvane-cards',
    src: '/studios/cards.html',
    message: {
      source: 'korvane-cards-app',
      action: 'configure',
      config: { tier: tier.id, mode: 'deck', open: 0.35 },
    },
  };
}
