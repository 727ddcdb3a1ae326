import { interactive as page } from '../../page';
import { forEachTableMaterial, offerSwitches, percent, readSlider, twoDecimals } from '../settings';

page.updatePBRSettings = () => {
  const exposure = readSlider('exposure', twoDecimals);
  const reflections = readSlider('env', twoDecimals);
  const relief = readSlider('bump', percent);
  if (page.renderer) page.renderer.toneMappingExposure = exposure;
  forEachTableMaterial((material) => {
    if (material.envMapIntensity !== undefined) material.envMapIntensity = reflections;
    if (!material.bumpMap) return;
    // The relief that a table was painted with is kept, so that moving the slider never adds up.
    const own: number = (material.userData.relief ??= material.bumpScale || 0.02);
    material.bumpScale = own * relief;
  });
};

offerSwitches({ speed: 1.8, toast: 'Orbite automatique 360° activée' });
