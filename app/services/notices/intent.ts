import { type ValidAction, validAnnouncementAction } from '../../../shared/announcement-action';
import type { Announcement } from '../../../shared/protocol/notices';
import { asList, asRecord, isRecord, isText } from '../../../shared/values';

/** What a notice outside of the page, a link or the Android shell asks for. */
export interface AnnouncementIntent {
  id?: string;
  /** The announcement's button was pressed, not only the notice itself. */
  actionRequested: boolean;
  /** Shells of earlier versions send the action without the announcement. */
  legacyAction?: ValidAction;
}

export function announcementIntent(value: unknown): AnnouncementIntent | undefined {
  if (!isRecord(value)) return undefined;
  const id = isText(value.id) && /^[0-9a-f]{32}$/.test(value.id) ? value.id : undefined;
  const legacyAction = validAnnouncementAction(value.action);
  if (!id && !legacyAction && !value.openInbox) return undefined;
  return { id, legacyAction, actionRequested: value.actionRequested === true || legacyAction !== undefined };
}

/**
 * The action to run: that of the announcement as it is now, while it holds. What came with the intent only helps
 * to find it.
 */
export function resolveAnnouncementIntent(
  { id, legacyAction, actionRequested }: AnnouncementIntent,
  inbox: unknown,
): ValidAction | undefined {
  const announcements = asList(asRecord(inbox).announcements) as readonly Announcement[];
  const targetOf = ({ action }: Announcement) => validAnnouncementAction(action)?.target;
  const notice = announcements.find((each) =>
    id ? each.id === id : legacyAction && targetOf(each) === legacyAction.target,
  );
  if (!actionRequested || !notice || (notice.expiresAt ?? Infinity) <= Date.now()) return undefined;
  return validAnnouncementAction(notice.action);
}

/** A notice that found no open page has opened this one; a reload must not follow it again. */
export function takeAddressIntent(): AnnouncementIntent | undefined {
  const address = new URL(location.href);
  const { searchParams: query } = address;
  const id = query.get('announcement');
  if (id === null) return undefined;
  const actionRequested = query.get('announcementAction') !== '0';
  query.delete('announcement');
  query.delete('announcementAction');
  history.replaceState(history.state, '', address);
  return announcementIntent({ id, actionRequested });
}
