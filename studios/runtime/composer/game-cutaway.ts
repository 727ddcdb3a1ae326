/*
 * Swaps the materials of one named object's meshes for clipped copies while a game picture is
 * drawn, and puts the whole ones back afterwards. The copies are made once and kept on the stage,
 * all cut by the same plane, so later pictures only move that plane. Applying and restoring have
 * to alternate, since the first saves the renderer's clipping flag and the second hands it back.
 */
import { type Material, Plane, Vector3, type WebGLRenderer } from 'three';
import { isMesh } from '../camera-navigation';
import { FLOOR_Y, type GameCutaway, type Stage } from './stage';

// One room has a glass dome whose ribs would lie over the cards, seen from above. While a game is drawn, they end a little
// above the table.

const DOMED_ROOM = 'atelier-horizons-10';
const RIBS = 'Arceaux de la verrière';
const ABOVE_TABLE = 1.2;

function prepare(stage: Stage): GameCutaway | undefined {
  const ribs = stage.roomObject?.root.getObjectByName(RIBS);
  if (!ribs) return undefined;
  // The normal points down, so whatever lies above y = constant is cut away: a table top at 0.75
  // gives 1.95.
  const plane = new Plane(new Vector3(0, -1, 0), 0);
  // Meshes that share a material also share its copy, which is then disposed of once.
  const copies = new Map<Material, Material>();
  const cut = (material: Material): Material => {
    const known = copies.get(material);
    if (known) return known;
    const copy = material.clone();
    copy.clippingPlanes = [...((material.clippingPlanes as Plane[] | null) ?? []), plane];
    copy.clipShadows = true;
    copies.set(material, copy);
    return copy;
  };
  const meshes: GameCutaway['meshes'] = [];
  ribs.traverse((mesh) => {
    if (!isMesh(mesh)) return;
    const whole = mesh.material;
    meshes.push({ mesh, whole, cut: Array.isArray(whole) ? whole.map(cut) : cut(whole) });
  });
  return { plane, meshes, copies: [...copies.values()], active: false, clipping: false };
}

export function applyGameCutaway(stage: Stage, renderer: WebGLRenderer, surface?: Vector3): boolean {
  if (stage.mode !== 'game' || stage.roomEntry?.id !== DOMED_ROOM) return false;
  // When the ribs are not found, nothing is stored and the next call searches again.
  const cutaway = (stage.gameCutaway ??= prepare(stage));
  if (!cutaway) return false;
  cutaway.plane.constant = (surface?.y ?? FLOOR_Y + 0.72) + ABOVE_TABLE;
  cutaway.clipping = renderer.localClippingEnabled;
  for (const { mesh, cut } of cutaway.meshes) mesh.material = cut;
  renderer.localClippingEnabled = true;
  cutaway.active = true;
  return true;
}

export function restoreGameCutaway({ gameCutaway }: Stage, renderer: WebGLRenderer): void {
  if (!gameCutaway?.active) return;
  for (const { mesh, whole } of gameCutaway.meshes) mesh.material = whole;
  renderer.localClippingEnabled = gameCutaway.clipping;
  gameCutaway.active = false;
}

export function releaseGameCutaway(stage: Stage, renderer: WebGLRenderer): void {
  restoreGameCutaway(stage, renderer);
  // The meshes have their whole materials back by now, so none still uses a copy that is disposed
  // of.
  for (const copy of stage.gameCutaway?.copies ?? []) copy.dispose();
}
