/*
 * Labels narrower than wanted grow sideways, up to the nearest boxes at their height; a grown
 * label replaces its old box at once, so later ones respect it.
 */
import type { Rectangle } from './boxes';

const GAP = 3;
const EDGE = 5;

/** Gives labels that had to become narrow the room back that nobody needs. `wanted` are the widths of whole names. */
export function widen(
  labels: readonly Rectangle[],
  wanted: readonly number[],
  others: readonly Rectangle[],
  width: number,
): Rectangle[] {
  const wide = [...labels];
  wide.forEach((label, index) => {
    if (label.right - label.left >= wanted[index]!) return;
    let [from, to] = [EDGE, width - EDGE];
    for (const other of [...wide.filter((_, place) => place !== index), ...others]) {
      if (other.top >= label.bottom + GAP || other.bottom <= label.top - GAP) continue;
      if (other.left + other.right < label.left + label.right) from = Math.max(from, other.right + GAP);
      else to = Math.min(to, other.left - GAP);
    }
    const size = Math.min(wanted[index]!, to - from);
    if (size <= label.right - label.left) return;
    // Centred on the old place, then pushed into the free stretch: between 33 and 195, a label at
    // 40 to 100 that wants 120 would start at 10, so it takes 33 to 153.
    const left = Math.max(from, Math.min((label.left + label.right - size) / 2, to - size));
    wide[index] = { ...label, left, right: left + size };
  });
  return wide;
}
