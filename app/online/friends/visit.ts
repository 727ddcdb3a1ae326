import { registerControls } from '../../core/actions';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { roomAsset } from '../../core/theme';
import { header, html, icon, iconButton, type Markup } from '../../kit';
import './visit.css';

const way = (route: string, symbol: string, text: string) =>
  html`<button type="button" class="btn" data-route="${route}">${icon(symbol)}${text}</button>`;

/** A friend's salon, as its picture. */
export function visitScreen(): Markup {
  const { visitingSalon } = state;
  if (!visitingSalon)
    return html`${header('Visiter un salon', 'Choisissez un ami dans votre liste.')}${way('friends', 'users', 'Mes amis')}`;
  const { owner, salon } = visitingSalon;
  return html`<section class="salon-visit" aria-label="Visite du salon de ${owner.name}"><img class="salon-stage" src="${roomAsset(salon)}" alt="">
<header>${iconButton('Revenir à la page précédente', 'back', html`data-visit-back`)}<h1>Le salon de ${owner.name}</h1>${iconButton(
    'Outils de la visite',
    'settings',
    html`data-visit-tools aria-controls="visit-tools" aria-expanded="false"`,
  )}</header>
<div id="visit-tools" class="panel cluster" hidden>${way('friends', 'users', 'Mes amis')}${hub.isReady('salon') && way('salon', 'home', 'Mon salon')}</div></section>`;
}

registerControls({
  visitBack: () => hub.back(),
  visitTools(_, control) {
    const tools = document.getElementById('visit-tools')!;
    tools.hidden = !tools.hidden;
    control.ariaExpanded = String(!tools.hidden);
  },
});
