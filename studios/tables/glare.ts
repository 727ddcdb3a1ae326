import type { Material } from 'three';

/**
 * Lets a mirror show the lamps above it as a faint gleam. They are far brighter than a screen can be: in glass or on a
 * polished floor each would burn a white hole, right where the cards lie. `studio` is the share that it shows of the
 * walls around it, whatever the settings say of reflections.
 */
export function withoutGlare<Mirror extends Material>(mirror: Mirror, studio = 1): Mirror {
  mirror.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace(
      '#include <lights_fragment_end>',
      `#include <lights_fragment_end>
      vec3 gleam = reflectedLight.directSpecular;
      reflectedLight.directSpecular /= 1.0 + 12.0 * max(gleam.r, max(gleam.g, gleam.b));
      reflectedLight.indirectSpecular *= ${studio.toFixed(2)};`,
    );
  };
  mirror.customProgramCacheKey = () => `without glare ${studio}`;
  return mirror;
}
