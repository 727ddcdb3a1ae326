/*
 * Draws the panel of saved salons and handles its form and buttons. Each row carries its position
 * in the stored list, and the load and delete controls use that position to find the preset again.
 * Saving and deleting both go through one function that stores the new list and asks for a redraw,
 * which keeps the positions on screen in step with the list.
 */
import { registerControls, registerForms } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { change } from '../../app/core/persist';
import { ownSalon } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { toast } from '../../app/core/toast';
import { field, html, icon, iconButton, type Markup } from '../../app/kit';
import { chooseSalon } from '../../app/salon/edited-salon';
import { studioTable } from '../../app/salon/host/tables';
import { readPreset } from '../../app/salon/universe/draft';
import { older } from '../state';

const LONGEST_NAME = 32;
/**
 * The toast spells out 12 in words of its own, so change both together.
 */
const MOST = 12;

/** Whole salons that the player keeps under a name, the same as on the salon's own page. */
export const ambiences = (): Markup =>
  html`<section class="panel stack"><header><h2>Vos ambiances à retrouver</h2><p class="muted">Enregistrez votre table et vos dos de cartes ensemble.</p></header>
<form id="salon-preset-form" class="ambience-form">${field(
    'Nom de l’ambiance',
    html`<input type="text" name="salon-preset-name" maxlength="${LONGEST_NAME}" required placeholder="Nom de l’ambiance" autocomplete="off">`,
  )}<button type="submit" class="btn">${icon('plus')}Enregistrer</button></form>${
    state.salonPresets.length
      ? html`<ul class="rows">${state.salonPresets.map(row)}</ul>`
      : html`<p class="muted">Vos ambiances enregistrées apparaîtront ici.</p>`
  }</section>`;

/**
 * Reads the stored value through readPreset first, as its shape is unknown here.
 */
function row(saved: unknown, index: number): Markup {
  const { name, salon } = readPreset(saved);
  return html`<li class="ambience"><button type="button" class="list-row" data-load-preset="${index}">${icon('home')}<span><b>${name}</b><small>${studioTable(salon.table).name}</small></span></button>${iconButton(
    `Supprimer l’ambiance ${name}`,
    'close',
    html`data-delete-preset="${index}"`,
  )}</li>`;
}

/**
 * Takes a whole new list; callers build one and leave the old array unchanged.
 */
function keep(presets: unknown[]): void {
  change((shared) => (shared.salonPresets = presets));
  emit('korvane-refresh');
}

registerForms({
  '#salon-preset-form'(form, values) {
    // Trimmed before it is cut, so leading spaces do not use up the 32 characters. A name of
    // spaces alone ends up empty and stops below, although it satisfies the required field.
    const name = String(values.get('salon-preset-name')).trim().slice(0, LONGEST_NAME);
    if (!name) return;
    if (state.salonPresets.length >= MOST) {
      toast('Vous pouvez conserver 12 ambiances. Supprimez une ambiance pour en ajouter une.');
      return;
    }
    // Never what is only tried out: the player may not be allowed to keep all of it.
    form.reset();
    toast('Ambiance enregistrée sur cet appareil.');
    // The copy keeps later changes to the salon out of the preset.
    keep([...state.salonPresets, { name, salon: structuredClone(ownSalon()) }]);
  },
});
registerControls({
  loadPreset(index) {
    const saved = state.salonPresets[Number(index)];
    // A position that is no longer in the list, or is not a number, does nothing.
    if (!saved) return;
    const { name, salon } = readPreset(saved);
    chooseSalon(salon);
    // Drops the preview and the inspected objects, so what was being tried out does not linger
    // over the loaded salon.
    Object.assign(state.studio, {
      preview: undefined,
      libraryInspect: undefined,
      modelInspect: undefined,
      modelContext: true,
      studioRoomView: true,
    });
    // Brings the table picker to the tab that holds the loaded table.
    older.studioCollection = studioTable(salon.table).studio.collection;
    toast(`Ambiance « ${name} » installée.`);
    emit('korvane-refresh');
  },
  deletePreset(index) {
    // A position that matches no preset leaves the contents as they were, but still stores and
    // redraws.
    keep(state.salonPresets.filter((_, other) => other !== Number(index)));
  },
});
