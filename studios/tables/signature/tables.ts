import { signature as page, type ThemeKey } from '../../page';
import { buildTable, type Table } from '../assemble';
import { casino, cyber, occult, tavern, zen } from './bare';

/** The bare tables by the theme that shows them. */
export const TABLES: Record<ThemeKey, Table> = { casino, tavern, cyber, zen, occult };

page.animatedShaders = { cyberCoreRings: [] };

const build = (theme: ThemeKey) => () => buildTable(theme, TABLES[theme]);
page.buildCasinoTableBareHD = build('casino');
page.buildTavernTableBareHD = build('tavern');
page.buildCyberTableBareHD = build('cyber');
page.buildZenTableBareHD = build('zen');
page.buildOccultTableBareHD = build('occult');

/** Some of the bare tables go on glowing while they are hidden, so that one shown again never starts anew. */
export function stepTables(time: number, delta: number): void {
  for (const table of Object.values(TABLES)) table.step?.(time, delta);
}
