import type { CollectionRuntime } from '../contract';
import { preparePage } from '../kit/atelier';
import { createFurnishing, type Piece } from '../kit/furnishing';
import { modelOf, type Views } from '../kit/model';
import { DECOR_VIEWS, ROOM_VIEWS, SEAT_VIEWS, TABLE_VIEWS } from '../kit/views';
import type { Workshop } from '../kit/workshop';
import { drawRoom } from '../rooms/draw';
import { drawSeat } from '../seats/draw';
import { drawTable } from '../tables/draw';
import { drawDecor } from './decor/draw';
import { HORIZONS, type HorizonModel } from './models';

export const COLLECTION_ID = 'atelier-horizons';

export const prepareCollectionAssets = preparePage;

const VIEWS: Record<string, Views> = { table: TABLE_VIEWS, furniture: SEAT_VIEWS, interior: ROOM_VIEWS };

function draw(shop: Workshop, model: HorizonModel, alone: boolean): Piece {
  const { kind, look, palette } = model;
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

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) => {
  const model = modelOf(HORIZONS, options.id);
  return createFurnishing(THREE, options, {
    views: () => VIEWS[model.kind] ?? DECOR_VIEWS,
    rebuildOn: [],
    moodKey: 'lightMood',
    defaults: {},
    seed: 400 + model.number,
    authored: true,
    build: (shop, _config, alone) => draw(shop, model, alone),
  });
};
