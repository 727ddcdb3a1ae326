/*
 * Turns an item's picture into a flat object that the viewer can treat like any model.
 * `loadArtwork` fetches the thumbnail or draws a lattice instead, and its texture then goes to
 * `createArtwork`, which needs the image loaded because it takes the proportions from it. The
 * resulting object answers the viewer's calls but ignores settings, time and commands.
 */
import * as THREE from 'three';
import type { CollectionObject } from '../../objects/contract';
import type { ShownItem } from './state';

/**
 * The frames and the lattice below use fixed numbers that are centred for this size, so they have
 * to change along with it.
 */
const WIDTH = 512;
const HEIGHT = 740;

/** A frame around a lattice of small diamonds, for a back without a picture of its own. */
function drawLattice({ color = '#7b3141', accent = '#e9d6aa' }: ShownItem): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH;
  canvas.height = HEIGHT;
  const ink = canvas.getContext('2d')!;
  ink.fillStyle = color;
  ink.fillRect(0, 0, WIDTH, HEIGHT);
  ink.strokeStyle = accent;
  ink.lineWidth = 5;
  ink.strokeRect(20, 20, 472, 700);
  ink.lineWidth = 2;
  ink.strokeRect(31, 31, 450, 678);
  // Nine columns and thirteen rows. The outer diamonds end 19 from the inner frame at the sides
  // and 29 at the top and bottom.
  for (let x = 60; x <= 452; x += 49)
    for (let y = 70; y <= 670; y += 50) {
      ink.beginPath();
      ink.moveTo(x, y - 10);
      ink.lineTo(x + 10, y);
      ink.lineTo(x, y + 10);
      ink.lineTo(x - 10, y);
      ink.closePath();
      ink.stroke();
    }
  return canvas;
}

/**
 * A thumbnail address counts from the folder above the page's own: on `/a/b/page.html`, `x.webp`
 * becomes `/a/x.webp`. The promise rejects if the picture fails to load; the lattice stands in
 * only for an item without a thumbnail.
 */
export async function loadArtwork(item: ShownItem): Promise<THREE.Texture> {
  const texture = item.thumbnail
    ? await new THREE.TextureLoader().loadAsync(new URL(item.thumbnail, new URL('../', location.href)).href)
    : new THREE.CanvasTexture(drawLattice(item));
  texture.encoding = THREE.sRGBEncoding;
  return texture;
}

/** The picture on a card, with everything that the viewer asks of an object. */
export function createArtwork({ id, kind }: ShownItem, texture: THREE.Texture): CollectionObject {
  const picture = texture.image as HTMLCanvasElement | HTMLImageElement;
  // As large as a card, in the shape of the picture.
  const width = Math.min(2.05, (2.96 * picture.width) / picture.height);
  // The height follows from the width, so nothing is stretched. The lattice of 512 by 740 becomes
  // 2.048 by 2.96, while a square picture meets the limit and becomes 2.05 by 2.05.
  const geometry = new THREE.PlaneGeometry(width, (width * picture.height) / picture.width);
  // Neither lights nor the tone curve touch this material, which keeps the picture's own colours.
  const material = new THREE.MeshBasicMaterial({
    map: texture,
    side: THREE.DoubleSide,
    transparent: kind === 'mascot',
    toneMapped: false,
  });
  const root = new THREE.Group();
  root.name = id;
  root.add(new THREE.Mesh(geometry, material));
  return {
    root,
    config: {},
    framing: {
      default: { theta: 0, phi: Math.PI / 2, radius: 5, target: [0, 0, 0] },
      presets: {},
      fov: 40,
    },
    renderSettings: { background: null, environment: null, exposure: 1, fov: 40 },
    anchors: {},
    inspectables: [],
    configure() {},
    update() {},
    command: () => undefined,
    // The object owns the texture it was given and frees it here, so one texture should not serve
    // two objects.
    dispose() {
      root.parent?.remove(root);
      geometry.dispose();
      material.dispose();
      texture.dispose();
    },
  };
}
