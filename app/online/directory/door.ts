import { state } from '../../core/state';

/** Called at every render: brings what the route on show needs. */
export function syncDiscoveryRoute(): void {
  if (state.page.route !== 'online') return;
  // Without a connection there is nothing to ask either.
  import('./follow').then((follow) => follow.syncDiscoveryRoute()).catch(() => {});
}
