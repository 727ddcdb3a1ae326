/*
 * Changes a mascot in place to make two variants from the classic figure. Mint is a matter of
 * shader code, which recolours green pixels within a band of heights. Royal gets added geometry: a
 * crown, with ring and balls, and a cape with golden hems. The shapes come from two small
 * functions, `onCrown` and `onCape`, which surface and trimming share so that they fit together.
 * Measures are fixed for the figure's height, so the root must not be scaled differently
 * beforehand.
 */
import {
  BufferGeometry,
  CatmullRomCurve3,
  Color,
  DoubleSide,
  Float32BufferAttribute,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
  type Texture,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { addPart, SIDES } from './parts';
import { recolour } from './recolour';

const MARK = { ownedMascotMaterial: true };

/** Half the width and half the depth of the crown. */
const CROWN = [0.235, 0.145] as const;
const POINTS = 8;
/** Heights of the crown's upper edge: a point, its flank, the gap between two points, the other flank. */
const EDGE = [0.22, 0.12, 0.075, 0.12];
/**
 * Eight points with four heights each give 32 steps around the crown.
 */
const AROUND = POINTS * EDGE.length;

/** Turns the classic Pimlo, 1.35 m high, into one of the variants that have no model of their own. */
export function dressPimlo<O extends Object3D>(
  root: O,
  variant: string,
  { fiber = null }: { fiber?: Texture | null } = {},
): O {
  // Other variants pass through unchanged, and the same root is returned in each case.
  if (variant === 'mascot-mint') tintBow(root);
  if (variant === 'mascot-royal') crown(root, fiber);
  return root;
}

/**
 * Two steps limit the effect to the height band, and the lead of green over the stronger of red
 * and blue sets its strength: none up to 0.02, half at 0.06, full from 0.1. Multiplying by the old
 * brightness keeps painted folds and shadows visible.
 */
const BOW = `
  float brightness = dot(diffuseColor.rgb, vec3(0.2126, 0.7152, 0.0722));
  float bow = step(bowHeights.x, ownHeight) * step(ownHeight, bowHeights.y)
    * smoothstep(0.02, 0.1, diffuseColor.g - max(diffuseColor.r, diffuseColor.b));
  diffuseColor.rgb = mix(diffuseColor.rgb, bowColor * brightness * 1.9, bow);`;

/** Only what is green around the neck turns mint. */
function tintBow(root: Object3D): void {
  const bowColor = { value: new Color(0.46, 0.78, 0.65) };
  recolour(root, MARK, ({ geometry }) => {
    // The box is null until it has been computed.
    geometry.computeBoundingBox();
    const { min, max } = geometry.boundingBox!;
    // Shares of the geometry's own height: one reaching from 0 to 1.35 is tinted between 0.54 and
    // 0.864.
    const heights = [0.4, 0.64].map((share) => min.y + share * (max.y - min.y));
    return {
      key: 'pimlo-mint-bow-v1',
      declares: 'uniform vec3 bowColor;\nuniform vec2 bowHeights;',
      values: { bowColor, bowHeights: { value: heights } },
      paint: BOW,
    };
  });
}

function crown(root: Object3D, fiber: Texture | null): void {
  const gold = new MeshStandardMaterial({
    color: 0xe5bd65,
    metalness: 0.83,
    roughness: 0.25,
    side: DoubleSide,
  });
  const velvet = new MeshStandardMaterial({ color: 0x164934, map: fiber, roughness: 0.93, side: DoubleSide });
  Object.assign(gold.userData, MARK);
  Object.assign(velvet.userData, MARK);

  addPart(root, band(), gold, [0, 0, 0]);
  const ring = addPart(root, new TorusGeometry(CROWN[0], 0.025, 6, 40), gold, [0, 1.35, 0]);
  ring.rotation.x = Math.PI / 2;
  // Scaling acts before the rotation, so local y becomes the depth: 0.235 × 0.62 is about 0.146,
  // close to the crown's 0.145.
  ring.scale.y = 0.62;
  for (let point = 0; point < POINTS; point++) {
    // Ball number n sits at step 4n of the band, where the edge has its tip at 1.34 + 0.22 = 1.56.
    const [x, z] = onCrown((point / POINTS) * Math.PI * 2);
    addPart(root, new SphereGeometry(0.025, 8, 6), gold, [x, 1.565, z]);
  }

  addPart(root, cape(), velvet, [0, 0, 0]);
  for (const side of SIDES) {
    // Follows a side edge of the cape from shoulder to bottom in 15 points, computed by the same
    // function as the cloth.
    const hem = Array.from({ length: 15 }, (_, step) => onCape(side, step / 14));
    addPart(root, new TubeGeometry(new CatmullRomCurve3(hem), 18, 0.012, 5), gold, [0, 0, 0]);
  }
}

const onCrown = (angle: number) => [CROWN[0] * Math.cos(angle), CROWN[1] * Math.sin(angle)] as const;

function band(): BufferGeometry {
  const points: number[] = [];
  const corners: number[] = [];
  // Runs one step further than needed for the points, to 32: that step repeats the place and
  // height of step 0 and closes the band.
  for (let step = 0; step <= AROUND; step++) {
    const [x, z] = onCrown((step / AROUND) * Math.PI * 2);
    points.push(x, 1.34, z, x, 1.34 + EDGE[step % EDGE.length]!, z);
    const at = step * 2;
    // Each step adds a lower and an upper point, so two triangles join this pair to the next. The
    // last pair has no successor and adds none.
    if (step < AROUND) corners.push(at, at + 2, at + 1, at + 1, at + 2, at + 3);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(points, 3));
  geometry.setIndex(corners);
  geometry.computeVertexNormals();
  return geometry;
}

/** `across` runs from -1 to 1, `down` from the shoulders (0) to the hem (1). */
const onCape = (across: number, down: number) =>
  new Vector3(
    across * (0.4 + 0.21 * down),
    1.04 - 0.73 * down,
    -0.16 - 0.13 * Math.sin(Math.PI * down) + 0.035 * down * Math.cos(9 * across),
  );

function cape(): BufferGeometry {
  const geometry = new PlaneGeometry(1, 1, 16, 12);
  const { position } = geometry.attributes;
  for (let at = 0; at < position!.count; at++) {
    // The flat plane supplies the grid: x from -0.5 to 0.5 becomes across, and y from 0.5 down to
    // -0.5 becomes down. The upper left corner thus moves to (-0.4, 1.04, -0.16).
    const { x, y, z } = onCape(2 * position!.getX(at), 0.5 - position!.getY(at));
    position!.setXYZ(at, x, y, z);
  }
  // The plane's normals all pointed the same way and would light the bent cloth as if it were
  // flat.
  geometry.computeVertexNormals();
  return geometry;
}
