import { parseAddress } from './address';

/** The screens that an announcement's button may open. */
const ANNOUNCEMENT_ROUTES = [
  'home',
  'account',
  'profile',
  'shop',
  'inventory',
  'salon',
  'friends',
  'online',
  'rules',
  'tutorial',
  'help',
  'notifications',
  'updates',
  'about',
];

const MOST_LABEL = 60;

export interface AnnouncementAction {
  label: string;
  /** A route of the application, or an https address. */
  target: string;
}

export interface ValidAction extends AnnouncementAction {
  internal: boolean;
}

/** The outside address in its normal form, if it is one that people may be sent to. */
function safeAddress(target: string): string | undefined {
  const url = parseAddress(target);
  return url?.protocol === 'https:' && !url.username && !url.password ? url.href : undefined;
}

/**
 * Actions arrive from servers, pushes, the Android shell and addresses: each is checked wherever it is about to
 * be shown or opened.
 */
export function validAnnouncementAction(action: unknown): ValidAction | undefined {
  const { label, target } = (action ?? {}) as Partial<Record<'label' | 'target', unknown>>;
  if (typeof label !== 'string' || !label.trim() || label.length > MOST_LABEL) return undefined;
  if (typeof target !== 'string') return undefined;
  if (ANNOUNCEMENT_ROUTES.includes(target)) return { label, target, internal: true };
  const address = safeAddress(target);
  return address ? { label, target: address, internal: false } : undefined;
}
