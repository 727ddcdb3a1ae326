import type { Object3D } from 'three';
import type { Dyed, ModelTexts, Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';
import type { EDGES } from './edges';
import type { Inlay } from './painting';

/** What stands under a table or on it. */
export interface Assembly {
  parts: Object3D[];
  /** All other parts: they turn while the table is looked at, in radians a second. */
  turning?: [Object3D, number][];
}

export type Feet = (shop: Workshop, look: TableLook, palette: Palette, height: number) => Assembly;

/** Small things that stand on a table, built around the origin. */
export type Pieces = (shop: Workshop, palette: Palette) => Assembly;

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
