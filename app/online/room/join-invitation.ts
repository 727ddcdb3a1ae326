/*
 * Moves the player to the server and room of an invitation, and back again if that fails. The
 * fields bound to the old server are noted first, then the streams stop, the server changes and
 * join asks for the place. A failure puts the noted fields back and reconnects the former room
 * before the error goes on to the caller.
 */
import { isActivePlayer } from '../../../shared/game';
import { gameView } from '../../core/game-view';
import { hub } from '../../core/hub';
import type { Invitation } from '../../core/invitations';
import { persist } from '../../core/persist';
import { connectRoom, disconnectRoom } from '../../core/room-stream';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { endFirstRun } from '../../screens/onboarding/onboarding';
import { stopCommunications } from '../talk/door';
import { join } from './entry';
import { isShutOut } from './gone';
import { synchronizeRoomView } from './session';
import { takePlace, type Word } from './take-place';

/** What an invitation to another server replaces. */
const serverFields = () => {
  const { server, entitlements, ownedDecks, catalogPublication, inventoryAccess } = state;
  return { server, entitlements, ownedDecks, catalogPublication, inventoryAccess };
};

export async function joinInvitation(invitation?: Invitation): Promise<void> {
  if (!invitation) return;
  hub.closeModal();
  // Who is still playing a game is only shown the online page, and the invitation stays pending.
  if (isActivePlayer(gameView(), currentIdentity())) hub.navigate('online');
  else await takePlace((word) => follow(invitation, word));
}

async function follow(invitation: Invitation, word: Word): Promise<void> {
  const before = serverFields();
  stopCommunications();
  disconnectRoom();
  // The path that join posts to names no server, so the change must come first.
  state.server = invitation.server;
  // Another one may have come meanwhile.
  if (state.online.pendingInvitation === invitation) state.online.pendingInvitation = undefined;
  persist();
  try {
    await join(invitation.code, word);
    if (endFirstRun()) hub.render();
  } catch (error) {
    Object.assign(state, before);
    // A room that is closed to this player isn't offered again. Otherwise the invitation returns,
    // unless a newer one has taken its place meanwhile.
    if (!isShutOut(error)) state.online.pendingInvitation ??= invitation;
    persist();
    if (state.online.room) connectRoom(state.online.room.code, synchronizeRoomView);
    hub.render();
    throw error;
  }
}
