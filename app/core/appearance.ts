import type { Settings } from '../../shared/protocol/settings';
import { bounded, clamp, isFiniteNumber } from '../../shared/values';

/** Hints of the device; a browser may keep any of them to itself. */
export interface AppearanceEnvironment {
  /** Can it blur what lies behind a surface? */
  backdrop?: boolean;
  contrast?: boolean;
  /** In gigabytes. */
  memory?: number;
  saveData?: boolean;
}

export interface Appearance {
  appearance: 'classic' | 'glass';
  quality: 'full' | 'light';
  /** In percent. */
  transparency: number;
  /** How opaque glass surfaces are. */
  opacity: number;
}

const SMALL_MEMORY = 4;

/** Which style is in force, and how much glass the device and the player's eyes can take. */
export function appearancePolicy(
  settings: Partial<Settings> = {},
  environment: AppearanceEnvironment = {},
): Appearance {
  const transparency = isFiniteNumber(settings.glassTransparency)
    ? clamp(Math.round(settings.glassTransparency), 60, 90)
    : 84;
  const contrast = settings.highContrast === true || environment.contrast === true;
  const weak =
    bounded(environment.memory, 0, Infinity, Infinity) <= SMALL_MEMORY || environment.saveData === true;
  const chosen = settings.glassQuality;
  const light =
    contrast || environment.backdrop === false || chosen === 'light' || (chosen !== 'full' && weak);
  return {
    appearance: settings.appearance === 'glass' ? 'glass' : 'classic',
    quality: light ? 'light' : 'full',
    transparency,
    opacity: contrast ? 0.9 : Math.max(0.1, (100 - transparency) / 100),
  };
}

/** Not every browser knows these, and the type definitions know none of them. */
interface DeviceHints {
  deviceMemory?: number;
  connection?: { saveData?: boolean };
}

export function applyAppearance(settings: Partial<Settings>): Appearance {
  const { deviceMemory, connection } = navigator as DeviceHints;
  const policy = appearancePolicy(settings, {
    backdrop: CSS.supports('backdrop-filter', 'blur(1px)'),
    contrast: settings.highContrast,
    memory: deviceMemory,
    saveData: connection?.saveData,
  });
  const { dataset } = document.body;
  dataset.appearance = policy.appearance;
  dataset.glassQuality = policy.quality;
  const { style } = document.documentElement;
  style.setProperty('--glass-opacity', String(policy.opacity));
  style.setProperty('--glass-control-opacity', String(Math.min(0.88, policy.opacity + 0.09)));
  return policy;
}
