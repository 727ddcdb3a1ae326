/*
 * Pairs each painter with its colours, sizes and repeats, and turns the canvases into textures.
 * Most go through paintedLater as a callback, so the painting is described here and not run here;
 * the felt is painted at once, and so is the kit surface. Where several maps show one surface,
 * their callbacks share a single painter wrapped in once.
 */
import type { Surface } from '../../../objects/kit/surfaces';
import { paintCarbonWeave } from './carbon';
import { paintFelt } from './felt';
import { once, paintedLater } from './later';
import { paintQuilt } from './leather';
import { paintPlayfield } from './playfield';
import { paintRuneStone } from './runes';
import { paintSand } from './sand';
import { drawn, type Painted, picture } from './sheet';
import { paintSlate, paintTatami } from './slate';
import { paintRock } from './stone';
import { paintVelvet } from './velvet';
import { paintBamboo, paintWood } from './wood';

/** On this page relief is a map of heights. Every call paints anew: no two tables are cut from the same board. */
const wrapped = (paint: () => Painted) => {
  // Colours and relief must come from one run: the painters draw on Math.random, and two runs
  // would put seams, cracks and fibres in different places.
  const painted = once(paint);
  return {
    map: paintedLater(() => painted().colours, [1, 1]),
    bumpMap: paintedLater(() => painted().heights, [1, 1]),
  };
};

export function createCasinoFeltPBR() {
  const { map, heights } = paintFelt('#0f7347', '#0a5634', '#042c1a', [
    ['★ MONTE-CARLO VIP ROYALE  •  BLACKJACK PAYS 3 TO 2 ★', 'bold 28px Cinzel, serif', 0.6, 205],
    [
      'LE CROUPIER TIRE À 16 ET RESTE À 17  —  ASSURANCE PAYE 2 CONTRE 1',
      '600 20px Inter, sans-serif',
      0.42,
      465,
    ],
  ]);
  return { map, bumpMap: paintedLater(heights, [8, 4]) };
}

/**
 * The optional planks and gouges also set the relief: with neither, paintWood keeps only 0.12 of
 * the grain's depth.
 */
export const createWoodPBR = (...wood: Parameters<typeof paintWood>) => wrapped(() => paintWood(...wood));
export const createBambooPBR = (...bamboo: Parameters<typeof paintBamboo>) =>
  wrapped(() => paintBamboo(...bamboo));
export const createRockPBR = (...rock: Parameters<typeof paintRock>) => wrapped(() => paintRock(...rock));

export const createLeatherPBR = () => paintedLater(() => paintQuilt(0.72), [10, 3]);

export function createTavernRuneStonePBR() {
  // One run yields all three canvases, with the runes carved along the same lines in each, so the
  // glow lies exactly in the grooves.
  const stone = once(() => paintRuneStone('#1c2027', '#47505c'));
  return {
    map: paintedLater(() => stone().colours),
    bumpMap: paintedLater(() => stone().heights),
    emissiveMap: paintedLater(() => stone().glow),
  };
}

export const createCyberPlayfieldPBR = () => paintedLater(paintPlayfield);

export const createCarbonWeaveBump = () => paintedLater(() => paintCarbonWeave(128, 16), [12, 12]);

export function createZenSandPBR() {
  // Rings 14 points apart around the middle of a 1024 picture make about 36 from centre to edge.
  // No repeat is given, since each copy would bring its own centre.
  const sand = once(() => paintSand(1024, 14));
  return { map: paintedLater(() => sand().colours), bumpMap: paintedLater(() => sand().heights) };
}

export const createSlatePBR = () => wrapped(paintSlate);
export const createTatamiPBR = () => wrapped(paintTatami);

/** What the library's objects are painted with, for small things on the tables. */
export const createKitPBR = (surface: Surface, colour: number) =>
  picture(
    drawn(256, 256, (ink) => surface(ink, 256, colour, Math.random)),
    [1, 1],
  );

export const createOccultVelvetPBR = () =>
  paintedLater(() => paintVelvet('#5c0c1f', '#380612', '#190207', 16));
