/*
 * Sets a plant into a room: one is grown for each build, by the page's own maker or from the
 * loaded model, and each place gets a scaled copy of it.
 */
import * as THREE from 'three';
import { page } from '../../page';
import { type RoomBuild, variantAPI } from './build-record';
import { markModel } from './model-settings';
import { drawTogether } from './together';

function grow(build: RoomBuild): THREE.Object3D | undefined {
  const made = page.kvBuildDecoration?.('plant', build.plantStyle, variantAPI(build, 'day'));
  return made ? drawTogether(build.shop, made) : build.resources.models.plant?.clone();
}

/** A plant that stands on the floor at x and z. */
export function plant(
  build: RoomBuild,
  parent: THREE.Object3D,
  x: number,
  z: number,
  scale: number,
): THREE.Group {
  const { plantStyle } = build;
  const group = new THREE.Group();
  group.position.set(x, 0, z);
  parent.add(markModel(group, `plant-${plantStyle}`));
  // If nothing could be grown this stays unset: the marked group comes back empty, and the next
  // call tries again.
  build.plant ??= grow(build);
  if (!build.plant) return group;
  const grown = build.plant.clone();
  grown.scale.multiplyScalar(scale);
  group.add(grown);
  return group;
}
