/*
 * Draws the bar that tells whether the draft salon can be kept, and carries out its two buttons.
 * Saving hands the draft to chooseSalon, cancelling drops it, and both leave the arranging mode.
 * The draft in state.studio.preview decides everything here: without one, the bar says the salon
 * is saved and both buttons are disabled.
 */
import { registerControls } from '../../core/actions';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { html, icon } from '../../kit';
import { type Part, part, redraw } from '../../kit/parts';
import { chooseSalon } from '../edited-salon';
import { setPlacementMode } from './arranging';
import { dropDraft, universeUI } from './draft';
import { salonCanSave } from './equip';

/** What becomes of the salon that is being tried out. */
export function saveBar(): Part {
  const { preview } = state.studio;
  // A draft with an object that may not be used counts as refused: it can be cancelled but not
  // saved.
  const canSave = Boolean(preview && salonCanSave(preview));
  const changes = canSave ? 'has-changes' : 'has-changes is-refused';
  return part(
    'save',
  )`<footer class="universe-savebar ${preview ? changes : 'is-saved'}"><p role="status" data-universe-save-status>${status(canSave)}</p><button type="button" class="btn" data-universe-cancel${
    !preview && html` disabled`
  }>Annuler</button><button type="button" class="btn primary" data-universe-save${
    !canSave && html` disabled`
  }>${icon('check')}Enregistrer</button></footer>`;
}

function status(canSave: boolean): string {
  if (universeUI().loadingId) return 'Chargement du modèle…';
  if (!state.studio.preview) return 'Salon enregistré';
  return canSave ? 'Prêt à enregistrer' : 'Un aperçu ne peut pas encore être équipé';
}

/** After changes that leave the rest of the page as it is. */
export function updateSaveState(): void {
  // The bar is in the page only while the panel is open.
  const bar = document.querySelector('.universe-savebar');
  if (bar) redraw(bar, saveBar());
}

function save(): void {
  const { preview } = state.studio;
  // Checked again at the click, as the bar may have been drawn earlier. The error leaves the draft
  // in place.
  if (!preview || !salonCanSave(preview)) {
    throw new Error('Un objet de cet aperçu ne peut pas être équipé.');
  }
  // The draft ends whatever the answer is; only the message depends on it.
  const isKept = chooseSalon(preview);
  state.studio.preview = undefined;
  setPlacementMode(false);
  if (isKept) toast('Votre univers est enregistré.');
}

registerControls({
  universeSave: save,
  universeCancel() {
    dropDraft();
    setPlacementMode(false);
  },
});
