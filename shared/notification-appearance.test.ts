/*
 * Runs the same inputs through the lenient and the strict mode of normalizeNotificationAppearance:
 * the first falls back to a preset, the second throws with status 400.
 */
import { expect, it } from 'vitest';
import { NOTIFICATION_PRESETS, normalizeNotificationAppearance } from './notification-appearance';

it('takes what is usable of an appearance, or refuses the whole when it is strict', () => {
  const { standard, large } = NOTIFICATION_PRESETS;
  // The flag says whether strict mode accepts the input as well. An empty object passes, while the
  // unknown field colour is ignored leniently but refused strictly.
  const cases: [input: unknown, appearance: object, isStrict: boolean][] = [
    [undefined, standard, false],
    [['large'], standard, false],
    [{}, standard, true],
    [{ width: 280, margin: 32 }, { ...standard, width: 280, margin: 32 }, true],
    [{ preset: 'large', width: 800 }, large, false],
    [{ preset: 'toString' }, standard, false],
    [{ width: '300', titleFont: 20.5, bodyFont: 13 }, standard, false],
    [{ preset: 'large', colour: 'red' }, large, false],
  ];
  for (const [input, appearance, isStrict] of cases) {
    expect(normalizeNotificationAppearance(input)).toMatchObject(appearance);
    const strict = () => normalizeNotificationAppearance(input, { strict: true });
    if (isStrict) expect(strict()).toMatchObject(appearance);
    else expect(strict).toThrow(expect.objectContaining({ status: 400 }));
  }
});
