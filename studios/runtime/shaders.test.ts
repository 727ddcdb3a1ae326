/*
 * Runs the peaceful drawing against a fake card whose programs stay unfinished until `finish` is
 * called. The fake renderer asks for a program before each draw, and the card fails the test if
 * that question reaches it too early.
 */
import type { WebGLRenderer } from 'three';
import { expect, test, vi } from 'vitest';
import { asPicture, drawInPeace, linkInPeace } from './shaders';

/** A graphics card at work, and a renderer that asks for each program before it draws with it, as the real one does. */
function busyCard() {
  let isDone = false;
  const drawn = vi.fn();
  const gl = {
    ACTIVE_UNIFORMS: 1,
    TIMEOUT_EXPIRED: 2,
    // Without the extension for parallel compiling, `isLinked` is true at once, so waiting hangs
    // on the fence alone.
    getExtension: () => null,
    fenceSync: () => ({}),
    clientWaitSync: () => (isDone ? 0 : 2),
    deleteSync() {},
    flush() {},
    clear() {},
    drawArrays() {},
    drawElements: drawn,
    drawArraysInstanced() {},
    drawElementsInstanced() {},
    getProgramParameter: vi.fn((_program: object, _name: number) => {
      expect(isDone, 'whoever asks too early, waits').toBe(true);
    }),
  };
  const renderer = {
    getContext: () => gl,
    shadowMap: { render() {} },
    renderBufferDirect(_camera: object, _scene: object, _geometry: object, material: object) {
      gl.getProgramParameter(material, gl.ACTIVE_UNIFORMS);
      gl.drawElements();
    },
  };
  return { renderer, drawn, finish: () => void (isDone = true) };
}

test('a picture with new programs leaves the page free, and the last one in its place, until they are ready', async () => {
  const { renderer, drawn, finish } = busyCard();
  linkInPeace(renderer as unknown as WebGLRenderer);
  const felt = {};
  const draw = () => asPicture(() => renderer.renderBufferDirect({}, {}, {}, felt));
  const picture = drawInPeace(draw);
  await new Promise((done) => setTimeout(done, 40));
  // `preparing` is 1 by now and no rehearsal is running, so `asPicture` skips this draw.
  draw();
  expect(drawn).not.toHaveBeenCalled();

  finish();
  await picture;
  // Rehearsals call `drawElements` too, but the wrapped stroke swallows those calls; only the
  // final draw gets through.
  expect(drawn).toHaveBeenCalledTimes(1);
});
