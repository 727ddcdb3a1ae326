import type { Mesh } from 'three';
import { page } from '../page';

/** In frames. Whatever the sum below misses is put right after about a second. */
const LONGEST_REST = 30;

const drawn = new Map<string, { sum: number; age: number }>();

/** A number that changes as soon as anything that casts a shadow comes, goes, moves or turns. */
function sumOfCasters(): number {
  page.scene.updateMatrixWorld();
  let sum = 0;
  page.scene.traverseVisible((node) => {
    if (!node.castShadow || !(node as Mesh).isMesh) return;
    const at = node.matrixWorld.elements;
    const place = at[0]! + 2 * at[1]! + 3 * at[2]! + 5 * at[6]! + 7 * at[12]! + 11 * at[13]! + 13 * at[14]!;
    sum += (place + 17) * (1 + (node.id % 101));
  });
  return sum;
}

/**
 * Draws shadows anew only when a lamp or something in its light has moved. Most of the time nothing does, and a phone
 * saves more than half of its work.
 */
export function restShadows(): void {
  const casters = sumOfCasters();
  for (const light of [page.dirLight, page.pointLight, page.spotLight]) {
    if (!light) continue;
    const { x, y, z } = light.position;
    const sum = Math.round((casters + x * 19 + y * 23 + z * 29) * 100);
    const last = drawn.get(light.uuid);
    const rests = last?.sum === sum && last.age < LONGEST_REST;
    light.shadow.autoUpdate = false;
    if (!rests) light.shadow.needsUpdate = true;
    drawn.set(light.uuid, { sum, age: rests ? last.age + 1 : 0 });
  }
}
