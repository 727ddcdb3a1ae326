import { STUDIO_TABLES, type StudioTable } from '../../../shared/catalog';
import { libraryModel } from '../../library/library';

/** The 3D table of this id; one from the library stands in the page of the casino table. */
export function studioTable(id: string | undefined): StudioTable {
  const authored = STUDIO_TABLES.find((table) => table.id === id);
  if (authored) return authored;
  const item = libraryModel(id);
  if (item?.kind !== 'table') return STUDIO_TABLES[0]!;
  return { ...item, studio: { collection: 'signature', theme: 'casino' } } as unknown as StudioTable;
}

export const studioThumbnail = ({ studio }: Pick<StudioTable, 'studio'>): string =>
  `studios/previews/${studio.collection}-${studio.theme}.png`;
