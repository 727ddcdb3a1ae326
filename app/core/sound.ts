import type { Settings } from '../../shared/protocol/settings';
import type { nativeCall } from './native';

export type SoundKind =
  | 'tap'
  | 'play'
  | 'draw'
  | 'shuffle'
  | 'attack'
  | 'penalty'
  | 'stopped'
  | 'jack-command'
  | 'defense'
  | 'turn'
  | 'success'
  | 'round'
  | 'tinka'
  | 'zobra'
  | 'defeat'
  | 'card-slide'
  | 'attack-seven'
  | 'attack-joker'
  | 'ace'
  | 'transfer'
  | 'redirect'
  | 'bank-empty'
  | 'bank-refill'
  | 'message'
  | 'counterattack'
  | 'double-zobra';

export interface SoundOptions {
  /** From -1, left, to 1, right. */
  pan?: number;
  /** An event of the game sounds once, however often it is drawn. */
  eventKey?: string;
}

export interface SoundSystem {
  gameSound(kind?: SoundKind, options?: SoundOptions): void;
  /** Without a route, the ambience of the last one. */
  syncAmbience(route?: string): void;
  configureAudio(settings: Settings, speak?: typeof nativeCall): void;
  pauseAudio(): void;
  resumeAudio(): void;
  /** Cancels speech in progress. */
  stopGuide(): void;
}

/**
 * The sound system is loaded after the first render. Until it is there, effects are not heard, and what it
 * must know then is kept for it.
 */
let system: SoundSystem | undefined;
let configuration: Parameters<SoundSystem['configureAudio']> | undefined;
let route: string | undefined;
let paused = false;

export function connectSound(loaded: SoundSystem): void {
  system = loaded;
  if (configuration) system.configureAudio(...configuration);
  if (paused) system.pauseAudio();
  else system.syncAmbience(route);
}

export const gameSound: SoundSystem['gameSound'] = (kind, options) => system?.gameSound(kind, options);

export const syncAmbience: SoundSystem['syncAmbience'] = (shown) => {
  route = shown ?? route;
  system?.syncAmbience(shown);
};

export const configureAudio: SoundSystem['configureAudio'] = (...settings) => {
  configuration = settings;
  system?.configureAudio(...settings);
};

export const pauseAudio = () => {
  paused = true;
  system?.pauseAudio();
};

export const resumeAudio = () => {
  paused = false;
  system?.resumeAudio();
};

export const stopGuide = () => system?.stopGuide();
