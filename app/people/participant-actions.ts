import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { html, iconButton, type Markup } from '../kit';
import { friendPlayerButton } from './friend-button';
import { type Participant, participantName } from './participants';
import './participants.css';

/** The name of a participant; another person's name leads to what can be done with them. */
export function participantNameButton(player: Participant): Markup {
  const me = currentIdentity();
  if (player.id === me || player.bot) return html`<b>${participantName(player, me)}</b>`;
  const { id, name } = player;
  return html`<button type="button" class="participant-name" data-action="player-details" data-player-id="${id}" aria-label="Actions pour ${name}">${name}</button>`;
}

/** Befriending a participant and, for the host, sending one away. */
export function participantActions({ id, name }: Participant): Markup | undefined {
  const { room } = state.online;
  const me = currentIdentity();
  if (state.page.mode !== 'online' || !room || id === me) return undefined;
  return html`<span class="participant-actions"><span data-friend-slot="${id}">${friendPlayerButton(id)}</span>${
    room.hostId === me &&
    iconButton(
      `Exclure ${name} du salon`,
      'logOut',
      html`data-action="exclude-player" data-player-id="${id}" title="Exclure du salon"`,
    )
  }</span>`;
}
