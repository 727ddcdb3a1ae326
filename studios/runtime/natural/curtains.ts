/*
 * Dresses the window with two curtains on a rod. Flat planes are bent vertex by vertex into folds,
 * then hung, and hooks, hems and ties are placed by numbers that match those planes, so a change
 * to one usually needs a change to the other. All of it is gathered in one group, which is handed
 * on to be drawn together at the end.
 */
import * as THREE from 'three';
import type { RoomBuild } from './build-record';
import { texture } from './materials';
import { markModel } from './model-settings';
import { bar, type Point, seam } from './primitives';
import { drawTogether } from './together';

const DYES: Record<string, string> = { linen: '#aca38e', sage: '#6b806b', velvet: '#415649' };
const FALL = 4.5;

/** Cloth, with the picture of its weave repeated in its true size. */
function hang(
  parent: THREE.Object3D,
  geometry: THREE.PlaneGeometry,
  material: THREE.Material,
  at: Point,
): void {
  // The vertices were moved after the plane was made; with its old normals the folds would be lit
  // as if flat.
  geometry.computeVertexNormals();
  const cloth = new THREE.Mesh(geometry, material);
  cloth.position.set(...at);
  cloth.castShadow = cloth.receiveShadow = true;
  parent.add(cloth);
}

/** Vertical folds that bulge towards the hem; tied curtains are gathered and pulled to the side. */
function panel(style: string, side: number): THREE.PlaneGeometry {
  // 54 columns give each of the five or so folds about ten; a tied curtain needs more rows to
  // curve in at the waist.
  const geometry = new THREE.PlaneGeometry(2.15, FALL, 54, style === 'sage' ? 12 : 5);
  const position = geometry.attributes.position!;
  for (let at = 0; at < position.count; at++) {
    const [x, y] = [position.getX(at), position.getY(at)];
    // Runs from 0 at the rod to 1 at the hem.
    const lower = (FALL / 2 - y) / FALL;
    // A bell that peaks at y = -0.8. Hung at 2.35 that is 1.55 above the floor, where the cord's
    // ends are.
    const tie = style === 'sage' ? Math.exp(-(((y + 0.8) / 0.65) ** 2)) : 0;
    const fold = Math.cos(16 * x);
    // At the tie the width shrinks to 0.42 of itself, from 2.15 to about 0.9, and moves 0.23
    // outwards.
    position.setXYZ(
      at,
      x * (1 - 0.58 * tie) + 0.23 * side * tie,
      y + 0.018 * lower * fold,
      fold * (0.12 + 0.045 * lower) + 0.08 * lower ** 2 + (style === 'velvet' ? 0.05 : 0),
    );
  }
  return geometry;
}

/** Two swags across the top of the window. */
function valance(): THREE.PlaneGeometry {
  const geometry = new THREE.PlaneGeometry(11.8, 0.68, 108, 2);
  const position = geometry.attributes.position!;
  for (let at = 0; at < position.count; at++) {
    const x = position.getX(at);
    // Drops by nothing at the middle and both ends, and by 0.5 at x = 2.95 either way.
    position.setY(at, position.getY(at) - 0.25 * (1 - Math.cos((2 * Math.PI * x) / 5.9)));
    position.setZ(at, 0.13 * Math.cos(11 * x));
  }
  return geometry;
}

/**
 * An unknown style is dyed like linen and gets neither tie nor valance.
 */
export function curtains(
  { material, shop }: RoomBuild,
  parent: THREE.Object3D,
  style: string,
  seamMaterial: THREE.Material,
): THREE.Group {
  const group = markModel(new THREE.Group(), `curtains-${style}`);
  parent.add(group);
  const fabric = material(DYES[style] ?? DYES.linen!);
  fabric.map = texture('cloth', DYES[style] ?? DYES.linen!);
  fabric.map.repeat.set(2, 4);
  const rod = new THREE.MeshStandardMaterial({ color: '#887048', roughness: 0.5, metalness: 0.65 });
  bar(group, [-5.9, 4.75, -5.43], [5.9, 4.75, -5.43], 0.034, rod);
  const ring = new THREE.TorusGeometry(0.045, 0.009, 4, 8);

  for (const side of [-1, 1]) {
    const middle = 4.7 * side;
    hang(group, panel(style, side), fabric, [middle, 2.35, -5.32]);
    for (let i = 0; i < 10; i++) {
      const hook = new THREE.Mesh(ring, rod);
      hook.position.set(middle - 1 + 0.22 * i, 4.69, -5.41);
      group.add(hook);
    }
    for (const e of [-1.04, 1.04]) {
      // Uses the wave of the panel's folds, cos(16x), so both must change together.
      const hem = Array.from(
        { length: 16 },
        (_, i): Point => [middle + e, 0.12 + 0.294 * i, -5.32 + 0.14 * Math.cos(16 * e)],
      );
      seam(group, hem, seamMaterial);
    }
    if (style === 'sage') {
      const tie: Point[] = [
        [middle - 0.48, 1.55, -5.35],
        [middle, 1.48, -5.08],
        [middle + 0.48, 1.55, -5.35],
      ];
      seam(group, tie, rod, 0.022);
    }
  }
  if (style === 'velvet') hang(group, valance(), fabric, [0, 4.35, -5.12]);
  return drawTogether(shop, group);
}
