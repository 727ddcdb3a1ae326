import type { CollectionRuntime } from '../contract';
import { createAtelierObject, preparePage } from '../kit/atelier';
import { SEAT_VIEWS } from '../kit/views';
import { drawSeat } from './draw';
import { SEATS } from './models';

export const COLLECTION_ID = 'atelier-seats';
export const prepareCollectionAssets = preparePage;

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    models: SEATS,
    views: SEAT_VIEWS,
    apartKey: 'explodedView',
    extrasKey: 'showCushionAndOttoman',
    defaults: { exposure: 1.12, fov: 36, explodedView: false, showCushionAndOttoman: true },
    seed: 100,
    draw: (shop, { design }, palette, alone) => drawSeat(shop, design, palette, alone),
  });
