import type { Ink } from '../kit/canvas';
import type { Workshop } from '../kit/workshop';

/** A picture with a light behind it: windows, lanterns. It repeats as often as asked. */
export function litPicture(
  { THREE, own, picture }: Workshop,
  draw: (ink: Ink, size: number) => void,
  { across = 1, light = 0.7 } = {},
) {
  const map = picture(256, draw);
  map.repeat.x = across;
  const material = own(new THREE.MeshBasicMaterial({ map }));
  material.color.setScalar(light);
  return material;
}
