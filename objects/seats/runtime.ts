import type { CollectionRuntime } from '../contract';
import { useDocument } from '../kit/canvas';
import { choosePalette, createFurnishing } from '../kit/furnishing';
import { paletteChoices } from '../kit/model';
import { SEAT_VIEWS } from '../kit/views';
import { drawSeat } from './draw';
import { SEATS } from './models';

export const COLLECTION_ID = 'atelier-seats';

export const prepareCollectionAssets: CollectionRuntime['prepareCollectionAssets'] = async (options) =>
  useDocument(options.document);

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) => {
  const number = Number(options.id.slice(-2));
  const model = SEATS[number - 1]!;
  const palettes = paletteChoices(model.palette);
  return createFurnishing(THREE, options, {
    views: () => SEAT_VIEWS,
    rebuildOn: ['paletteIndex'],
    moodKey: 'lightMood',
    apartKey: 'explodedView',
    extrasKey: 'showCushionAndOttoman',
    defaults: {
      ...{ paletteIndex: 0, lightMood: 'signature', exposure: 1.12, fov: 36, cameraPreset: 'overview' },
      ...{ autoOrbit: false, explodedView: false, showCushionAndOttoman: true },
    },
    seed: 100 + number,
    build: (shop, config, alone) => drawSeat(shop, model, choosePalette(palettes, config), alone),
  });
};
