import { type Markup, raw } from '../../shared/markup';
import { ICON_PATHS } from './icon-paths';

/** A line icon in the text colour; the styles around it may size it. An unknown name draws `layers`. */
export function icon(name: string, className = ''): Markup {
  const classes = className ? `icon ${className}` : 'icon';
  return raw(`<svg class="${classes}" viewBox="0 0 24 24" aria-hidden="true">${iconPath(name)}</svg>`);
}

/** Names come from data too, so only the table's own entries count. */
export const iconPath = (name: string, fallback = 'layers'): string =>
  ICON_PATHS[Object.hasOwn(ICON_PATHS, name) ? name : fallback]!;
