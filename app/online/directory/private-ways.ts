import { clamp } from '../../../shared/values';
import { registerForms } from '../../core/actions';
import { roomCodeIn } from '../../core/invitations';
import { state } from '../../core/state';
import { button, html, icon, type Markup } from '../../kit';
import { element } from '../../kit/fill';
import { privateRoomCreationFields } from '../room/private-room';
import { LISTED, ownSeat, tableAbove } from './table-above';
import './private-ways.css';

const CODE_LENGTH = 6;

/** A page drawn anew, or a code that was refused, must not cost the player the typing. */
let typedCode = '';

/** To people whom one knows: their room's code, or a room of one's own. */
export const privateWays = (): Markup =>
  html`<div class="private-ways"><form class="join-by-code stack"><h2>${icon('shield')}J’ai un code d’invitation</h2><label class="field"><span>Code du salon</span><span class="invite-code-field">${codeCards()}<input type="text" id="invite-code" maxlength="${CODE_LENGTH}" placeholder="ABCDEF" autocapitalize="characters" autocomplete="off" spellcheck="false" enterkeyhint="go" value="${typedCode}"></span></label>${button(
    'Rejoindre le salon',
    'join-room',
    { class: 'wide', iconAfter: 'arrow' },
  )}<p class="muted">Demandez le code à l’hôte du salon.</p></form>
<form class="create-room panel stitched stack">${ownTable()}<h2>Créer votre salon</h2><p class="muted">Choisissez les places, les règles et la manière de vous rejoindre.</p>${privateRoomCreationFields()}${button(
    'Créer mon salon',
    'create-room',
    { class: 'primary big wide', icon: 'plus' },
  )}</form></div>`;

/** Each letter lies on a card of its own; the field itself lies over them and is not seen. */
function codeCards(): Markup {
  const letters = [...typedCode.toUpperCase()];
  return html`<span class="code-cards" aria-hidden="true">${Array.from(
    { length: CODE_LENGTH },
    (_, index) => {
      const face = letters[index] ? 'typed' : index === letters.length && 'next';
      return html`<i${face && html` class="${face}"`}>${letters[index]}</i>`;
    },
  )}</span>`;
}

function ownTable(): Markup {
  const places = clamp(Math.round(state.privateRoomDraft?.capacity ?? 4), 2, 20);
  return html`<div class="own-table">${tableAbove(LISTED, { places, people: 1, own: true })}${ownSeat()}</div>`;
}

function type(code: string): void {
  typedCode = code;
  document.querySelector('.code-cards')?.replaceWith(element(codeCards()));
}

document.addEventListener('input', ({ target }) => {
  const { id, value } = target as HTMLInputElement;
  if (id === 'invite-code') type(value);
  if (id === 'private-room-capacity') document.querySelector('.own-table')?.replaceWith(element(ownTable()));
});

/** The field holds six characters, and would cut off the end of a code that comes with anything before it. */
document.addEventListener('paste', (event) => {
  const field = event.target as HTMLInputElement;
  const code = field.id === 'invite-code' && roomCodeIn(event.clipboardData?.getData('text') ?? '');
  if (!code) return;
  event.preventDefault();
  field.value = code;
  field.dispatchEvent(new Event('input', { bubbles: true }));
});

/** The button sends the form, not the key. */
function pressMainButton(form: HTMLFormElement): false {
  form.querySelector<HTMLElement>('[data-action="join-room"], [data-action="create-room"]')!.click();
  return false;
}
registerForms({ '.join-by-code': pressMainButton, '.create-room': pressMainButton });
