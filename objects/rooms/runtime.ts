/*
 * Binds the room models to the atelier kit; seed and draw come after the ROOM_HANDLING spread, so
 * they win over equal keys in it.
 */
import type { CollectionRuntime } from '../contract';
import { createAtelierObject, preparePage, ROOM_HANDLING } from '../kit/atelier';
import { drawRoom } from './draw';
import { ROOMS } from './models';

export const COLLECTION_ID = 'atelier-rooms';
export const prepareCollectionAssets = preparePage;

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    models: ROOMS,
    ...ROOM_HANDLING,
    seed: 200,
    draw: drawRoom,
  });
