import type { Settings } from '../../shared/protocol/settings';

interface Setting {
  /** Before anybody has chosen. */
  usual?: unknown;
  /** Whether a save or an account may bring this value. */
  isValid(value: unknown): boolean;
  /** It stays on the device; the others follow the player. */
  ofDevice?: true;
  /** A damaged one goes back to what is usual without alarming anybody about the whole save. */
  isMinor?: true;
  /** Its change is seen on more than the screen where it was made. */
  isEverywhere?: true;
}

const flag = (usual?: boolean) => ({ usual, isValid: (value: unknown) => typeof value === 'boolean' });
const oneOf = <Value extends string>(usual: Value, ...others: Value[]) => ({
  usual,
  isValid: (value: unknown) => [usual, ...others].includes(value as Value),
});
const number = (usual: number, min = 0, max = 1) => ({
  usual,
  isValid: (value: unknown) => typeof value === 'number' && value >= min && value <= max,
});

const [ofDevice, isMinor, isEverywhere] = [true, true, true] as const;

/** All that is known of each setting. */
export const SETTINGS = {
  appearance: { ...oneOf('classic', 'glass'), isEverywhere },
  glassQuality: oneOf('auto', 'full', 'light'),
  glassTransparency: number(84, 60, 90),
  graphics: { ...oneOf('auto', 'economy', 'quality'), isEverywhere },
  soundMood: { ...oneOf('classic', 'calm', 'festive'), isEverywhere },
  highContrast: { ...flag(false), isEverywhere },
  actionCaptions: { ...flag(true), isEverywhere },
  voiceMode: { ...oneOf('open', 'hold'), ofDevice },
  keepAwake: flag(true),
  sound: flag(true),
  haptics: flag(true),
  motion: flag(true),
  hints: { ...flag(true), isEverywhere },
  mascot: { ...flag(true), isEverywhere },
  volume: number(0.75),
  ambience: { ...flag(true), isEverywhere },
  ambienceVolume: number(0.22),
  voice: { ...flag(false), isEverywhere },
  autoVoice: { ...flag(false), isEverywhere },
  voiceVolume: number(0.95),
  voiceListening: { ...flag(true), isMinor },
  botPace: { ...oneOf('relaxed', 'normal', 'quick'), isMinor },
  deviceVoice: { usual: '', isValid: (value) => typeof value === 'string', ofDevice, isMinor },
  animationSpeed: { ...oneOf('normal', 'slow', 'fast'), isMinor },
  voiceChatVolume: number(0.9),
  announcementsPopup: { ...flag(), ofDevice, isMinor },
  announcementsSystem: { ...flag(), ofDevice, isMinor },
  notifyTurns: { ...flag(), isMinor },
  notifyFriends: { ...flag(), isMinor },
  notifyInvites: { ...flag(), isMinor },
  notifyUpdates: { ...flag(true), isEverywhere, isMinor },
} as const satisfies { [Name in keyof Settings]-?: Setting & { usual?: Settings[Name] } };

/** A name from a save or an account may be that of another version's setting. */
export const settingNamed = (name: string): Setting | undefined =>
  Object.hasOwn(SETTINGS, name) ? SETTINGS[name as keyof Settings] : undefined;

export const DEFAULT_SETTINGS = Object.fromEntries(
  Object.entries(SETTINGS)
    .filter(([, { usual }]) => usual !== undefined)
    .map(([name, { usual }]) => [name, usual]),
) as unknown as Settings;
