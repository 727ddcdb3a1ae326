import type { ModelSettings } from '../../shared/object-registry';
import type { CollectionObject, CollectionRuntime, ObjectOptions, Three } from '../contract';
import { useDocument } from './canvas';
import { createFurnishing, type Piece } from './furnishing';
import { type Dyed, modelOf, type Numbered, type Palette, palettesOf, type Views } from './model';
import { DECOR_VIEWS, ROOM_VIEWS, SEAT_VIEWS, TABLE_VIEWS } from './views';
import type { Workshop } from './workshop';

/** For collections that need nothing but a page to draw their pictures in. */
export const preparePage: CollectionRuntime['prepareCollectionAssets'] = async ({ document }) =>
  useDocument(document);

/** How a kind of object is looked at and handled, whichever collection it belongs to. */
interface Handling {
  views: Views;
  apartKey?: string;
  extrasKey?: string;
  /** The settings that the kind does not share with the others. */
  defaults: ModelSettings;
}

export const TABLE_HANDLING: Handling = {
  views: TABLE_VIEWS,
  apartKey: 'explodedView',
  extrasKey: 'showTableDecor',
  defaults: { exposure: 1.12, fov: 38, explodedView: false, showTableDecor: true },
};
export const SEAT_HANDLING: Handling = {
  views: SEAT_VIEWS,
  apartKey: 'explodedView',
  extrasKey: 'showCushionAndOttoman',
  defaults: { exposure: 1.12, fov: 36, explodedView: false, showCushionAndOttoman: true },
};
export const ROOM_HANDLING: Handling = {
  views: ROOM_VIEWS,
  defaults: { exposure: 1.08, fov: 44, smartCutaway: true, lampsEnabled: true },
};
export const DECOR_HANDLING: Handling = { views: DECOR_VIEWS, defaults: { exposure: 1.12, fov: 40 } };

interface Atelier<M extends Dyed & Numbered> extends Handling {
  models: M[];
  seed: number;
  authored?: boolean;
  /** Among which models one leafs from this one; all of the collection when it isn't said. */
  isNeighbour?: (model: NoInfer<M>, other: NoInfer<M>) => boolean;
  draw(shop: Workshop, model: NoInfer<M>, palette: Palette, alone: boolean): Piece;
}

/** Tables, seats, rooms and decor: one set of light, camera and palette tools for all. */
export function createAtelierObject<M extends Dyed & Numbered>(
  THREE: Three,
  options: ObjectOptions,
  { models, views, defaults, seed, draw, isNeighbour, ...keys }: Atelier<M>,
): CollectionObject {
  const model = modelOf(models, options.id);
  const palettes = palettesOf(model);
  return createFurnishing(THREE, options, {
    ...keys,
    ...(isNeighbour && { isNeighbour: (id: string) => isNeighbour(model, modelOf(models, id)) }),
    views: () => views,
    rebuildOn: ['paletteIndex'],
    moodKey: 'lightMood',
    defaults: {
      paletteIndex: 0,
      lightMood: 'signature',
      cameraPreset: 'overview',
      autoOrbit: false,
      ...defaults,
    },
    seed: seed + model.number,
    build: (shop, { paletteIndex }, alone) =>
      draw(shop, model, palettes[Number(paletteIndex)] ?? model.palette, alone),
  });
}
