import * as THREE from 'three';
import { page } from '../../page';
import { type RoomBuild, variantAPI } from './build-record';
import { markModel } from './model-settings';

/** A plant that stands on the floor at x and z. */
export function plant(build: RoomBuild, parent: THREE.Object3D, x: number, z: number, scale: number): void {
  const { plantStyle, resources } = build;
  const group = new THREE.Group();
  group.position.set(x, 0, z);
  parent.add(markModel(group, `plant-${plantStyle}`));
  const grown =
    page.kvBuildDecoration?.('plant', plantStyle, variantAPI(build, 'day')) ??
    resources.models.plant?.clone();
  if (!grown) return;
  grown.scale.multiplyScalar(scale);
  group.add(grown);
}
