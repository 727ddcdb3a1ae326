/*
 * Sets sun, fill and exposure from the salon's lighting percentage; a missing one counts as 65,
 * which gives the sun 0.9 + 1.1 × 0.65 = 1.615.
 */
import { clamp } from '../../shared/values';
import type { Room } from './record';
import { shownSalon } from './salon';

export function updateLighting(room: Room): void {
  const light = clamp((shownSalon(room).lighting ?? 65) / 100, 0.25, 0.9);
  room.sun.intensity = 0.9 + 1.1 * light;
  room.fill.intensity = 0.45 + 0.6 * light;
  room.renderer.toneMappingExposure = 0.7 + 0.3 * light;
  room.requestDraw();
}
