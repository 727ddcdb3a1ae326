import { Group, type Object3D, type Texture } from 'three';
import type { EnvironmentBuild } from './record';

export interface EnvironmentInputs {
  wood?: Texture | null;
  parquet?: Texture | null;
  rug?: Texture | null;
  stone?: Texture | null;
  /** Copied for every plant of the garden. */
  plant?: Object3D | null;
}

/** The architecture around the table. Nothing but its air has been built yet. */
export function createRoomEnvironment(id: string, _inputs: EnvironmentInputs): EnvironmentBuild {
  const root = new Group();
  root.name = id;
  root.userData = { environment: id, sky: 0x112a22, light: 0xffdda5 };
  return { root, walls: [], dispose() {} };
}
