import type { BotPace } from './room';

/** The player's preferences, saved on the device. */
export interface Settings {
  appearance: 'classic' | 'glass';
  glassQuality: 'auto' | 'full' | 'light';
  glassTransparency: number;
  graphics: 'auto' | 'economy' | 'quality';
  soundMood: 'calm' | 'classic' | 'festive';
  highContrast: boolean;
  actionCaptions: boolean;
  keepAwake: boolean;
  sound: boolean;
  haptics: boolean;
  motion: boolean;
  hints: boolean;
  mascot: boolean;
  volume: number;
  ambience: boolean;
  ambienceVolume: number;
  voice: boolean;
  voiceListening: boolean;
  botPace: BotPace;
  animationSpeed: 'slow' | 'normal' | 'fast';
  voiceChatVolume: number;
  announcementsPopup?: boolean;
  announcementsSystem?: boolean;
  notifyUpdates?: boolean;

  // These are kept like the others, but nothing acts on them: build on none of them.
  voiceMode: 'open' | 'hold';
  autoVoice: boolean;
  voiceVolume: number;
  deviceVoice: string;
  notifyTurns?: boolean;
  notifyFriends?: boolean;
  notifyInvites?: boolean;
}
