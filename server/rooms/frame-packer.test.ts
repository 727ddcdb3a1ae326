/*
 * Packs five frames through one packer and checks that the joined pieces unzip to the original
 * text.
 */
import { randomBytes } from 'node:crypto';
import { gunzipSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { openPacker } from './frame-packer';

it('packs frames of every size into one text, and the same frame again into next to nothing', () => {
  const packer = openPacker()!;
  const record = randomBytes(6000).toString('hex');
  // The repeated record starts 12,000 characters back, inside the 16 kB window; the
  // 600,000-character frame outgrows the 64 kB output buffer and takes several writes.
  const frames = ['a', record, record, randomBytes(300_000).toString('hex'), 'é'];
  const packed = frames.map(packer.pack);
  expect(packed[2]!.length).toBeLessThan(packed[1]!.length / 20);
  expect(gunzipSync(Buffer.concat([...packed, packer.finish()])).toString()).toBe(frames.join(''));
  packer.close();
});
