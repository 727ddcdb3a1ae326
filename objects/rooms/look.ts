import type { Material, Object3D } from 'three';
import type { Ink } from '../kit/canvas';
import type { Dyed, ModelTexts, Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';

/** A hole in a wall; `x` runs from its middle, `y` from the floor, both to the lower edge's middle. */
export interface Opening {
  x: number;
  y: number;
  width: number;
  height: number;
  round?: 'arch' | 'full' | 'peak';
  /** Columns and rows of panes; four if not said. */
  panes?: [columns: number, rows: number];
}

/** The line above a wall's usual height, from its right end to its left one. */
export type Skyline = (length: number, height: number) => [x: number, y: number][];

export interface WallPlan {
  windows?: Opening[];
  top?: Skyline;
  /** Under a roof of that line; otherwise the ceiling is flat. */
  roofed?: boolean;
  /** The height of a balustrade that stands there instead. */
  low?: number;
  /** Nothing at all, or what the room's own file builds. */
  none?: boolean;
}

/** In a room's palette `stone` is the walls' colour and `light` that of the lamps. */
export interface RoomLook {
  floor:
    | 'boards'
    | 'herringbone'
    | 'marble'
    | 'tiles'
    | 'grass'
    | 'matting'
    | 'concrete'
    | 'metal'
    | 'sand'
    | 'terracotta'
    | 'paving'
    | 'chequers';
  shape?: 'circle';
  width: number;
  depth: number;
  height: number;
  walls: 'plaster' | 'panels' | 'stone' | 'brick' | 'branches' | 'metal' | 'shoji';
  back?: WallPlan;
  /** Of both side walls, with `x` running towards the back. */
  sides?: WallPlan;
  lamps: 'chandelier' | 'lanterns' | 'globes' | 'tubes' | 'strings' | 'moon';
  sky: 'day' | 'dusk' | 'night';
  /** What the windows show, if it is more than hills; see `outlook.ts`. */
  outlook?: (ink: Ink, random: () => number) => void;
  /** One sits outside: the windows are those of a house, and lit from within. */
  outdoors?: boolean;
  /** A fire gives the light by the back wall. */
  fire?: boolean;
  /** All that makes the room this room. */
  furnish(site: Site): Object3D[];
}

export type RoomModel = ModelTexts & RoomLook & Dyed;

/** The workshop in a room that has its walls already. */
export interface Site extends Workshop {
  look: RoomLook;
  palette: Palette;
  wall: Material;
  timber: Material;
  metal: Material;
  /** Shines while the lamps are on. */
  glow: Material;
  /** The fire; where none burns, the same as the lamps. */
  ember: Material;
  /** Paint without a picture: cheap, however many colours a room has. */
  dye(colour: number, rough?: number, metal?: number): Material;
  /**
   * Whatever belongs to a wall or hangs above goes out of sight with it. A straight wall has its own frame: x from its
   * middle, z from its inner face; those of a round room stand in the room's.
   */
  walls: Record<'back' | 'left' | 'right' | 'ceiling', Object3D>;
  /** Where the inner faces of the walls stand. */
  back: number;
  side: number;
}
