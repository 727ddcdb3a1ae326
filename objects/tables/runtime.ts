/*
 * Joins the table models, their handling settings and their drawing function to the shared atelier
 * kit, and exports the result as a collection runtime's entry points.
 */
import type { CollectionRuntime } from '../contract';
import { createAtelierObject, preparePage, TABLE_HANDLING } from '../kit/atelier';
import { drawTable } from './draw';
import { TABLES } from './models';

export const COLLECTION_ID = 'atelier-tables';
export const prepareCollectionAssets = preparePage;

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    models: TABLES,
    ...TABLE_HANDLING,
    seed: 0,
    draw: drawTable,
  });
