import * as THREE from 'three';
import type { InspectedPiece } from '../../../shared/protocol/studio';
import { page } from '../../page';
import { type RoomBuild, variantAPI } from './build-record';
import { rug } from './carpets';
import { chair } from './chairs';
import { isPiece } from './configuration';
import { curtains } from './curtains';
import { lightPiece } from './lights';
import { applyModelSettings, markModel } from './model-settings';

function makePiece(build: RoomBuild, piece: InspectedPiece): THREE.Object3D | null {
  const { category, model } = piece;
  if (!isPiece(piece))
    return page.kvBuildDecoration?.(category, model, variantAPI(build, build.config.timeOfDay)) ?? null;
  if (category === 'furniture') return chair(build, model);
  const group = new THREE.Group();
  if (category === 'curtains') curtains(build, group, model, build.material('#8b7656', 'wood'));
  else rug(build, group, model);
  return group;
}

const DIMMED = 0.35;

/** One piece by itself on a disc, in the middle of where the room stands; nothing when it can't be built. */
export function showPiece(build: RoomBuild, root: THREE.Object3D, piece: InspectedPiece): THREE.Group | null {
  const { category, model } = piece;
  const object = makePiece(build, piece);
  if (!object) return null;
  const group = new THREE.Group();
  group.name = `Aperçu du modèle · ${category} · ${model}`;
  group.add(object);
  // Curtains carry their own mark: resized, they must still hang in the middle.
  if (category === 'curtains') applyModelSettings(object, build.config.modelSettings);
  const box = new THREE.Box3().setFromObject(object);
  object.position.sub(box.getCenter(new THREE.Vector3()).setY(box.min.y));
  if (category !== 'curtains') markModel(group, `${category}-${model}`);
  root.add(group);

  const size = box.getSize(new THREE.Vector3());
  const disc = new THREE.Mesh(
    new THREE.CircleGeometry(Math.max(1.5, 0.8 * size.x, 0.8 * size.z), 80),
    new THREE.MeshStandardMaterial({ color: '#26332d', roughness: 0.97, metalness: 0 }),
  );
  disc.rotation.x = -Math.PI / 2;
  disc.position.y = -0.004;
  disc.receiveShadow = true;
  root.add(disc);
  lightPiece(root);
  // The room's own lamps shine as well, and there are no walls to lose their light.
  for (const part of root.children) if (part instanceof THREE.Light) part.intensity *= DIMMED;
  return group;
}
