/*
 * Reads each finished model document and checks that the piece stands on the floor, has its drawn
 * height and wears its paint.
 */
import { readFileSync } from 'node:fs';
import { Box3, type Material, type Mesh, ObjectLoader } from 'three';
import { expect, test } from 'vitest';

test.each([
  ['table-lounge', 1.04, /felt_emerald_play_surface/],
  ['chair-club', 1.36, /velvet/i],
  ['chair-royal', 1.44, /velvet/i],
  ['lamp', 1.81, /brass/i],
  ['plant', 1.72, /leaf/i],
  ['hourglass', 0.65, /walnut/i],
])('the simple %s comes out of its document as it was drawn', (name, height, paint) => {
  const piece = new ObjectLoader().parse(
    JSON.parse(readFileSync(`public/assets/models/${name}.json`, 'utf8')),
  );
  // The precise box measures turned vertices, not turned boxes, which would come out too large for
  // leaning parts.
  const { min, max } = new Box3().setFromObject(piece, true);
  expect(min.y).toBeCloseTo(0, 2);
  expect(max.y).toBeCloseTo(height, 1);
  const paints = piece.children.map((part) => ((part as Mesh).material as Material).name);
  expect(paints.join()).toMatch(paint);
});
