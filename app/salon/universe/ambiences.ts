/*
 * Lets the player save the current salon under a name, bring a saved one back as the preview, or
 * delete it. The panel draws a form and a list from the shared presets, and the registered
 * handlers answer its buttons and end by emitting `korvane-refresh`. The buttons carry only an
 * index, which means something only for the array that was drawn last, so panel and handlers share
 * that array through `shown`.
 */
import { registerControls, registerForms } from '../../core/actions';
import { emit } from '../../core/events';
import { without } from '../../core/merge';
import { change } from '../../core/persist';
import { state } from '../../core/state';
import { field, html, icon, iconButton } from '../../kit';
import { type Part, part } from '../../kit/parts';
import { readPreset, universeUI, working } from './draft';
import { salonCanSave } from './equip';

/**
 * Applied twice: as `maxlength` in the form and again as a cut when saving.
 */
const LONGEST_NAME = 32;

/** The ambiences as they stand on the page: another window or device may bring others while the player is typing. */
let shown: readonly unknown[] = [];

/** Whole salons that the player keeps under a name. */
export function presetsPanel(): Part[] {
  // Set on each drawing, because the handlers below look up the buttons' indexes in this array.
  shown = state.salonPresets;
  return [
    part('title')`<h2>Ambiances enregistrées</h2>`,
    part('form')`<form id="universe-preset-form" class="stack">${field(
      'Nom de l’ambiance',
      html`<input type="text" name="name" maxlength="${LONGEST_NAME}" required placeholder="Ma prochaine soirée" autocomplete="off">`,
    )}<button type="submit" class="btn">${icon('plus')}Enregistrer cette ambiance</button></form>`,
    part('presets')`<ul class="universe-presets">${shown.map((saved, index) => {
      const { name } = readPreset(saved);
      return html`<li><button type="button" data-universe-preset="${index}">${icon('home')}<b>${name}</b></button>${iconButton(
        `Supprimer ${name}`,
        'close',
        html`data-universe-delete-preset="${index}"`,
      )}</li>`;
    })}</ul>`,
  ];
}

registerForms({
  '#universe-preset-form'(form, values) {
    const salon = working();
    // Checked before anything is stored, so a refused salon leaves the list of presets as it was.
    if (!salonCanSave(salon)) throw new Error('Cet aperçu contient un objet non disponible.');
    // Trimmed before it is cut, so leading spaces don't use up the length. A name of nothing but
    // spaces ends up empty, and nothing is saved.
    const name = String(values.get('name')).trim().slice(0, LONGEST_NAME);
    if (!name) return;
    // A copy, so that moving or changing objects afterwards doesn't alter the saved salon.
    const preset = { name, salon: structuredClone(salon) };
    change((shared) => (shared.salonPresets = [...shared.salonPresets, preset]));
    form.reset();
    emit('korvane-refresh');
  },
});
registerControls({
  universePreset(index) {
    // An index outside the drawn list gives undefined, and the click does nothing.
    const saved = shown[Number(index)];
    if (!saved) return;
    const salon = structuredClone(readPreset(saved).salon);
    if (!salonCanSave(salon)) throw new Error('Un objet de ce salon n’est plus disponible.');
    state.studio.preview = salon;
    state.studio.libraryInspect = undefined;
    universeUI().focusId = salon.table;
    emit('korvane-refresh');
  },
  universeDeletePreset(index) {
    // Passes on the entry that was drawn at this index, not the index itself, which may point to
    // another one in the shared list by now.
    change((shared) => (shared.salonPresets = without(shared.salonPresets, shown[Number(index)])));
    emit('korvane-refresh');
  },
});
