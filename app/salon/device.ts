/** What draws in place of a graphics card, by the names that browsers give it. */
const SOFTWARE = /swiftshader|llvmpipe|softpipe|software|basic render/i;

type Drawing = 'card' | 'processor' | 'none';
let drawing: Drawing | undefined;

function askDrawing(): Drawing {
  const context = document.createElement('canvas').getContext('webgl');
  if (!context) return 'none';
  const names = context.getExtension('WEBGL_debug_renderer_info');
  const card = context.getParameter(names ? names.UNMASKED_RENDERER_WEBGL : context.RENDERER);
  context.getExtension('WEBGL_lose_context')?.loseContext();
  return SOFTWARE.test(String(card)) ? 'processor' : 'card';
}

/** What draws 3D views on this device, if anything does. The first answer takes a moment. */
export const drawnBy = (): Drawing => {
  drawing ??= askDrawing();
  return drawing;
};

/**
 * The one place that decides whether games on this device are played on the 3D table or on the flat one: where the
 * processor had to draw, the table would take it from the cards.
 */
export const playsIn3d = (): boolean => drawnBy() === 'card';
