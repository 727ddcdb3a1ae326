import * as THREE from 'three';

/**
 * Light without a surface, for flames, glows and steam: brightest in its middle and fading towards its outline, so
 * that nobody sees the ball that carries it.
 */
export function softLight(color: number, opacity: number, fade = 4): THREE.MeshBasicMaterial {
  const material = new THREE.MeshBasicMaterial({ color, opacity, transparent: true, depthWrite: false });
  material.onBeforeCompile = (shader) => {
    shader.vertexShader = shader.vertexShader.replace(
      'void main() {',
      'varying vec3 vFacing;\nvoid main() {\nvFacing = normalMatrix * normal;',
    );
    shader.fragmentShader = shader.fragmentShader
      .replace('void main() {', 'varying vec3 vFacing;\nvoid main() {')
      .replace(
        '#include <alphatest_fragment>',
        `diffuseColor.a *= pow(abs(normalize(vFacing).z), ${fade.toFixed(1)});\n#include <alphatest_fragment>`,
      );
  };
  material.customProgramCacheKey = () => `soft light ${fade}`;
  return material;
}
