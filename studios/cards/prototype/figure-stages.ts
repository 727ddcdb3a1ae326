/*
 * Keeps two stages, the studio with its choice of figures and a small one with the equipped
 * figure. `openStages` comes first, `buildFigures` fills whatever is open, and `drawFigures` then
 * poses and renders it frame by frame. Building is needed again when the selection, the view mode
 * or the equipped figure changes, since drawing only moves the rigs that are there.
 */
import * as THREE from 'three';
import { release } from '../release';
import { CHARACTERS_3D, characterOf } from './figures';
import { perCharState, studio3dState } from './poses';
import { applyCharacterTransforms, buildExact3DCharacterRig } from './rig';
import { openStage, type Stage } from './stage';

/** The portraits are painted lightly; strong lamps and this curve bring their colours back. */
const COLOURS = {
  outputEncoding: THREE.LinearEncoding,
  toneMapping: THREE.LinearToneMapping,
  toneMappingExposure: 0.8,
};

let studioStage: Stage | undefined;
let miniStage: Stage | undefined;

/**
 * Holds the rigs now in the studio's group by figure id; both are emptied and filled together.
 */
const characterRigMap = new Map<string, THREE.Group>();
/**
 * Built for the figure equipped at that moment, while `drawFigures` reads the equipped id afresh.
 */
let miniRootGroup: THREE.Group | undefined;

/**
 * Calling it again keeps the stages already open.
 */
export function openStages(studio: HTMLElement, mini: HTMLElement): void {
  studioStage ??= openStage(studio, {
    ...{ fov: 42, eye: [0, 0.15, studio3dState.cameraDist], ambient: 1.05 },
    lamps: [
      [0xfffbeb, 1.15, 3, 5, 6],
      [0x38bdf8, 0.55, -4, 2, -4],
    ],
    colours: COLOURS,
  });
  miniStage ??= openStage(mini, {
    ...{ fov: 38, eye: [0, 0.05, 4.6], ambient: 1.1 },
    lamps: [[0xfde68a, 1, 2, 4, 5]],
    colours: COLOURS,
  });
}

function clear({ group }: Stage): void {
  // Has to come before `clear`, which only detaches the children and would leave nothing to find
  // under the group.
  release(group);
  group.clear();
}

/** The gold one is shown only while it is selected. */
const isOnStage = (id: string): boolean =>
  id === studio3dState.selectedCharId || (studio3dState.sceneViewMode === 'all' && id !== 'pimlo_gold');

/** Builds the figures of both stages anew. */
export function buildFigures(): void {
  if (studioStage) {
    clear(studioStage);
    characterRigMap.clear();
    for (const character of CHARACTERS_3D.filter(({ id }) => isOnStage(id))) {
      const { id } = character;
      const rig = buildExact3DCharacterRig(character, perCharState[id]!, id === studio3dState.selectedCharId);
      characterRigMap.set(id, rig);
      studioStage.group.add(rig);
    }
  }
  if (miniStage) {
    clear(miniStage);
    const character = characterOf(studio3dState.equippedCharId)!;
    // Uses the same pose object as the studio, so a pose set there shows here too.
    miniRootGroup = buildExact3DCharacterRig(character, perCharState[character.id]!, true);
    miniStage.group.add(miniRootGroup);
  }
}

/**
 * Gives undefined while the studio isn't open.
 */
export const pickFigure = (x: number, y: number) => studioStage?.pick(x, y, 'charId');

/** Draws both stages as they are at this second. */
export function drawFigures(timeSec: number): void {
  const { sceneViewMode, cameraDist, equippedCharId } = studio3dState;
  for (const [id, rig] of characterRigMap) applyCharacterTransforms(rig, id, timeSec);
  if (miniRootGroup) {
    // The pose is applied first and then partly overwritten: the small figure keeps its height and
    // turns, but stays in the middle at a fixed size wherever it was moved in the studio.
    applyCharacterTransforms(miniRootGroup, equippedCharId, timeSec);
    miniRootGroup.position.setX(0).setZ(0);
    miniRootGroup.scale.setScalar(1.1);
  }
  // A single figure is never seen from further than 5.2: a distance of 8 becomes 5.2, while 4
  // stays 4.
  if (sceneViewMode === 'solo') studioStage?.look(Math.min(5.2, cameraDist));
  else studioStage?.look(cameraDist, 1.65);
  studioStage?.render();
  miniStage?.render();
}
