import type { Settings } from '../../shared/protocol/settings';

export const DEFAULT_SETTINGS: Settings = {
  appearance: 'classic',
  glassQuality: 'auto',
  glassTransparency: 84,
  graphics: 'auto',
  soundMood: 'classic',
  highContrast: false,
  actionCaptions: true,
  voiceMode: 'open',
  keepAwake: true,
  sound: true,
  haptics: true,
  motion: true,
  hints: true,
  mascot: true,
  volume: 0.75,
  ambience: true,
  ambienceVolume: 0.22,
  voice: false,
  autoVoice: false,
  voiceVolume: 0.95,
  voiceListening: true,
  botPace: 'relaxed',
  deviceVoice: '',
  animationSpeed: 'normal',
  voiceChatVolume: 0.9,
  notifyUpdates: true,
};

type Check = (value: unknown) => boolean;

const flag: Check = (value) => typeof value === 'boolean';
const oneOf =
  (...values: string[]): Check =>
  (value) =>
    values.includes(value as string);
const between =
  (min: number, max: number): Check =>
  (value) =>
    typeof value === 'number' && value >= min && value <= max;
const share = between(0, 1);

/** What a setting must look like to be taken from a save or an account. */
export const SETTING_CHECKS: Record<keyof Settings, Check> = {
  appearance: oneOf('classic', 'glass'),
  glassQuality: oneOf('auto', 'full', 'light'),
  glassTransparency: between(60, 90),
  graphics: oneOf('auto', 'economy', 'quality'),
  soundMood: oneOf('calm', 'classic', 'festive'),
  highContrast: flag,
  actionCaptions: flag,
  voiceMode: oneOf('open', 'hold'),
  keepAwake: flag,
  sound: flag,
  haptics: flag,
  motion: flag,
  hints: flag,
  mascot: flag,
  volume: share,
  ambience: flag,
  ambienceVolume: share,
  voice: flag,
  autoVoice: flag,
  voiceVolume: share,
  voiceListening: flag,
  botPace: oneOf('quick', 'normal', 'relaxed'),
  deviceVoice: (value) => typeof value === 'string',
  animationSpeed: oneOf('slow', 'normal', 'fast'),
  voiceChatVolume: share,
  announcementsPopup: flag,
  announcementsSystem: flag,
  notifyTurns: flag,
  notifyFriends: flag,
  notifyInvites: flag,
  notifyUpdates: flag,
};

/** Settings that go back to their default without alarming anybody about the whole save. */
export const MINOR_SETTINGS: ReadonlySet<string> = new Set<keyof Settings>([
  'voiceListening',
  'botPace',
  'deviceVoice',
  'animationSpeed',
  'announcementsPopup',
  'announcementsSystem',
  'notifyTurns',
  'notifyFriends',
  'notifyInvites',
  'notifyUpdates',
]);
