import type { GameView } from '../../shared/game';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { onDemand } from '../core/on-demand';
import { state } from '../core/state';
import { playsIn3d } from './device';

const host = onDemand(() => import('./host/host'));

/** What the shell calls of the 3D salon after each drawing. Games never wait for it: they have the flat table. */
export async function syncExactStudio(game?: GameView): Promise<void> {
  const isGame = state.page.route === 'game';
  if (!host.now() && (isGame || !document.querySelector('[data-room3d]'))) return;
  const synchronized = host.load().then(({ syncExactStudio }) => syncExactStudio(game));
  if (!isGame) await synchronized.catch(() => {});
}

export const waitForStudioFrame = async (): Promise<void> => host.now()?.waitForStudioFrame();

/** A game is on, or the next press may lead to one. */
const isNearTable = ({ offline, page: { route }, online: { room } }: typeof state) =>
  ['setup', 'game'].includes(route) || (['home', 'online'].includes(route) && Boolean(room || offline));

/** The page itself comes first. */
const PAUSE = 500;
let pause: ReturnType<typeof setTimeout> | undefined;

/** Has the table of the next game built while the player is still choosing. */
export function preloadSelectedGameSalon(): void {
  clearTimeout(pause);
  if (!isNearTable(state) || (state.page.route === 'game' && host.now())) return;
  pause = setTimeout(async () => {
    if (!isNearTable(state) || !playsIn3d()) return;
    // Without it the game has its flat table, and the next drawing asks again.
    const loaded = await host.load().catch(() => undefined);
    if (state.page.route === 'game') await loaded?.syncExactStudio(gameView());
    else await loaded?.prepareTable();
  }, PAUSE);
}

export const closeAdvancedStudio = (): boolean => host.now()?.closeAdvancedStudio() ?? false;

/** The tools of the salon lie over it; false when they are put away already. */
export function closeUniverseOverlay(): boolean {
  const { route } = state.page;
  const { universeUI } = state.studio;
  if (route !== 'salon' || !universeUI?.open) return false;
  universeUI.open = false;
  hub.render();
  return true;
}
