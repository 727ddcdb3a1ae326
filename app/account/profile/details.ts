/*
 * Shows and saves the form for name, presentation and languages. On submit the name is cleaned,
 * checked for length and, for an account that changes it, agreed with the server. Only then are
 * the three values written to the profile and the overview opened, so a refused name leaves the
 * profile and the form as they were.
 */
import { LONGEST_NAME } from '../../../shared/limits';
import { cleanPlayerName } from '../../../shared/player-name';
import { activeAccount } from '../../core/account-session';
import { registerForms } from '../../core/actions';
import { api } from '../../core/api';
import { sameOwner } from '../../core/owner';
import { change } from '../../core/persist';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { field, html, type Markup } from '../../kit';
import { checkAccountAvailability } from '../sign-in/requests';
import { showProfileView } from './links';
import { backToProfile, profilePart, shownValues } from './part';

const FORM = 'profile-details-form';

/** The form for name, presentation and languages. */
export function profileDetails(): Markup {
  // Values in a form already on show win over the saved profile, so a redraw keeps what is being
  // typed.
  const { name, bio, languages } = shownValues(FORM) ?? {
    ...state.profile,
    languages: state.profile.languages || 'Français',
  };
  return profilePart(
    'Modifier mon profil',
    html`<form id="${FORM}" class="stack">${field(
      'Pseudo',
      html`<input name="name" value="${name}" minlength="2" maxlength="${LONGEST_NAME}" required autocomplete="nickname">`,
    )}${field(
      'Présentation',
      html`<textarea name="bio" maxlength="160" rows="3" placeholder="Quelques mots pour les autres joueurs">${bio}</textarea>`,
    )}${field(
      'Langues de discussion',
      html`<input name="languages" value="${languages}" maxlength="100" placeholder="Français, anglais…">`,
    )}<p class="notice" role="status"></p><div class="cluster"><button class="btn primary">Enregistrer</button>${backToProfile('Annuler')}</div></form>`,
  );
}

/** The name of an account is the only one on its server, which therefore has the last word. */
async function agreedName(name: string): Promise<string> {
  // Guests and unchanged names need no request.
  if (!activeAccount() || name === state.profile.name) return name;
  // The owner is noted before the first request and compared after the last, because the player
  // may switch accounts while waiting.
  const isSame = sameOwner();
  const { fields } = await checkAccountAvailability({ name });
  if (fields.name?.available === false) throw new Error(fields.name.message || 'Ce pseudo est déjà utilisé.');
  const kept = await api('/v1/profile', 'POST', { name });
  if (!isSame()) throw new Error('Le compte a changé. Relancez votre demande.');
  // The server may settle on another spelling, and its answer is the name that gets saved.
  return kept.name || name;
}

/** What the player has typed as the name to have. */
export async function wantedName(typed: string): Promise<string> {
  const name = cleanPlayerName(typed.trim());
  if (name.length < 2) throw new Error('Choisissez un pseudo d’au moins deux caractères.');
  return agreedName(name);
}

async function save(form: HTMLFormElement, values: FormData): Promise<void> {
  const status = form.querySelector('.notice')!;
  status.className = 'notice';
  status.textContent = 'Enregistrement…';
  // Trimming first keeps outer spaces from using up the allowed length.
  const text = (name: string, length: number) => String(values.get(name)).trim().slice(0, length);
  const [bio, languages] = [text('bio', 160), text('languages', 100)];
  const name = await wantedName(String(values.get('name')));
  // The fields are merged into the profile as it is now, so an avatar changed during the requests
  // survives.
  const isKept = change(({ profile }) => void Object.assign(profile, { name, bio, languages }));
  showProfileView('overview');
  if (isKept) toast('Votre profil a été enregistré.');
}

registerForms({ [`#${FORM}`]: save });
