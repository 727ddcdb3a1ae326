/*
 * Paints the view behind the windows on a canvas and turns it into a material that no lamp can
 * darken. outsideMaterial sets a transform in metres and hands the ink to the room's own outlook,
 * or to a default landscape for its sky. The other functions are brushes that rely on that
 * transform. Whatever is painted later covers what came before, so a view starts with the air and
 * ends with what is nearest.
 */
import { createCanvas, css, type Ink } from '../kit/canvas';
import type { Workshop } from '../kit/workshop';
import type { RoomLook } from './look';

// What lies outside is painted in metres: x from the middle of a wall to the right, y from the floor up.

export const WIDE = 12;
export const HIGH = 6;

/**
 * The three colours are the top of the sky, the horizon and the nearest hills. power scales how
 * bright the finished picture is shown.
 */
const SKIES: Record<RoomLook['sky'], { colours: [number, number, number]; power: number }> = {
  day: { colours: [0x6f9fd8, 0xcfe3ee, 0x7fa35c], power: 1.5 },
  dusk: { colours: [0x3a4a94, 0xf0982a, 0x6a3420], power: 1.35 },
  night: { colours: [0x0d1638, 0x24367c, 0x0a1024], power: 1.7 },
};

/**
 * Fills the whole picture, so it has to come first. The fade ends at height `at`; below it the
 * horizon colour goes on unchanged.
 */
export function air(ink: Ink, top: number, horizon: number, at = 1.2) {
  const fading = ink.createLinearGradient(0, HIGH, 0, at);
  fading.addColorStop(0, css(top));
  fading.addColorStop(1, css(horizon));
  ink.fillStyle = fading;
  ink.fillRect(-WIDE / 2, 0, WIDE, HIGH);
}

export function disc(ink: Ink, colour: number, x: number, y: number, radius: number, alpha = 1) {
  ink.fillStyle = css(colour, alpha);
  ink.beginPath();
  // An end angle of 7 is a little more than a full turn (about 6.28), which a canvas draws as one
  // closed circle.
  ink.arc(x, y, radius, 0, 7);
  ink.fill();
}

export function area(ink: Ink, colour: number, points: [number, number][], alpha = 1) {
  ink.fillStyle = css(colour, alpha);
  ink.beginPath();
  // On an empty path the first lineTo only sets the starting point, and fill closes the outline by
  // itself.
  for (const [x, y] of points) ink.lineTo(x, y);
  ink.fill();
}

/** Hills or mountains along the whole horizon, between two heights. */
export function ridge(
  ink: Ink,
  colour: number,
  low: number,
  high: number,
  step: number,
  random: () => number,
) {
  const points: [number, number][] = [[-WIDE / 2, 0]];
  // Valleys and peaks alternate. Between 1.1 and 1.9 the valleys fall at 1.1 to 1.3 and the peaks
  // at 1.62 to 1.9, so the two never mix.
  for (let x = -WIDE / 2, up = false; x < WIDE / 2 + step; x += step * (0.6 + random() * 0.6), up = !up)
    points.push([x, up ? high - random() * (high - low) * 0.35 : low + random() * (high - low) * 0.25]);
  area(ink, colour, [...points, [WIDE / 2 + step, 0]]);
}

export function stars(ink: Ink, count: number, random: () => number, above = 1.5) {
  for (let index = 0; index < count; index++) {
    ink.fillStyle = `rgba(255,240,200,${0.3 + random() * 0.7})`;
    const size = 0.015 + random() * 0.025;
    ink.fillRect((random() - 0.5) * WIDE, above + random() * (HIGH - above), size, size);
  }
}

/** Towers with lit windows. */
export function skyline(ink: Ink, colour: number, low: number, high: number, random: () => number) {
  // The loop has no step of its own: x moves on by the tower's width and a gap of up to 0.08 at
  // its end.
  for (let x = -WIDE / 2; x < WIDE / 2; ) {
    const width = 0.35 + random() * 0.5;
    const height = low + random() * (high - low);
    ink.fillStyle = css(colour);
    ink.fillRect(x, 0, width, height);
    for (let at = x + 0.06; at < x + width - 0.08; at += 0.11)
      for (let y = 0.1; y < height - 0.1; y += 0.14) {
        // 45% of the windows are lit, and about four in five of those are warm.
        if (random() < 0.55) continue;
        ink.fillStyle = random() < 0.8 ? '#ffd27a' : '#8fd4e8';
        ink.fillRect(at, y, 0.05, 0.07);
      }
    x += width + random() * 0.08;
  }
}

/**
 * Used when a room has no outlook. The farther ridge is painted first, so that the nearer and
 * lower one covers its foot.
 */
const HILLS: Record<RoomLook['sky'], NonNullable<RoomLook['outlook']>> = {
  day(ink, random) {
    air(ink, ...(SKIES.day.colours.slice(0, 2) as [number, number]));
    ridge(ink, 0x9fbf9a, 1.1, 1.9, 1.6, random);
    ridge(ink, SKIES.day.colours[2], 0.7, 1.4, 1.1, random);
  },
  dusk(ink, random) {
    air(ink, ...(SKIES.dusk.colours.slice(0, 2) as [number, number]));
    ridge(ink, 0xa8562a, 1, 1.8, 1.7, random);
    ridge(ink, SKIES.dusk.colours[2], 0.7, 1.3, 1.2, random);
  },
  night(ink, random) {
    air(ink, ...(SKIES.night.colours.slice(0, 2) as [number, number]));
    stars(ink, 140, random);
    disc(ink, 0xfff1d2, 2.1, 2.9, 0.3);
    ridge(ink, SKIES.night.colours[2], 0.8, 1.5, 1.3, random);
  },
};

/** Always as bright as it was painted: outside has a light of its own. */
export function outsideMaterial({ THREE, own, random }: Workshop, { sky, outlook }: RoomLook) {
  const { canvas, ink } = createCanvas(1024, 512);
  // One metre is 1024 / 12 = 512 / 6, about 85.3 pixels both ways, so circles stay round. The
  // negative scale turns y upwards: (0, 0) lands at the middle of the bottom edge and (-6, 6) in
  // the top left corner.
  ink.setTransform(1024 / WIDE, 0, 0, -512 / HIGH, 512, 512);
  (outlook ?? HILLS[sky])(ink, random);
  const map = own(new THREE.CanvasTexture(canvas));
  map.encoding = THREE.sRGBEncoding;
  map.wrapS = THREE.RepeatWrapping;
  // Texture coordinates are taken in metres too: 3 becomes 3 / 12 + 0.5 = 0.75, and 7 becomes
  // 1.083, which wraps round to the left part of the picture.
  map.repeat.set(1 / WIDE, 1 / HIGH);
  map.offset.set(0.5, 0);
  const material = own(new THREE.MeshBasicMaterial({ map, side: THREE.DoubleSide }));
  // The colour multiplies the picture: 0.825 by day, 0.7425 at dusk and 0.935 at night.
  material.color.setScalar(SKIES[sky].power * 0.55);
  return material;
}
