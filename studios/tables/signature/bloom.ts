import * as THREE from 'three';
import { EffectComposer } from 'three/examples/jsm/postprocessing/EffectComposer.js';
import { RenderPass } from 'three/examples/jsm/postprocessing/RenderPass.js';
import { UnrealBloomPass } from 'three/examples/jsm/postprocessing/UnrealBloomPass.js';
import { signature as page } from '../../page';

/**
 * Lets what shines glow. The scene is drawn exactly as it would be without the glow, then the glow is added: by
 * itself the chain maps the tones of the picture twice and lifts the dark background, and the picture would jump
 * whenever the chain is set aside.
 */
export function addBloom(renderer: THREE.WebGLRenderer): void {
  const size = renderer.getDrawingBufferSize(new THREE.Vector2());
  const Target = renderer.capabilities.isWebGL2
    ? THREE.WebGLMultisampleRenderTarget
    : THREE.WebGLRenderTarget;
  const picture = new Target(size.x, size.y, {
    format: THREE.RGBAFormat,
    encoding: THREE.sRGBEncoding,
    // The finer depth, without which felt and wood shine through each other, comes only with a stencil.
    stencilBuffer: true,
  });
  const composer = new EffectComposer(renderer, picture);
  composer.setPixelRatio(renderer.getPixelRatio());
  composer.setSize(innerWidth, innerHeight);

  const bloom = new UnrealBloomPass(new THREE.Vector2(innerWidth, innerHeight), 0.55, 0.45, 0.78);
  const { basic, materialHighPassFilter: highPass } = bloom as unknown as {
    basic: THREE.MeshBasicMaterial;
    materialHighPassFilter: THREE.ShaderMaterial;
  };
  basic.toneMapped = false;
  // What glows is chosen by its light, not by its value on the screen.
  highPass.fragmentShader = highPass.fragmentShader.replace(
    'texture2D( tDiffuse, vUv )',
    'sRGBToLinear( texture2D( tDiffuse, vUv ) )',
  );

  composer.addPass(new RenderPass(page.scene, page.camera));
  composer.addPass(bloom);
  page.composer = composer;
  page.bloomPass = bloom;
}
