/** Steps of colour that nobody sees; without them, skies and walls are runs of one value and the file is small. */
const UNSEEN = 2;

/**
 * Writes a painted picture as Radiance RGBE. What is nearly white shines: `shine` says how many times brighter than
 * paper a lamp, a window or the sun is.
 */
export function writeRadiance(
  pixels: Uint8ClampedArray,
  width: number,
  height: number,
  { level = 1, shine = 1 } = {},
): Buffer {
  const light = Float32Array.from({ length: 256 }, (_, value) => {
    const share = value / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  const parts = [Buffer.from(`#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y ${height} +X ${width}\n`)];
  const line = [0, 1, 2, 3].map(() => new Uint8Array(width));
  for (let y = 0; y < height; y++) {
    const held = [0, 0, 0];
    for (let x = 0; x < width; x++) {
      const at = (y * width + x) * 4;
      for (const channel of [0, 1, 2]) {
        const value = pixels[at + channel]!;
        if (Math.abs(value - held[channel]!) > UNSEEN) held[channel] = value;
      }
      const colour = held.map((value) => light[value]!);
      const brightest = Math.max(...colour);
      const gain = level * (1 + (shine - 1) * brightest ** 6);
      // Largest mantissa from 128 to 255, the exponent shifted by 128.
      const exponent = Math.max(-127, Math.floor(Math.log2(Math.max(brightest * gain, 1e-9))) + 1);
      for (const channel of [0, 1, 2])
        line[channel]![x] = Math.min(255, Math.round(colour[channel]! * gain * 2 ** (8 - exponent)));
      line[3]![x] = exponent + 128;
    }
    parts.push(Buffer.from([2, 2, width >> 8, width & 255]), ...line.map(packed));
  }
  return Buffer.concat(parts);
}

/** Runs of one value as a length above 128 and the value; everything else as its length and the values. */
function packed(values: Uint8Array): Buffer<ArrayBuffer> {
  const out: number[] = [];
  const runAt = (start: number) => {
    let end = start + 1;
    while (end < values.length && end - start < 127 && values[end] === values[start]) end++;
    return end - start;
  };
  for (let at = 0; at < values.length; ) {
    const run = runAt(at);
    if (run > 2) {
      out.push(128 + run, values[at]!);
      at += run;
      continue;
    }
    const start = at;
    while (at < values.length && at - start < 128 && runAt(at) < 3) at++;
    out.push(at - start, ...values.subarray(start, at));
  }
  return Buffer.from(out);
}
