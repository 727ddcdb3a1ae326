/*
 * Checks what `connectSound` hands to a sound system that arrives late: the configuration and the
 * last route, but neither the earlier effect nor a pause already lifted.
 */
import { expect, it } from 'vitest';
import {
  configureAudio,
  connectSound,
  gameSound,
  pauseAudio,
  resumeAudio,
  type SoundSystem,
  syncAmbience,
} from './sound';

it('tells a sound system that comes late what it must know, and nothing that is over', () => {
  const log: unknown[][] = [];
  // Any method looked up on it logs its name and arguments.
  const system = new Proxy({} as SoundSystem, {
    get:
      (_, name) =>
      (...values: unknown[]) =>
        log.push([name, ...values]),
  });
  const settings = { volume: 0.5 } as Parameters<typeof configureAudio>[0];
  configureAudio(settings);
  syncAmbience('home');
  syncAmbience('game');
  gameSound('tap');
  pauseAudio();
  resumeAudio();
  connectSound(system);
  gameSound('play', { pan: 1 });
  expect(log).toEqual([
    ['configureAudio', settings],
    ['syncAmbience', 'game'],
    ['gameSound', 'play', { pan: 1 }],
  ]);
});
