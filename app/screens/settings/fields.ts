import { DEFAULT_SETTINGS } from '../../core/settings';
import { state } from '../../core/state';
import { html, type Markup, range } from '../../kit';

export const SOUND_MOODS = [
  ['calm', 'Calme'],
  ['classic', 'Classique'],
  ['festive', 'Festive'],
] as const;

type Volume = 'volume' | 'voiceChatVolume' | 'ambienceVolume';

/** Music at full strength would cover the game. */
const LOUDEST: Record<Volume, number> = { volume: 100, voiceChatVolume: 100, ambienceVolume: 60 };

export function volumeSlider(label: string, setting: Volume, disabled = false): Markup {
  const value = Math.round((state.settings[setting] ?? DEFAULT_SETTINGS[setting]) * 100);
  return range(label, value, { max: LOUDEST[setting], attrs: html`data-audio="${setting}"`, disabled });
}

/** Settings of earlier versions lack these two, and they were always on then. */
export const isOn = (setting: 'actionCaptions' | 'keepAwake') => state.settings[setting] !== false;
