import { bounded } from '../../shared/values';

/**
 * How loud a voice is, and whether it may be heard at all; unsaid, that stays as it was. Where the device's keys alone
 * decide on loudness, as on iPhones, `volume` does nothing: silence is asked for by `muted`.
 */
export function setVoiceLevel(audio: HTMLMediaElement, volume: unknown, isHeard?: boolean): void {
  if (isHeard !== undefined) audio.dataset.heard = String(isHeard);
  audio.volume = bounded(volume, 0, 1, 0.9);
  audio.muted = audio.dataset.heard === 'false' || volume === 0;
}

/** Whether this device lets a page choose how loud a voice is. */
export function hasVoiceLevels(): boolean {
  const audio = new Audio();
  audio.volume = 0.5;
  return audio.volume === 0.5;
}
