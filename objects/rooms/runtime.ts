import type { CollectionRuntime } from '../contract';
import { useDocument } from '../kit/canvas';
import { choosePalette, createFurnishing } from '../kit/furnishing';
import { paletteChoices } from '../kit/model';
import { ROOM_VIEWS } from '../kit/views';
import { drawRoom } from './draw';
import { ROOMS } from './models';

export const COLLECTION_ID = 'atelier-rooms';

export const prepareCollectionAssets: CollectionRuntime['prepareCollectionAssets'] = async (options) =>
  useDocument(options.document);

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) => {
  const number = Number(options.id.slice(-2));
  const model = ROOMS[number - 1]!;
  const palettes = paletteChoices(model.palette);
  return createFurnishing(THREE, options, {
    views: () => ROOM_VIEWS,
    rebuildOn: ['paletteIndex'],
    moodKey: 'lightMood',
    defaults: {
      ...{ paletteIndex: 0, lightMood: 'signature', exposure: 1.08, fov: 44, cameraPreset: 'overview' },
      ...{ autoOrbit: false, smartCutaway: true, lampsEnabled: true },
    },
    seed: 200 + number,
    build: (shop, config, alone) => drawRoom(shop, model, choosePalette(palettes, config), alone),
  });
};
