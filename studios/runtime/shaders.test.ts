import type { WebGLRenderer } from 'three';
import { expect, test, vi } from 'vitest';
import { drawInPeace, linkInPeace } from './shaders';

/** A graphics card that is busy from the first question on until it is told otherwise, and a renderer that asks it as the real one does. */
function cardAtWork() {
  let isDone = true;
  const gl = {
    ACTIVE_UNIFORMS: 1,
    TIMEOUT_EXPIRED: 2,
    getExtension: () => null,
    fenceSync: () => ({}),
    clientWaitSync: () => (isDone ? 0 : 2),
    deleteSync() {},
    flush() {},
    getProgramParameter: vi.fn((_program: object, _name: number) => {
      isDone = false;
      return 0;
    }),
  };
  const shown: string[] = [];
  const renderer = {
    getContext: () => gl,
    renderBufferDirect(
      _camera: object,
      _scene: object | null,
      _geometry: object,
      material: { name: string },
    ) {
      gl.getProgramParameter(material, gl.ACTIVE_UNIFORMS);
      shown.push(material.name);
    },
  };
  return { renderer, shown, finish: () => void (isDone = true), asked: gl.getProgramParameter };
}

test('a picture with new programs leaves the page free until the graphics card has them', async () => {
  const { renderer, shown, finish, asked } = cardAtWork();
  linkInPeace(renderer as unknown as WebGLRenderer);
  const felt = { name: 'felt', needsUpdate: false };
  const draw = () => {
    shown.length = 0;
    renderer.renderBufferDirect({}, null, {}, { name: 'shadow' });
    renderer.renderBufferDirect({}, {}, {}, felt);
  };

  let isDrawn = false;
  const picture = drawInPeace(draw).then(() => void (isDrawn = true));
  await vi.waitFor(() => expect(shown).toEqual(['shadow']));
  expect(asked, 'whoever asks, waits').toHaveBeenCalledTimes(1);
  expect(felt.needsUpdate).toBe(true);
  await new Promise((done) => setTimeout(done, 40));
  expect(isDrawn).toBe(false);

  finish();
  await picture;
  expect(shown).toEqual(['shadow', 'felt']);
});
