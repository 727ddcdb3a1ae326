import { page, type ThemeKey } from '../page';
import { collection, standsAlone } from './state';

declare module '../page' {
  interface StudioRuntime {
    /** Builds a table unless it stands already. */
    kvEnsureOriginalTable(theme: ThemeKey): void;
  }
}

const THEMES: readonly ThemeKey[] = ['casino', 'tavern', 'cyber', 'zen', 'occult'];
export const isTheme = (value: unknown): value is ThemeKey => THEMES.includes(value as ThemeKey);

/**
 * A page starts with the one table that its address names and builds the others when they are first shown. To be called
 * when the page has its builders and before it starts.
 */
export function buildTablesOnDemand(): void {
  const named = new URLSearchParams(location.search).get('theme');
  const first = isTheme(named) ? named : 'casino';
  const builders = page as unknown as Record<string, () => void>;
  const build = {} as Record<ThemeKey, () => void>;
  for (const theme of THEMES) {
    const kind = collection() === 'signature' ? 'Bare' : '';
    const name = `build${theme[0]!.toUpperCase()}${theme.slice(1)}Table${kind}HD`;
    build[theme] = builders[name]!;
    builders[name] = () => {
      if (theme === first) build[theme]();
    };
  }

  page.kvEnsureOriginalTable = (theme) => {
    if (page.tableModels[theme]) return;
    build[theme]();
    if (!standsAlone()) page.kvCleanOriginalTables?.();
    // It gets the relief and the reflections that the sliders show.
    (page.updateVFXSettings ?? page.updatePBRSettings)?.();
  };

  const switchTable = page.switchTableTheme;
  let started = false;
  page.switchTableTheme = (wanted, ...rest) => {
    // The page itself always starts with the casino.
    const theme = started ? wanted : first;
    started = true;
    for (const one of THEMES) if (theme === 'all' || theme === one) page.kvEnsureOriginalTable!(one);
    switchTable(theme, ...rest);
  };
}
