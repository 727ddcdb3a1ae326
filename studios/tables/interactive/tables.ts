/*
 * Joins the furnished tables to the shared page object. TABLES is the one lookup by theme, used
 * here to build a table and elsewhere to step it or set off its action.
 */
import { interactive as page, type ThemeKey } from '../../page';
import { buildTable, type Table } from '../assemble';
import { casino } from '../casino';
import { cyber } from '../cyber';
import { occult } from '../occult';
import { tavern } from '../tavern';
import { zen } from '../zen';

/** The furnished tables by the theme that shows them. */
export const TABLES: Record<ThemeKey, Table> = { casino, tavern, cyber, zen, occult };

// Set while the module loads, so these lists and numbers exist before any builder is called.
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

/**
 * The outer call only fixes the theme; the table is built when the returned function is called, as
 * initScene does for each of the five.
 */
const build = (theme: ThemeKey) => () => buildTable(theme, TABLES[theme]);
page.buildCasinoTableHD = build('casino');
page.buildTavernTableHD = build('tavern');
page.buildCyberTableHD = build('cyber');
page.buildZenTableHD = build('zen');
page.buildOccultTableHD = build('occult');
