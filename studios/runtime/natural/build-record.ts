import * as THREE from 'three';
import { createWorkshop, type Workshop } from '../../../objects/kit/workshop';
import type { Resources } from './assets';
import type { NaturalRoomConfig, TimeOfDay } from './configuration';
import type { DecorationTools } from './decorations/blocks';
import { materialsFrom, type PaintRoom } from './materials';
import { bar, box, rounded, seam } from './primitives';

/** A wall, or a roof, that vanishes when the camera comes near it or goes behind it. */
export interface Wall {
  group: THREE.Group;
  /** -1 left, 1 right, 0 at the back. */
  side: -1 | 0 | 1 | 'above';
  /** What hangs there without being a part of it. */
  hung: THREE.Object3D[];
}

/** What everybody who furnishes one room is handed. */
export interface RoomBuild {
  config: NaturalRoomConfig;
  resources: Resources;
  material: PaintRoom;
  /** The model of all its plants. */
  plantStyle: string;
  hasArchitecture: boolean;
  walls: Wall[];
  /** The pattern of all its plants. */
  plant?: THREE.Object3D | undefined;
  /** Owns what was joined; to be disposed with the room. */
  shop: Workshop;
  /** Pieces that are equal, to be drawn at once. */
  equals: THREE.Object3D[][];
}

export const startBuild = (config: NaturalRoomConfig, resources: Resources): RoomBuild => ({
  config,
  resources,
  material: materialsFrom(resources),
  plantStyle: config.decorModels.plant ?? 'terracotta',
  hasArchitecture: config.interior !== 'studio',
  walls: [],
  shop: createWorkshop(THREE, 1),
  equals: [],
});

/** What the makers of decorations get of it. */
export const variantAPI = ({ material, resources }: RoomBuild, time: TimeOfDay): DecorationTools => ({
  T: THREE,
  material,
  bar,
  box,
  rounded,
  seam,
  resources,
  time,
});
