/*
 * Lets a room be seen from outside or from within, and keeps the two buttons for it in step with
 * the viewer. A click goes through `choose`, which stores the view, then either tells the nested
 * page or prepares the surroundings and moves the camera. `applyRoomPreset` does nothing until
 * `ensureRoomContext` has made the room's context, so that order matters.
 */
import type { RoomView } from '../../shared/protocol/studio';
import { createRoomContext } from '../runtime/room-context';
import { keepDrawing } from './engine';
import { refreshBounds } from './navigation';
import { isRoom, viewer } from './state';
import { toolsOf } from './values';

const VIEWS: { view: RoomView; label: string; tool: string; presets: string[] }[] = [
  {
    view: 'exterior',
    label: 'Vue extérieure',
    tool: 'viewExterior',
    presets: ['exterior', 'overview'],
  },
  { view: 'interior', label: 'Vue intérieure', tool: 'viewInterior', presets: ['interior', 'sofa'] },
];

/** The land around a room, made when the room is first seen. */
export function ensureRoomContext(): void {
  const { item, object, engine, roomView } = viewer;
  if (!isRoom() || !item || !object || !engine) return;
  // Made once and kept until `releaseObject` disposes of it; a later call just updates it for the
  // camera and view.
  viewer.roomContext ??= createRoomContext(object, { id: item.id, model: item, parent: engine.scene });
  viewer.roomContext.update(engine.camera, { view: roomView });
}

/** Moves the camera to where the current view of the room is seen from. */
export function applyRoomPreset(): void {
  const { engine, roomContext, roomView } = viewer;
  if (!engine || !roomContext) return;
  const { camera, controls, navigation } = engine;
  const preset = roomContext.viewPreset(roomView, camera);
  // Without a preset the camera stays where it is, and the context is still told about the view.
  if (preset) {
    controls.target.copy(preset.target);
    camera.position.copy(preset.position);
    camera.lookAt(controls.target);
    controls.update();
    // The floor depends on the view, since terrain counts outside, so the bounds have to be
    // renewed before the new position is constrained by them.
    refreshBounds();
    navigation.constrain();
  }
  roomContext.update(camera, { view: roomView });
}

function isAllowed({ tool, presets }: (typeof VIEWS)[number]): boolean {
  if (viewer.role === 'admin') return true;
  const tools = toolsOf(viewer.item!);
  // A tool that says nothing about `allowed` counts as permitted; an explicit `false` on either
  // one hides the view.
  if (tools.cameraPreset?.allowed === false || tools[tool]?.allowed === false) return false;
  // The item's own choices come before those of its schema, and with neither no view is open to a
  // player. If `sofa` is the sole choice, the interior button shows and the exterior one is
  // hidden.
  const choices = tools.cameraPreset?.choices ?? viewer.item!.configSchema.cameraPreset?.choices ?? [];
  return choices.some(({ value }) => presets.includes(String(value)));
}

function choose(entry: (typeof VIEWS)[number]): void {
  if (!isRoom() || !isAllowed(entry)) return;
  viewer.roomView = entry.view;
  // A nested page draws the room itself, so there is no camera here to move.
  if (viewer.nested) viewer.nested.showRoom(entry.view);
  else {
    ensureRoomContext();
    applyRoomPreset();
    keepDrawing();
  }
  updateSwitcher();
}

let switcher: HTMLElement | undefined;

export function removeSwitcher(): void {
  switcher?.remove();
  switcher = undefined;
}

function createSwitcher(): HTMLElement {
  const group = document.createElement('div');
  group.id = 'room-view-switcher';
  group.setAttribute('role', 'group');
  group.setAttribute('aria-label', 'Explorer le salon en 3D');
  for (const entry of VIEWS) {
    const button = document.createElement('button');
    button.type = 'button';
    button.dataset.roomView = entry.view;
    button.textContent = entry.label;
    button.addEventListener('click', () => choose(entry));
    group.append(button);
  }
  document.body.append(group);
  return group;
}

/** A room can be seen from outside and from within, as far as the player may choose the angle. */
export function updateSwitcher(): void {
  if (!isRoom()) {
    removeSwitcher();
    return;
  }
  switcher ??= createSwitcher();
  const buttons = [...switcher.querySelectorAll('button')];
  buttons.forEach((button, index) => {
    // Buttons are matched to `VIEWS` by position, so `createSwitcher` must append them in that
    // order and add no other button to the group.
    const entry = VIEWS[index]!;
    button.hidden = !isAllowed(entry);
    button.ariaPressed = String(entry.view === viewer.roomView);
  });
  // With both buttons hidden, the empty group is hidden too.
  switcher.hidden = buttons.every(({ hidden }) => hidden);
}
