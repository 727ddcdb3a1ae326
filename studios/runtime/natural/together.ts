import * as THREE from 'three';
import { fuse } from '../../../objects/kit/weld';
import type { Workshop } from '../../../objects/kit/workshop';
import { isMesh } from '../camera-navigation';

/** A layer of varnish that nobody misses costs as much as one that everybody sees. */
const SEEN_VARNISH = 0.2;

const plain = new WeakMap<THREE.Material, THREE.MeshStandardMaterial>();

/** Paint without a picture or a visible varnish: everything that wears such paint can be drawn as one. */
function simplified(material: THREE.Material): THREE.Material {
  const { map, clearcoat, transparent, emissive, type } = material as THREE.MeshPhysicalMaterial;
  const glows = emissive && emissive.r + emissive.g + emissive.b > 0;
  if (type !== 'MeshPhysicalMaterial' || map || transparent || glows || clearcoat > SEEN_VARNISH)
    return material;
  const known = plain.get(material);
  if (known) return known;
  const { color, roughness, metalness, side } = material as THREE.MeshPhysicalMaterial;
  const made = new THREE.MeshStandardMaterial({ color, roughness, metalness, side });
  plain.set(material, made);
  return made;
}

const coloured = new WeakSet<THREE.Material>();

/**
 * Colours are named as a screen shows them, but light is reckoned in its own measure: leather would come out pink, and
 * glaze as a lamp.
 */
export function trueColours(material: THREE.Material): void {
  const { color, emissive } = material as Partial<THREE.MeshStandardMaterial>;
  if (material.userData.mixed || coloured.has(material)) return;
  coloured.add(material);
  color?.convertSRGBToLinear();
  emissive?.convertSRGBToLinear();
}

/**
 * Joins what never moves within a piece, so that a lamp of eighteen parts is drawn as three. What is a piece of its own,
 * and the loaded models, which all rooms share, stay as they are.
 */
export function drawTogether<Piece extends THREE.Object3D>(shop: Workshop, piece: Piece): Piece {
  const own: THREE.Mesh[] = [];
  piece.traverse((part) => {
    if (!isMesh(part) || part.userData.sharedAsset || part.userData.whole) return;
    part.material = simplified(part.material as THREE.Material);
    trueColours(part.material);
    own.push(part);
  });
  if (!own.length) return piece;
  const { loose } = fuse(shop, [piece]);
  for (const part of loose) {
    part.parent!.remove(part);
    part.geometry.dispose();
  }
  return piece;
}
