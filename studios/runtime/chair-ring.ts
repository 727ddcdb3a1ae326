/** Half the ellipse on which the page's own chairs stand around a table of this size. */
export const chairRing = ({ x, z }: { x: number; z: number }) => ({
  x: Math.max(2.1, x / 2) + 0.72,
  z: Math.max(1.5, z / 2) + 0.72,
});
