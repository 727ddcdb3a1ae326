/*
 * Surrounds the room with one of two views: a river town at night, or hills with trees. Towers and
 * hills are laid out for one side and repeated by quarter turns about the centre. Sizes and places
 * vary with the site's random sequence, so the order of the draws is part of the result. The site
 * disposes of the meshes' geometries and materials, while the sky texture is tied to the material
 * that reflects it.
 */
import {
  Color,
  ConeGeometry,
  DataTexture,
  DoubleSide,
  EquirectangularReflectionMapping,
  PlaneGeometry,
} from 'three';
import type { Site } from './site';

const SIDES = [0, 1, 2, 3];
const QUARTER = Math.PI / 2;

/** The sky over the town, brighter towards its streets: water shows it, not the lamps of the room. */
function nightSky(): DataTexture {
  const [width, height] = [64, 32];
  const pixels = new Uint8Array(width * height * 4);
  const [streets, zenith] = [new Color(0x2c3550), new Color(0x081b30)];
  for (let pixel = 0; pixel < width * height; pixel++) {
    // This is 0 at the middle row and 1 at the first, mirrored on both sides of the horizon. The
    // square root hurries the change: row 20 gives 0.25, whose root 0.5 is already halfway to the
    // zenith colour.
    const above = Math.abs(Math.floor(pixel / width) / height - 0.5) * 2;
    const { r, g, b } = streets.clone().lerp(zenith, Math.sqrt(above));
    pixels.set([r * 255, g * 255, b * 255, 255], pixel * 4);
  }
  const sky = new DataTexture(pixels, width, height);
  sky.mapping = EquirectangularReflectionMapping;
  sky.needsUpdate = true;
  return sky;
}

/** Towers with lit windows beyond a river, on all sides. */
export function buildCity(site: Site): void {
  const { box, group, paint, random } = site;
  const city = group(0, 0, 0);
  const tower = paint(0x0c1828);
  const lit = paint(0xc9a267, { emissive: 0xf2c17b, emissiveIntensity: 0.7 });
  const river = paint(0x0b2536, { metalness: 0.55, roughness: 0.26 });
  const sky = nightSky();
  river.envMap = sky;
  // The site disposes of materials, not of their textures, so the river has to take its sky along.
  river.addEventListener('dispose', () => sky.dispose());
  box(city, river, [65, 0.08, 65], [0, -0.2, 0]);
  for (const side of SIDES)
    for (let number = 0; number < 18; number++) {
      const height = 2 + 7.5 * random();
      const turn = side * QUARTER;
      const along = -20 + 2.4 * number;
      const out = -18 - 10 * random();
      const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
      // The place (along, out) is turned by the same angle as the house, so the windowed +z side
      // faces the room: at side 1 a house stands at x = out, which is negative, and looks towards
      // +x.
      const house = group(along * cos + out * sin, out * cos - along * sin, turn, city);
      house.position.y = -0.4;
      box(house, tower, [0.7 + 0.5 * random(), height, 0.9], [0, height / 2, 0]);
      box(house, tower, [0.4, 0.16, 0.5], [0, height + 0.08, 0]);
      for (let y = 0.25; y < height; y += 0.22)
        for (const x of [-0.3, -0.15, 0, 0.15, 0.3])
          if (random() > 0.35) box(house, lit, [0.038, 0.065, 0.02], [x, y, 0.46]);
    }
}

/** Hills and cypresses, in summer or under snow. */
export function buildLandscape(site: Site, hasSnow: boolean): void {
  const { add, box, group, paint, pole, random } = site;
  const land = group(0, 0, 0);
  box(land, paint(hasSnow ? 0x95a9aa : 0x566044), [70, 0.1, 70], [0, -0.2, 0]);

  // Their crest is turned to the room, so it is their shaded back that one sees over the trees, pale with distance.
  const slope = hasSnow ? 0x5d7887 : 0x75846b;
  const haze = { emissive: slope, emissiveIntensity: hasSnow ? 0.12 : 0.45 };
  const hills = paint(slope, { side: DoubleSide, ...haze });
  for (const side of SIDES) {
    const band = new PlaneGeometry(70, 22, 60, 18);
    const { position } = band.attributes;
    for (let at = 0; at < position!.count; at++) {
      const [u, v] = [position!.getX(at), position!.getY(at)];
      const wave = Math.sin(0.17 * u + side) + 0.5 * Math.sin(0.31 * u + 1.3) + 1.8;
      // The last factor runs from 0 at one edge to 1 at the other, and wave stays between 0.3 and
      // 3.3, so the land climbs from flat to a crest of at most 9.24 under snow. Once laid down
      // and placed, the crest is 15 from the centre and the foot 37.
      position!.setZ(at, wave * (hasSnow ? 2.8 : 1.6) * Math.max(0, (v + 11) / 22));
    }
    band.rotateX(-QUARTER);
    band.computeVertexNormals();
    const turn = side * QUARTER;
    add(land, band, hills, [26 * Math.sin(turn), -0.12, 26 * Math.cos(turn)]).rotation.y = turn;
  }

  const bark = paint(0x534733);
  const needles = paint(hasSnow ? 0x203c3c : 0x29422c);
  const snow = paint(0xc9d9dc);
  for (let number = 0; number < 24; number++) {
    const angle = (number / 24) * Math.PI * 2;
    const far = 9 + 6 * random();
    const height = 2 + 2 * random();
    const tree = group(far * Math.sin(angle), far * Math.cos(angle), 0, land);
    pole(tree, bark, [0.06, 0.12, height], [0, height / 2, 0]);
    for (let tier = 0; tier < 8; tier++) {
      const radius = 0.6 * (1 - tier / 9);
      const y = 0.7 + 0.13 * tier * height;
      add(tree, new ConeGeometry(radius, 0.8, 11), needles, [0, y, 0]).rotation.y = 0.6 * tier;
      // The snow cone is flatter than the needles, so it sticks out over their upper half; the
      // equal turn keeps the facets of both in line.
      if (hasSnow)
        add(tree, new ConeGeometry(radius * 0.88, 0.43, 11), snow, [0, y + 0.19, 0]).rotation.y = 0.6 * tier;
    }
  }
}
