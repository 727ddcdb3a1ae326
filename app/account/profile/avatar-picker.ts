/*
 * Draws the choice of portrait or own photo and saves each choice as soon as it is made. Every
 * edit goes through `keep`, which changes the profile and then draws the page anew. The pressed
 * filter and the notice are not in `state`: they live in the document, and `avatarPicker` reads
 * them back from there before it is replaced. A photo takes longer, as it is checked, prepared and
 * only then saved, so a later choice can overtake it.
 */
import type { Profile } from '../../../shared/protocol/session';
import { registerControls, registerFields } from '../../core/actions';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { filters, html, icon, type Markup } from '../../kit';
import './avatar-picker.css';
import { profileAvatar } from '../../people/avatar';
import { PROFILE_AVATARS } from '../../people/avatars';
import { checkPhoto, preparePhoto } from './photo';

const FAMILIES = [
  ['all', 'Tous'],
  ['anime', 'Anime'],
  ['toon', 'Personnages'],
  ['classic', 'Initiales'],
] as const;

const shown = (selector: string) => document.querySelector<HTMLElement>(`#profile-avatars ${selector}`);

/** The own photo and all portraits; what is chosen counts at once. */
export function avatarPicker(): Markup {
  const { profile } = state;
  // On the first drawing no filter is in the document yet, so the whole gallery is shown.
  const family = shown('[data-avatar-filter][aria-pressed=true]')?.dataset.avatarFilter ?? 'all';
  const portraits = PROFILE_AVATARS.filter(({ group }) => family === 'all' || group === family);
  return html`<fieldset id="profile-avatars" class="stack"><legend>Votre avatar ou votre photo</legend>
<div class="photo-choice">${profileAvatar()}<div><label class="btn">${icon('plus')}Choisir une photo<input type="file" accept="image/*" class="visually-hidden" aria-label="Choisir une photo de profil" data-profile-photo></label>${
    profile.avatarPhoto &&
    html`<button type="button" class="btn link" data-remove-profile-photo>Retirer ma photo</button>`
  }<p class="notice" role="status">${shown('.notice')?.textContent}</p></div></div>
${filters('Famille d’avatars', 'data-avatar-filter', FAMILIES, family)}
<div class="avatar-gallery">${profile.avatarPhoto && choice('photo', 'Ma photo', profileAvatar({ ...profile, avatar: 'photo' }))}${portraits.map(
    ({ id, name, group }) =>
      choice(
        id,
        name,
        profileAvatar({ name, avatar: id }, 'gallery-avatar'),
        html` data-avatar-group="${group}"`,
      ),
  )}</div></fieldset>`;
}

const choice = (id: string, name: string, portrait: Markup, attrs?: Markup) =>
  html`<label${attrs}><input type="radio" name="avatar" data-avatar value="${id}" class="visually-hidden"${
    id === state.profile.avatar && html` checked`
  }><span aria-hidden="true">${portrait}${icon('check')}</span>${name}</label>`;

function tell(sentence: string): void {
  const status = shown('.notice');
  if (status) status.textContent = sentence;
}

/** True when the device has kept it. */
function keep(edit: (profile: Profile) => void): boolean {
  const isKept = change(({ profile }) => edit(profile));
  hub.render();
  return isKept;
}

function removePhoto(): void {
  // The notice is emptied before the profile changes, because the drawing inside `keep` copies
  // whatever text stands there.
  tell('');
  keep((profile) => {
    delete profile.avatarPhoto;
    // Without a photo the value 'photo' would point at nothing, so the avatar falls back to
    // 'gold'. A portrait chosen earlier stays.
    if (profile.avatar === 'photo') profile.avatar = 'gold';
  });
}

function chooseAvatar(value: string): void {
  // 'photo' counts only while a photo is stored, and any other value must be the id of a listed
  // portrait; the rest is ignored.
  const isKnown =
    value === 'photo' ? state.profile.avatarPhoto : PROFILE_AVATARS.some(({ id }) => id === value);
  if (isKnown) keep((profile) => (profile.avatar = value));
}

function showFamily(_: string, filter: HTMLElement): void {
  // The pressed state has to be set before the render, since the new drawing takes its family from
  // it.
  for (const other of filter.parentElement!.children) other.ariaPressed = String(other === filter);
  hub.render();
}

let latest: File | undefined;

async function takePhoto(field: HTMLInputElement): Promise<void> {
  const file = field.files?.[0];
  if (!file) return;
  // The same photo may be chosen again.
  field.value = '';
  latest = file;
  try {
    checkPhoto(file);
    tell('Préparation de la photo…');
    const avatarPhoto = await preparePhoto(file);
    // If a second photo was chosen while the first was being prepared, `latest` is already the
    // second, and the first result is dropped.
    if (file !== latest) return;
    const isKept = keep((profile) => Object.assign(profile, { avatar: 'photo', avatarPhoto }));
    tell(isKept ? 'Photo enregistrée sur cet appareil.' : '');
    if (isKept) toast('Votre photo de profil a été mise à jour.');
  } catch (error) {
    tell((error as Error).message);
  }
}

registerFields({
  profilePhoto: (_, field) => takePhoto(field as HTMLInputElement),
  avatar: (_, { value }) => chooseAvatar(value),
});
registerControls({ removeProfilePhoto: removePhoto, avatarFilter: showFamily });
/** The last press has opened the device's photos, which lie over the page. */
let isChoosing = false;
holdPageWhile(() => isChoosing);
// A phone puts the page to sleep while a photo is chosen. When it wakes up the page is drawn anew, and what the
// old field has to say no longer reaches the document.
document.addEventListener('click', ({ target }) => {
  const field = target as HTMLInputElement;
  // Pressing the label makes the browser send a second click to the input itself, so the flag ends
  // up true. A click anywhere else clears it.
  isChoosing = field.matches('[data-profile-photo]');
  // A field still in the document is served by the handler registered above; this listener acts
  // only for one that a render has removed.
  if (isChoosing) field.addEventListener('change', () => field.isConnected || takePhoto(field));
});
