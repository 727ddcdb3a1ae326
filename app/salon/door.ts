import type { GameView } from '../../shared/game';
import { hub } from '../core/hub';
import { onDemand } from '../core/on-demand';
import { state } from '../core/state';
import { playsIn3d } from './device';

const host = onDemand(() => import('./host/host'));

/** The screen on show has a place for the 3D view, and this device fills it. */
function isWanted(): boolean {
  const mode = document.querySelector<HTMLElement>('[data-room3d]')?.dataset.room3d;
  return Boolean(mode) && (mode !== 'game' || playsIn3d());
}

/** What the shell calls of the 3D salon after each drawing. Games go on meanwhile, at the flat table if need be. */
export async function syncExactStudio(game?: GameView): Promise<void> {
  if (!host.now() && !isWanted()) return;
  const synchronized = host.load().then(({ syncExactStudio }) => syncExactStudio(game));
  if (state.route !== 'game') await synchronized.catch(() => {});
}

export const waitForStudioFrame = async (): Promise<void> => host.now()?.waitForStudioFrame();
export const preloadSelectedGameSalon = (): void => {};
export const closeAdvancedStudio = (): boolean => host.now()?.closeAdvancedStudio() ?? false;

/** The tools of the salon lie over it; false when they are put away already. */
export function closeUniverseOverlay(): boolean {
  const { route, universeUI } = state;
  if (route !== 'salon' || !universeUI?.open) return false;
  universeUI.open = false;
  hub.render();
  return true;
}
