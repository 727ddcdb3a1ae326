/*
 * Builds an open cone of additive light and hangs it in the scene. Its uniforms stay on `page`, so
 * the frame loop can move the shimmer by writing the time into `uTime`.
 */
import * as THREE from 'three';
import { signature as page } from '../../page';

/** The lamp's light made visible in the haze over the table. It belongs to the scene: the tables' settings pass by. */
export function createVolumetricGodRayCone(): void {
  page.godRayUniforms = {
    uColor: { value: new THREE.Color(0xffdfa0) },
    uTime: { value: 0 },
    uOpacity: { value: 0.22 },
  };
  // The light fades towards both ends of the cone, so neither tip nor rim shows as a hard line,
  // and the shimmer runs between 0.76 and 1. It writes no depth, so it cannot hide what is drawn
  // after it.
  const material = new THREE.ShaderMaterial({
    uniforms: page.godRayUniforms,
    transparent: true,
    depthWrite: false,
    blending: THREE.AdditiveBlending,
    side: THREE.DoubleSide,
    vertexShader: `
      varying vec2 vUv;
      varying vec3 vNormal;
      varying vec3 vWorld;
      void main() {
        vUv = uv;
        vNormal = normalize(normalMatrix * normal);
        vec4 world = modelMatrix * vec4(position, 1.0);
        vWorld = world.xyz;
        gl_Position = projectionMatrix * viewMatrix * world;
      }`,
    fragmentShader: `
      uniform vec3 uColor;
      uniform float uTime;
      uniform float uOpacity;
      varying vec2 vUv;
      varying vec3 vNormal;
      varying vec3 vWorld;
      void main() {
        vec3 view = normalize(cameraPosition - vWorld);
        float edge = pow(abs(dot(vNormal, view)), 1.6);
        float height = smoothstep(0.0, 0.85, vUv.y) * (1.0 - smoothstep(0.82, 1.0, vUv.y));
        float shimmer = 0.88 + 0.12 * sin(25.0 * vUv.x + 1.5 * uTime);
        gl_FragColor = vec4(uColor, edge * height * shimmer * uOpacity);
      }`,
  });
  // Moved down by half its height, the cone has its tip at the origin. Placed at 5.8, it reaches
  // down to -1.7, the height of the ring on the floor.
  const geometry = new THREE.ConeGeometry(3.8, 7.5, 48, 1, true).translate(0, -3.75, 0);
  page.godRayConeMesh = new THREE.Mesh(geometry, material);
  page.godRayConeMesh.position.y = 5.8;
  page.scene.add(page.godRayConeMesh);
}
