import { CATALOG } from '../../shared/catalog';
import { isPreparedModelId } from '../../shared/object-library-ids';
import { libraryIfLoaded } from './lazy';

/** What a table is called; a prepared one has its own name as soon as the library is here. */
export function tableName(id: string | undefined): string | undefined {
  if (!isPreparedModelId(id)) return CATALOG.find((item) => item.kind === 'table' && item.id === id)?.name;
  return libraryIfLoaded()?.libraryModel(id)?.name ?? 'Table Korvane';
}
