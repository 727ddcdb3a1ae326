/*
 * Sets up the loaded plant in its own pot or in a ceramic or woven one built to that pot's
 * measure. foliage adds a copy of the model to the group, and repot measures the pot, hides it and
 * opens a group in the same place for the new one. Each of the three models returns false when the
 * plant is not loaded, which makes kvBuildDecoration return null.
 */
import type { Group, Mesh } from 'three';
import { isMesh } from '../../camera-navigation';
import type { Point } from '../primitives';
import type { Blocks } from './blocks';

const POT = 'potted_plant_01_pot';

/** The loaded plant; its leaves and pot are shared by all copies. */
function foliage({ root, resources }: Blocks): { pot: Mesh | undefined } | undefined {
  const model = resources.models.plant;
  if (!model) return undefined;
  // Cloning copies the objects but not their geometry or materials, so a change to either would
  // show in all plants. The shadow settings and the flag below touch this copy alone.
  const copy = model.clone();
  copy.name = 'Plante CC0 · potted_plant_01';
  copy.traverse((part) => {
    if (!isMesh(part)) return;
    part.castShadow = part.receiveShadow = true;
    part.userData.sharedAsset = true;
  });
  root.add(copy);
  return { pot: copy.getObjectByName(POT) as Mesh | undefined };
}

/** Takes the plant out of its own pot; another one of this size goes in the same place. */
function repot(blocks: Blocks): { planter: Group; r: number; h: number } | undefined {
  const { T, root, group } = blocks;
  const plant = foliage(blocks);
  if (!plant) return undefined;
  // Without a part of that name there is nothing to measure or hide, so the new pot stands at the
  // origin with a fixed size.
  if (!plant.pot) return { planter: group(), r: 0.36, h: 0.815 };
  // The root has no parent yet and stands at the origin, so the box's world coordinates can be
  // used as places inside it.
  root.updateWorldMatrix(true, true);
  const bounds = new T.Box3().setFromObject(plant.pot);
  const size = bounds.getSize(new T.Vector3());
  const middle = bounds.getCenter(new T.Vector3());
  // Hidden, not removed, so the old pot still counts when kvBuildDecoration looks for the lowest
  // point.
  plant.pot.visible = false;
  return {
    planter: group(middle.x, bounds.min.y, middle.z),
    r: Math.max(size.x, size.z) / 2,
    h: size.y,
  };
}

const terracotta = (blocks: Blocks) => Boolean(foliage(blocks));

function ceramic(blocks: Blocks): boolean {
  const place = repot(blocks);
  if (!place) return false;
  const { planter, h } = place;
  const { physical, lathe, ring, cylinder } = blocks;
  // A little wider than the pot it replaces: a radius of 0.36 becomes about 0.403.
  const R = 1.12 * place.r;
  const glaze = physical('#c9c3ae', { roughness: 0.32, clearcoat: 0.5, clearcoatRoughness: 0.27 });
  // Shares of the radius R and the height h. The line goes up the outside, over the lip and down
  // the inside to a floor at 0.09 of the height.
  const wall = [
    [0, 0],
    [0.7, 0],
    [0.82, 0.055],
    [0.97, 0.23],
    [1, 0.73],
    [0.98, 0.97],
    [0.95, 1],
    [0.88, 1],
    [0.9, 0.94],
    [0.91, 0.74],
    [0.88, 0.24],
    [0.72, 0.09],
    [0, 0.09],
  ] as const;
  lathe(
    planter,
    wall.map(([radius, height]) => [radius * R, height * h] as const),
    glaze,
  );
  ring(planter, 0.945 * R, 0.008, glaze, 0, 0.985 * h);
  cylinder(planter, 0.69 * R, 0.7 * R, 0.018, physical('#534b3d', { roughness: 1 }), 0, 0.009);
  return true;
}

const series = (count: number) => Array.from({ length: count }, (_, index) => index);

function basket(blocks: Blocks): boolean {
  const place = repot(blocks);
  if (!place) return false;
  const { planter, h } = place;
  const { physical, lathe, ring, curve } = blocks;
  const R = 1.17 * place.r;
  // The basket widens from 0.82 R at the foot to about 0.99 R near the top. Rings, stakes and rims
  // all ask this function, so they bulge together.
  const radius = (y: number) => R * (0.82 + 0.17 * Math.sin(0.55 * Math.PI * Math.min(1, y / h)));
  const wicker = physical('#9f8055', { roughness: 0.94 });
  const warp = physical('#b19567', { roughness: 0.9 });
  const core = [
    [0, 0],
    [0.77, 0],
    [0.84, 0.05],
    [0.96, 0.4],
    [1, 0.9],
    [0.99, 1],
    [0.92, 1],
    [0.91, 0.92],
    [0.88, 0.4],
    [0.76, 0.08],
    [0, 0.08],
  ] as const;
  lathe(
    planter,
    core.map(([reach, height]) => [reach * R, height * h] as const),
    physical('#6c583c', { roughness: 1 }),
  );
  for (const j of series(24)) {
    // Spreads 24 rings evenly from 0.02 to h - 0.015; every third has the lighter colour.
    const y = 0.02 + (j * (h - 0.035)) / 23;
    ring(planter, radius(y) + 0.006, 0.007, j % 3 ? wicker : warp, 0, y);
  }
  // Neighbouring stakes pass the rings on opposite sides.
  for (const i of series(40)) {
    const a = (2 * Math.PI * i) / 40;
    const stake = series(33).map((j): Point => {
      const y = 0.015 + (j * (h - 0.03)) / 32;
      // Odd stakes are shifted by half a wave, which flips the sign: at j = 2 the first stake is
      // 0.004 outside the basket's radius and its neighbour 0.012, with the rings' centre line at
      // 0.006.
      const reach = radius(y) + 0.008 + 0.004 * Math.sin(0.75 * Math.PI * j + Math.PI * i);
      return [reach * Math.cos(a), y, reach * Math.sin(a)];
    });
    curve(planter, stake, 0.006, warp, 40);
  }
  for (const y of [0.012, h - 0.018, h - 0.005]) ring(planter, radius(y) + 0.005, 0.011, warp, 0, y);
  for (const side of [-1, 1]) {
    // The loop starts about 0.05 inside 0.94 R, swings out to 0.1 beyond it halfway and comes back
    // in lower down, so both ends disappear in the basket.
    const handle = series(25).map((i): Point => {
      const a = -0.18 * Math.PI + (1.36 * Math.PI * i) / 24;
      return [side * (0.94 * R + 0.1 * Math.sin(a)), 0.82 * h + 0.145 * Math.cos(a), 0];
    });
    curve(planter, handle, 0.013, wicker, 36);
  }
  return true;
}

export const plant = { terracotta, ceramic, basket };
