import { endedGuest } from '../../account/ended-guest';
import { registerForms } from '../../core/actions';
import { hub } from '../../core/hub';
import { roomCodeIn } from '../../core/invitations';
import { button, field, header, html, icon, type Markup } from '../../kit';
import { online } from '../room/lobby';
import { privateRoomCreationFields } from '../room/private-room';
import '../room/closed-room';
import './community.css';

/** A page drawn anew, or a code that was refused, must not cost the player the typing. */
let typedCode = '';

/** The online page: the room that the player is in, or the ways into one. */
export const communityScreen = (): Markup => online() ?? entrance();

const entrance = () =>
  html`<div class="community stack">${header(
    'Jouer en ligne',
    'Votre table, vos amis, vos prochains adversaires.',
    hub.isReady('friends')
      ? html`<button type="button" class="btn link" data-route="friends">${icon('users')}Mes amis</button>`
      : undefined,
  )}${endedGuest() ?? waysIn()}</div>`;

const waysIn = () =>
  html`<div class="screen-grid"><section class="panel stitched stack"><h2>Créer votre salon</h2><p class="muted">Choisissez les places, les règles et la manière de vous rejoindre.</p>${privateRoomCreationFields()}${button(
    'Créer mon salon',
    'create-room',
    { class: 'primary big wide', icon: 'plus' },
  )}</section>
<form class="join-by-code stack"><h2>${icon('shield')}J’ai un code d’invitation</h2>${field(
    'Code du salon',
    html`<input type="text" id="invite-code" maxlength="6" placeholder="ABCDEF" autocapitalize="characters" autocomplete="off" spellcheck="false" enterkeyhint="go" value="${typedCode}">`,
  )}${button('Rejoindre le salon', 'join-room', { class: 'wide', iconAfter: 'arrow' })}<p class="muted">Demandez le code à l’hôte du salon.</p></form></div>`;

document.addEventListener('input', ({ target }) => {
  const { id, value } = target as HTMLInputElement;
  if (id === 'invite-code') typedCode = value;
});

/** The field holds six characters, and would cut off the end of a code that comes with anything before it. */
document.addEventListener('paste', (event) => {
  const field = event.target as HTMLInputElement;
  const code = field.id === 'invite-code' && roomCodeIn(event.clipboardData?.getData('text') ?? '');
  if (!code) return;
  event.preventDefault();
  field.value = code;
  typedCode = code;
});

registerForms({ '.join-by-code': (form) => form.querySelector('button')!.click() });
