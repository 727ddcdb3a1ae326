import type { CollectionRuntime } from '../contract';
import { createAtelierObject, preparePage } from '../kit/atelier';
import { ROOM_VIEWS } from '../kit/views';
import { drawRoom } from './draw';
import { ROOMS } from './models';

export const COLLECTION_ID = 'atelier-rooms';
export const prepareCollectionAssets = preparePage;

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    models: ROOMS,
    views: ROOM_VIEWS,
    defaults: { exposure: 1.08, fov: 44, smartCutaway: true, lampsEnabled: true },
    seed: 200,
    draw: drawRoom,
  });
