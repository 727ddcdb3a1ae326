import type { CollectionRuntime } from '../contract';
import { useDocument } from '../kit/canvas';
import { choosePalette, createFurnishing } from '../kit/furnishing';
import { paletteChoices } from '../kit/model';
import { TABLE_VIEWS } from '../kit/views';
import { drawTable } from './draw';
import { TABLES } from './models';

export const COLLECTION_ID = 'atelier-tables';

export const prepareCollectionAssets: CollectionRuntime['prepareCollectionAssets'] = async (options) =>
  useDocument(options.document);

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) => {
  const number = Number(options.id.slice(-2));
  const model = TABLES[number - 1]!;
  const palettes = model.otherPalettes
    ? [model.palette, ...model.otherPalettes]
    : paletteChoices(model.palette);
  return createFurnishing(THREE, options, {
    views: () => TABLE_VIEWS,
    rebuildOn: ['paletteIndex'],
    moodKey: 'lightMood',
    apartKey: 'explodedView',
    extrasKey: 'showTableDecor',
    defaults: {
      ...{ paletteIndex: 0, lightMood: 'signature', exposure: 1.12, fov: 38, cameraPreset: 'overview' },
      ...{ autoOrbit: false, explodedView: false, showTableDecor: true },
    },
    seed: number,
    build: (shop, config) => drawTable(shop, model, choosePalette(palettes, config)),
  });
};
