import type { TableEffects, TableTuning } from '../../shared/protocol/studio';
import { isFiniteNumber } from '../../shared/values';
import { page } from '../page';
import { bridge, collection } from './state';

const SLIDERS = {
  signature: ['normal', 'env', 'exposure', 'bloom'],
  interactive: ['bump', 'env', 'exposure'],
} as const;

const sliderOf = (key: string) => document.getElementById(`slider-${key}`) as HTMLInputElement | null;

/** Moves the page's sliders; one without a value goes back to where it stands at first, the glow to its table's own. */
export function tuning(values: TableTuning = {}): void {
  const glow = page.TABLE_SPECS[page.currentTheme]?.lights.bloomStrength;
  for (const key of SLIDERS[collection()]) {
    const slider = sliderOf(key);
    if (!slider) continue;
    const own = key === 'bloom' && glow !== undefined ? glow : slider.defaultValue;
    // The slider itself keeps the value within its range.
    slider.value = String(isFiniteNumber(values[key]) ? values[key] : own);
  }
  (page.updateVFXSettings ?? page.updatePBRSettings)?.();
}

export const readTuning = (): TableTuning =>
  Object.fromEntries(
    ['normal', 'bump', 'env', 'exposure', 'bloom'].flatMap((key) => {
      const slider = sliderOf(key);
      return slider ? [[key, Number(slider.value)]] : [];
    }),
  );

/** What a table shows unless told, with the page's own flag and switch for it. */
const EFFECTS = [
  ['particles', true, 'showParticles', 'toggleParticles'],
  ['wireframe', false, 'isWireframe', 'toggleWireframe'],
  ['godrays', true, 'showGodRays', 'toggleGodRays'],
  ['dynamicLight', true, 'dynamicLightOrbit', 'toggleDynamicLight'],
  ['sockets', false, 'showSockets', 'toggleSocketsOverlay'],
] as const;

export const readEffects = (): TableEffects => ({
  autoRotate: page.controls.autoRotate,
  ...Object.fromEntries(
    EFFECTS.flatMap(([key, , flag]) => (flag in page ? [[key, Boolean(page[flag])]] : [])),
  ),
});

export function effects(wanted: TableEffects = {}): void {
  for (const [key, usual, flag, toggle] of EFFECTS)
    if (flag in page && Boolean(page[flag]) !== (wanted[key] ?? usual)) page[toggle]?.();
  page.controls.autoRotate = Boolean(wanted.autoRotate) && bridge.mode !== 'game' && !bridge.reduceMotion;
  page.controls.autoRotateSpeed = 1.6;
}
