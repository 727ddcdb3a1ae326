/*
 * Checks that the glow stays set aside until neither dragging nor composition asks for plain
 * drawing.
 */
import { expect, test, vi } from 'vitest';
import { page } from '../page';
import { drawPlainly } from './rendering';

// Hoisted above the imports, so the modules load with a window already there.
vi.hoisted(() => {
  Object.assign(globalThis, { window: globalThis, innerWidth: 800, innerHeight: 600 });
});

test('a composed table that arrives while somebody turns the model stays without glow', () => {
  const glow = { setPixelRatio() {}, setSize() {} } as never;
  page.composer = glow;
  drawPlainly('dragging', true);
  drawPlainly('composition', true);
  drawPlainly('dragging', false);
  expect(page.composer).toBeNull();
  drawPlainly('composition', false);
  expect(page.composer).toBe(glow);
});
