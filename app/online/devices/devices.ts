/*
 * Draws the player's signed-in sessions and disconnects the ticked ones in two steps. Everything
 * hangs on the cache that `current()` returns: a tick changes `selectedSessions`, the first button
 * sets `revokeConfirm`, and only then is the button drawn that sends the ids. Asking and
 * cancelling redraw through `refreshNetwork()`, while a tick refills just the part below the list.
 */
import type { SignedInDevices } from '../../../shared/protocol/people';
import { registerFields } from '../../core/actions';
import { api } from '../../core/api';
import { header, html, icon, iconButton, type Markup, pill } from '../../kit';
import { fill } from '../../kit/fill';
import { shortMoment } from '../../kit/moment';
import { addPlayerActions, type Change, changing } from '../players/change';
import { errorLine, playerAction } from '../players/markup';
import { current, hasSession, load, refreshNetwork } from '../players/network';
import './devices.css';

type Device = SignedInDevices['sessions'][number];

/** Where the player is signed in, and how to disconnect a device from afar. */
export function playerDevicesScreen(): Markup {
  const { errors } = current();
  return html`<div class="devices stack">${header('Mes appareils', 'Consultez et déconnectez vos sessions Korvane.')}${
    hasSession()
      ? html`${errorLine(errors.devices)}<section class="panel stitched stack"><header><h2>Sessions actives</h2>${iconButton(
          'Actualiser mes sessions',
          'refresh',
          playerAction('refresh-devices'),
        )}</header>${list()}</section>${errorLine(errors.action)}`
      : html`<p>Connectez-vous pour gérer vos sessions.</p><button type="button" class="btn primary" data-account-mode="login">Se connecter</button>`
  }</div>`;
}

function list(): Markup {
  const { devices, loading } = current();
  // No list and an empty list are two cases: here nothing has been loaded, so the text depends on
  // whether a load is running, while an empty array below is an answer.
  if (!devices)
    return html`<p class="muted" role="status">${loading.devices ? 'Chargement des sessions…' : 'Actualisez la liste.'}</p>`;
  if (devices.length === 0) return html`<p class="muted">Aucune session disponible.</p>`;
  return html`<ul class="rows">${devices.map(row)}</ul><p class="muted">Un même appareil peut ouvrir plusieurs sessions. Votre session actuelle reste connectée.</p><div class="cluster" data-session-selection>${selection()}</div>`;
}

function row({ id, current: isCurrent, platform, device, lastSeen, createdAt, expiresAt }: Device): Markup {
  // Read from the cache and not from the old box, so that a redraw of the list keeps the ticks.
  const isChosen = current().selectedSessions.has(id);
  // The box of the current session is disabled, so the player cannot pick the session in use from
  // this list.
  return html`<li><label class="device"><input type="checkbox" data-player-session="${id}"${isChosen && html` checked`}${isCurrent && html` disabled`}>${icon(
    platform === 'android' ? 'phone' : 'monitor',
  )}<span><b>${device ?? 'Session non identifiée'}</b>${isCurrent && pill('Cet appareil', 'good')}<small>${activity(lastSeen, createdAt)}</small>${
    expiresAt && html`<small>Expire le ${shortMoment(expiresAt)}</small>`
  }</span></label></li>`;
}

function activity(lastSeen?: number, createdAt?: number): string {
  // The last activity goes before the opening time; a missing or zero moment falls through to the
  // next text.
  if (lastSeen) return `Dernière activité : ${shortMoment(lastSeen)}`;
  return createdAt ? `Ouverte le ${shortMoment(createdAt)}` : 'Date non disponible';
}

function selection(): Markup {
  const { selectedSessions, revokeConfirm } = current();
  // With three chosen the button ends in "(3)"; with none it is disabled and shows no number.
  const { size } = selectedSessions;
  return revokeConfirm
    ? html`<p>Déconnecter ${size} session(s) ? Ces appareils devront se reconnecter.</p><button type="button" class="btn danger" ${playerAction('confirm-revoke')}>Confirmer la déconnexion</button><button type="button" class="btn link" ${playerAction('cancel-revoke')}>Annuler</button>`
    : html`<button type="button" class="btn" ${playerAction('revoke-sessions')}${size === 0 && html` disabled`}>Déconnecter la sélection${size > 0 && ` (${size})`}</button>`;
}

/** Only the selection is drawn anew: the box keeps the focus. */
function choose(id: string, isChosen: boolean): void {
  const cache = current();
  if (isChosen) cache.selectedSessions.add(id);
  else cache.selectedSessions.delete(id);
  // A changed selection takes the question back, because the number that the player was asked to
  // confirm no longer holds.
  cache.revokeConfirm = false;
  const place = document.querySelector('[data-session-selection]');
  // The place may be absent from the page; the selection in the cache has changed all the same.
  if (place) fill(place, selection());
}

/**
 * Makes the handler of a button: true brings up the question, false takes it back, and neither
 * touches the selection.
 */
const askToConfirm = (isAsked: boolean) => () => {
  current().revokeConfirm = isAsked;
  refreshNetwork();
};

const disconnect: Change = async (_, { cache, isHere }) => {
  // Sent as an array, since `JSON.stringify` would turn a Set into an empty object.
  await api('/v1/me/sessions', 'POST', { ids: [...cache.selectedSessions] });
  // When `isHere()` says no after the wait, the cache stays as it is and no message is returned.
  if (!isHere()) return undefined;
  // Cleared only after the request has succeeded: if it throws, this function leaves the ticks in
  // place.
  cache.selectedSessions.clear();
  cache.revokeConfirm = false;
  await load('devices', true);
  return 'Les sessions sélectionnées sont déconnectées.';
};

addPlayerActions({
  'refresh-devices': () => load('devices', true),
  'revoke-sessions': askToConfirm(true),
  'cancel-revoke': askToConfirm(false),
  'confirm-revoke': changing(disconnect, () => load('devices', true)),
});
registerFields({ playerSession: (id, field) => choose(id, (field as HTMLInputElement).checked) });
