/** How large a notice is shown: every size is a whole number of pixels. */
export interface NotificationSizes {
  width: number;
  titleFont: number;
  bodyFont: number;
  buttonFont: number;
  iconSize: number;
  /** The least space between the notice and the edges of the screen. */
  margin: number;
}
export type NotificationPreset = 'compact' | 'standard' | 'large';
export type NotificationAppearance = NotificationSizes & { preset: NotificationPreset };

export const NOTIFICATION_PRESETS: Record<NotificationPreset, NotificationSizes> = {
  compact: { width: 380, titleFont: 22, bodyFont: 15, buttonFont: 14, iconSize: 28, margin: 14 },
  standard: { width: 520, titleFont: 28, bodyFont: 16, buttonFont: 16, iconSize: 32, margin: 20 },
  large: { width: 680, titleFont: 32, bodyFont: 19, buttonFont: 18, iconSize: 44, margin: 24 },
};

/** The least and the greatest size that may stand in place of a preset's. */
export const NOTIFICATION_RANGES: Record<keyof NotificationSizes, [least: number, greatest: number]> = {
  width: [280, 760],
  titleFont: [18, 34],
  bodyFont: [14, 22],
  buttonFont: [14, 20],
  iconSize: [24, 64],
  margin: [8, 32],
};

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isPreset = (name: unknown): name is NotificationPreset =>
  typeof name === 'string' && Object.hasOwn(NOTIFICATION_PRESETS, name);

function refuse(): never {
  const sentence = 'Choisissez un préréglage et des tailles numériques dans les limites indiquées.';
  throw Object.assign(new Error(sentence), { status: 400 });
}

/**
 * Completes what was sent to all sizes. Whoever shows a notice takes what is usable; whoever publishes one is
 * strict, so that a slip is noticed before the players see it.
 */
export function normalizeNotificationAppearance(
  input: unknown,
  { strict = false } = {},
): NotificationAppearance {
  if (strict && !isRecord(input)) refuse();
  const given = isRecord(input) ? input : {};
  const preset = isPreset(given.preset) ? given.preset : 'standard';
  const ranges = Object.entries(NOTIFICATION_RANGES) as [keyof NotificationSizes, [number, number]][];
  if (strict) {
    const isKnown = (key: string) => key === 'preset' || Object.hasOwn(NOTIFICATION_RANGES, key);
    if (!Object.keys(given).every(isKnown)) refuse();
    if (given.preset !== undefined && given.preset !== preset) refuse();
  }
  const appearance: NotificationAppearance = { preset, ...NOTIFICATION_PRESETS[preset] };
  for (const [key, [least, greatest]] of ranges) {
    const size = given[key];
    if (size === undefined) continue;
    if (Number.isInteger(size) && (size as number) >= least && (size as number) <= greatest) {
      appearance[key] = size as number;
    } else if (strict) refuse();
  }
  return appearance;
}
