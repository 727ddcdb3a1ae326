/*
 * Puts two functions on the shared page object that reach the current theme's table through
 * TABLES: one sets off its action and names it in a toast unless silent, the other steps it with
 * an endless delta.
 */
import { interactive as page, type ThemeKey } from '../../page';
import { TABLES } from './tables';

const SAID: Record<ThemeKey, string> = {
  casino: 'Jetons VIP misés sur le tapis !',
  tavern: "Les runes anciennes s'embrasent !",
  cyber: 'Surcharge holographique activée !',
  zen: 'Pierre de Go déplacée en harmonie.',
  occult: "Le sablier d'os et la balance rituelle basculent !",
};

page.triggerSpecialTableProp = (silent = false) => {
  const theme = page.currentTheme as ThemeKey;
  TABLES[theme]?.act?.();
  if (!silent) page.showToast(SAID[theme]);
};

// Reading elapsedTime leaves the clock alone, whereas getElapsedTime() would advance it and
// shorten the next frame's delta.
page.restTableProps = () => TABLES[page.currentTheme as ThemeKey]?.step?.(page.clock.elapsedTime, Infinity);
