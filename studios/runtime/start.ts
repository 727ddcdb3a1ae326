import { connectApplication } from './bridge';
import './game-seats';
import { page } from '../page';
import { buildTablesOnDemand } from './lazy-tables';
import './natural/decorations/build';
import { offerNaturalRoom } from './natural/room';
import { paceFrames } from './scheduler';
import './scroll-gestures';
import { standsAlone } from './state';

/**
 * Inside the application the page waits with its first picture until it is told what to show: a picture that nobody
 * sees would cost a slow phone a second.
 */
function waitForApplication(): void {
  const loop = page.animate;
  page.animate = () => {
    page.animate = loop;
    requestAnimationFrame(loop);
  };
  page.kvStudioRunning!(false);
}

/**
 * Adapts a table page to the application that shows it. To be called once the page has all its functions and before it
 * starts: what is done here replaces some of them.
 */
export function adaptPage(): void {
  paceFrames();
  buildTablesOnDemand();
  offerNaturalRoom();
  connectApplication();
  if (!standsAlone()) waitForApplication();
}
