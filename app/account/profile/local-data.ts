/*
 * Lets the player save this device's data as a file, or delete it after typing a confirmation
 * word. The export is put together from `state` at the moment of the press; the deletion goes
 * through a second form that is added only on demand.
 */
import { registerControls, registerForms } from '../../core/actions';
import { clearLocal } from '../../core/persist';
import { state } from '../../core/state';
import { field, html } from '../../kit';
import { element } from '../../kit/fill';
import { saveFile } from '../save-file';

/**
 * Only names listed here reach the file; a new field of the state stays out until it is added.
 */
const EXPORTED = [
  'profile',
  'settings',
  'salon',
  'salonPresets',
  'stats',
  'offline',
  'feedbackDrafts',
  'rules',
  'rulePresets',
  'setup',
  'matchmakingPreferences',
  'publicRoomDraft',
  'offlineId',
  'entitlements',
  'ownedDecks',
] as const;

const CONFIRMATION = 'SUPPRIMER';
const DELETE_FORM = 'delete-local-form';

/** What this device keeps of the player. Sessions and codes stay out: they open the profile to whoever has them. */
function localData(): object {
  const { tutorial: step, tutorialDone: done, quickGuideDone } = state;
  const document = {
    version: '2.2.0',
    ...Object.fromEntries(EXPORTED.map((name) => [name, state[name]])),
    tutorialProgress: { step, done, quickGuideDone },
  };
  return document;
}

function askToDelete(control: HTMLButtonElement): void {
  // Disabling the button keeps a second press from adding another form with the same id.
  control.disabled = true;
  const form = element(
    html`<form id="${DELETE_FORM}" class="stack">${field(
      `Écrivez ${CONFIRMATION} pour confirmer`,
      html`<input name="confirmation" required pattern="${CONFIRMATION}" autocomplete="off">`,
    )}<div><button class="btn danger">Confirmer la suppression locale</button></div></form>`,
  );
  control.after(form);
  form.querySelector('input')!.focus();
}

registerControls({
  exportLocal: () => saveFile('korvane-donnees-locales.json', localData()),
  localDeleteStep: (_, control) => askToDelete(control as HTMLButtonElement),
});
registerForms({
  [`#${DELETE_FORM}`](_, values) {
    // The word is compared again here, so the deletion does not depend on the browser's check of
    // `pattern`.
    if (values.get('confirmation') === CONFIRMATION) clearLocal();
  },
});
