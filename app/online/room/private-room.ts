/*
 * Holds the two forms of a private room: the one that creates it and the one in which its host
 * changes it. Both may be redrawn or removed at any time, so input listeners on the document copy
 * what is typed out of the page. The creation form goes into the shared draft, from which
 * privateRoomInput and the next drawing take it. The host's form goes into a variable of this
 * module, which lasts until the room accepts the change.
 */
import { MOST_DECKS, MOST_PLACES } from '../../../shared/limits';
import type { AdmissionMode, Room } from '../../../shared/protocol/room';
import { clamp } from '../../../shared/values';
import { registerForms } from '../../core/actions';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { roomMessage } from '../../core/room-message';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { choices, field, html, icon, type Markup, options } from '../../kit';

/**
 * The markup, the lookup in typed and the filter in keepDraft all depend on this prefix.
 */
const ID = 'private-room-';

const ADMISSIONS = [
  ['private', 'Privé non répertorié · code ou invitation'],
  ['request', 'Privé visible · sur demande à l’hôte'],
  ['public', 'Public · entrée directe'],
] as const;

type FieldName = 'admission' | 'name' | 'capacity' | 'decks';

/**
 * A missing field and a blank one both give an empty string, so the callers can go on to their
 * next source with ||.
 */
const typed = (name: FieldName): string =>
  document.querySelector<HTMLInputElement>(`#${ID}${name}`)?.value.trim() ?? '';

/** The room that the player wants: what the form says, else what was typed into it last, else the usual. */
export function privateRoomInput() {
  const { privateRoomDraft: draft, profile, setup, ownedDecks } = state;
  // Each value falls through separately: with no form, a draft capacity of 12 wins over 4. The
  // decks are capped last, whatever their source, so 3 wished and 2 owned give 2.
  return {
    admissionMode: typed('admission') || draft?.admissionMode || 'private',
    name: typed('name') || draft?.name?.trim() || `Salon de ${profile.name}`,
    capacity: Number(typed('capacity') || draft?.capacity || 4),
    deckCount: Math.min(Number(typed('decks') || draft?.deckCount || setup.decks), ownedDecks),
  };
}

export function privateRoomCreationFields(): Markup {
  const { admissionMode = 'private', name = '', capacity = 4, deckCount = 1 } = state.privateRoomDraft ?? {};
  // At least one deck is on offer even if none is counted as owned; three owned give 1, 2 and 3,
  // as far as MOST_DECKS allows.
  const decks = Array.from({ length: clamp(state.ownedDecks, 1, MOST_DECKS) }, (_, index) => index + 1);
  return html`${field(
    'Qui peut rejoindre ?',
    html`<select id="${ID}admission">${choices(ADMISSIONS, admissionMode)}</select>`,
    'Les salons privés existants restent non répertoriés.',
  )}${field(
    'Nom du salon',
    html`<input type="text" id="${ID}name" minlength="3" maxlength="40" autocomplete="off" placeholder="La table des amis" value="${name}">`,
  )}<div class="field-pair">${field(
    'Nombre de places',
    html`<input type="number" id="${ID}capacity" inputmode="numeric" min="2" max="${MOST_PLACES}" required value="${capacity}">`,
  )}${field('Paquets', html`<select id="${ID}decks">${options(decks, deckCount)}</select>`)}</div>
<div class="cluster"><button type="button" class="btn link" data-route="rules">${icon('settings')}Configurer mes règles</button><button type="button" class="btn link" data-route="salon">${icon('home')}Choisir mon univers</button></div>`;
}

function keepDraft({ target }: Event): void {
  // The listener hears every input on the page, and the prefix picks out this form's fields. A
  // capacity of 1, below the minimum of 2, leaves the draft as it was.
  const { id, validity } = target as HTMLInputElement;
  // A number of places that no table has isn't a wish.
  if (!id?.startsWith(ID) || (id === `${ID}capacity` && !validity.valid)) return;
  // Any change reads the whole form again. The name is kept untrimmed, so that a redrawn field
  // shows exactly what was typed; privateRoomInput trims it.
  const draft = {
    admissionMode: (typed('admission') || 'private') as AdmissionMode,
    name: document.querySelector<HTMLInputElement>(`#${ID}name`)?.value ?? '',
    capacity: Number(typed('capacity')) || 4,
    deckCount: Number(typed('decks')) || 1,
  };
  change((shared) => (shared.privateRoomDraft = draft));
}
document.addEventListener('input', keepDraft);

/** What the host is changing. Every record of the room draws the page anew, and none of them may wipe it. */
interface Edit {
  /**
   * Ties the edit to one room, so that it never shows up in the form of another.
   */
  code: string;
  values: Record<string, string>;
  refusal: string;
}

let edit: Edit | undefined;

/**
 * An edit of another room is passed over in favour of an empty one, which is stored only once
 * something is typed or refused.
 */
const editOf = ({ code }: Room): Edit => (edit?.code === code ? edit : { code, values: {}, refusal: '' });

export function privateRoomHostFields(room: Room): Markup {
  const { values, refusal } = editOf(room);
  // A typed value wins even when it is empty, hence ??: a host who clears the field doesn't get
  // the old name back at the next drawing.
  const name = values.name ?? (room.name || 'Votre table privée');
  const capacity = values.capacity ?? room.capacity ?? MOST_PLACES;
  // The places can't go below the members present: five members give a minimum of 5, a lone host
  // still 2.
  return html`<form id="private-room-config" class="stack">${field(
    'Nom du salon',
    html`<input type="text" name="name" required minlength="3" maxlength="40" autocomplete="off" value="${name}">`,
  )}${field(
    'Nombre de places',
    html`<input type="number" name="capacity" inputmode="numeric" required min="${Math.max(2, room.members.length)}" max="${MOST_PLACES}" value="${capacity}">`,
  )}<button type="submit" class="btn">Enregistrer le salon</button><p class="notice error" role="alert"${!refusal && html` hidden`}>${refusal}</p></form>`;
}

const isHostForm = (form: Element | null | undefined) => form?.id === 'private-room-config';

document.addEventListener('input', ({ target }) => {
  // The target may be a control without a form; isHostForm then answers false.
  const { form, name, value } = target as HTMLInputElement;
  const { room } = state.online;
  if (!room || !isHostForm(form)) return;
  const { code, values } = editOf(room);
  // Typing again drops the refusal from the edit, but nothing is redrawn here, so the message
  // disappears at the next drawing.
  edit = { code, values: { ...values, [name]: value }, refusal: '' };
});

async function configure(_: HTMLFormElement, fields: FormData): Promise<boolean> {
  const { room } = state.online;
  if (!room) return false;
  const name = String(fields.get('name'));
  const capacity = Number(fields.get('capacity'));
  try {
    await roomMessage({ type: 'configurePrivate', name, capacity });
    // Without an edit, the form shows the room's own values again.
    edit = undefined;
    toast('Le salon privé est mis à jour.');
    return true;
  } catch (error) {
    // The refusal is kept in the edit because the render below draws the form anew. editOf also
    // covers a form that was sent untouched, for which no edit exists yet.
    edit = { ...editOf(room), refusal: (error as Error).message };
    return false;
  } finally {
    hub.render();
  }
}

registerForms({ '#private-room-config': configure });
