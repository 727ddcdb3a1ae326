import type { Markup } from '../../shared/markup';
import type { SocialMessage } from '../../shared/protocol/room';
import type { Session } from '../../shared/protocol/session';
import type { StudioReport } from '../../shared/protocol/studio';
import type { StorePurchase } from './native';

type Report<Type extends StudioReport['type']> = Extract<StudioReport, { type: Type }>;

/** Every window event of the application with its detail; `undefined` where it carries none. */
export interface KorvaneEvents {
  'korvane-refresh': undefined;
  'korvane-scene-update': undefined;
  'korvane-extra-route': string;
  'korvane-open-dialog': { title: string; body: Markup };
  'korvane-close-dialog': undefined;
  'korvane-fullscreen-help': { kind: string; browser?: string; reason?: string };
  'korvane-application-active': boolean;
  /** A dialog or the like lies over the application now, or no longer. */
  'korvane-application-hidden': undefined;
  'korvane-profile-persisted': undefined;
  /** This tab has taken over what another one has saved, but for the local game. `former` is who played here until then. */
  'korvane-saved-elsewhere': { former?: Session; movesAhead: number; hasMore: boolean };
  'korvane-account-changed': undefined;
  'korvane-account-expired': undefined;
  'korvane-session-ended': undefined;
  'korvane-migration-complete': { server: string };
  'korvane-authenticated': { kind: string; verification?: boolean };
  'korvane-onboarding-state': undefined;
  'korvane-social': SocialMessage;
  'korvane-social-count': { count: number };
  'korvane-disconnected': undefined;
  'korvane-unreachable': undefined;
  /** The server has a newer version than this page, which lacks a part that only the former one had. */
  'korvane-outdated': undefined;
  'korvane-discovery-join': string;
  'korvane-discovery-update': undefined;
  'korvane-discovery-error': string;
  'korvane-discovery-left': undefined;
  'korvane-presence-pause': undefined;
  'korvane-presence-resume': undefined;
  'korvane-library-changed': { version: string };
  'korvane-object-library-updated': undefined;
  'korvane-card-back-ready': { id: string; key: string; server: string; url: string };
  'korvane-object-settings': { id: string; values: Record<string, unknown> };
  'korvane-open-studio': undefined;
  /** The 3D view asks for another object, or for the settings of one. */
  'korvane-select-object': { id: string };
  'korvane-universe-settings': { id: string };
  'korvane-placement-state': Report<'placement-state'>;
  'korvane-placement-change': Report<'placement-change'>;
  'korvane-placement-notice': Report<'placement-notice'>;
  /** A camera button of the salon on show. */
  'korvane-room-view': string;
  /** Another piece has been chosen from the list of the older salon view. */
  'korvane-room-selection': undefined;
  'korvane-preview-room-salon': undefined;
  'korvane-return-room-salon': undefined;
  'korvane-visit-salon': undefined;
  'korvane-card-motion': boolean;
  'korvane-turn-clock': undefined;
  'korvane-flight-start': unknown;
  'korvane-flight-end': unknown;
  'korvane-announcement-start': unknown;
  'korvane-announcement-end': unknown;
  'korvane-capture': boolean;
  'korvane-remote-speaking': boolean;
  'korvane-audio-route': unknown;
  'korvane-purchases': { purchases: StorePurchase[] };
  'korvane-resume': undefined;
  'korvane-invitation': unknown;
  'korvane-apk-update-state': unknown;
  'korvane-update-state': unknown;
  'korvane-web-update-state': { state: 'checking' | 'current' | 'ready' | 'offline'; version: string };
  'korvane-check-update': undefined;
  'korvane-download-apk': undefined;
  'korvane-announcement-intent': undefined;
  'korvane-open-announcement-action': unknown;
  'korvane-open-notifications': undefined;
  'korvane-inbox-count': { count: number };
  'korvane-focus-notification': { id: string };
  'korvane-announcement-read': { id: string };
  'korvane-announcement-refresh': undefined;
  'korvane-announcement-shown': { id: string; channel: 'popup' };
  'korvane-camera-reset': undefined;
}

type Name = keyof KorvaneEvents;

/** Events without a detail are emitted by their name alone. */
export function emit<N extends Name>(
  name: N,
  ...[detail]: KorvaneEvents[N] extends undefined ? [] : [KorvaneEvents[N]]
): void {
  window.dispatchEvent(new CustomEvent(name, { detail }));
}

/** Listens on the window; the returned function stops listening. */
export function on<N extends Name>(name: N, handler: (detail: KorvaneEvents[N]) => void): () => void {
  const listener = (event: Event) => handler((event as CustomEvent<KorvaneEvents[N]>).detail);
  window.addEventListener(name, listener);
  return () => window.removeEventListener(name, listener);
}
