import { registerControls } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { ownSalon } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { STUDIO_TABLES } from '../../shared/catalog';
import { older } from '../state';

/** Shows the player's salon with one of the ten tables, which is only tried out. */
function previewTable(id: string): boolean {
  const table = STUDIO_TABLES.find((other) => other.id === id);
  if (!table) return false;
  const { collection } = table.studio;
  Object.assign(state.studio, {
    preview: { ...structuredClone(ownSalon()), table: id },
    libraryInspect: undefined,
    modelInspect: undefined,
    modelContext: false,
  });
  older.studioCollection = collection;
  // The tools of the salon's own page speak of the table, too.
  if (state.studio.universeUI)
    Object.assign(state.studio.universeUI, { focusId: id, collection: 'atelier-tables' });
  return true;
}

registerControls({
  studioTable: (id) => previewTable(id) && emit('korvane-refresh'),
  openTable: (id) => previewTable(id) && emit('korvane-open-studio'),
});
