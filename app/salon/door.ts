import type { GameView } from '../../shared/game';

/** What the shell calls of the 3D salon. Not built yet, so it is quiet. */
export const syncExactStudio = (_game?: GameView): Promise<unknown> => Promise.resolve();
export const waitForStudioFrame = (): Promise<unknown> => Promise.resolve();
export const preloadSelectedGameSalon = (): void => {};
export const closeAdvancedStudio = (): boolean => false;
export const closeUniverseOverlay = (): boolean => false;
