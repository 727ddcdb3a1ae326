/** Turn this on once a whole game has been seen on the 3D table; until then everybody plays on the flat one. */
const IS_TABLE_IN_3D_READY = false;

let hasGraphicsCard: boolean | undefined;

/** Where the processor would have to draw, the table would take it from the cards. */
function askGraphicsCard(): boolean {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('webgl', { failIfMajorPerformanceCaveat: true });
  context?.getExtension('WEBGL_lose_context')?.loseContext();
  return context !== null;
}

/** The one place that decides whether games on this device are played on the 3D table or on the flat one. */
export const playsIn3d = (): boolean => IS_TABLE_IN_3D_READY && (hasGraphicsCard ??= askGraphicsCard());
