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
  voiceMode: 'open' | 'hold';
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
  autoVoice: boolean;
  voiceVolume: number;
  voiceListening: boolean;
  botPace: BotPace;
  deviceVoice: string;
  animationSpeed: 'slow' | 'normal' | 'fast';
  voiceChatVolume: number;
  announcementsPopup?: boolean;
  announcementsSystem?: boolean;
  notifyTurns?: boolean;
  notifyFriends?: boolean;
  notifyInvites?: boolean;
  notifyUpdates?: boolean;
}
