import type { Texture } from 'three';
import { blank } from './sheet';

const waiting: (() => void)[] = [];
let work: Promise<void> | undefined;

async function paintAll(): Promise<void> {
  while (waiting.length) {
    await new Promise((done) => setTimeout(done));
    waiting.shift()!();
  }
  work = undefined;
}

/**
 * A texture whose picture is painted in a task of its own. All the wood and cloth of a table at once would keep a phone,
 * and the application's page with it, busy for a second.
 */
export function paintedLater(paint: () => HTMLCanvasElement, repeat?: [x: number, y: number]): Texture {
  const texture = blank(repeat);
  waiting.push(() => {
    texture.image = paint();
    texture.needsUpdate = true;
  });
  work ??= paintAll();
  return texture;
}

/** Settles once every texture has its picture. */
export const allPainted = async (): Promise<void> => work;

/** For a painting from which several textures are made: whichever comes first paints it. */
export function once<Result extends object>(make: () => Result): () => Result {
  let made: Result | undefined;
  return () => {
    made ??= make();
    return made;
  };
}
