import { interactive as page, type ThemeKey } from '../../page';
import { buildTable, type Table } from '../assemble';
import { casino } from '../casino';
import { tavern } from '../tavern';

/** The furnished tables by the theme that shows them. */
export const TABLES: Partial<Record<ThemeKey, Table>> = { casino, tavern };

Object.assign(page, {
  animatedProps: {
    casinoChipPulse: 0,
    cyberCoreRings: [],
    cyberTimerSegments: [],
    cyberHolos: [],
    zenSteamParticles: [],
    occultHourglassTargetRot: 0,
  },
} satisfies Partial<typeof page>);

const build = (theme: ThemeKey) => () => {
  const table = TABLES[theme];
  if (table) buildTable(theme, table);
};
page.buildCasinoTableHD = build('casino');
page.buildTavernTableHD = build('tavern');
page.buildCyberTableHD = build('cyber');
page.buildZenTableHD = build('zen');
page.buildOccultTableHD = build('occult');
