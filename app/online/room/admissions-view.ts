/*
 * Draws both sides of asking for a place in a room: the player's own requests and the directory
 * buttons, and the host's entry settings and queue. It reads shared state and returns markup,
 * sending nothing itself. Buttons carry their action and id in data attributes, by which the
 * admissions module finds what to run. Countdowns are given the record that their deadline came
 * with, so that they follow the server's clock rather than the device's.
 */
import type { DirectoryRow, OwnRequest, OwnRequests } from '../../../shared/protocol/discovery';
import type { Admission, AdmissionRequest, Room } from '../../../shared/protocol/room';
import { state } from '../../core/state';
import { choices, field, html, icon, type Markup, pill } from '../../kit';
import { countdown } from '../../kit/countdown';
import { reserved } from './invitation';
import './admissions.css';

/**
 * Stands in until a first answer has been stored, so the views need no case of their own for it.
 */
const NONE: OwnRequests = { requests: [] };

const STATES: Record<OwnRequest['state'], string> = {
  pending: 'En attente de l’hôte',
  accepted: 'Votre place est réservée',
  declined: 'Demande refusée',
  cancelled: 'Demande annulée',
  expired: 'Demande expirée',
  unavailable: 'Salon indisponible',
  joined: 'Salon rejoint',
};

/** Nobody wants to hear each second. */
const timeLeft = (until: number, record: OwnRequests | Room) =>
  html`<span class="countdown" aria-hidden="true">${countdown(until, record)} s</span>`;

/**
 * These two states can still lead into the room. The same test decides how long the admissions
 * module keeps asking, so a state added here also prolongs that.
 */
export const isActive = ({ state }: OwnRequest): boolean => state === 'pending' || state === 'accepted';

/**
 * Attributes for a button, not a whole element. The names must match what the admissions module
 * reads: the action picks the handler, and the request id is passed to it.
 */
const control = (action: string, id: string) =>
  html`type="button" data-admission-action="${action}" data-request-id="${id}"`;

/** What the player has asked of other hosts, and what has come of it. */
export function admissionRequests(): Markup {
  const { admissions = NONE } = state.discovery;
  const { requests } = admissions;
  const active = requests.filter(isActive);
  // Shown only when nothing is active. Cancelled and joined requests are left out, since the
  // player brought those about and needs no notice.
  const last = requests.find((request) => ['declined', 'expired', 'unavailable'].includes(request.state));
  // The live region stays in place even when empty, so that a change inside it can be announced.
  return html`<div class="own-requests" aria-live="polite">${
    active.length ? active.map((request) => activeRequest(request, admissions)) : last && lastRequest(last)
  }</div>`;
}

function activeRequest(
  { id, state, roomName, expiresAt, otherSession }: OwnRequest,
  admissions: OwnRequests,
): Markup {
  const isAccepted = state === 'accepted';
  let advice = 'L’hôte dispose de deux minutes pour vous répondre.';
  // Another session outranks the state: even an accepted place can't be taken up from this device,
  // so the advice to join would mislead.
  if (otherSession) advice = 'Ouvrez l’appareil qui a envoyé la demande pour rejoindre.';
  else if (isAccepted) advice = 'Rejoignez avant la fin de la réservation.';
  // Joining is offered once accepted and disabled if another session asked; cancelling stays
  // possible in both cases.
  return html`<section class="own-request panel">${icon(isAccepted ? 'check' : 'clock')}<div><small>${STATES[state]}</small><h2>${roomName}</h2><p>${advice} ${timeLeft(expiresAt, admissions)}</p></div><div class="cluster">${
    isAccepted &&
    html`<button class="btn primary" ${control('join', id)}${otherSession && html` disabled`}>Rejoindre</button>`
  }<button class="btn" ${control('cancel', id)}>Annuler</button></div></section>`;
}

/** Wherever the player waits for the answer: the place is kept for two minutes only. */
reserved.call = () => {
  const { admissions = NONE } = state.discovery;
  // A place reserved for another device is passed over, as it could not be joined from here.
  const place = admissions.requests.find(({ state, otherSession }) => state === 'accepted' && !otherSession);
  // No notice inside a room, nor on the online page, which shows the request itself.
  if (!place || state.online.room || state.page.route === 'online') return undefined;
  const { id, roomName, expiresAt } = place;
  // The id goes first, beside the markup, so that the notice can be told apart from that of
  // another request.
  return [
    id,
    html`<p><b>${STATES.accepted}</b><small>${roomName} · ${timeLeft(expiresAt, admissions)}</small></p><div class="cluster"><button class="btn small" ${control('join', id)}>Rejoindre</button><button class="btn link small" ${control('cancel', id)}>Annuler</button></div>`,
  ];
};

/**
 * Also the text of the toast in the admissions module, so both places word an outcome alike.
 */
export const standing = ({ state, roomName }: OwnRequest): string => `${STATES[state]} · ${roomName}`;

const lastRequest = (request: OwnRequest) =>
  html`<p class="notice" role="status">${icon('info')}<span>${standing(request)}. ${
    request.reason || 'Vous pouvez choisir un autre salon ou demander une nouvelle place.'
  }</span></p>`;

/** Rooms of servers that say nothing of it let people in as their kind does. */
export const policyOf = ({ admission, discovery }: Room): Admission =>
  admission ?? { mode: discovery ? 'public' : 'private', open: true, requests: [] };

const MODES = { public: 'Public', request: 'Sur demande', private: 'Par code' };
/**
 * Public is no choice here: the host of a room outside the directory's own kinds switches between
 * these two.
 */
const VISIBILITIES = [
  ['private', 'Privé non répertorié · code ou invitation'],
  ['request', 'Privé visible · autorisation de l’hôte'],
] as const;

/** How the host lets people in, for a room that waits. */
export function roomAdmissionControls(room: Room, isHost: boolean): Markup | undefined {
  // Settings make sense only for a waiting room, and a match gets none even then.
  if (!isHost || room.game || room.discovery?.kind === 'match') return undefined;
  // A room without its own policy gets the derived one: private and open if it has no discovery
  // record, which leaves the visibility choice but no button to suspend entries.
  const { mode, open } = policyOf(room);
  // A room with a discovery record gets a fixed sentence instead of the choice. The toggle is
  // pressed while entries are suspended, hence the negated flag, and its text names what a click
  // will do.
  return html`<section class="room-admission stack"><div class="lobby-heading"><h2>Entrées du salon</h2>${pill(MODES[mode])}</div>${
    room.discovery
      ? html`<p class="muted">${open ? 'Les joueurs peuvent rejoindre directement.' : 'Les entrées publiques sont fermées.'}</p>`
      : html`${field(
          'Visibilité',
          html`<select data-admission-mode>${choices(VISIBILITIES, mode)}</select>`,
          mode === 'request'
            ? 'Seuls le nom, les places et les règles sont visibles dans l’annuaire.'
            : 'Votre salon n’apparaît pas dans l’annuaire.',
        )}`
  }${
    mode !== 'private' &&
    html`<button type="button" class="btn" data-admission-action="toggle" aria-pressed="${String(!open)}">${
      open ? html`${icon('pause')}Suspendre les entrées` : html`${icon('play')}Rouvrir les entrées`
    }</button>`
  }</section><hr>`;
}

/** Whoever asks for a place waits two minutes at most: the host sees it at once. */
export function entryRequests(room: Room, isHost: boolean): Markup | undefined {
  // In the other modes nobody has to be let in, so the host sees no queue at all.
  if (!isHost || policyOf(room).mode !== 'request') return undefined;
  return html`<section class="panel" aria-label="Demandes d’entrée">${queue(room)}</section>`;
}

function queue(room: Room): Markup {
  const { requests, open } = policyOf(room);
  // Accepted requests stay in the list but are not counted: with two pending and one accepted,
  // three rows stand under a 2.
  const waiting = requests.filter(({ state }) => state === 'pending').length;
  return html`<div class="lobby-heading"><h2>Demandes d’entrée</h2>${pill(waiting, waiting ? 'warn' : '')}</div>${
    requests.length
      ? html`<ul class="rows">${requests.map((request) => hostRequest(request, room))}</ul>`
      : html`<p class="muted">${open ? 'Les prochaines demandes apparaîtront ici.' : 'Les demandes sont suspendues.'}</p>`
  }`;
}

function hostRequest({ id, user, state, expiresAt }: AdmissionRequest, room: Room): Markup {
  // An accepted request has nothing left to decide, so a label takes the place of the two buttons.
  const isAccepted = state === 'accepted';
  // The name is repeated in the button labels, because several rows would otherwise offer
  // identical buttons to a screen reader.
  return html`<li class="entry-request"><p><b>${user.name}</b><small>${isAccepted ? 'Place réservée' : 'Demande en attente'} · ${timeLeft(expiresAt, room)}</small></p>${
    isAccepted
      ? pill('Acceptée', 'good')
      : html`<div class="cluster"><button class="btn small primary" ${control('accept', id)} aria-label="Accepter ${user.name}">Accepter</button><button class="btn small" ${control('decline', id)} aria-label="Refuser ${user.name}">Refuser</button></div>`
  }</li>`;
}

/**
 * The open state is missing on purpose: the lookup then falls through to the label of the action.
 */
const CLOSED: Partial<Record<DirectoryRow['state'], string>> = {
  playing: 'Partie en cours',
  closed: 'Entrées suspendues',
  full: 'Salon complet',
  'host-away': 'Hôte absent',
};

/** The way into a room of the directory. One request at a time: while one is open, the other rooms wait. */
export function directoryRoomAction(
  { roomId, name, mode, state: roomState }: DirectoryRow,
  isSignedIn: boolean,
): Markup {
  // Before a first answer there is no list, and no room is held back by it.
  const active = state.discovery.admissions?.requests.find(isActive);
  // The row of the requested room tells how the request stands instead of offering a second one.
  if (active?.roomId === roomId) {
    return active.state === 'accepted' ? pill('Place réservée', 'good') : pill('Demande envoyée', 'warn');
  }
  // These values are keys of the directory handlers in the admissions module and must stay in step
  // with them.
  const action = mode === 'request' ? 'request' : 'join';
  // The room's state outranks its mode: a full room that takes requests reads "Salon complet", an
  // open one "Demander une place".
  const label = CLOSED[roomState] ?? (mode === 'request' ? 'Demander une place' : 'Rejoindre');
  // An active request can only be for another room here, since its own row has returned above. It
  // blocks this button even if the room is open.
  const isClosed = !isSignedIn || roomState !== 'open' || active;
  return html`<button type="button" class="btn small" data-directory-room="${roomId}" data-directory-action="${action}" aria-label="${label} · ${name}"${isClosed && html` disabled`}>${label}</button>`;
}
