import type { LibraryItem } from '../../shared/object-registry';
import type { StudioCollection, ThemeKey } from '../../shared/protocol/studio';
import { page } from '../page';
import type { NaturalView } from './offers';

/** What the frame knows of the application that shows it. */
export const bridge = {
  /** Set once the page has started; the application is not heard before. */
  ready: false,
  mode: 'preview' as 'preview' | 'game',
  reduceMotion: false,
  /** The application lets cards fly over the table. */
  cardMotion: false,
  /** The application is seen, and this frame in it. */
  appActive: true,
  visitMode: false,
  universeMode: false,
  /** The last camera view, which a turned window gets again. */
  lastView: 'orbit',
  naturalView: 'auto' as NaturalView,
  /** The number of the latest configuration. */
  configSequence: 0,
  /** How near the page itself lets the camera come. */
  originalMinDistance: 1.8,
  libraryDefinitions: [] as LibraryItem[],
};

export const collection = (): StudioCollection =>
  location.pathname.includes('signature') ? 'signature' : 'interactive';

/** Opened by itself, the page keeps its own controls and its demonstration. */
export const standsAlone = (): boolean => window.parent === window;

export const showsOwnControls = (): boolean => document.body.classList.contains('show-studio-ui');

export const currentTable = () => page.tableModels[page.currentTheme as ThemeKey];

export const stopGlide = (): void => {
  page.cameraTransition.active = false;
};

/** Pictures follow each other only while somebody looks, nothing flies over them and motion is welcome. */
export function keepPace({ cardMotion, appActive, reduceMotion } = bridge): void {
  const seen = document.visibilityState !== 'hidden';
  page.kvStudioRunning?.(appActive && !reduceMotion && !cardMotion && seen);
}
