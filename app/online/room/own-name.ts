import { LONGEST_NAME } from '../../../shared/limits';
import type { Room } from '../../../shared/protocol/room';
import { registerActions, registerForms } from '../../core/actions';
import { downloaded } from '../../core/downloaded';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { currentIdentity } from '../../core/server';
import { button, field, html, type Markup } from '../../kit';

/** The room knows the player by the account's name, which this device may not have taken over yet. */
const isNameless = ({ members }: Room) =>
  members.some(({ id, name }) => id === currentIdentity() && name === 'Joueur');

/** Everybody begins with the same name, and two of them can't be told apart at the table. */
export function ownName(room: Room, isHost: boolean): Markup | undefined {
  if (!isNameless(room)) return undefined;
  const look = isHost ? 'small' : 'small primary';
  return html`<div class="nameless"><p>Vos amis vous voient sous le nom « Joueur ».</p>${button('Choisir mon pseudo', 'choose-name', { class: look, icon: 'edit' })}</div>`;
}

/** Nobody leaves the room for it. */
const askForName = () =>
  hub.modal(
    'Choisir mon pseudo',
    html`<form id="own-name-form" class="stack">${field(
      'Pseudo',
      html`<input name="name" minlength="2" maxlength="${LONGEST_NAME}" required autocomplete="nickname" enterkeyhint="done">`,
      'Vos amis vous reconnaissent à la table.',
    )}<p class="notice error" role="alert" hidden></p><button type="submit" class="btn wide primary">Enregistrer</button></form>`,
    'own-name',
  );

async function saveName(_: HTMLFormElement, values: FormData): Promise<void> {
  const { wantedName } = await downloaded(import('../../account/profile/details'));
  const name = await wantedName(String(values.get('name')));
  change(({ profile }) => (profile.name = name));
  hub.closeModal();
  hub.render();
}

registerActions({ 'choose-name': askForName });
registerForms({ '#own-name-form': saveName });
