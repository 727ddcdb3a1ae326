import { forgetRoom } from '../core/room-record';
import { disconnectRoom } from '../core/room-stream';
import { state } from '../core/state';
import { stopCommunications } from '../online/talk/door';

/** A room knows the player who entered it, not whoever comes next. */
export function leaveRooms(): void {
  stopCommunications();
  disconnectRoom();
  forgetRoom();
  state.departedRoom = undefined;
}
