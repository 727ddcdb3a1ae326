import * as THREE from 'three';
import { page } from '../page';

interface Haze {
  count: number;
  /** Where the specks start: half the width and depth, and the lowest and highest point. */
  spread: [x: number, z: number];
  heights: [from: number, to: number];
  drift: number;
  rise: [from: number, to: number];
  size: number;
  opacity: number;
  colour: number;
  /** Warms the middle of each speck. */
  glow?: string;
  /** A speck above the first height starts again at the second. */
  wrap: [above: number, to: number];
}

let wrap: Haze['wrap'];

const between = (from: number, to: number) => from + Math.random() * (to - from);

function paintSpeck(glow?: string) {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 64;
  const ink = canvas.getContext('2d')!;
  const light = ink.createRadialGradient(32, 32, 2, 32, 32, 30);
  light.addColorStop(0, 'rgba(255,255,255,1)');
  if (glow) light.addColorStop(0.5, glow);
  light.addColorStop(1, 'rgba(255,255,255,0)');
  ink.fillStyle = light;
  ink.fillRect(0, 0, 64, 64);
  return new THREE.CanvasTexture(canvas);
}

/** Dust in the lamplight. It hangs in the scene itself: no setting of the tables reaches it. */
export function buildAmbientParticles(haze: Haze): void {
  const [x, z] = haze.spread;
  const positions = new Float32Array(haze.count * 3);
  page.particleVelocities = Array.from({ length: haze.count }, (_, index) => {
    positions.set([between(-x, x), between(...haze.heights), between(-z, z)], index * 3);
    return new THREE.Vector3(
      between(-haze.drift, haze.drift),
      between(...haze.rise),
      between(-haze.drift, haze.drift),
    );
  });
  wrap = haze.wrap;
  const geometry = new THREE.BufferGeometry();
  geometry.setAttribute('position', new THREE.BufferAttribute(positions, 3));
  const material = new THREE.PointsMaterial({
    color: haze.colour,
    size: haze.size,
    map: paintSpeck(haze.glow),
    opacity: haze.opacity,
    transparent: true,
    blending: THREE.AdditiveBlending,
    depthWrite: false,
  });
  page.particleSystem = new THREE.Points(geometry, material);
  // They drift on without bound, so the bounds of the first moment say nothing.
  page.particleSystem.frustumCulled = false;
  page.scene.add(page.particleSystem);
}

export function colourParticles(colour: number): void {
  (page.particleSystem?.material as THREE.PointsMaterial | undefined)?.color.set(colour);
}

export function driftParticles(delta: number): void {
  if (!page.showParticles) return;
  const position = page.particleSystem.geometry.attributes.position!;
  page.particleVelocities.forEach((velocity, index) => {
    const height = position.getY(index) + velocity.y * delta;
    position.setXYZ(
      index,
      position.getX(index) + velocity.x * delta,
      height > wrap[0] ? wrap[1] : height,
      position.getZ(index) + velocity.z * delta,
    );
  });
  position.needsUpdate = true;
}
