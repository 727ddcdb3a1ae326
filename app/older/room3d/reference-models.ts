import type { ColorRepresentation, Group, Object3D } from 'three';
import type { ReferenceLibrary } from './record';

// No model has been made yet: the library stays empty, and the room stands in its own simple furniture.

interface LoadOptions {
  ids?: readonly string[];
  includeCandidates?: boolean;
  library?: ReferenceLibrary;
}

export const loadModelLibrary = async (
  _manifestUrl?: string,
  { library = new Map() }: LoadOptions = {},
): Promise<ReferenceLibrary> => library;

export const instantiateReferenceModel = (
  _library: ReferenceLibrary,
  _id: string,
  _options: { height?: number; rotation?: number } = {},
): Group | null => null;

export const fitReferenceTable = <O extends Object3D>(table: O): O => table;

export const tintReferenceFelt = <O extends Object3D>(table: O, _color: ColorRepresentation): O => table;

export const pruneModelLibrary = (_library: ReferenceLibrary, _keep: readonly string[]): void => {};
