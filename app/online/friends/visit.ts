/*
 * Draws the visit page for the salon kept in `state.online.visitingSalon` and handles its back and
 * tools buttons. Nothing is fetched here: the friend requests store the salon before the visit is
 * announced. With a salon, the page is built of named parts: stage, still picture, heading, tools
 * and camera. Without one, only a way to the friends list is shown. The camera buttons carry just
 * data attributes and have no handlers in this module.
 */
import { registerControls } from '../../core/actions';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { header, html, icon, iconButton, type Markup } from '../../kit';
import { type Part, part } from '../../kit/parts';
import { salonStage } from '../../salon/universe/stage';
import { salonPicture } from '../../salon/universe/still';
import { roomSalonPreviewTools } from '../room/decor';
import './visit.css';

/**
 * A button that names its target page in `data-route`; it needs no entry in the controls below.
 */
const way = (route: string, symbol: string, text: string) =>
  html`<button type="button" class="btn" data-route="${route}">${icon(symbol)}${text}</button>`;

/** A friend's salon: its pictures, and the 3D view over them as soon as there is one. */
export function visitScreen(): Markup {
  // Empty until a visit has succeeded, and emptied again when the account changes, so this page
  // has to work without a salon.
  const { visitingSalon } = state.online;
  if (!visitingSalon)
    return html`${header('Visiter un salon', 'Choisissez un ami dans votre liste.')}${way('friends', 'users', 'Mes amis')}`;
  // `source` decides the tools: a salon shown from a room gets the room's preview tools, any other
  // the links to the friends and to the player's own salon.
  const { owner, salon, source } = visitingSalon;
  return part(
    'visit',
  )`<section class="salon-visit room-stage" aria-label="Visite du salon de ${owner.name}">${[
    salonStage('visit', 'Ouverture du salon…'),
    part('picture')`<div class="universe-still" aria-hidden="true">${salonPicture(salon)}</div>`,
    part('head')`<header>${iconButton(
      'Revenir à la page précédente',
      'back',
      html`data-visit-back`,
    )}<h1>Le salon de ${owner.name}</h1>${iconButton(
      'Outils de la visite',
      'settings',
      html`data-visit-tools aria-controls="visit-tools" aria-expanded="false"`,
    )}</header>`,
    part('tools')`<div id="visit-tools" class="panel" hidden><div class="cluster">${
      source === 'room'
        ? roomSalonPreviewTools(visitingSalon)
        : [way('friends', 'users', 'Mes amis'), way('salon', 'home', 'Mon salon')]
    }</div><p class="muted">Glissez pour tourner. Deux doigts pour déplacer et zoomer.</p></div>`,
    camera(),
  ]}</section>`;
}

/**
 * Two sets of attributes: `data-visit-camera` for zooming and moving, `data-room-view` for the
 * named views. Moving is a switch, drawn unpressed at first.
 */
const camera = (): Part =>
  part('camera')`<div class="visit-camera" role="group" aria-label="Caméra du salon">${iconButton(
    'Zoomer dans le salon',
    'plus',
    html`data-visit-camera="zoom-in"`,
  )}${iconButton('Dézoomer dans le salon', 'minus', html`data-visit-camera="zoom-out"`)}<button type="button" data-visit-camera="pan" aria-pressed="false">Déplacer</button><button type="button" data-room-view="front">Face</button><button type="button" data-room-view="top">Dessus</button><button type="button" data-room-view="reset">Recentrer</button></div>`;

// Both conditions count: on this route without a salon there is only the hint with its link, and
// nothing worth holding.
holdPageWhile(() => state.page.route === 'visit' && state.online.visitingSalon !== undefined);

registerControls({
  visitBack: () => hub.back(),
  visitTools(_, control) {
    // The panel is drawn together with the button that opens it, so it exists whenever this runs.
    const tools = document.getElementById('visit-tools')!;
    tools.hidden = !tools.hidden;
    // Read after the flip, hence the negation: a panel that has just lost `hidden` gives "true".
    control.ariaExpanded = String(!tools.hidden);
  },
});
