import type { GameView } from '../../shared/game';
import { hub } from '../core/hub';
import { state } from '../core/state';

/** What the shell calls of the 3D salon. Not built yet, so it is quiet. */
export const syncExactStudio = (_game?: GameView): Promise<unknown> => Promise.resolve();
export const waitForStudioFrame = (): Promise<unknown> => Promise.resolve();
export const preloadSelectedGameSalon = (): void => {};
export const closeAdvancedStudio = (): boolean => false;

/** The tools of the salon lie over it; false when they are put away already. */
export function closeUniverseOverlay(): boolean {
  const { route, universeUI } = state;
  if (route !== 'salon' || !universeUI?.open) return false;
  universeUI.open = false;
  hub.render();
  return true;
}
