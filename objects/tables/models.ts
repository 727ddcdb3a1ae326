import type { Dyed, ModelTexts } from '../kit/model';
import { astrolabe } from './astrolabe';
import { birch } from './birch';
import { cafe } from './cafe';
import { cairn } from './cairn';
import { clockwork } from './clockwork';
import type { EDGES } from './edges';
import type { Feet } from './feet';
import { fjord } from './fjord';
import { indigo } from './indigo';
import { levitation } from './levitation';
import { manor } from './manor';
import { monteCarlo } from './monte-carlo';
import { musicRoom } from './music-room';
import { neonCity } from './neon-city';
import type { Inlay } from './painting';
import { patio } from './patio';
import type { Pieces } from './pieces';
import { reef } from './reef';
import { riad } from './riad';
import { sunKing } from './sun-king';
import { teaHouse } from './tea-house';
import { villageFair } from './village-fair';
import { workbench } from './workbench';
import { worldTree } from './world-tree';

/** What makes a table; most of it is drawn by the table itself. */
export interface TableLook {
  top: keyof typeof EDGES;
  width: number;
  depth: number;
  /** What the cards are laid on, in the palette's stone colour. */
  cover: 'felt' | 'wood' | 'marble' | 'glass' | 'hammered' | 'tiles';
  /** Without a stitched line along the edge. */
  unsewn?: boolean;
  rim: 'slim' | 'rail' | 'carved' | 'band';
  /** Board and rim are painted, so that no grain is seen. */
  lacquered?: boolean;
  feet: Feet;
  inlay: Inlay;
  /** What stands on the table when its accessories are shown. */
  pieces: Pieces;
  /** Where that is, from the middle; near the left end of the far side unless told. */
  piecesAt?: [x: number, z: number];
}

export type TableModel = ModelTexts & TableLook & Dyed;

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
