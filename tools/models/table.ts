/*
 * Builds one model out of rings, slabs and turned parts. A single oval, drawn at different insets
 * and heights, gives the edge mouldings and the line of stitches, so they all follow the same
 * curve. The upper parts take their heights from TOP, while the feet, their plates and the bar
 * between them have heights of their own. The list of meshes goes to `model`, which gives out the
 * finishes by name.
 */
import * as THREE from 'three';
import { around, type Point } from '../../objects/kit/workshop';
import { type Model, model } from '../natural/chairs';
import { SIDES, tone } from './forms';

/** Half the length and half the depth. */
const [LONG, DEEP] = [2.4, 1.3];
/**
 * The feet do not follow this value: they end at 0.86, and the walnut underside lies at TOP -
 * 0.225 = 0.815. Raising the top by more than 0.045 would lift it off them.
 */
const TOP = 1.04;
/** The rim is this wide at the ends of the table, and narrower along its sides. */
const RIM = 0.15;
/**
 * A ratio, about 0.867, that turns an inset at the ends into one along the sides: 0.15 becomes
 * 0.13.
 */
const NARROWER = 0.13 / RIM;

/**
 * The table of the salon: walnut around green felt. The rooms dye whatever is green, and lay a cloth of their own over
 * the middle, up to the brass line.
 */
export const table = (): Model =>
  model(
    {
      felt: { colour: tone(0x12702a), roughness: 0.95 },
      walnut: { colour: tone(0x9a5c38), roughness: 0.35, picture: 'wood.jpg', coat: 0.5 },
      brass: { colour: tone(0xe4c386), roughness: 0.26, metalness: 0.85 },
    },
    ({ mesh, metric, ellipse, slab, turned, bar, stitches, rounded }, finish) => {
      const [walnut, brass] = [finish('walnut'), finish('brass')];
      // The 97th point repeats the first, which closes the ring and matches the 97 points in a row
      // of the plane below. The depth is negated on purpose: this direction makes a moulding face
      // outward when its outline runs from the inner edge over the top and down the outside. A
      // reversed outline would face inward.
      const oval = (inset: number, height: number): Point[] =>
        Array.from({ length: 97 }, (_, step) => {
          const angle = (step / 96) * Math.PI * 2;
          return [(LONG - inset) * Math.cos(angle), height, (inset * NARROWER - DEEP) * Math.sin(angle)];
        });
      /** A moulding that runs around the table; its outline as pairs of inset and height. */
      const moulding = (outline: [inset: number, height: number][]) => {
        const rings = outline.map(([inset, height]) => oval(inset, height));
        // Only the faces and picture coordinates of the plane are kept. Its points lie row by row,
        // one row for each ring, so point 100 becomes point 3 of ring 1.
        const geometry = new THREE.PlaneGeometry(1, 1, 96, outline.length - 1);
        const { position } = geometry.attributes as Record<string, THREE.BufferAttribute>;
        for (let at = 0; at < position!.count; at++)
          position!.setXYZ(at, ...rings[Math.floor(at / 97)]![at % 97]!);
        // The plane's own normals all point one way, so they have to be worked out again once the
        // points have moved.
        geometry.computeVertexNormals();
        return metric(geometry, 0.6);
      };
      const foot = metric(
        turned(
          [
            [0.002, 0.05],
            [0.3, 0.05],
            [0.29, 0.1],
            [0.15, 0.15],
            [0.1, 0.27],
            [0.15, 0.45],
            [0.16, 0.52],
            [0.1, 0.66],
            [0.12, 0.74],
            [0.24, 0.86],
          ],
          40,
        ),
        0.6,
      );
      // The felt ends at an inset of 0.15 and the walnut begins at 0.142. The first brass moulding
      // reaches from 0.152 to 0.134 and so covers the joint; change these together.
      return [
        mesh(slab(ellipse((LONG - RIM) * 2, (DEEP - RIM * NARROWER) * 2, 96), 0.03, 0.004), finish('felt'), [
          0,
          TOP - 0.035,
          0,
        ]),
        mesh(
          moulding([
            [0.142, TOP - 0.03],
            [0.142, TOP - 0.006],
            [0.136, TOP - 0.002],
            [0.05, TOP - 0.002],
            [0.02, TOP - 0.01],
            [0.004, TOP - 0.035],
            [0, TOP - 0.06],
            [0.012, TOP - 0.09],
            [0.05, TOP - 0.105],
            [0.09, TOP - 0.115],
            [0.11, TOP - 0.15],
            [0.12, TOP - 0.22],
            [0.16, TOP - 0.225],
            [0.6, TOP - 0.225],
            [1.2, TOP - 0.225],
          ]),
          walnut,
        ),
        mesh(
          moulding([
            [0.152, TOP - 0.01],
            [0.15, TOP - 0.001],
            [0.148, TOP],
            [0.138, TOP],
            [0.136, TOP - 0.001],
            [0.134, TOP - 0.01],
          ]),
          brass,
        ),
        mesh(
          moulding([
            [0.108, TOP - 0.185],
            [0.104, TOP - 0.19],
            [0.108, TOP - 0.2],
            [0.116, TOP - 0.2],
          ]),
          brass,
        ),
        stitches(oval(0.22, TOP - 0.003), brass, [0, 1, 0], 0.03),
        ...SIDES.flatMap((side) => [
          mesh(foot, walnut, [side * 1.2, 0, 0]),
          mesh(slab(rounded(0.9, 0.5, 0.2), 0.06, 0.02), walnut, [side * 1.2, 0.02, 0]),
          ...around(4, (angle) =>
            mesh(
              turned(
                [
                  [0.002, 0],
                  [0.045, 0],
                  [0.045, 0.022],
                  [0.002, 0.026],
                ],
                16,
              ),
              brass,
              [side * 1.2 + 0.45 * Math.cos(angle + Math.PI / 4), 0, 0.24 * Math.sin(angle + Math.PI / 4)],
            ),
          ),
        ]),
        bar(walnut, [-1.2, 0.3, 0], [1.2, 0.3, 0], 0.04),
      ];
    },
  );
