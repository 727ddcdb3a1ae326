import type { Material, WebGLRenderer } from 'three';
import { frameFence } from './frame-fence';

/** Thrown to the renderer in place of an answer for which it would have to wait. */
const NOT_LINKED = Symbol('not linked');

const PAUSE = 16;
/** A program that is still not ready by then is waited for in the old way. */
const PATIENCE = 20_000;

/** What leaves a trace. */
const STROKES = [
  'clear',
  'drawArrays',
  'drawElements',
  'drawArraysInstanced',
  'drawElementsInstanced',
] as const;

let prepare = async (_draw: () => void): Promise<void> => {};
/** How many pictures are being prepared, and whether one of them is just being rehearsed. */
let preparing = 0;
let isRehearsal = false;

/** Draws what the player sees, unless a better picture is on its way: until then the last one stays. */
export function asPicture(draw: () => void): void {
  if (!preparing || isRehearsal) draw();
}

/**
 * A graphics card translates its programs beside the page, but the renderer asks for each result at once. That holds
 * up the application's page too, which shares its thread with this one: for seconds on a phone. So that `drawInPeace`
 * can wait for them without that, a picture is first rehearsed: everything happens, but nothing is drawn, and things whose
 * program is new are passed over.
 */
export function linkInPeace(
  renderer: Pick<WebGLRenderer, 'getContext' | 'renderBufferDirect' | 'shadowMap'>,
): void {
  const gl = renderer.getContext() as WebGL2RenderingContext;
  if (!gl.fenceSync) return;
  const fence = frameFence(gl);
  const parallel = gl.getExtension('KHR_parallel_shader_compile');
  const ask = gl.getProgramParameter.bind(gl);
  const isLinked = (program: WebGLProgram) => !parallel || ask(program, parallel.COMPLETION_STATUS_KHR);

  const linked = new WeakSet<WebGLProgram>();
  const awaited = new Set<WebGLProgram>();
  let passesOver = false;
  gl.getProgramParameter = (program, name) => {
    if (passesOver && name === gl.ACTIVE_UNIFORMS && !linked.has(program)) {
      awaited.add(program);
      throw NOT_LINKED;
    }
    return ask(program, name);
  };
  for (const stroke of STROKES) {
    const make = gl[stroke].bind(gl) as (...how: unknown[]) => void;
    gl[stroke] = (...how: unknown[]) => {
      if (!isRehearsal) make(...how);
    };
  }

  // Lamps remember for which pictures they have thrown their shadows. The programs for that are short.
  const { shadowMap } = renderer as { shadowMap: { render(...scene: unknown[]): void } };
  const throwShadows = shadowMap.render.bind(shadowMap);
  shadowMap.render = (...scene) => {
    if (!isRehearsal) throwShadows(...scene);
  };

  const draw = renderer.renderBufferDirect;
  renderer.renderBufferDirect = (camera, scene, geometry, material: Material, ...rest) => {
    passesOver = isRehearsal;
    try {
      draw(camera, scene, geometry, material, ...rest);
    } catch (failure) {
      if (failure !== NOT_LINKED) throw failure;
      // The renderer believes that it has prepared this one.
      material.needsUpdate = true;
    } finally {
      passesOver = false;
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
  prepare = async (picture) => {
    const end = performance.now() + PATIENCE;
    const isInTime = () => performance.now() < end;
    if (isCold) await finish(isInTime);
    isCold = false;
    for (;;) {
      isRehearsal = true;
      try {
        picture();
      } finally {
        isRehearsal = false;
      }
      if (!awaited.size) return;
      await finish(isInTime);
    }
  };
}

/**
 * Draws once everything can be in the picture, and leaves the page free until then. Somebody who pulls a slider has new
 * wishes by then: only the last one is drawn.
 */
export async function drawInPeace(draw: () => void, isWanted = () => true): Promise<void> {
  preparing++;
  try {
    await new Promise((done) => setTimeout(done, PAUSE));
    if (isWanted()) await prepare(draw);
  } finally {
    preparing--;
  }
  if (isWanted()) draw();
}
