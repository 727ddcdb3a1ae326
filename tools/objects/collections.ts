/*
 * Turns the lists of tables, seats, rooms, cards and horizons into the collection records and
 * model rows of a registry. Everything starts from SOURCES, which brings differently shaped models
 * into one form and is sorted by number while the module loads, so later readers meet one order.
 * resourcePaths names the files to deliver, collectionRecord looks up digests and sizes under
 * those same paths, and modelRows takes the digest as an argument. The path and id helpers are
 * shared between them, so a reference in a row and the name of a delivered file can't drift apart.
 */
import { LETTER_WEIGHTS } from '../../objects/cards/back';
import { BOX_MATERIALS, CARDS, cardFantasy, cardRange, cardStyle } from '../../objects/cards/models';
import { HORIZONS } from '../../objects/horizons/models';
import { byNumber, type ModelTexts, type Numbered, type Palette, palettesOf } from '../../objects/kit/model';
import { CARD_VIEWS, DECOR_VIEWS, ROOM_VIEWS, SEAT_VIEWS, TABLE_VIEWS } from '../../objects/kit/views';
import { ROOMS } from '../../objects/rooms/models';
import { SEATS } from '../../objects/seats/models';
import { TABLES } from '../../objects/tables/models';
import type {
  CameraPreset,
  FontFaceFile,
  ObjectCollection,
  ObjectModelRow,
  ResourceFile,
} from '../../shared/object-registry';
import {
  CARD_CONTROLS,
  type Controls,
  controlsOf,
  NO_CONTROLS,
  ROOM_CONTROLS,
  SEAT_CONTROLS,
  TABLE_CONTROLS,
} from './controls';
import { FONTS, fontLicense, fontPath } from './fonts';
import { twoDigits } from './two-digits';

/**
 * The tools are optional here because a collection of one kind states them once in its record;
 * models of the mixed collection bring their own.
 */
type ModelFacts = Pick<
  ObjectModelRow,
  'kind' | 'name' | 'description' | 'style' | 'classification' | 'materials' | 'palettes'
> &
  Partial<Controls> &
  Numbered;

export interface CollectionSource {
  id: string;
  name: string;
  kind: string;
  sourceFile: string;
  /**
   * Set for a collection that is listed after the others in resourcePaths and whose record gets an
   * `origin` in place of `sourceBytes` and `fontFaces`.
   */
  authored?: boolean;
  fonts?: boolean;
  controls: Controls;
  models: ModelFacts[];
  /**
   * A function of the kind, since one collection may hold models that need different camera
   * positions.
   */
  views: (kind: string) => Record<string, CameraPreset>;
}

/**
 * Style is written twice, as itself and as the category of the classification. Palettes are copied
 * one by one, so a later change to a row's palette doesn't reach back into the model list.
 */
const furnishing = (kind: string, model: ModelTexts, palettes: Palette[]): ModelFacts => ({
  number: model.number,
  kind,
  name: model.name,
  description: model.description,
  style: model.style,
  classification: { category: model.style, complexity: model.complexity },
  materials: model.materials,
  palettes: palettes.map((palette) => ({ ...palette })),
});

/**
 * Keyed by the kind of a single model, not of the collection. A kind that is absent here gets
 * DECOR_VIEWS.
 */
const HORIZON_VIEWS: Record<string, Record<string, CameraPreset>> = {
  table: TABLE_VIEWS,
  furniture: SEAT_VIEWS,
  interior: ROOM_VIEWS,
};

/**
 * The order of this list shows in the output: previews are delivered in it, and so are the
 * authored collections.
 */
export const SOURCES: CollectionSource[] = [
  {
    id: 'atelier-tables',
    name: `${TABLES.length} tables de création`,
    kind: 'table',
    sourceFile: 'atelier_3d_haute_pr_cision_20_tables_uniques_du_fantasy_au_plus_simple.html',
    controls: TABLE_CONTROLS,
    models: TABLES.map((model) => furnishing('table', model, palettesOf(model))),
    views: () => TABLE_VIEWS,
  },
  {
    id: 'atelier-seats',
    name: `${SEATS.length} chaises et fauteuils de création`,
    kind: 'furniture',
    sourceFile: 'atelier_3d_haute_pr_cision_20_chaises_fauteuils_uniques_du_fantasy_au_plus_simple.html',
    controls: SEAT_CONTROLS,
    models: SEATS.map((model) => furnishing('furniture', model, palettesOf(model))),
    views: () => SEAT_VIEWS,
  },
  {
    id: 'atelier-rooms',
    name: `${ROOMS.length} salons de création`,
    kind: 'interior',
    sourceFile: 'studio_3d_photor_aliste_20_salons_uniques_du_fantasy_au_minimaliste.html',
    controls: ROOM_CONTROLS,
    models: ROOMS.map((model) => furnishing('interior', model, palettesOf(model))),
    views: () => ROOM_VIEWS,
  },
  {
    id: 'atelier-cards',
    name: `${CARDS.length} cartes et coffrets de création`,
    kind: 'cards',
    sourceFile: 'korvane_studio_3d_interactif_50_mod_les_de_cartes_bo_tes (1).html',
    fonts: true,
    controls: CARD_CONTROLS,
    models: CARDS.map(({ number, name, description, primary, accent, paper, box }) => {
      // Needed as text and as a number: a value of 40 gives the complexity "40% Fantaisie" and
      // `fantasy: 40`.
      const fantasy = cardFantasy(number);
      return {
        number,
        kind: 'cards',
        name: name,
        description: description,
        style: cardStyle(number),
        classification: { category: cardRange(number), complexity: `${fantasy}% Fantaisie`, fantasy },
        materials: BOX_MATERIALS[box],
        palettes: [{ primary, accent, paper }],
      };
    }),
    views: () => CARD_VIEWS,
  },
  {
    id: 'atelier-horizons',
    name: `Horizons — ${HORIZONS.length} créations 3D`,
    kind: 'mixed',
    sourceFile: 'assets/object-library/horizons/catalog.json',
    authored: true,
    controls: NO_CONTROLS,
    models: HORIZONS.map((model) => ({
      ...furnishing(model.kind, model, palettesOf(model)),
      ...controlsOf(model.kind),
    })),
    // `kind` comes from the model, because the collection's own kind, "mixed", has no views.
    views: (kind) => HORIZON_VIEWS[kind] ?? DECOR_VIEWS,
  },
];

// What is made of them doesn't change when a list is put into another order.
for (const { models } of SOURCES) models.sort(byNumber);

/** Of the fonts that belong to the card models, those that a card really needs to be downloaded with. */
const drawnFonts = FONTS.filter(({ family, weight }) =>
  Object.entries(LETTER_WEIGHTS).some(([name, used]) => name === family && used === weight),
);

export const runtimePath = (collection: string) => `runtime/${collection}.js`;
/**
 * Relative to the delivery folder: the script that takes the pictures writes them under
 * `objects/`.
 */
export const previewPath = (model: string) => `previews/${model}.webp`;
/**
 * Number 4 of atelier-tables becomes "atelier-tables-04". Previews are named after this id, so
 * another format would rename them too.
 */
export const modelId = (collection: string, number: number) => `${collection}-${twoDigits(number)}`;
const modelIds = ({ id, models }: CollectionSource) => models.map(({ number }) => modelId(id, number));

/** Every delivered file, in the registry's order. */
export function resourcePaths(): string[] {
  const prepared = SOURCES.filter(({ authored }) => !authored);
  const authored = SOURCES.filter(({ authored }) => authored);
  // Prepared runtimes are sorted by path, so cards come first, while their previews keep the order
  // of SOURCES, where tables do. The Set leaves one licence per family, as the weights of a family
  // share one path. An authored collection keeps its runtime and previews together.
  return [
    ...prepared.map(({ id }) => runtimePath(id)).sort(),
    ...FONTS.map(fontPath),
    ...new Set(FONTS.map(fontLicense)),
    ...prepared.flatMap(modelIds).map(previewPath),
    ...authored.flatMap((source) => [runtimePath(source.id), ...modelIds(source).map(previewPath)]),
  ];
}

/** A collection's drawing code is its source: a changed drawing must give new card backs. */
export function collectionRecord(
  { id, name, kind, models, sourceFile, authored, fonts, controls }: CollectionSource,
  files: Map<string, ResourceFile>,
): ObjectCollection {
  // The runtime must already be in `files`; without it, reading the digest below throws.
  const runtime = files.get(runtimePath(id))!;
  // Spreading `false` adds nothing, so the conditional fields are absent rather than undefined. A
  // prepared collection without fonts still gets an empty `fontFaces`, an authored one gets no
  // such field.
  return {
    id,
    name,
    kind,
    count: models.length,
    sourceFile,
    sourceHash: runtime.sha256,
    ...(!authored && { sourceBytes: runtime.bytes }),
    runtime: runtime.path,
    ...(authored && { origin: 'korvane-authored-procedural' }),
    ...controls,
    ...(!authored && { fontFaces: fonts ? FONTS.map((font) => fontFace(font, files)) : [] }),
  };
}

/**
 * Joins what is declared about a font with what was measured on its file, which must be in `files`
 * under fontPath.
 */
function fontFace(font: (typeof FONTS)[number], files: Map<string, ResourceFile>): FontFaceFile {
  const { path, mime, sha256, bytes } = files.get(fontPath(font))!;
  const { family, weight, source } = font;
  return { family, weight, style: 'normal', path, mime, sha256, bytes, source, license: fontLicense(font) };
}

export function modelRows(source: CollectionSource, sourceHash: string): ObjectModelRow[] {
  const { id: collection, sourceFile, models, views, fonts } = source;
  // `number` and `kind` are taken out because the row stores them under other names as well. The
  // rest is spread as it is, which is how the tools of a mixed collection's models reach their
  // rows. Card rows refer to the drawn fonts alone, though their collection's record lists every
  // font.
  return models.map(({ number, kind, ...facts }) => {
    const id = modelId(collection, number);
    return {
      id,
      value: id,
      kind,
      category: kind,
      collection,
      sourceModel: number,
      ...facts,
      sourceHash,
      renderer: 'procedural-collections-v1',
      thumbnail: previewPath(id),
      presentation: {
        native: true,
        offlineAfterDownload: true,
        classicFacesInGame: kind === 'cards',
        cameraPresets: views(kind),
      },
      resourceRefs: [runtimePath(collection), previewPath(id), ...(fonts ? drawnFonts.map(fontPath) : [])],
      provenance: {
        sourceFile,
        sha256: sourceHash,
        sourceModel: number,
        sourcePriceReference: null,
        pricesAreNotLive: true,
      },
    };
  });
}
