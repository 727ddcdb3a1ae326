import { registerControls } from '../../core/actions';
import { downloaded } from '../../core/downloaded';
import { sameView } from '../../core/same-view';
import { state } from '../../core/state';

const PAGES = ['help', 'notifications', 'legal'];

/** Called at every render: brings what the service pages on show need. */
export function syncServiceRoute(): void {
  if (!PAGES.includes(state.page.route)) return;
  // Without a connection the page itself says that it could not come.
  import('../resources').then(({ syncServiceRoute: sync }) => sync()).catch(() => {});
}

registerControls({
  async reportPlayer() {
    const isHere = sameView();
    const { openReport } = await downloaded(import('./report'));
    if (isHere()) openReport();
  },
});
