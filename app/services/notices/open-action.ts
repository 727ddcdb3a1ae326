import { validAnnouncementAction } from '../../../shared/announcement-action';
import { emit } from '../../core/events';
import { native } from '../../core/native';

/**
 * Opens the screen or the page that an announcement leads to; false when it leads nowhere. What a notice of the
 * system has opened replaces the page: a new tab would be taken for a popup there.
 */
export function openAnnouncementAction(action: unknown, { system = false } = {}): boolean {
  const way = validAnnouncementAction(action);
  if (!way) return false;
  if (way.internal) emit('korvane-extra-route', way.target);
  else if (system || native) location.assign(way.target);
  else window.open(way.target, '_blank', 'noopener,noreferrer');
  return true;
}
