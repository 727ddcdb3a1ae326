export const radians = (degrees: number) => (degrees * Math.PI) / 180;
export const degrees = (angle: number) => Math.round((angle * 180) / Math.PI);

/** However often something has turned, as a slider from -180 to 180 shows it. */
export function foldedDegrees(angle: number): number {
  const rest = degrees(angle) % 360;
  if (rest > 180) return rest - 360;
  return rest < -180 ? rest + 360 : rest;
}
