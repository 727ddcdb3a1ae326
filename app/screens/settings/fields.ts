import type { Settings } from '../../../shared/protocol/settings';
import { registerFields } from '../../core/actions';
import { changeSetting, trySetting } from '../../core/change-setting';
import { feedback } from '../../core/feedback';
import { DEFAULT_SETTINGS } from '../../core/settings';
import { state } from '../../core/state';
import { hasVoiceLevels } from '../../core/voice-level';
import { html, type Markup, range } from '../../kit';
import { queueBot } from '../../play/robots';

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

/** Nothing where the device's keys alone decide, unless silence was chosen elsewhere and must be taken back here. */
export const voiceVolume = (note?: string): Markup | false =>
  (hasVoiceLevels() || state.settings.voiceChatVolume === 0) &&
  html`${volumeSlider('Volume des conversations', 'voiceChatVolume')}${note && html`<small>${note}</small>`}`;

/** Settings of earlier versions lack these two, and they were always on then. */
export const isOn = (setting: 'actionCaptions' | 'keepAwake') => state.settings[setting] !== false;

const share = (value: string) => Number(value) / 100;

/** Every field that stands for one setting, on the settings screen, over the table and before a game. */
registerFields({
  setting(name, field) {
    changeSetting(name as 'sound', (field as HTMLInputElement).checked);
    feedback('tap');
  },
  comfort(name, field) {
    const isSwitch = field instanceof HTMLInputElement && field.type === 'checkbox';
    changeSetting(name as keyof Settings, isSwitch ? field.checked : field.value);
  },
  animationSpeed: (_, { value }) => changeSetting('animationSpeed', value as Settings['animationSpeed']),
  pace(_, { value }) {
    changeSetting('botPace', value as Settings['botPace']);
    queueBot();
  },
  audio: {
    input(setting, { value, labels }) {
      trySetting(setting as Volume, share(value));
      const output = labels?.[0]?.querySelector('.range-value');
      if (output) output.textContent = `${value} %`;
    },
    change: (setting, { value }) => changeSetting(setting as Volume, share(value)),
  },
});
