/** What can lie over the application: a running action, a dialog, the conversation, the next version of the page. */
type Cover = 'busy' | 'dialog' | 'conversation' | 'update';

const covers = new Set<Cover>();

/** Whoever covers the application says so here; nothing behind a cover can be reached until all are gone. */
export function coverApplication(cover: Cover, present: boolean): void {
  if (present) covers.add(cover);
  else covers.delete(cover);
  const root = document.getElementById('app');
  if (root) root.inert = covers.size > 0;
}
