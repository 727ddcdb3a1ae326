/**
 * Clouds from 0 to 1 that repeat without a seam: one value a point, row by row. `across` and `down` say how many
 * patches the coarsest layer has; each further layer is twice as fine and half as strong.
 */
export function clouds(width: number, height: number, across: number, down: number, layers: number) {
  const sum = new Float32Array(width * height);
  const whole = 2 - 2 ** (1 - layers);
  for (let layer = 0; layer < layers; layer++) {
    const columns = Math.min(width, across << layer);
    const rows = Math.min(height, down << layer);
    const patches = Float32Array.from({ length: columns * rows }, () => Math.random() / 2 ** layer / whole);
    const [left, slopeX] = steps(width, columns);
    const [above, slopeY] = steps(height, rows);
    const line = new Float32Array(columns + 1);
    for (let y = 0; y < height; y++) {
      const row = above[y]! * columns;
      const next = ((above[y]! + 1) % rows) * columns;
      for (let x = 0; x < columns; x++)
        line[x] = patches[row + x]! + (patches[next + x]! - patches[row + x]!) * slopeY[y]!;
      line[columns] = line[0]!;
      for (let x = 0, at = y * width; x < width; x++, at++) {
        const start = line[left[x]!]!;
        sum[at]! += start + (line[left[x]! + 1]! - start) * slopeX[x]!;
      }
    }
  }
  return sum;
}

/** For each point of a line: the patch it lies in, and how far it has come on its smooth way to the next. */
function steps(points: number, patches: number) {
  const patch = new Uint16Array(points);
  const slope = new Float32Array(points);
  for (let at = 0; at < points; at++) {
    const place = (at * patches) / points;
    patch[at] = place;
    const share = place - patch[at]!;
    slope[at] = share * share * (3 - 2 * share);
  }
  return [patch, slope] as const;
}
