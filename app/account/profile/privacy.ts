/*
 * Asks who may find, see and invite the player, and saves the six answers together. `QUESTIONS`
 * drives the form and `STORED` the saved record; the two are joined by field names of the form
 * `privacy-` plus the key. Nothing is written before the form is sent.
 */
import { registerForms } from '../../core/actions';
import { change } from '../../core/persist';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { choices, field, html, type Markup } from '../../kit';
import { showProfileView } from './links';
import { backToProfile, profilePart, shownValues } from './part';

const FORM = 'profile-privacy-form';

type Choices = readonly (readonly [id: string, label: string])[];

const NOBODY = ['nobody', 'Personne'] as const;
const FRIENDS: Choices = [['friends', 'Mes amis'], NOBODY];
const EVERYONE: Choices = [['everyone', 'Tout le monde'], ...FRIENDS];
const BY_CODE: Choices = [
  ['everyone', 'Tout le monde'],
  ['friends', 'Mes amis'],
  ['nobody', 'Code ami uniquement'],
];

/**
 * The last entry of each row is the answer preselected when the profile holds none; sending the
 * form stores it like a chosen one.
 */
const QUESTIONS: readonly [key: string, question: string, choices: Choices, usual: string][] = [
  ['search', 'Qui peut me retrouver par mon pseudo ?', BY_CODE, 'everyone'],
  ['visit', 'Qui peut visiter mon salon ?', FRIENDS, 'friends'],
  ['stats', 'Qui peut voir mes statistiques ?', FRIENDS, 'friends'],
  ['presence', 'Qui peut voir ma présence ?', EVERYONE, 'friends'],
  ['invites', 'Qui peut m’inviter à une partie ?', EVERYONE, 'friends'],
  ['photo', 'Qui peut voir ma photo dans la recherche ?', EVERYONE, 'friends'],
];

/** The form that says who may find, see and invite the player. */
export function profilePrivacy(): Markup {
  const shown = shownValues(FORM);
  // An answer in the form on show comes before the saved one. With 'nobody' selected and 'friends'
  // saved, a redraw keeps 'nobody'.
  const chosen = (key: string) => shown?.[`privacy-${key}`] ?? state.profile.privacy?.[key];
  return profilePart(
    'Confidentialité',
    html`<form id="${FORM}" class="stack"><div class="privacy-questions">${QUESTIONS.map(
      ([key, question, entries, usual]) =>
        field(
          question,
          html`<select name="privacy-${key}">${choices(entries, chosen(key) ?? usual)}</select>`,
        ),
    )}</div><p class="muted">Votre code ami permet de vous retrouver même si votre pseudo n’est pas visible. Votre photo reste visible à vos amis et aux joueurs de votre salon selon le fonctionnement actuel.</p><div class="cluster"><button class="btn primary">Enregistrer</button>${backToProfile('Annuler')}</div></form>`,
  );
}

/** Copies of a profile are compared as texts, so its keys keep their order. */
const STORED = ['visit', 'stats', 'presence', 'invites', 'search', 'photo'];

function save(_: HTMLFormElement, values: FormData): void {
  // Both lists must hold the same keys: an answer missing from `STORED` would be lost, and a
  // stored key without a question would become the text 'null'.
  const privacy = Object.fromEntries(STORED.map((key) => [key, String(values.get(`privacy-${key}`))]));
  // The whole record is replaced, so older keys that are not in `STORED` disappear.
  const isKept = change(({ profile }) => void Object.assign(profile, { privacy }));
  showProfileView('overview');
  if (isKept) toast('Vos préférences sont enregistrées.');
}

registerForms({ [`#${FORM}`]: save });
