import { older } from './state';

// All that the application knows of this room. It comes with the first download, so everything else is fetched when
// it is asked for.

/** The page of a place that no other screen belongs to. */
export const clubHome = async () => (await import('./club/home')).clubHome;

/** Ends Pimlo's advice in the first frame; false when he gave none. */
export function endAdvice(): boolean {
  const wasOpen = older.mascotOpen;
  older.mascotOpen = false;
  return wasOpen;
}
