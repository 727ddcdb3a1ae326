import type { Room } from '../../../shared/protocol/room';
import { isWelcome } from '../../core/account-session';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { emit, on } from '../../core/events';
import { sameOwner } from '../../core/owner';
import { installRoom } from '../../core/room-record';
import { state } from '../../core/state';
import { resting } from '../../kit/resting';
import { updateAdmissionRequests } from '../room/admissions';
import { leaveClosedRoom } from '../room/closed-room';
import { saysRoomIsGone } from '../room/gone';
import { showsDirectory, updatePublicRooms } from './rooms';
import { SEARCH_ACTIONS, updateSearch } from './search';

const INTERVAL = 7000;
/** By then the event stream, if there is one, has said why the player is in the room no longer. */
const EXPLAINED = 3000;

const ACTIONS: Record<string, () => Promise<void>> = {
  ...SEARCH_ACTIONS,
  refresh: () => updatePublicRooms(),
  more: () => updatePublicRooms(true),
};
registerControls({ discoveryAction: (action, control) => resting(control, ACTIONS[action]!) });

let isLooking = false;

const agreed = ({ discovery, admission, members, game }: Room) =>
  JSON.stringify([discovery, admission, members, game?.version]);

/** A waiting room stays fresh even where its event stream doesn't get through. */
async function updateWaitingRoom(): Promise<void> {
  const { room } = state.online;
  if (isLooking || !room || room.game) return;
  isLooking = true;
  const { code } = room;
  const isSame = sameOwner();
  const isHeld = () => isSame() && state.online.room?.code === code;
  try {
    const latest = await api(`/v1/rooms/${code}/presence`);
    if (isHeld() && agreed(latest) !== agreed(state.online.room!) && installRoom(latest))
      emit('korvane-discovery-update');
  } catch (error) {
    if (!saysRoomIsGone(error)) return;
    await new Promise((resolve) => setTimeout(resolve, EXPLAINED));
    if (isHeld() && !state.online.room!.game) leaveClosedRoom(code, 'Ce salon n’est plus disponible.');
  } finally {
    isLooking = false;
  }
}

/** A room that the player is in with another device calls only whoever looks for one here. */
function follow(): void {
  if (document.hidden) return;
  const { room } = state.online;
  const { route } = state.page;
  const { searchTicket } = state.discovery;
  if (room) void updateWaitingRoom();
  else if (route === 'online' || searchTicket?.status === 'searching') void updateSearch();
  if (showsDirectory()) void updatePublicRooms();
}

setInterval(follow, INTERVAL);
document.addEventListener('visibilitychange', follow);
// The server may have a place for the player at another table already.
on('korvane-social', ({ type }) => {
  if (type === 'discovery-closed') follow();
});

/** Called at every render: asks once what the page on show has not heard of yet. */
export function syncDiscoveryRoute(): void {
  if (state.page.route !== 'online' || state.online.room || !isWelcome()) return;
  if (!state.discovery.discoveryChecked) {
    state.discovery.discoveryChecked = true;
    void updateSearch();
    void updateAdmissionRequests();
  }
  const { publicLoaded, publicError, publicLoading } = state.discovery;
  if (showsDirectory() && !publicLoaded && !publicError && !publicLoading) void updatePublicRooms();
}
