/*
 * Connects the Horizons models to the shared atelier kit. Creating an object looks up its model by
 * id, picks the handling for that model's kind and hands the kit a draw callback, which sends the
 * model on to the table, seat, room or decor drawing.
 */
import type { CollectionRuntime } from '../contract';
import {
  createAtelierObject,
  DECOR_HANDLING,
  preparePage,
  ROOM_HANDLING,
  SEAT_HANDLING,
  TABLE_HANDLING,
} from '../kit/atelier';
import type { Piece } from '../kit/furnishing';
import { modelOf, type Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';
import { drawRoom } from '../rooms/draw';
import { drawSeat } from '../seats/draw';
import { drawTable } from '../tables/draw';
import { drawDecor } from './decor/draw';
import type { HorizonModel } from './look';
import { HORIZONS } from './models';

export const COLLECTION_ID = 'atelier-horizons';

export const prepareCollectionAssets = preparePage;

/**
 * Partial, because a kind without an entry gives undefined here and falls back to DECOR_HANDLING
 * when the object is created.
 */
const HANDLING: Partial<Record<HorizonModel['kind'], typeof TABLE_HANDLING>> = {
  table: TABLE_HANDLING,
  furniture: SEAT_HANDLING,
  interior: ROOM_HANDLING,
};

function draw(shop: Workshop, { kind, look }: HorizonModel, palette: Palette, alone: boolean): Piece {
  switch (kind) {
    case 'table':
      return drawTable(shop, look, palette);
    case 'furniture':
      return drawSeat(shop, look, palette, alone);
    case 'interior':
      return drawRoom(shop, look, palette, alone);
    default:
      return drawDecor(shop, kind, look, palette);
  }
}

/**
 * The handling is spread first, so the keys written after it win over any of the same name.
 */
export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) =>
  createAtelierObject(THREE, options, {
    ...(HANDLING[modelOf(HORIZONS, options.id).kind] ?? DECOR_HANDLING),
    models: HORIZONS,
    seed: 400,
    authored: true,
    isNeighbour: ({ kind }, other) => other.kind === kind,
    draw,
  });
