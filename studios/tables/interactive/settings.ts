import { interactive as page } from '../../page';
import { offerSwitches, percent, readSlider, twoDecimals } from '../settings';
import { materialsOf } from '../worn';

page.updatePBRSettings = () => {
  const exposure = readSlider('exposure', twoDecimals);
  const reflections = readSlider('env', twoDecimals);
  const relief = readSlider('bump', percent);
  if (page.renderer) page.renderer.toneMappingExposure = exposure;
  for (const material of materialsOf(page.rootTableGroup)) {
    if (material.envMapIntensity !== undefined) material.envMapIntensity = reflections;
    if (!material.bumpMap) continue;
    // The relief that a table was painted with is kept, so that moving the slider never adds up.
    const own: number = (material.userData.relief ??= material.bumpScale || 0.02);
    material.bumpScale = own * relief;
  }
};

offerSwitches({ speed: 1.8, toast: 'Orbite automatique 360° activée' });
