/*
 * Connects the seat models and their drawing function to the shared atelier factory, with one
 * fixed seed for the collection.
 */
import type { CollectionRuntime } from '../contract';
import { createAtelierObject, preparePage, SEAT_HANDLING } from '../kit/atelier';
import { drawSeat } from './draw';
import { SEATS } from './models';

export const COLLECTION_ID = 'atelier-seats';
export const prepareCollectionAssets = preparePage;

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    models: SEATS,
    ...SEAT_HANDLING,
    seed: 100,
    // Seed and draw follow the spread, so they win over keys of the same name in it.
    draw: (shop, { design }, palette, alone) => drawSeat(shop, design, palette, alone),
  });
