import type { Content } from '../../shared/markup';
import type { Member } from '../../shared/protocol/room';
import { currentIdentity } from '../core/server';
import { html, type Markup } from '../kit';
import { participantNameButton } from './participant-actions';
import { participantAvatar } from './participants';
import './member-row.css';

/** A member of the room: portrait, name, a line on where they are, and whatever ends the row. */
export const memberRow = (member: Member, role: Content, where: Content, end: Markup): Markup =>
  html`<li class="member-row">${participantAvatar(member, currentIdentity())}<span class="member-name"><span>${participantNameButton(member)}${role}</span><small>${where}</small></span>${end}</li>`;
