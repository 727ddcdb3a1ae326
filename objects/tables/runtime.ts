import type { CollectionRuntime } from '../contract';
import { createAtelierObject, preparePage } from '../kit/atelier';
import { TABLE_VIEWS } from '../kit/views';
import { drawTable } from './draw';
import { TABLES } from './models';

export const COLLECTION_ID = 'atelier-tables';
export const prepareCollectionAssets = preparePage;

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    models: TABLES,
    views: TABLE_VIEWS,
    apartKey: 'explodedView',
    extrasKey: 'showTableDecor',
    defaults: { exposure: 1.12, fov: 38, explodedView: false, showTableDecor: true },
    seed: 0,
    draw: drawTable,
  });
