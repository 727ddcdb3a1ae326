import { LOCAL_PLAYER, viewFor } from '../../shared/game';
import { hub } from '../core/hub';
import { persistSoon } from '../core/persist';
import { state } from '../core/state';
import { installOfflineTurnClock } from './offline-turn-clock';
import { recordResults } from './results';

/** The clock of the local game, one for the page's lifetime. */
export const turnClock = installOfflineTurnClock({
  state,
  persist: persistSoon,
  onTimeout: () => {
    state.table.selected = [];
    recordResults(viewFor(state.offline!, LOCAL_PLAYER));
    hub.render();
  },
  onReclaim: () => hub.render(),
});
