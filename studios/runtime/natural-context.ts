import { Group, type Material, type Object3D } from 'three';
import { page } from '../page';
import { isMesh } from './camera-navigation';
import { isPanorama } from './foundations';
import { createRoomContext, type RoomContext } from './room-context';
import { bridge } from './state';

declare module '../page' {
  interface StudioRuntime {
    /** The land around the furnished room. */
    kvNaturalRoomContext?: RoomContext;
  }
}

/** What belongs to the furnished room is lit by its own lamps, apart from the table. */
export const ROOM_LAYER = 2;

/** By day it has the colour that all houses stand on. */
const NIGHT_EARTH = 0x202b4f;

/** The architecture that the land was made for, and its copy without sky and distance. */
let surrounded: { architecture: Object3D; likeness: Group } | undefined;

const belongsToRoom = (part: Object3D) =>
  !part.userData.kvEnvironment && !part.userData.kvBackground && !(isMesh(part) && isPanorama(part));

function surround(architecture: Object3D): void {
  const likeness = new Group();
  likeness.name = 'Référence architecturale naturelle sans panorama';
  likeness.matrixAutoUpdate = false;
  for (const part of architecture.children) if (belongsToRoom(part)) likeness.add(part.clone());
  likeness.matrix.copy(architecture.matrixWorld);
  surrounded = { architecture, likeness };
  const { interior, timeOfDay } = page.kvNaturalRoomRoot?.userData.config ?? {};
  page.kvNaturalRoomContext = createRoomContext(
    { root: likeness },
    {
      id: `natural-${interior}`,
      parent: page.scene,
      ...(timeOfDay === 'night' && { earth: NIGHT_EARTH }),
    },
  );
}

/** The land around the furnished room, up to date; nothing while there is no such room to see. */
export function ensureNaturalContext(): RoomContext | undefined {
  const architecture = page.kvNaturalRoomArchitecture?.();
  if (!architecture || page.kvLibraryActive || page.kvNaturalRoomRoot?.userData.inspect) {
    clearNaturalContext();
    return undefined;
  }
  architecture.updateWorldMatrix(true, false);
  if (surrounded?.architecture !== architecture) {
    clearNaturalContext();
    surround(architecture);
  }
  const { likeness } = surrounded!;
  likeness.matrix.copy(architecture.matrixWorld);
  likeness.matrixWorldNeedsUpdate = true;

  const context = page.kvNaturalRoomContext!;
  const view = bridge.mode === 'game' ? 'auto' : bridge.naturalView;
  page.kvNaturalRoomSetView?.(view);
  page.kvNaturalRoomView?.(page.camera);
  context.update(page.camera, { view });
  context.root.traverse((part) => {
    part.layers.set(ROOM_LAYER);
    // The haze of the dark studio ends at the window.
    if (isMesh(part)) (part.material as Material).fog = false;
  });
  context.root.userData.kvHostView = view;
  context.root.visible = view !== 'auto';
  return context;
}

export function clearNaturalContext(): void {
  page.kvNaturalRoomContext?.dispose();
  page.kvNaturalRoomContext = undefined;
  surrounded?.likeness.clear();
  surrounded = undefined;
}
