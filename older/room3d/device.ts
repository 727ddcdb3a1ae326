import { native, nativeCall } from '../../app/core/native';
import { state } from '../../app/core/state';
import { qualityPolicy } from './quality';
import type { Room } from './record';
import { isSalonView } from './salon';

const ASK_EVERY = 30_000;

/** Draws as finely as the player wants and the device can. */
export function applyQuality(room: Room): void {
  const { renderer, sun, host, game, device, budget } = room;
  const { deviceMemory, hardwareConcurrency } = navigator as Navigator & { deviceMemory?: number };
  const decision = qualityPolicy({
    choice: state.settings.graphics,
    players: game?.players.length ?? 0,
    memory: deviceMemory || 8,
    cores: hardwareConcurrency || 8,
    ...device,
    slow: budget.slow,
  });
  room.quality = decision;
  const ratio = Math.min(devicePixelRatio || 1, decision.pixelRatio);
  if (renderer.getPixelRatio() !== ratio) {
    renderer.setPixelRatio(ratio);
    room.resize();
  }
  // The light too, else materials made before go on looking for its shadows.
  sun.castShadow = renderer.shadowMap.enabled = isSalonView(room) && decision.shadows;
  if (host) host.dataset.quality = decision.tier;
  state.studio.graphicsStatus = decision.reason;
  for (const status of document.querySelectorAll('[data-quality-status]'))
    status.textContent = decision.reason;
}

/** Inside the Android application: is the phone hot, does it save its battery? */
export async function readDevice(room: Room): Promise<void> {
  if (!native || document.hidden || performance.now() - room.deviceAsked < ASK_EVERY) return;
  room.deviceAsked = performance.now();
  try {
    room.device = await nativeCall('deviceStatus');
  } catch {
    return; // What was known before still holds.
  }
  applyQuality(room);
  room.requestDraw();
}
