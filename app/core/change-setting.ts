import type { Settings } from '../../shared/protocol/settings';
import { hub } from './hub';
import { change } from './persist';
import { settingNamed } from './settings';
import { state } from './state';
import { theme } from './theme';

/** A slider that is still being dragged: the page follows it, and it is kept when it is let go. */
export function trySetting<K extends keyof Settings>(name: K, value: Settings[K]): void {
  (state.settings as Settings)[name] = value;
  theme();
}

/**
 * The one way to change a setting: from then on it counts, is kept, and is seen wherever it shows. What an account
 * brings to a device comes all at once, from `account/sync`.
 */
export function changeSetting<K extends keyof Settings>(name: K, value: Settings[K]): void {
  change(({ settings }) => (settings[name] = value));
  theme();
  const isSwitchOnShow = typeof value === 'boolean' && state.page.route === 'settings';
  if (isSwitchOnShow || settingNamed(name)?.isEverywhere) hub.render();
}
