import * as THREE from 'three';
import type { RoomBuild } from './build-record';

/** Turned so that the garden, or the lit courtyard, lies behind the window. */
const YAW = { day: 2.2, night: 1.2 };

/**
 * The graphics card can't blend between points whose brightness is stored as a power: the four neighbours are read
 * one by one, else one would see the points.
 */
const SMOOTH = /* glsl */ `
  vec2 place = vUv * SIZE - 0.5;
  vec2 share = fract(place);
  vec2 from = (floor(place) + 0.5) / SIZE;
  vec2 next = vec2(1.0, 1.0) / SIZE;
  vec4 below = mix(mapTexelToLinear(texture2D(map, from)), mapTexelToLinear(texture2D(map, from + vec2(next.x, 0.0))), share.x);
  vec4 above = mix(mapTexelToLinear(texture2D(map, from + vec2(0.0, next.y))), mapTexelToLinear(texture2D(map, from + next)), share.x);
  diffuseColor *= mix(below, above, share.y);
`;

export const SKY = 'Panorama';

/** The photographed distance all around. */
export function sky({ config, resources }: RoomBuild): THREE.Mesh {
  const map = resources.panoramas[config.timeOfDay]!;
  const material = new THREE.MeshBasicMaterial({ map, side: THREE.BackSide, fog: false, toneMapped: false });
  const size = `vec2(${map.image.width}.0, ${map.image.height}.0)`;
  material.customProgramCacheKey = () => size;
  material.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <map_fragment>',
      SMOOTH.replaceAll('SIZE', size),
    );
  };
  const sphere = new THREE.Mesh(new THREE.SphereGeometry(45, 48, 24), material);
  sphere.name = SKY;
  sphere.rotation.y = YAW[config.timeOfDay];
  sphere.scale.setScalar(1 / config.size);
  Object.assign(sphere.userData, { kvEnvironment: true, kvBackground: true });
  return sphere;
}
