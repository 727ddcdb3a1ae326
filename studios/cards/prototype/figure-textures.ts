/*
 * Turns flat portraits into the textures and bent slices from which the figures are made, and
 * paints small playing cards. A portrait is read as pixels, tinted if wanted, and printed as a
 * colour, a depth and a back texture, which are cached together. `createArticulated3DSlice` then
 * cuts a band out of such a bundle and lets the depth texture push it out to both sides.
 */
import * as THREE from 'three';
import type { Character3D } from './figures';
import { type Pixels, relief, shaded, tint } from './relief';

export interface CharacterTextureBundle {
  colorTex: THREE.CanvasTexture;
  /** How far the portrait stands out. */
  depthTex: THREE.CanvasTexture;
  backTex: THREE.CanvasTexture;
}

/** The size of a portrait. */
const WIDTH = 330;
const HEIGHT = 540;

/** Columns and rows in which the relief bends a slice. */
const COLUMNS = 48;
const ROWS = 36;

const CARD = { width: 128, height: 192 };

/** They live as long as the page: working one out takes long. */
const textureCache = new Map<string, CharacterTextureBundle>();

function sheet(width: number, height: number): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  return canvas.getContext('2d', { willReadFrequently: true })!;
}

/**
 * The pixels must fill the whole sheet, 330 × 540 × 4 = 712,800 bytes, or `ImageData` throws.
 */
function printed(pixels: Pixels): THREE.CanvasTexture {
  const ink = sheet(WIDTH, HEIGHT);
  ink.putImageData(new ImageData(pixels as Uint8ClampedArray<ArrayBuffer>, WIDTH, HEIGHT), 0, 0);
  return new THREE.CanvasTexture(ink.canvas);
}

/**
 * For pictures only. The depth texture holds measures, not colours, and must not be decoded as
 * sRGB.
 */
function coloured(texture: THREE.CanvasTexture): THREE.CanvasTexture {
  texture.encoding = THREE.sRGBEncoding;
  texture.anisotropy = 4;
  return texture;
}

function portrait(id: string): Pixels {
  const ink = sheet(WIDTH, HEIGHT);
  const picture = document.getElementById(id) as HTMLImageElement | null;
  // A broken picture also counts as complete, so its width is checked too. Without a usable
  // picture the sheet stays fully transparent.
  if (picture?.complete && picture.naturalWidth) ink.drawImage(picture, 0, 0, WIDTH, HEIGHT);
  return ink.getImageData(0, 0, WIDTH, HEIGHT).data;
}

export function getOrCreateCharacterTextures(
  charDef: Character3D,
  tintHex: string | null,
): CharacterTextureBundle {
  // Each tint has an entry of its own, and no tint counts as `orig`.
  const key = `${charDef.id}_${tintHex ?? 'orig'}`;
  const known = textureCache.get(key);
  if (known) return known;
  const pixels = portrait(charDef.imgId);
  // Changes the pixels in place, so it must come before the three textures are made from them.
  if (tintHex) tint(pixels, tintHex);
  const bundle = {
    colorTex: coloured(printed(pixels)),
    depthTex: printed(relief(pixels, WIDTH)),
    backTex: coloured(printed(shaded(pixels))),
  };
  // Whatever was read is kept, even an empty sheet, so portraits have to be loaded before the
  // first call. All callers share these textures.
  textureCache.set(key, bundle);
  return bundle;
}

/** One side of a slice. What the portrait shows darkly is also see-through. */
function shell(
  { colorTex, depthTex }: CharacterTextureBundle,
  map: THREE.Texture,
  more: THREE.MeshStandardMaterialParameters,
): THREE.MeshStandardMaterial {
  return new THREE.MeshStandardMaterial({
    ...{ map, alphaMap: colorTex, displacementMap: depthTex, bumpMap: depthTex },
    ...{ transparent: true, alphaTest: 0.12, side: THREE.DoubleSide },
    ...more,
  });
}

/**
 * The band of the portrait between two parts of its height, pushed out of its plane to the front and to the back. The
 * width and height are those of the whole figure.
 */
export function createArticulated3DSlice(
  texBundle: CharacterTextureBundle,
  vMin: number,
  vMax: number,
  totalWidth: number,
  totalHeight: number,
  depthRelief: number,
): { sliceGroup: THREE.Group; sliceH: number } {
  const sliceH = totalHeight * (vMax - vMin);
  // Displacement moves only corners of the mesh, so the plane needs many of them: 49 × 37 here.
  const geometry = new THREE.PlaneGeometry(totalWidth, sliceH, COLUMNS, ROWS);
  const uv = geometry.attributes.uv!;
  // Squeezes the plane's own 0 to 1 into the band: between 0.42 and 0.72, a height of 0.5 becomes
  // 0.57.
  for (let at = 0; at < uv.count; at++) uv.setY(at, vMin + uv.getY(at) * (vMax - vMin));

  // The shift is depth × scale + bias. With a relief of 0.5 the front runs from -0.06 where the
  // depth is 0 to 0.44 where it is full.
  const front = new THREE.Mesh(
    geometry,
    shell(texBundle, texBundle.colorTex, {
      ...{ displacementScale: depthRelief, displacementBias: -0.12 * depthRelief },
      ...{ bumpScale: 0.06, roughness: 0.35, metalness: 0.15 },
    }),
  );
  front.position.z = 0.02;
  // Cloned after the change above, so it shows the same band but can be disposed of separately.
  // The negative scale pushes it backwards, from 0.05 to -0.375 at a relief of 0.5. At zero depth
  // the two sides thus cross slightly, which leaves no gap.
  const back = new THREE.Mesh(
    geometry.clone(),
    shell(texBundle, texBundle.backTex, {
      ...{ displacementScale: -0.85 * depthRelief, displacementBias: 0.1 * depthRelief },
      ...{ bumpScale: 0.05, roughness: 0.48, metalness: 0.22 },
    }),
  );
  back.position.z = -0.02;
  const sliceGroup = new THREE.Group();
  sliceGroup.add(front, back);
  return { sliceGroup, sliceH };
}

/**
 * Makes a new texture at each call; nothing is cached here.
 */
export function createCardTextureCanvas(
  rankText: string,
  suitText: string,
  isRed: boolean,
): THREE.CanvasTexture {
  const { width, height } = CARD;
  const ink = sheet(width, height);
  ink.fillStyle = '#FFFFFF';
  ink.fillRect(0, 0, width, height);
  ink.strokeStyle = ink.fillStyle = isRed ? '#E11D48' : '#0F172A';
  ink.lineWidth = 6;
  // The stroke lies half on either side of its path, so the frame covers pixels 3 to 9 from the
  // edge.
  ink.strokeRect(6, 6, width - 12, height - 12);
  ink.font = 'bold 28px Inter, sans-serif';
  ink.fillText(rankText, 16, 38);
  ink.font = 'bold 64px Inter, sans-serif';
  // Set only now, because the rank above is placed by its left edge.
  ink.textAlign = 'center';
  ink.fillText(suitText, width / 2, 118);
  return new THREE.CanvasTexture(ink.canvas);
}
