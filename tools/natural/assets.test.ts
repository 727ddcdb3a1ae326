/*
 * Checks the committed files against the list in provenance.json, without building anything. Each
 * kind of asset has its own test: maps must exist, panoramas must parse, and models must agree
 * with their buffers and pictures.
 */
import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { UnsignedByteType } from 'three';
import { RGBELoader } from 'three/examples/jsm/loaders/RGBELoader.js';
import { expect, test } from 'vitest';
import type { Asset } from '../../studios/runtime/natural/assets';

const FOLDER = 'public/studios/natural-assets';
const { assets }: { assets: Asset[] } = JSON.parse(readFileSync(`${FOLDER}/provenance.json`, 'utf8'));

test('every file that the furnished room asks for is there and whole', () => {
  // Four models, three materials and two panoramas, as the build lists them.
  expect(assets).toHaveLength(9);
  const nodes: string[] = [];
  for (const asset of assets) {
    if (asset.type === 'material') {
      for (const file of Object.values(asset.maps)) expect(existsSync(join(FOLDER, file)), file).toBe(true);
      continue;
    }
    const path = join(FOLDER, asset.file);
    if (asset.type === 'panorama') {
      // The copy gives the parser a buffer that holds this file alone and starts at its first
      // byte.
      const bytes = new Uint8Array(readFileSync(path)).buffer;
      const { width, height } = new RGBELoader().setDataType(UnsignedByteType).parse(bytes);
      // A full turn across and half a turn upward need twice the width.
      expect(width, path).toBe(2 * height);
      continue;
    }
    const model = JSON.parse(readFileSync(path, 'utf8'));
    const beside = (uri: string) => join(dirname(path), uri);
    for (const { uri, byteLength } of model.buffers) expect(statSync(beside(uri)).size).toBe(byteLength);
    for (const { uri } of model.images) expect(existsSync(beside(uri)), uri).toBe(true);
    nodes.push(...model.nodes.map(({ name }: { name?: string }) => name));
  }
  // The plant is taken out of it by this name.
  expect(nodes).toContain('potted_plant_01_pot');
});
