/*
 * Runs pairs of settings and device hints through `appearancePolicy` alone, so no page or real
 * device is needed.
 */
import { expect, it } from 'vitest';
import { type AppearanceEnvironment, appearancePolicy } from './appearance';

// Contrast or a missing backdrop turns even a chosen `full` light, whereas `full` outweighs little
// memory and `saveData`. 59.6 rounds to 60, hence opacity 0.4; the string '70' is no number and
// falls back to 84.
it.each<[settings: object, environment: AppearanceEnvironment, expected: object]>([
  [{}, {}, { appearance: 'classic', quality: 'full', transparency: 84, opacity: 0.16 }],
  [
    { appearance: 'glass', glassQuality: 'full' },
    { backdrop: false },
    { appearance: 'glass', quality: 'light' },
  ],
  [{ glassQuality: 'auto' }, { memory: 4 }, { quality: 'light' }],
  [{ glassQuality: 'auto' }, { memory: 8 }, { quality: 'full' }],
  [{ glassQuality: 'auto' }, { saveData: true }, { quality: 'light' }],
  [{ glassQuality: 'full' }, { backdrop: true, memory: 2, saveData: true }, { quality: 'full' }],
  [
    { highContrast: true, glassQuality: 'full', glassTransparency: 60 },
    {},
    { quality: 'light', opacity: 0.9 },
  ],
  [{ glassTransparency: 95 }, {}, { transparency: 90, opacity: 0.1 }],
  [{ glassTransparency: 59.6 }, {}, { transparency: 60, opacity: 0.4 }],
  [{ glassTransparency: '70' }, {}, { transparency: 84 }],
])('%j on a device with %j', (settings, environment, expected) => {
  // Compares just the fields that a row names; the others may have any value.
  expect(appearancePolicy(settings, environment)).toMatchObject(expected);
});
