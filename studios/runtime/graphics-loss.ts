import type { WebGLRenderer } from 'three';

/** For so long the browser may give the graphics back by itself. */
const PAUSE = 1000;

const LOST = 'Le contexte 3D a été interrompu. Rechargez l’aperçu.';

type Renderer = Pick<WebGLRenderer, 'domElement' | 'getContext'>;

/**
 * Tells when the browser takes the graphics away. All that lay on the card went with them: once they are back, the page
 * starts anew. Returns how to stop listening.
 */
export function watchGraphics(renderer: Renderer, tell: (sentence: string) => void): () => void {
  const canvas = renderer.domElement;
  const gl = renderer.getContext();
  // Once they are gone it can't be had any more.
  const card = gl.getExtension('WEBGL_lose_context');
  const askBack = () => {
    if (gl.isContextLost()) card?.restoreContext();
  };
  const stopping = new AbortController();
  const { signal } = stopping;
  canvas.addEventListener(
    'webglcontextlost',
    (event) => {
      // Without this the browser would never give them back.
      event.preventDefault();
      tell(LOST);
      setTimeout(askBack, PAUSE);
    },
    { signal },
  );
  canvas.addEventListener('webglcontextrestored', () => location.reload(), { signal });
  return () => stopping.abort();
}

/** Nothing that is drawn without graphics is ever seen. */
export function assertGraphics(renderer: Renderer): void {
  if (renderer.getContext().isContextLost()) throw new Error(LOST);
}
