/*
 * Hangs the signature page's settings on `page` as soon as it is imported, so it needs no call of
 * its own. The sliders are read together and applied together, whichever of them moved.
 */
import { signature as page } from '../../page';
import { find, mark } from '../panels';
import { offerSwitches, percent, readSlider, twoDecimals } from '../settings';
import { materialsOf } from '../worn';

page.updateVFXSettings = () => {
  const bloom = readSlider('bloom', twoDecimals);
  const relief = readSlider('normal', percent);
  const reflections = readSlider('env', twoDecimals);
  const exposure = readSlider('exposure', twoDecimals);
  if (page.bloomPass) page.bloomPass.strength = bloom;
  if (page.renderer) page.renderer.toneMappingExposure = exposure;
  for (const material of materialsOf(page.rootTableGroup)) {
    if (material.envMapIntensity !== undefined) material.envMapIntensity = reflections;
    // Sets the same depth for each material with a normal map, whatever it began with: a slider at
    // 100% gives 0.75.
    if (material.normalMap && material.normalScale) material.normalScale.setScalar(0.75 * relief);
  }
};

offerSwitches({ speed: 1.6, toast: 'Orbite 360° activée' });

page.toggleGodRays = () => {
  page.showGodRays = !page.showGodRays;
  // With all tables in view the cone stays hidden, though the switch keeps its state and its lit
  // button.
  if (page.godRayConeMesh) page.godRayConeMesh.visible = page.showGodRays && page.currentTheme !== 'all';
  mark('godrays', page.showGodRays);
};

page.toggleDynamicLight = () => {
  page.dynamicLightOrbit = !page.dynamicLightOrbit;
  mark('dynlight', page.dynamicLightOrbit);
  if (page.dynamicLightOrbit) page.showToast('Balayage spéculaire dynamique activé');
};

page.toggleVFXPanel = () => {
  find('vfx-panel')?.classList.toggle('hidden');
};
