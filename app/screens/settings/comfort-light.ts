/*
 * Each accepted move overwrites the surface and position kept here, and the next frame turns the
 * latest pair into two CSS variables.
 */
import { clamp } from '../../../shared/values';

/** The light on a glass surface follows the mouse over it, at most once a frame. */
const SURFACES = 'button, .btn, .panel, .settings-section, .modal';

let surface: HTMLElement | null = null;
let pointer = { x: 0, y: 0 };
/**
 * Zero means that no frame is pending; the ids handed out by `requestAnimationFrame` are never
 * zero.
 */
let frame = 0;

document.addEventListener('pointermove', follow, { passive: true });

function follow({ target, pointerType, clientX: x, clientY: y }: PointerEvent): void {
  const { appearance, glassQuality } = document.body.dataset;
  if (appearance !== 'glass' || glassQuality !== 'full' || pointerType === 'touch') return;
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  const found = (target as Element).closest<HTMLElement>(SURFACES);
  if (!found) return;
  surface = found;
  pointer = { x, y };
  if (!frame) frame = requestAnimationFrame(shine);
}

function shine(): void {
  // Cleared before the early return, or `follow` would never ask for another frame.
  frame = 0;
  if (!surface?.isConnected) return;
  const { left, top, width, height } = surface.getBoundingClientRect();
  // 50 pixels into a width of 200 gives 25%. The minimum of 1 avoids dividing by zero, and the
  // clamp covers a surface that has moved away from the pointer.
  const share = (distance: number, size: number) => `${clamp((distance / Math.max(1, size)) * 100, 0, 100)}%`;
  surface.style.setProperty('--glass-x', share(pointer.x - left, width));
  surface.style.setProperty('--glass-y', share(pointer.y - top, height));
}
