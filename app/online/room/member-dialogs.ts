/*
 * Shows a member's details and lets the host exclude him in two steps. No chosen member is stored
 * between the dialogs: every button carries the player's id in its data attributes, and the
 * handlers read it from there. The room is asked only after the second button.
 */
import type { Member } from '../../../shared/protocol/room';
import { registerActions } from '../../core/actions';
import { hub } from '../../core/hub';
import { roomMessage } from '../../core/room-message';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, html } from '../../kit';
import { friendPlayerButton } from '../../people/friend-button';
import { refreshFriends } from '../friends/door';
import { synchronizeRoomView } from './session';

/**
 * Looks in the room as it is at the press. A member who has left meanwhile gives undefined, and
 * both dialogs then stay closed.
 */
const memberOf = (control: HTMLElement): Member | undefined =>
  state.online.room?.members.find(({ id }) => id === control.dataset.playerId);

/**
 * Serves both steps; only the action differs, so the id travels from the first dialog to the
 * second.
 */
const exclusion = (action: string, { id }: Member, className = '') =>
  button('Exclure du salon', action, { class: className, attrs: html`data-player-id="${id}"` });

function showMember(control: HTMLElement): void {
  const member = memberOf(control);
  if (!member) return;
  const me = currentIdentity();
  // The host can't exclude himself, and nobody else sees the button.
  const mayExclude = state.online.room!.hostId === me && member.id !== me;
  hub.modal(
    member.name,
    html`<div class="cluster"><span data-friend-slot="${member.id}">${friendPlayerButton(member.id)}</span>${
      mayExclude && exclusion('exclude-player', member)
    }</div>`,
    'player-details',
  );
  // The dialog is already open, so a failed fetch is ignored.
  if (!state.online.friendsData) refreshFriends(true).catch(() => {});
}

function askToExclude(control: HTMLElement): void {
  const member = memberOf(control);
  if (!member) return;
  hub.modal(
    `Exclure ${member.name} ?`,
    html`<p>Ce joueur sera retiré de ce salon et ne pourra plus le rejoindre.${
      state.online.room!.game && ' La partie des autres joueurs continue.'
    }</p>${exclusion('confirm-exclude-player', member, 'wide')}${button('Annuler', 'close-modal', { class: 'wide link' })}`,
    'exclude-player',
  );
}

async function excludePlayer(control: HTMLElement): Promise<void> {
  // If this fails, the lines below don't run: the dialog stays open and no success is announced.
  await roomMessage({ type: 'kick', targetId: control.dataset.playerId! });
  hub.closeModal();
  synchronizeRoomView();
  toast('Le joueur a été exclu du salon.');
}

registerActions({
  'player-details': showMember,
  'exclude-player': askToExclude,
  'confirm-exclude-player': { run: excludePlayer, waiting: 'Exclusion du joueur…' },
});
