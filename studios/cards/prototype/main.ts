import { wireFrame } from './frame';
import { fill } from './page';
import { wireSimulator } from './simulator';
import { archTab } from './tabs/arch';
import { avatars3dTab } from './tabs/avatars3d';
import { cards3dTab } from './tabs/cards3d';
import { gameTab } from './tabs/game';
import { lobbyTab } from './tabs/lobby';
import { mockupsTab } from './tabs/mockups';
import { socialTab } from './tabs/social';
import { tutorialTab } from './tabs/tutorial';

fill('view-game', gameTab);
fill('view-lobby', lobbyTab);
fill('view-tutorial', tutorialTab);
fill('view-social', socialTab);
fill('view-avatars3d', avatars3dTab);
fill('view-cards3d', cards3dTab);
fill('view-mockups', mockupsTab);
fill('view-arch', archTab);

wireFrame();
wireSimulator();
