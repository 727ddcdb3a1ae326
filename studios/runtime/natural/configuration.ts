import type { DecorKind } from '../../../shared/decor-kinds';
import { isPreparedModelId } from '../../../shared/object-library-ids';
import type { ModelSettings } from '../../../shared/object-registry';
import type { InspectedPiece } from '../../../shared/protocol/studio';
import type { NaturalRoomSettings } from '../offers';

export type TimeOfDay = 'day' | 'night';
export type Interior = 'atelier' | 'walnut' | 'garden';

// The first value of each list is what an unknown one counts as: a salon may name things that only the library has.
const INTERIORS = ['studio', 'atelier', 'walnut', 'garden'] as const;
const EXTERIORS = ['none', 'garden', 'courtyard'] as const;
const FURNITURE = ['none', 'oak', 'club', 'linen', 'dining', 'lounge'] as const;
const CURTAINS = ['none', 'linen', 'sage', 'velvet'] as const;
const CARPETS = ['none', 'wool', 'jute', 'heritage'] as const;

/** The models of each decoration; the first one stands there unless told otherwise. */
export const MODELS = {
  plant: ['terracotta', 'ceramic', 'basket'],
  sconces: ['brass', 'ceramic', 'modern'],
  floorlamp: ['brass', 'tripod', 'arc'],
  sideboard: ['walnut', 'oak', 'console'],
  vase: ['ceramic', 'glass', 'stone'],
  books: ['leather', 'linen', 'open'],
  frame: ['oak', 'brass', 'gallery'],
} as const satisfies Partial<Record<DecorKind, readonly string[]>>;
export type DecorationKind = keyof typeof MODELS;

export const isDecoration = (kind: string): kind is DecorationKind => Object.hasOwn(MODELS, kind);

/** What a furnished room is built from. Two equal records give the same room. */
export interface NaturalRoomConfig {
  game: boolean;
  interior: (typeof INTERIORS)[number];
  exterior: (typeof EXTERIORS)[number];
  furniture: (typeof FURNITURE)[number];
  curtains: (typeof CURTAINS)[number];
  carpet: (typeof CARPETS)[number];
  timeOfDay: TimeOfDay;
  decorations: DecorationKind[];
  decorModels: Record<string, string>;
  modelSettings: Record<string, ModelSettings>;
  inspect: InspectedPiece | null;
  seats: number;
  table: string | undefined;
  size: number;
}

const known = <Value extends string>(
  values: readonly [Value, ...Value[]],
  value: string | undefined,
): Value => values.find((one) => one === value) ?? values[0];

export const configurationOf = (settings: NaturalRoomSettings): NaturalRoomConfig => ({
  game: settings.game === true,
  interior: known(INTERIORS, settings.interior),
  exterior: known(EXTERIORS, settings.exterior),
  furniture: known(FURNITURE, settings.furniture),
  curtains: known(CURTAINS, settings.curtains),
  carpet: known(CARPETS, settings.carpet),
  timeOfDay: settings.timeOfDay === 'night' ? 'night' : 'day',
  decorations: Array.isArray(settings.decorations) ? settings.decorations.filter(isDecoration) : [],
  decorModels: settings.decorModels ?? {},
  // A copy, since the room notes later changes in it; and only of what the room may hold: it would be built anew for
  // every step of a table's slider.
  modelSettings: Object.fromEntries(
    Object.entries(settings.modelSettings ?? {}).filter(
      ([id]) => !id.startsWith('table-') && !isPreparedModelId(id),
    ),
  ),
  inspect: settings.inspect ?? null,
  seats: settings.seats ?? 4,
  table: settings.table,
  size: settings.size ?? 1,
});

/** Whether anything is to be added to the bare studio. */
export const isFurnished = (config: NaturalRoomConfig): boolean =>
  config.interior !== 'studio' ||
  [config.exterior, config.furniture, config.curtains, config.carpet].some((value) => value !== 'none') ||
  config.decorations.length > 0 ||
  config.inspect !== null;

const PIECES: Partial<Record<string, readonly string[]>> = {
  furniture: FURNITURE,
  curtains: CURTAINS,
  carpet: CARPETS,
};

/** Whether a single piece is one that the room itself can build. */
export const isPiece = ({ category, model }: InspectedPiece): boolean =>
  model !== 'none' && Boolean(PIECES[category]?.includes(model));
