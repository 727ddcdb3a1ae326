import type { Material, WebGLRenderer } from 'three';
import { frameFence } from './frame-fence';

/** Thrown to the renderer in place of an answer for which it would have to wait. */
const NOT_LINKED = Symbol('not linked');

const PAUSE = 16;
/** A program that is still not ready by then is waited for in the old way. */
const PATIENCE = 20_000;

let drawWhenLinked = async (draw: () => void): Promise<void> => draw();

let isPicture = false;

/** Marks what the player sees. Whatever else is drawn, like the reflections in a new object, has to be whole at once. */
export function asPicture(draw: () => void): void {
  const before = isPicture;
  isPicture = true;
  try {
    draw();
  } finally {
    isPicture = before;
  }
}

/**
 * A graphics card translates its programs beside the page, but the renderer asks for each result at once. That holds
 * up the application's page too, which shares its thread with this one: for seconds on a phone. While `drawInPeace` is
 * at work, things whose program is new are left out of the picture until all of these are ready.
 */
export function linkInPeace(renderer: Pick<WebGLRenderer, 'getContext' | 'renderBufferDirect'>): void {
  const gl = renderer.getContext() as WebGL2RenderingContext;
  if (!gl.fenceSync) return;
  const fence = frameFence(gl);
  const parallel = gl.getExtension('KHR_parallel_shader_compile');
  const ask = gl.getProgramParameter.bind(gl);
  const isLinked = (program: WebGLProgram) => !parallel || ask(program, parallel.COMPLETION_STATUS_KHR);

  const linked = new WeakSet<WebGLProgram>();
  const awaited = new Set<WebGLProgram>();
  /** How many pictures are being drawn in peace; others that are drawn meanwhile don't wait either. */
  let hurried = 0;
  let leavesOut = false;
  gl.getProgramParameter = (program, name) => {
    if (leavesOut && name === gl.ACTIVE_UNIFORMS && !linked.has(program)) {
      awaited.add(program);
      throw NOT_LINKED;
    }
    return ask(program, name);
  };

  const draw = renderer.renderBufferDirect;
  renderer.renderBufferDirect = (camera, scene, geometry, material: Material, ...rest) => {
    // Shadows, which belong to no scene, are not drawn again for the next picture; their programs are short.
    leavesOut = hurried > 0 && isPicture && scene !== null;
    try {
      draw(camera, scene, geometry, material, ...rest);
    } catch (failure) {
      if (failure !== NOT_LINKED) throw failure;
      // The renderer believes that it has prepared this one.
      material.needsUpdate = true;
    } finally {
      leavesOut = false;
    }
  };

  /** Settles once the card has done all that it was asked for. */
  async function finish(isInTime: () => boolean): Promise<void> {
    const programs = [...awaited];
    awaited.clear();
    fence.set();
    do await new Promise((done) => setTimeout(done, PAUSE));
    while (isInTime() && !(fence.isReady() && programs.every(isLinked)));
    for (const program of programs) {
      // Later, between two things that are drawn, this question would wait for the first one.
      ask(program, gl.ACTIVE_UNIFORMS);
      linked.add(program);
    }
  }

  /** A page that has just begun has left the card much to do, and whoever asks it for anything waits for that too. */
  let isCold = true;
  drawWhenLinked = async (picture) => {
    const end = performance.now() + PATIENCE;
    const isInTime = () => performance.now() < end;
    hurried++;
    try {
      if (isCold) await finish(isInTime);
      isCold = false;
      for (;;) {
        asPicture(picture);
        if (!awaited.size) return;
        await finish(isInTime);
      }
    } finally {
      hurried--;
    }
  };
}

/** Draws until everything is in the picture, and leaves the page free in between. */
export const drawInPeace = (draw: () => void): Promise<void> => drawWhenLinked(draw);
