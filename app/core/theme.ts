/*
 * Turns the settings, the route and the salon on show into data attributes on the body and custom
 * properties on the root element. Nothing here watches the state, so theme() has to run again
 * after a change. Pictures are looked up in the catalogue by kind and id, and each lookup has a
 * fallback, so an unknown id still gives an address. Between calls only the last wake request is
 * kept here.
 */
import { CATALOG, type CatalogKind } from '../../shared/catalog';
import { clamp } from '../../shared/values';
import { applyAppearance } from './appearance';
import { backProperties } from './card-looks';
import { configureSound } from './feedback';
import { displaySalon, type ShownSalon } from './game-salon';
import { native, nativeCall } from './native';
import { ownSalon } from './rights';
import { syncAmbience } from './sound';
import { state } from './state';

/**
 * In pixels, the unit in which the computed font size is given.
 */
const LARGE_TEXT = 20;
const HATCHING = [45, -45]
  .map((angle) => `repeating-linear-gradient(${angle}deg, #ffffff25 0 1px, transparent 1px 6px)`)
  .join(', ');

const catalogItem = (kind: CatalogKind, id: string | undefined) =>
  CATALOG.find((item) => item.kind === kind && item.id === id);

export function roomAsset(salon: ShownSalon = displaySalon()): string {
  return `assets/${catalogItem('background', salon.background)?.image ?? 'room-lounge'}.webp`;
}

export function heroAsset(): string {
  const { background } = state.studio.preview ?? ownSalon();
  return background === 'background-lounge' ? 'assets/salon-hero.webp' : roomAsset();
}

const MASCOT_PICTURES: Record<string, string> = {
  'mascot-royal': 'card-mascot-royal',
  'mascot-mint': 'card-mascot-mint',
};

/**
 * The catalogue's own image comes first, then the table above, then the plain mascot, which also
 * serves a missing id.
 */
export function mascotAsset(id = displaySalon().mascot): string {
  return `assets/${catalogItem('mascot', id)?.image ?? MASCOT_PICTURES[id ?? ''] ?? 'card-mascot'}.webp`;
}

export function mascotClass(): string {
  const variant = /^mascot-(royal|mint)$/.exec(displaySalon().mascot ?? '')?.[1];
  return `mascot-accessory ${variant ?? ''}`;
}

/**
 * Undefined until the first request, so that a first "false" is sent too.
 */
let awake: boolean | undefined;

/** The screen of a phone stays on while the player sits at a table. */
function keepAwake(active: boolean): void {
  if (!native || awake === active) return;
  // Set before the shell answers, so that a further theme() in the meantime doesn't ask again.
  awake = active;
  nativeCall('keepAwake', { active }).catch(() => {});
}

/** Addresses in a style sheet's variable would be read from the sheet's own folder. */
const picture = (address: string) => `url("${new URL(address, document.baseURI).href}")`;

/** Carries the settings and the salon on show into the document, where the style sheets read them. */
export function theme(): void {
  const { settings } = state;
  const { route } = state.page;
  const { body, documentElement } = document;
  // Read before anything is changed, or the browser would have to work out the whole page's style for it.
  const largeText = Number.parseFloat(getComputedStyle(body).fontSize) >= LARGE_TEXT;
  applyAppearance(settings);
  keepAwake(route === 'game' && settings.keepAwake !== false);
  configureSound();
  syncAmbience(route);

  const salon = displaySalon();
  const cardBack = backProperties(salon);
  delete body.dataset.cardTier;
  // A dataset stores strings: false becomes "false", so a style sheet has to compare the value,
  // not look for the attribute.
  Object.assign(body.dataset, {
    largeText,
    motion: settings.motion ? 'on' : 'off',
    route,
    cardBack: cardBack.id,
    printedBack: !!cardBack.image,
  });

  // The assertions rest on the catalogue holding both classic entries; without them the colours
  // below would throw.
  const table = catalogItem('table', salon.table) ?? catalogItem('table', 'table-classic')!;
  const back = catalogItem('back', salon.back) ?? catalogItem('back', 'back-classic')!;
  // Only a hash and six hex digits pass; "#abc" or an empty choice gives the table's colour.
  const felt = /^#[0-9a-f]{6}$/i.test(salon.feltColor ?? '') ? salon.feltColor! : table.color;
  // Lighting of 80 gives 0.8, and the shade is 1 - 0.8, which toFixed rounds from
  // 0.19999999999999996 to 0.2.
  const light = clamp((salon.lighting ?? 65) / 100, 0.25, 0.9);
  const variables = {
    '--card-back-image': cardBack.image ? picture(cardBack.image) : HATCHING,
    '--card-back-color': cardBack.color,
    '--card-back-accent': cardBack.accent,
    '--felt': felt,
    '--table-accent': table.accent,
    '--back': back.color,
    '--back-accent': back.accent,
    '--back-pattern': back.image ? picture(`assets/${back.image}.svg`) : 'none',
    '--room-image': picture(roomAsset(salon)),
    '--room-shade': String(Number((1 - light).toFixed(3))),
  };
  // Each name is written on every call, even as "none", so nothing of the previous salon stays
  // behind.
  for (const [name, value] of Object.entries(variables)) documentElement.style.setProperty(name, value);
}
