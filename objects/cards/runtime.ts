/*
 * Connects the card models to the host through the three functions of a collection. The fonts have
 * to be waited for first, since the back is drawn at once in whatever letters the page has by
 * then. After that the number read from the id picks the model, both for a flat back and for the
 * object in the studio. Commands answer with settings to change, and the listed settings are those
 * that call for a rebuild.
 */
import type { ModelSettings } from '../../shared/object-registry';
import type { CollectionRuntime } from '../contract';
import { createCanvas, useDocument } from '../kit/canvas';
import { createFurnishing } from '../kit/furnishing';
import { numberOf, type Views } from '../kit/model';
import { CARD_VIEWS } from '../kit/views';
import { drawBack } from './back';
import { drawCards } from './draw';
import { loadFonts } from './fonts';
import { CARD } from './grounds';
import { cardModel } from './models';

export const COLLECTION_ID = 'atelier-cards';

export const prepareCollectionAssets: CollectionRuntime['prepareCollectionAssets'] = async (options) => {
  useDocument(options.document);
  await loadFonts(options.resourceUrls, options.document ?? globalThis.document);
};

export const createBackTexture: NonNullable<CollectionRuntime['createBackTexture']> = (THREE, { id }) => {
  // Three pixels to a unit give 750 by 1050; the scale lets drawBack keep to card units.
  const { canvas, ink } = createCanvas(CARD.width * 3, CARD.height * 3);
  ink.scale(3, 3);
  drawBack(ink, cardModel(numberOf(id)));
  const texture = new THREE.CanvasTexture(canvas);
  texture.encoding = THREE.sRGBEncoding;
  return texture;
};

/** A gallery is seen as a whole, whichever of the studio's angles is chosen. */
const gallery = (radius: number, height: number): Views => {
  // One object serves all three names, so changing it under one name changes the others.
  const view = { theta: 0, phi: 1.5, radius, target: [0, height, 0] as [number, number, number] };
  return { duo: view, box: view, card: view };
};
/**
 * Keyed by galleryMode. 'studio' is absent on purpose of the lookup below, which then falls back
 * to CARD_VIEWS.
 */
const GALLERIES: Record<string, Views> = {
  deck54: gallery(15, 5),
  matrix: gallery(16, 4.2),
  compare: gallery(15, 1.9),
};

const shows =
  (galleryMode: string, more: ModelSettings = {}) =>
  (): ModelSettings => ({ galleryMode, ...more });

export const createCollectionObject: CollectionRuntime['createCollectionObject'] = (THREE, options) => {
  const number = numberOf(options.id);
  // With addCompare, model 7 turns 1, 25, 50 into 25, 50, 7.
  return createFurnishing(THREE, options, {
    views: ({ galleryMode }) => GALLERIES[String(galleryMode)] ?? CARD_VIEWS,
    rebuildOn: [
      ...['cardFamily', 'cardRank', 'faceStyle', 'surface', 'foilEnabled', 'galleryMode'],
      ...['compareLeft', 'compareCenter', 'compareRight'],
    ],
    moodKey: 'lighting',
    defaults: {
      ...{
        cardFamily: 'spades',
        cardRank: 'ace',
        faceStyle: 'hybrid',
        lighting: 'studio',
        surface: 'obsidian',
      },
      ...{ cameraMode: 'duo', boxOpen: false, cardFlipped: false, fanned: true, exploded: false },
      ...{ autoRotate: true, foilEnabled: true, soundEnabled: true, galleryMode: 'studio' },
      ...{ deckAllFlipped: false, compareLeft: 1, compareCenter: 25, compareRight: 50 },
    },
    seed: 300 + number,
    build: (shop, config) => drawCards(shop, number, config, options),
    commands: {
      showStudio: shows('studio'),
      showDeck54: shows('deck54'),
      showMatrix: shows('matrix'),
      showCompare: shows('compare'),
      compareExtremes: shows('compare', { compareLeft: 1, compareCenter: 25, compareRight: 50 }),
      // The newest comes in on the right and pushes the others along.
      addCompare: ({ compareCenter = 1, compareRight = 1 }) => ({
        galleryMode: 'compare',
        compareLeft: compareCenter,
        compareCenter: compareRight,
        compareRight: number,
      }),
    },
  });
};
