import { emit } from './events';

/** What can lie over the application: a running action, a dialog, the conversation, the next version of the page. */
type Cover = 'busy' | 'dialog' | 'conversation' | 'update';

const covers = new Set<Cover>();

/** Whoever covers the application says so here; nothing behind a cover can be reached until all are gone. */
export function coverApplication(cover: Cover, present: boolean): void {
  const wasHidden = isApplicationHidden();
  if (present) covers.add(cover);
  else covers.delete(cover);
  const root = document.getElementById('app');
  if (root) root.inert = covers.size > 0;
  if (wasHidden !== isApplicationHidden()) emit('korvane-application-hidden');
}

/** Something else has the player's eyes. A running action lies over nothing, and is soon over. */
export const isApplicationHidden = (): boolean => [...covers].some((cover) => cover !== 'busy');
