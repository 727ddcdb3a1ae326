import { native, nativeCall } from './native';
import { configureAudio, gameSound, type SoundKind } from './sound';
import { state } from './state';

/** Hands the settings to the sound system, so that a change is heard at once. */
export const configureSound = () => configureAudio(state.settings, native ? nativeCall : undefined);

/** What an action feels and sounds like. */
export function feedback(kind: SoundKind | 'silent' = 'tap'): void {
  if (state.settings.haptics && native) nativeCall('vibrate').catch(() => {});
  configureSound();
  if (kind !== 'silent') gameSound(kind);
}
