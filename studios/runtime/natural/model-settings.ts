import type { Object3D } from 'three';
import type { ModelSettings } from '../../../shared/object-registry';
import { bounded } from '../../../shared/values';

/** Marks a part, once it is placed and turned, as one that the player may resize and turn. */
export function markModel<Part extends Object3D>(object: Part, id: string): Part {
  Object.assign(object.userData, {
    kvLegacyModelId: id,
    kvLegacyBaseScale: object.scale.toArray(),
    kvLegacyBaseRotation: object.rotation.y,
  });
  return object;
}

/** Shows the players' settings, in percent and radians, on all marked parts; always from how they were placed. */
export function applyModelSettings(group: Object3D, settings: Partial<Record<string, ModelSettings>>): void {
  group.traverse((part) => {
    const { kvLegacyModelId: id, kvLegacyBaseScale: scale, kvLegacyBaseRotation: rotation } = part.userData;
    if (!id) return;
    const wanted = settings[id];
    part.scale.fromArray(scale).multiplyScalar(bounded(wanted?.scale, 65, 140, 100) / 100);
    part.rotation.y = rotation + bounded(wanted?.rotation, -2 * Math.PI, 2 * Math.PI, 0);
  });
}
