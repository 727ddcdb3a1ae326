/*
 * Gathers the single table models into one ordered list, so that other code can take them from one
 * place.
 */
import { astrolabe } from './astrolabe';
import { birch } from './birch';
import { cafe } from './cafe';
import { cairn } from './cairn';
import { clockwork } from './clockwork';
import { fjord } from './fjord';
import { indigo } from './indigo';
import { levitation } from './levitation';
import type { TableModel } from './look';
import { manor } from './manor';
import { monteCarlo } from './monte-carlo';
import { musicRoom } from './music-room';
import { neonCity } from './neon-city';
import { patio } from './patio';
import { reef } from './reef';
import { riad } from './riad';
import { sunKing } from './sun-king';
import { teaHouse } from './tea-house';
import { villageFair } from './village-fair';
import { workbench } from './workbench';
import { worldTree } from './world-tree';

/**
 * A model's place agrees with its own number: neonCity is fifth and has number 5, musicRoom is
 * twelfth and has number 12. Inserting a model in the middle shifts all those after it.
 */
export const TABLES: TableModel[] = [
  worldTree,
  astrolabe,
  reef,
  clockwork,
  neonCity,
  levitation,
  sunKing,
  manor,
  riad,
  monteCarlo,
  cafe,
  musicRoom,
  indigo,
  workbench,
  fjord,
  patio,
  teaHouse,
  cairn,
  villageFair,
  birch,
];
