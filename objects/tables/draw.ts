import type { BufferGeometry, Mesh, MeshStandardMaterial, Object3D } from 'three';
import { shadeCreases } from '../kit/creases';
import type { Piece } from '../kit/furnishing';
import type { Palette } from '../kit/model';
import { keepWhole } from '../kit/weld';
import type { Workshop } from '../kit/workshop';
import { dressed } from './grain';
import type { Assembly, TableLook } from './look';
import { drawTop } from './top';

const HEIGHT = 0.76;

const ANGULAR: TableLook['top'][] = ['octagon', 'hexagon', 'khatam'];

/** How much more light falls on a table in a salon than on one that is shown alone, and how much of it is wanted. */
const LAMPS = { game: 4.1, visit: 3 };
const DARKEST = 0.19;
const CONTRAST = 0.5;

/**
 * The lamps over the cards are made for dark felt. Paler covers take less of their light, so that the middle of a marble
 * table is as pleasant to look at as that of a green one, and still the paler of the two.
 */
function coverShare({ THREE }: Workshop, { stone }: Palette, light: number) {
  const { r, g, b } = new THREE.Color(stone).convertSRGBToLinear();
  const pale = 0.21 * r + 0.72 * g + 0.07 * b;
  return Math.min(1, (DARKEST + CONTRAST * pale) / (light * pale));
}

/** Gives what stands under and on the table its soft shades, and its corners the dark that gathers there. */
function dress(
  { THREE, own }: Workshop,
  { top }: TableLook,
  solid: Object3D[],
  pieces: Object3D,
  cover: unknown,
): void {
  // An octagon keeps its corners; a softened edge turns by as much and shall look round.
  const crease = ANGULAR.includes(top) ? 0.7 : 0.9;
  const shapes = new Map<BufferGeometry, BufferGeometry>();
  for (const part of [...solid, pieces])
    part.traverse((node) => {
      const mesh = node as Mesh<BufferGeometry, MeshStandardMaterial>;
      const { material, geometry } = mesh;
      if (!material || material === cover || material.type !== 'MeshStandardMaterial') return;
      const shape = shapes.get(geometry) ?? dressed(THREE, geometry, crease);
      shapes.set(geometry, shape);
      mesh.geometry = own(shape.clone());
      const white = new Float32Array(shape.attributes.position!.count * 3).fill(1);
      mesh.geometry.setAttribute('color', new THREE.BufferAttribute(white, 3));
      material.vertexColors = Boolean(material.map);
    });
  shadeCreases(THREE, solid, [pieces], 'table');
}

/** How far from the middle something touches the floor. */
function reachOfFeet({ THREE }: Workshop, under: Object3D): number {
  const point = new THREE.Vector3();
  let reach = 0;
  under.traverse((node) => {
    const { position } = (node as Mesh).geometry?.attributes ?? {};
    for (let at = 0; at < (position?.count ?? 0); at++) {
      point.fromBufferAttribute(position!, at).applyMatrix4(node.matrixWorld);
      if (point.y < 0.05) reach = Math.max(reach, Math.hypot(point.x, point.z));
    }
  });
  return reach;
}

const allOf = ({ parts, turning = [] }: Assembly) => [...parts, ...turning.map(([node]) => node)];

export function drawTable(shop: Workshop, look: TableLook, palette: Palette): Piece {
  const { width, depth } = look;
  const feet = look.feet(shop, look, palette, HEIGHT - 0.05);
  const setting = look.pieces(shop, palette);
  const board = drawTop(shop, look, palette, HEIGHT);
  const under = shop.part('Piètement', ...allOf(feet));
  const top = shop.part('Plateau', ...board.parts);
  const pieces = shop.part('Accessoires', ...allOf(setting));
  // Near the edge: the middle belongs to the cards, and the side in front to a player.
  const corner = ['rectangle', 'bowed', 'soft'].includes(look.top) ? 0.36 : 0.25;
  const [x, z] = look.piecesAt ?? [-width * corner, -depth * Math.min(corner, 0.3)];
  pieces.position.set(x, HEIGHT + 0.002, z);
  pieces.scale.setScalar(1.15);
  dress(shop, look, [under, top], pieces, board.cover);
  const turning = [...(feet.turning ?? []), ...(setting.turning ?? [])];
  for (const [node] of turning) {
    keepWhole(node);
    // A small shadow that never rests would have all the others drawn again with every picture.
    node.traverse((part) => {
      part.castShadow = false;
    });
  }
  for (const part of [under, top, pieces])
    part.traverse((node) => {
      const { material } = node as Mesh<BufferGeometry, MeshStandardMaterial>;
      // A flame or a lit window throws no shadow.
      if (material && material.emissive?.getHex() !== 0) node.castShadow = false;
    });
  const start = turning.map(([node]) => node.rotation.y);
  return {
    parts: [under, top, pieces],
    playSurfaceY: HEIGHT,
    apart: [
      [top, [0, 0.3, 0]],
      [pieces, [0, 0.42, 0]],
    ],
    extras: [pieces],
    fused: true,
    stand: Math.max(Math.hypot(width, depth) * 0.4, reachOfFeet(shop, under) + 0.12),
    underLamps(game) {
      const light = game ? LAMPS.game : LAMPS.visit;
      const paints = new Set<MeshStandardMaterial>();
      for (const part of [under, top, pieces])
        part.traverse((node) => {
          const { material } = node as Mesh;
          if (material && 'roughness' in material) paints.add(material as MeshStandardMaterial);
        });
      // Lit from above, the faintest sheen would lie over the picture like a veil.
      Object.assign(board.cover, { roughness: 1, metalness: 0 });
      for (const paint of paints)
        paint.color.multiplyScalar(
          paint === board.cover ? coverShare(shop, palette, light) : 1 / Math.sqrt(light / 1.6),
        );
    },
    tick({ elapsed }) {
      turning.forEach(([node, speed], index) => {
        node.rotation.y = start[index]! + elapsed * speed;
      });
    },
  };
}
