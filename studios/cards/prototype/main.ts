/*
 * Starts the page in a fixed order: the tabs' markup is put in place, the renderers are
 * registered, the handlers are attached and a first match is dealt. The wiring looks up elements
 * by id or class, so it has to follow the fills. The deal renders at once, so the renderers must
 * be known before it.
 */
import { initCards3DEvents } from './card-viewer';
import { startTutorialDrill } from './drills';
import { wireFrame } from './frame';
import { wireLobby } from './lobby';
import { startNewMatch } from './match';
import { wireMockups } from './mockups';
import { fill, onClick, onRender, openAtStart } from './page';
import { wireSimulator } from './simulator';
import { renderLobbyAndSocial, wireSocial } from './social';
import type { DrillId } from './state';
import { startStudio } from './studio';
import { renderGameTable, wireTable } from './table';
import { archTab } from './tabs/arch';
import { avatars3dTab } from './tabs/avatars3d';
import { cards3dTab } from './tabs/cards3d';
import { gameTab } from './tabs/game';
import { lobbyTab } from './tabs/lobby';
import { mockupsTab } from './tabs/mockups';
import { socialTab } from './tabs/social';
import { tutorialTab } from './tabs/tutorial';
import { renderChat, wireTalk } from './talk';

fill('view-game', gameTab);
fill('view-lobby', lobbyTab);
fill('view-tutorial', tutorialTab);
fill('view-social', socialTab);
fill('view-avatars3d', avatars3dTab);
fill('view-cards3d', cards3dTab);
fill('view-mockups', mockupsTab);
fill('view-arch', archTab);

onRender(renderGameTable);
onRender(renderLobbyAndSocial);
onRender(renderChat);

wireFrame();
onClick('btnQuickNewRound', () => startNewMatch(false));
wireTable();
wireTalk();
wireLobby();
// The buttons are collected once, after the fills; one added later would get no handler. The
// data-drill text is taken as a DrillId without a check, so the markup must hold valid names.
for (const button of document.querySelectorAll<HTMLElement>('.tutorial-launch-btn')) {
  button.addEventListener('click', () => startTutorialDrill(button.dataset.drill as DrillId));
}
wireSocial();
startStudio();
initCards3DEvents();
wireMockups();
wireSimulator();

startNewMatch(false);
// The page introduces itself with its pictures of the screens, or with what a 3D stage has ready still later.
setTimeout(() => openAtStart('mockups'), 120);
