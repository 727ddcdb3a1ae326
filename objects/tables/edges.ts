import type { Shape } from 'three';
import { around, type Workshop } from '../kit/workshop';

/** A table's edge seen from above, or a line that far inside it. */
type Edge = (shop: Workshop, width: number, depth: number, inset: number) => Shape;

/** Straight sides, all equally far from the middle: pulled together, they stay parallel. */
const shrunk =
  (corners: number, apothem: number, reachAt: (index: number) => number, start: number): Edge =>
  ({ THREE }, width, _depth, inset) => {
    const radius = width / 2 - inset / apothem;
    return new THREE.Shape(
      around(
        corners,
        (angle, index) =>
          new THREE.Vector2(Math.cos(angle), Math.sin(angle)).multiplyScalar(radius * reachAt(index)),
        start,
      ),
    );
  };

const regular = (corners: number) => shrunk(corners, Math.cos(Math.PI / corners), () => 1, Math.PI / corners);

/** Any closed line, given by where it is at each angle. */
const drawn =
  (steps: number, at: (angle: number, x: number, y: number) => [number, number]): Edge =>
  ({ THREE }, width, depth, inset) =>
    new THREE.Shape(
      around(steps, (angle) => new THREE.Vector2(...at(angle, width / 2 - inset, depth / 2 - inset))),
    );

const bent = (value: number, power: number) => Math.sign(value) * Math.abs(value) ** power;

export const EDGES = {
  round: ({ ellipse }, width, depth, inset) => ellipse(width - inset * 2, depth - inset * 2),
  oval: ({ ellipse }, width, depth, inset) => ellipse(width - inset * 2, depth - inset * 2),
  stadium: ({ rounded }, width, depth, inset) =>
    rounded(width - inset * 2, depth - inset * 2, depth / 2 - inset),
  rectangle: ({ rounded }, width, depth, inset) =>
    rounded(width - inset * 2, depth - inset * 2, Math.max(0.02, 0.07 - inset)),
  octagon: regular(8),
  hexagon: regular(6),
  /** Two squares laid over each other. */
  khatam: shrunk(16, Math.SQRT1_2, (index) => (index % 2 ? Math.SQRT1_2 / Math.cos(Math.PI / 8) : 1), 0),
  /** A slice of a trunk. */
  grown: drawn(60, (angle, x, y) => {
    const reach = 1 + Math.sin(angle * 6 + 0.4) * 0.022 + Math.sin(angle * 11) * 0.008;
    return [Math.cos(angle) * x * reach, Math.sin(angle) * y * reach];
  }),
  /** The bowed sides of a court's furniture. */
  bowed: drawn(60, (angle, x, y) => {
    const [across, along] = [bent(Math.cos(angle), 0.36), bent(Math.sin(angle), 0.36)];
    return [
      across * x * (1 + Math.cos(along * Math.PI) * 0.035),
      along * y * (1 + Math.cos(across * Math.PI * 2) * 0.055),
    ];
  }),
  /** A floating leaf, open towards its stem. */
  lily: drawn(90, (angle, x, y) => {
    const away = Math.min(angle, Math.PI * 2 - angle);
    const reach = 1 - 0.3 * Math.max(0, 1 - away / 0.2);
    return [Math.cos(angle) * x * reach, Math.sin(angle) * y * reach];
  }),
  /** Neither a rectangle nor an oval. */
  soft: drawn(64, (angle, x, y) => [bent(Math.cos(angle), 0.5) * x, bent(Math.sin(angle), 0.5) * y]),
  /** A wheel with teeth; everything inside them is round. */
  cog({ THREE, ellipse }, width, depth, inset) {
    const deep = 0.055;
    if (inset > 0.015) return ellipse((width / 2 - deep - inset) * 2, (depth / 2 - deep - inset) * 2);
    const tooth = [-0.34, -0.2, 0.2, 0.34];
    return new THREE.Shape(
      around(20, (angle) =>
        tooth.map((side, at) => {
          const reach = width / 2 - inset - (at === 0 || at === 3 ? deep : 0);
          const turn = angle + side * (Math.PI / 10);
          return new THREE.Vector2(Math.cos(turn) * reach, Math.sin(turn) * reach);
        }),
      ).flat(),
    );
  },
} satisfies Record<string, Edge>;
