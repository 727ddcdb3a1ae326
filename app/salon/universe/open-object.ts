/*
 * Brings an object of the library into the draft salon: it loads what the object needs, puts it in
 * its place, then turns the tools and the view to it. Selecting an object while the salon page is
 * on show takes the same path. Since loading takes time, a ticket and a look at the page, server
 * and session decide whether the result still counts.
 */
import { emit, on } from '../../core/events';
import { tellFailure } from '../../core/failure';
import { currentSession, serverUrl } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { ensureObjectResources, libraryModel } from '../../library/library';
import { publicObject } from './catalog';
import { draft, focusOn, inspect, universeUI } from './draft';
import { waitsForWall } from './equip';
import { setObject } from './places';

/** Only the object that was asked for last comes into the salon. */
let latest = 0;

/** Brings the object into the draft and shows it; false when that was not possible, or is no longer wanted. */
export async function openUniverseObject(id: string, origin = state.page.route): Promise<boolean> {
  if (state.studio.roomLayoutUI) state.studio.roomLayoutUI.editing = false;
  const wanted = libraryModel(id);
  if (!publicObject(wanted, { inventory: true })) {
    toast('Cet objet n’est pas disponible.', 'error');
    return false;
  }
  // If a second request comes during the first load, the tickets are 1 and 2, and the first ends
  // without touching the draft. An object refused above takes no ticket, so a load under way goes
  // on.
  const ticket = ++latest;
  const isSame = unchanged(() => [state.page.route, serverUrl(), currentSession()?.token]);
  const ui = universeUI();
  ui.loadingId = wanted.id;
  emit('korvane-refresh');
  try {
    await ensureObjectResources(wanted.id);
    // Looked up and checked again, since the library may have changed during the wait.
    const item = libraryModel(id);
    if (ticket !== latest || !isSame() || !publicObject(item, { inventory: true })) return false;
    const salon = setObject(draft(), item);
    if (!salon) throw new Error('Ce modèle ne peut pas être installé dans ce salon.');
    state.studio.preview = salon;
    focusOn(item);
    const panel = origin === 'salon' ? 'choose' : 'settings';
    Object.assign(ui, { category: 'all', style: 'all', query: '', open: true, panel });
    inspect(item, item.kind === 'interior' ? 'room' : 'object', false);
    if (state.page.route !== 'salon') emit('korvane-open-studio');
    const obstacle = waitsForWall(item, salon);
    if (obstacle) toast(obstacle);
    return true;
  } catch (failure) {
    if (ticket === latest && isSame())
      tellFailure(failure as Error, 'Le modèle n’a pas pu se charger. Réessayez.');
    return false;
  } finally {
    // An older request must not end the loading notice of the newer one.
    if (ticket === latest) {
      ui.loadingId = undefined;
      emit('korvane-refresh');
    }
  }
}

on('korvane-select-object', ({ id }) => {
  if (state.page.route === 'salon') void openUniverseObject(id);
});
