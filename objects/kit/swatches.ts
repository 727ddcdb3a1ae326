import type { BufferGeometry, Mesh } from 'three';
import { css } from './canvas';
import { smoothed } from './smooth';
import type { Surface } from './surfaces';
import type { Point, Workshop } from './workshop';

export interface Swatch {
  colour: number;
  rough?: number;
  metal?: number;
  /** Light of its own, from 0 to 1. */
  glow?: number;
  surface?: Surface;
}

/** Makes a piece of one material. */
export type Cut = (geometry: BufferGeometry, at?: Point, turn?: Point) => Mesh;

/** The picture is eight fields wide; a patterned material takes four by four of them and covers a square metre. */
const FIELDS = 8;
const LARGE = 4;
const SIZE = 768;
/** Distant pictures are mixed from neighbouring points, so none is shown up to its edge. */
const MARGIN = 6 / SIZE;

/**
 * All materials of an object on one picture, so that its parts can be joined across materials and the graphics card
 * draws the whole in one go. Room for three patterned materials and sixteen plain ones.
 */
export function createSwatches<Name extends string>(
  shop: Workshop,
  swatches: Record<Name, Swatch>,
): Record<Name, Cut> {
  const { THREE, picture, own, paint, mesh, random } = shop;
  const list = Object.entries<Swatch>(swatches);
  const patterned = list.filter(([, { surface }]) => surface);
  const fields = new Map(
    list.map(([name, { surface }]) => {
      const group = surface ? patterned : list.filter(([, other]) => !other.surface);
      const place = group.findIndex(([other]) => other === name);
      return surface
        ? [name, { x: (place % 2) * LARGE, y: Math.floor(place / 2) * LARGE, size: LARGE }]
        : [name, { x: LARGE + (place % LARGE), y: LARGE + Math.floor(place / LARGE), size: 1 }];
    }),
  );

  /** Small pictures with one point a field. */
  const values = (of: (swatch: Swatch) => number[]) => {
    const data = new Uint8Array(FIELDS * FIELDS * 4);
    for (const [name, swatch] of list) {
      const { x, y, size } = fields.get(name)!;
      for (let row = y; row < y + size; row++)
        for (let column = x; column < x + size; column++)
          data.set([...of(swatch).map((value) => Math.round(value * 255)), 255], (row * FIELDS + column) * 4);
    }
    const texture = own(new THREE.DataTexture(data, FIELDS, FIELDS, THREE.RGBAFormat));
    texture.needsUpdate = true;
    return texture;
  };

  const map = picture(SIZE, (ink) => {
    for (const [name, { colour, surface }] of list) {
      const { x, y, size } = fields.get(name)!;
      const [side, unit] = [(size * SIZE) / FIELDS, SIZE / FIELDS];
      ink.save();
      ink.beginPath();
      ink.translate(x * unit, SIZE - y * unit - side);
      ink.rect(0, 0, side, side);
      ink.clip();
      ink.fillStyle = css(colour);
      ink.fillRect(0, 0, side, side);
      surface?.(ink, side, colour, random);
      ink.restore();
    }
  });
  const material = paint(0xffffff, { map, rough: 1, metal: 1 });
  material.roughnessMap = material.metalnessMap = values(({ rough = 0.62, metal = 0 }) => [0, rough, metal]);
  material.vertexColors = true;
  if (list.some(([, { glow }]) => glow)) {
    material.emissive.set(0xffffff);
    material.emissiveMap = values(({ colour, glow = 0 }) =>
      new THREE.Color(colour).convertSRGBToLinear().multiplyScalar(glow).toArray(),
    );
  }

  /** Four legs are one shape. */
  const shapes = new Map<BufferGeometry, BufferGeometry>();

  const cut = (name: string): Cut => {
    const { x, y, size } = fields.get(name)!;
    return (shape, at, turn) => {
      const smooth = shapes.get(shape) ?? smoothed(THREE, shape);
      shapes.set(shape, smooth);
      const geometry = smooth.clone();
      const { uv } = geometry.attributes;
      const room = size / FIELDS - MARGIN * 2;
      for (const [axis, start] of [x, y].entries()) {
        const values = Array.from({ length: uv!.count }, (_, index) => uv!.array[index * 2 + axis]!);
        const least = Math.min(...values);
        const length = Math.max(1e-6, Math.max(...values) - least);
        // Half of the picture is a metre long; what is longer is drawn a little larger.
        const scale = Math.min(0.5, room / length);
        const from = start / FIELDS + MARGIN + random() * (room - length * scale);
        for (let index = 0; index < uv!.count; index++)
          (uv!.array as Float32Array)[index * 2 + axis] = from + (values[index]! - least) * scale;
      }
      const white = new Float32Array(uv!.count * 3).fill(1);
      geometry.setAttribute('color', new THREE.BufferAttribute(white, 3));
      return mesh(geometry, material, at, turn);
    };
  };
  return Object.fromEntries(list.map(([name]) => [name, cut(name)])) as Record<Name, Cut>;
}
