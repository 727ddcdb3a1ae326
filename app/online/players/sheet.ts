/*
 * Shows one found player in a dialog and keeps it up to date. Opening selects the player in the
 * shared cache; repainting draws the content anew from that selection, and closing clears it. The
 * content depends on the friendship, on whether the player can be invited and on the state of
 * one's own room. Its buttons carry actions and ids, and the error of the last action stands at
 * the bottom.
 */
import type { Relation } from '../../../shared/protocol/friends';
import type { FoundPlayer } from '../../../shared/protocol/people';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { html, icon, type Markup, pill } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { fill } from '../../kit/fill';
import { rememberFocus, restoreFocus } from '../../kit/focus';
import { portraitCard } from '../../people/portrait-card';
import { syncRemoteAvatars } from '../../people/remote-photos';
import { errorLine, playerAction } from './markup';
import { current } from './network';
import './sheet.css';

/**
 * Tells this dialog from others, so that closing or repainting the sheet never touches a different
 * dialog.
 */
const KIND = 'player';

const RELATIONS: Record<Relation, string> = {
  friends: 'Dans vos amis',
  outgoing: 'Demande envoyée',
  incoming: 'Demande reçue',
  none: 'Vous ne vous connaissez pas encore',
};

/** Who a found player is, and what can be done with them. */
export function openSheet(id: string): void {
  const cache = current();
  // This is the same object as in `players`, not a copy: a relation changed by `followFriendships`
  // shows at the next repaint. An unknown id clears the selection and opens nothing.
  cache.selected = cache.players.find((player) => player.id === id);
  // The error is shared by all actions, so one left from another player must not appear on this
  // sheet.
  cache.errors.action = '';
  if (!cache.selected) return;
  const sheet = html`<div class="player-sheet">${content(cache.selected)}</div>`;
  hub.modal(cache.selected.name, sheet, KIND, 'Fermer la fiche du joueur');
}

export function closeSheet(): void {
  current().selected = undefined;
  if (hub.dialogKind() === KIND) hub.closeModal();
}

/** Brings the open sheet in line with what has just changed. */
export function paintSheet(): void {
  const sheet = document.querySelector('.player-sheet');
  const { selected } = current();
  if (!sheet || !selected || hub.dialogKind() !== KIND) return;
  // Filling the sheet replaces its elements, so the focus is noted before and given back after;
  // otherwise keyboard users would lose their place with each change.
  const focus = rememberFocus(sheet);
  fill(sheet, content(selected));
  syncRemoteAvatars();
  restoreFocus(sheet, focus);
}

function content(player: FoundPlayer): Markup {
  const { bio, languages, relation } = player;
  return html`${portraitCard(player)}<div class="player-facts"><p>${RELATIONS[relation]}</p>${presence(player)}</div>${
    bio && html`<p class="player-bio">${bio}</p>`
  }${languages && html`<p class="muted">${languages}</p>`}${invitation(player)}${friendship(player)}${protection(player)}${errorLine(current().errors.action)}`;
}

function presence({ presence: shared }: FoundPlayer): Markup {
  // Missing presence means that it isn't shared, which must not be shown as being offline.
  if (!shared) return html`<p class="muted">Présence non partagée.</p>`;
  return shared.online ? pill(html`<i class="presence-dot"></i>En ligne`, 'good') : pill('Hors ligne');
}

function invitation({ id, canInvite }: FoundPlayer): Markup {
  if (!canInvite) return html`<p class="muted">Ce joueur ne reçoit pas vos invitations de partie.</p>`;
  // An invitation needs an online room whose game hasn't begun; otherwise the button leads to
  // opening a room.
  const waitsForPlayers = state.page.mode === 'online' && state.online.room && !state.online.room.game;
  return waitsForPlayers
    ? html`<button type="button" class="btn primary" ${playerAction('invite', id)}>${icon('play')}Inviter à ma partie</button>`
    : html`<button type="button" class="btn link" data-route="online">Ouvrir un salon pour inviter${icon('arrow')}</button>`;
}

/**
 * Friends and players already asked get no button here: for them the result is `false`.
 */
function friendship({ id, relation }: FoundPlayer): Markup | false {
  const offer = (action: string, symbol: string, text: string) =>
    html`<button type="button" class="btn" ${playerAction(action, id)}>${icon(symbol)}${text}</button>`;
  if (relation === 'none') return offer('friend-request', 'plus', 'Ajouter comme ami');
  return relation === 'incoming' && offer('friend-accept', 'check', 'Accepter l’amitié');
}

/**
 * The player's id is part of the disclosure's key, so each player has one of their own. The report
 * button carries the name as well, as `openReport` takes both.
 */
const protection = ({ id, name }: FoundPlayer) =>
  disclosure(
    `player-protection-${id}`,
    'Protection et signalement',
    undefined,
    html`<p class="muted">Bloquer retire l’amitié et ferme les demandes et invitations entre vous.</p><button type="button" class="btn" ${playerAction('block', id)} data-blocked="true">${icon('lock')}Bloquer ce joueur</button><button type="button" class="btn link" ${playerAction('report', id)} data-player-name="${name}">${icon('flag')}Signaler ce joueur</button>`,
  );
