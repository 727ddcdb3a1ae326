/*
 * Draws a person's portrait as markup, from the best source at hand: a photo, then a cell of an
 * atlas, then initials. The local player's photo comes straight from the profile, while another
 * player's is looked up among the downloaded ones. When that lookup finds nothing, the initials
 * are drawn, and the data attributes on the outer element let the photo be put in later without
 * drawing the page again.
 */
import { html, type Markup } from '../../shared/markup';
import { state } from '../core/state';
import './avatar.css';
import { PROFILE_AVATARS, type ProfileAvatar } from './avatars';
import { remotePhoto } from './remote-photos';

export interface Person {
  id?: string;
  name?: string;
  avatar?: string | null;
  /** The local player's own photo, as a data address. */
  avatarPhoto?: unknown;
  avatarRevision?: string | number | null;
}

/**
 * The whole address must match, so nothing but base64 can follow the prefix and other image types
 * fall back to initials.
 */
const OWN_PHOTO = /^data:image\/(webp|jpeg|png);base64,[A-Za-z0-9+/=]+$/;

const ownPhoto = ({ avatar, avatarPhoto: photo }: Person): string | undefined =>
  avatar === 'photo' && typeof photo === 'string' && photo.length < 900_000 && OWN_PHOTO.test(photo)
    ? photo
    : undefined;

/** The portrait of anybody: photo, picture of an atlas, or the initials on the colour of a badge. */
export function profileAvatar(person: Person = state.profile, extra = '', identity = 'local'): Markup {
  const local = identity === 'local';
  const name = person.name || 'Joueur';
  const picture = PROFILE_AVATARS.find(({ id }) => id === person.avatar);
  const { id, avatarRevision: revision } = person;
  // The revision is what tells one photo of a player from the next; without it neither the lookup
  // nor the waiting attributes are used.
  const hasRemotePhoto = !local && person.avatar === 'photo' && Boolean(revision);
  const photo = local ? ownPhoto(person) : hasRemotePhoto && remotePhoto(id, revision);
  const look = picture?.group === 'classic' ? `avatar-${picture.id}` : 'avatar-picture';
  const remote = hasRemotePhoto && html` data-avatar-person="${id}" data-avatar-revision="${revision}"`;
  return html`<span class="profile-avatar ${look} ${extra}" data-profile-avatar="${local ? 'local' : 'remote'}"${remote} role="img" aria-label="Avatar de ${name}">${
    photo ? html`<img src="${photo}" alt="">` : drawn(name, picture)
  }</span>`;
}

function drawn(name: string, picture?: ProfileAvatar): Markup {
  // Compared with undefined because index 0 is a real cell. Classic badges and unknown ids have no
  // index and get initials.
  if (picture?.index === undefined) return html`<span>${firstLetters(name)}</span>`;
  // A percentage in background-position runs from the first cell at 0% to the last at 100%, hence
  // the division by 3 for 4 columns and steps of 50 for 3 rows. Index 6 is column 2, row 1: about
  // 66.67% 50%.
  const place = `${((picture.index % 4) / 3) * 100}% ${Math.floor(picture.index / 4) * 50}%`;
  return html`<i class="${picture.group}-atlas" style="background-position:${place}"></i>`;
}

/**
 * Destructuring takes a whole code point, so an emoji isn't cut in half. " awa  marie   diop "
 * gives AM; a name of nothing but spaces gives an empty string.
 */
const firstLetters = (name: string) =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(([letter]) => letter)
    .join('')
    .toUpperCase();
