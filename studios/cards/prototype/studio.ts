/*
 * Links the 3D page's controls to the pose state and to stages that are imported late. Controls
 * write into studio3dState or into one figure's CharacterPose, and animate3DLoop draws whatever
 * that state holds on the next frame. Choices that alter how a figure is built, or which one is
 * selected or equipped, also go through rebuild3DScenes. startStudio binds the controls before
 * loading begins, so each use of stages must cope with it being undefined.
 */
import { preparePictures } from '../pictures';
import { radians } from './angles';
import { onDrag } from './drag';
import {
  equipped,
  renderCharacterRosterGrid,
  selected,
  selectedPose,
  syncSlidersToSelectedCharacter,
} from './figure-panel';
import { type Accessory, CHARACTERS_3D } from './figures';
import { byId, onClick, onRowClick, onSlide, openAtStart, setPimloSpeech, switchTab, write } from './page';
import {
  ANIMATIONS,
  type AnimMode,
  type CharacterPose,
  DRAGS,
  type DragMode,
  perCharState,
  resetPose,
  studio3dState,
} from './poses';
import { playSynthSound } from './sound';
import { tellWithout3D } from './without-3d';

/** There once the 3D library has come, and never where it doesn't. */
let stages: typeof import('./figure-stages') | undefined;

/** Shows which button of a group counts. */
function choose(group: string, chosen: Element): void {
  // The selector runs over the whole document, so a group's class must not be shared with
  // unrelated buttons. Setting all of them in one pass keeps a single button pressed.
  for (const button of document.querySelectorAll(group)) button.ariaPressed = String(button === chosen);
}

/**
 * Until the stages have loaded this returns before writing any label, so early clicks change the
 * state alone. The rebuild at the end of initAll3DWhenLoaded then shows them.
 */
function rebuild3DScenes(): void {
  if (!stages) return;
  stages.buildFigures();
  write('lblTableActiveAvatar3d', `${equipped().name} • Glisse pour tourner 360°`);
  renderCharacterRosterGrid();
  syncSlidersToSelectedCharacter();
}

function setAutoRotation(isOn: boolean): void {
  studio3dState.autoRotate = isOn;
  write('btn3dToggleAutoRotate', `🔄 Auto-Rotation : ${isOn ? 'ON' : 'OFF'}`);
}

function selectCharacter(id: string): void {
  studio3dState.selectedCharId = id;
  playSynthSound('card');
  rebuild3DScenes();
}

/** Changes the selected figure by hand. */
function pose(changes: Partial<CharacterPose>): void {
  // The pose is altered in place, so fields missing from the changes keep their values and the
  // loop sees the new ones without a rebuild.
  Object.assign(selectedPose(), changes);
  syncSlidersToSelectedCharacter();
}

/** A drag acts on the figure that it began with. */
function bindStudioRaycasterAndDrag(containerEl: HTMLElement, isStudio: boolean): void {
  // Kept between press and move, and empty until the first press; move looks it up without a
  // check, so press has to come first.
  let target = '';
  onDrag(containerEl, {
    press(x, y) {
      studio3dState.isDragging = true;
      // Dragging merely pauses the turning in animate3DLoop; this switches it off, so the figure
      // stays as it was left after release.
      setAutoRotation(false);
      if (isStudio && studio3dState.sceneViewMode === 'all') {
        const hit = stages?.pickFigure(x, y);
        if (hit && hit !== studio3dState.selectedCharId) selectCharacter(hit);
      }
      // Read after the pick above, so pressing on another figure selects it and drags it in the
      // same gesture. The small stage takes the equipped figure instead.
      target = isStudio ? studio3dState.selectedCharId : studio3dState.equippedCharId;
    },
    move(dx, dy) {
      const dragged = perCharState[target]!;
      // The mode is looked up at each move, and the fields that it returns are merged into the
      // pose.
      Object.assign(dragged, DRAGS[studio3dState.dragMode](dragged, dx, dy));
      syncSlidersToSelectedCharacter();
    },
    release() {
      studio3dState.isDragging = false;
    },
  });
}

function wireStage(): void {
  const scenes = [
    ['btn3dSceneModeAll', 'all', 6.8],
    ['btn3dSceneModeSolo', 'solo', 4.6],
  ] as const;
  for (const [id, sceneViewMode, cameraDist] of scenes)
    onClick(id, () => {
      // Mode and distance change together, before the rebuild reads them. The same two distances
      // stand in the reset button below and must stay equal to these.
      Object.assign(studio3dState, { sceneViewMode, cameraDist });
      choose('.scene-mode-btn', byId(id));
      rebuild3DScenes();
    });
  onClick('btn3dToggleAutoRotate', () => setAutoRotation(!studio3dState.autoRotate));
  onClick('btn3dResetCamera', () => {
    CHARACTERS_3D.forEach(resetPose);
    studio3dState.cameraDist = studio3dState.sceneViewMode === 'solo' ? 4.6 : 6.8;
    syncSlidersToSelectedCharacter();
  });
  onRowClick('studio3dCanvasWrapper', '.drag-mode-btn', (button) => {
    studio3dState.dragMode = button.dataset.dragmode as DragMode;
    choose('.drag-mode-btn', button);
  });
  onSlide('rng3dYawAngle', (value) => {
    setAutoRotation(false);
    pose({ yawRad: radians(value) });
  });
  // The yaw is in degrees and gets converted, while the pitch goes into pitchRad as it stands.
  onRowClick('studio3dCanvasWrapper', '.cam-preset-btn', ({ dataset }) => {
    setAutoRotation(false);
    pose({ yawRad: radians(Number(dataset.yaw)), pitchRad: Number(dataset.pitch) });
  });
  onClick('btn3dZoomIn', () => {
    // Stops at 3.2: from 6.8, seven steps reach 3.3 and the eighth would give 2.8, so it is held
    // at 3.2. The other button stops at 9.5 in the same way.
    studio3dState.cameraDist = Math.max(3.2, studio3dState.cameraDist - 0.5);
  });
  onClick('btn3dZoomOut', () => {
    studio3dState.cameraDist = Math.min(9.5, studio3dState.cameraDist + 0.5);
  });
  onRowClick('view-avatars3d', '.anim-3d-btn', (button) => {
    selectedPose().animMode = button.dataset.anim as AnimMode;
    choose('.anim-3d-btn', button);
    playSynthSound('reaction');
  });
}

function wireFigure(): void {
  onRowClick('character3dRosterGrid', '.char-3d-card', ({ dataset }) => selectCharacter(dataset.char3dId!));
  onClick('btnResetSingleCharPose', () => {
    resetPose(selected());
    syncSlidersToSelectedCharacter();
  });
  // Sliders deliver whole numbers, so 150 means 1.5. X and Z count from the figure's own default
  // place, Y from zero, and head and arms stay in degrees.
  const sliders: Record<string, (value: number) => Partial<CharacterPose>> = {
    PosX: (value) => ({ posX: selected().defaultX + value / 100 }),
    PosY: (value) => ({ posY: value / 100 }),
    PosZ: (value) => ({ posZ: selected().defaultZ + value / 100 }),
    Scale: (value) => ({ scale: value / 100 }),
    HeadYaw: (value) => ({ headYawDeg: value }),
    ArmPose: (value) => ({ armPoseDeg: value }),
  };
  // Each key is the tail of a control's id: PosX listens to rngIndPosX. Renaming one side alone
  // breaks the link.
  for (const [name, change] of Object.entries(sliders))
    onSlide(`rngInd${name}`, (value) => pose(change(value)));
  onRowClick('colorSwatches3d', '.color-3d-btn', (button) => {
    selectedPose().tintColor = button.dataset.color!;
    choose('.color-3d-btn', button);
    rebuild3DScenes();
  });
  byId('sel3dAccessory').addEventListener('change', ({ target }) => {
    selectedPose().accessory = (target as HTMLSelectElement).value as Accessory;
    rebuild3DScenes();
  });
  byId('sel3dCardAura').addEventListener('change', ({ target }) => {
    selectedPose().orbitCards = Number((target as HTMLSelectElement).value);
    rebuild3DScenes();
  });
  onClick('btnEquip3dAvatar', () => {
    // Must come before the rebuild and the speech, since both take their name from equipped().
    studio3dState.equippedCharId = studio3dState.selectedCharId;
    rebuild3DScenes();
    playSynthSound('zobra');
    setPimloSpeech(`Personnage 3D « ${equipped().name} » équipé sur ton profil et sur la table de jeu !`);
  });
}

function wireMiniStage(): void {
  onClick('btnTable3dAnimPose', () => {
    const pose = perCharState[studio3dState.equippedCharId]!;
    // Steps to the next animation, and the remainder brings the last one back to index 0.
    pose.animMode = ANIMATIONS[(ANIMATIONS.indexOf(pose.animMode) + 1) % ANIMATIONS.length]!;
    playSynthSound('reaction');
  });
  for (const opener of ['btnOpen3dStudioQuick', 'btnTableGoStudio3d'])
    onClick(opener, () => switchTab('avatars3d'));
}

function animate3DLoop(now: number): void {
  // Asked for first, so an error while drawing one frame doesn't end the loop.
  requestAnimationFrame(animate3DLoop);
  if (studio3dState.autoRotate && !studio3dState.isDragging) {
    // A step per frame, not per second: a full turn takes about 419 frames, some 7 seconds at 60
    // frames a second.
    selectedPose().yawRad += 0.015;
    syncSlidersToSelectedCharacter();
  }
  stages?.drawFigures((now - studio3dState.clockStart) / 1000);
}

/** The figures are made from the portraits, so these come first. */
async function initAll3DWhenLoaded(): Promise<void> {
  openAtStart('avatars3d');
  const containers = [byId('studio3dCanvasWrapper'), byId('tableMini3dContainer')] as const;
  try {
    // The assignment waits for both promises; if either fails, stages stays undefined and both
    // containers get the message instead.
    [stages] = await Promise.all([import('./figure-stages'), preparePictures()]);
    stages.openStages(...containers);
  } catch {
    for (const container of containers) tellWithout3D(container);
  }
  rebuild3DScenes();
}

export function startStudio(): void {
  wireStage();
  wireFigure();
  wireMiniStage();
  bindStudioRaycasterAndDrag(byId('studio3dCanvasWrapper'), true);
  bindStudioRaycasterAndDrag(byId('tableMini3dContainer'), false);
  const firstBuild = () => setTimeout(initAll3DWhenLoaded, 50);
  // Once the page is complete its load event won't come again, so waiting for it would leave the
  // stages unopened.
  if (document.readyState === 'complete') firstBuild();
  else addEventListener('load', firstBuild);
  requestAnimationFrame(animate3DLoop);
}
