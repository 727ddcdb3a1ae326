/*
 * Makes the surface textures of the tables by pairing painted colours with relief turned into
 * normal maps. Painters are handed over as functions, and the colour maps are painted later from a
 * queue, so a material can be put together before its pictures exist. Where one painting yields
 * several maps, once() keeps it, so that they share the same random grain and the work is done a
 * single time.
 */
import { paintCarbonWeave } from './carbon';
import { paintFelt } from './felt';
import { once, paintedLater } from './later';
import { paintQuilt } from './leather';
import { heightCanvasToNormalTexture as normals } from './normals';
import { paintRuneStone } from './runes';
import { paintSand } from './sand';
import { drawn, type Painted } from './sheet';
import { paintSlate, paintTatami } from './slate';
import { paintRock } from './stone';
import { paintVelvet } from './velvet';
import { paintBamboo, paintWood } from './wood';

/** On this page relief is a map of the ways a surface faces. */
export function createCasinoFeltPBR() {
  // The heights hold only wool, without the print, so the lettering and frames stay flat on the
  // cloth.
  const { map, heights } = paintFelt('#10804d', '#0a5c36', '#042a18', [
    ['★ MONTE-CARLO GRAND CASINO  •  TABLE PRIVÉE VIP ★', 'bold 28px Cinzel, serif', 0.66, 200],
  ]);
  return { map, normalMap: normals(heights, 1.1, 10, 5) };
}

/** Seen at arm's length, relief needs half the points that colours do, and takes a quarter of the time. */
const halved = (canvas: HTMLCanvasElement) =>
  drawn(canvas.width / 2, canvas.height / 2, (ink) =>
    ink.drawImage(canvas, 0, 0, canvas.width / 2, canvas.height / 2),
  );

/**
 * Colours and relief come from one painting, made by whichever map asks first. The sharing lasts
 * for one call: two calls with the same arguments paint twice and differ wherever the painter uses
 * chance.
 */
const wrapped = (paint: () => Painted) => {
  const painted = once(paint);
  return {
    map: paintedLater(() => painted().colours, [1, 1]),
    normalMap: normals(() => painted().heights, 4.2),
  };
};

/**
 * Taking the parameters from the painter keeps the signatures in step: a change to paintWood shows
 * up as a type error at the callers.
 */
export const createWoodPBR = (...wood: Parameters<typeof paintWood>) => wrapped(() => paintWood(...wood));
export const createBambooPBR = (...bamboo: Parameters<typeof paintBamboo>) =>
  wrapped(() => paintBamboo(...bamboo));
export const createRockPBR = (...rock: Parameters<typeof paintRock>) => wrapped(() => paintRock(...rock));

export const createTuftedLeatherNormalMap = () => normals(() => paintQuilt(0.4), 4.5, 10, 3);

export function createTavernRuneStonePBR() {
  // Three maps draw on this one painting. Painted separately, the glow might not line up with the
  // relief of the stone.
  const stone = once(() => paintRuneStone('#191d24', '#444c58'));
  return {
    map: paintedLater(() => stone().colours),
    normalMap: normals(() => halved(stone().heights), 2.5),
    emissiveMap: paintedLater(() => stone().glow),
  };
}

/**
 * 16 threads on 128 points give each thread 8. The weave repeats every 4 threads, so the count
 * must stay a multiple of 4 for the tile to join without a seam.
 */
export const createCarbonWeaveNormalMap = () => normals(() => paintCarbonWeave(128, 16), 3, 14, 14);

export function createZenSandPBR() {
  const sand = once(() => paintSand(512, 9));
  return { map: paintedLater(() => sand().colours), normalMap: normals(() => sand().heights, 2.6) };
}

export const createSlatePBR = () => wrapped(paintSlate);
export const createTatamiPBR = () => wrapped(paintTatami);

/**
 * Returns the colour texture itself, not an object of maps like most of its neighbours; the velvet
 * gets no relief here.
 */
export const createOccultVelvetPBR = () =>
  paintedLater(() => paintVelvet('#660c21', '#3b0512', '#160106', 12));
