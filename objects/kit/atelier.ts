import type { ModelSettings } from '../../shared/object-registry';
import type { CollectionObject, CollectionRuntime, ObjectOptions, Three } from '../contract';
import { useDocument } from './canvas';
import { createFurnishing, type Piece } from './furnishing';
import { type Dyed, modelOf, type Numbered, type Palette, palettesOf, type Views } from './model';
import type { Workshop } from './workshop';

/** For collections that need nothing but a page to draw their pictures in. */
export const preparePage: CollectionRuntime['prepareCollectionAssets'] = async ({ document }) =>
  useDocument(document);

interface Atelier<M extends Dyed & Numbered> {
  models: M[];
  views: Views;
  apartKey?: string;
  extrasKey?: string;
  /** The settings that the collection does not share with the others. */
  defaults: ModelSettings;
  seed: number;
  draw(shop: Workshop, model: NoInfer<M>, palette: Palette, alone: boolean): Piece;
}

/** Tables, seats and rooms: one set of light, camera and palette tools for all three. */
export function createAtelierObject<M extends Dyed & Numbered>(
  THREE: Three,
  options: ObjectOptions,
  { models, views, defaults, seed, draw, ...keys }: Atelier<M>,
): CollectionObject {
  const model = modelOf(models, options.id);
  const palettes = palettesOf(model);
  return createFurnishing(THREE, options, {
    ...keys,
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
