import { connectApplication } from './bridge';
import './game-seats';
import { buildTablesOnDemand } from './lazy-tables';
import { paceFrames } from './scheduler';
import './scroll-gestures';

/**
 * Adapts a table page to the application that shows it. To be called once the page has all its functions and before it
 * starts: what is done here replaces some of them.
 */
export function adaptPage(): void {
  paceFrames();
  buildTablesOnDemand();
  connectApplication();
}
