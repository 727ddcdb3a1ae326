import type { Page } from '@playwright/test';
import type { NativeBridge, NativeMethod } from '../app/core/native';

type Payload = Record<string, unknown> | null;

export interface AndroidShellSetup {
  /** What the shell's direct members say; `migrated` lists origins whose migration it remembers. */
  members?: {
    serverUrl?: string;
    applicationInstallation?: string;
    version?: string;
    isDevelopment?: boolean;
    migrated?: string[];
  };
  /** Answers by method, over the usual ones; `null` leaves a request without an answer. */
  answers?: Partial<Record<NativeMethod, Payload>>;
}

/** What the page asked of the shell, for a test to look at, and what a test may change meanwhile. */
export interface AndroidShell {
  requests: { method: NativeMethod; data: Record<string, unknown> }[];
  /** Calls of the direct members that tell the shell something, in order. */
  told: [member: keyof NativeBridge, value: unknown][];
  answers: Partial<Record<NativeMethod, Payload>>;
}

declare global {
  interface Window {
    androidShell?: AndroidShell;
  }
}

/**
 * Stands in for the Android shell. It must be there before the page's own scripts, and it is handed to the
 * page as text: nothing from outside this function exists there.
 */
export function playAndroidShell({ members = {}, answers = {} }: AndroidShellSetup = {}): void {
  const migrated = new Set(members.migrated);
  const shell: AndroidShell = {
    requests: [],
    told: [],
    answers: {
      products: { products: [] },
      purchase: { purchases: [] },
      restore: { purchases: [] },
      announcementStatus: { permission: 'default', lastShownId: '' },
      requestAnnouncementPermission: { permission: 'granted' },
      updatesStatus: { nativeCode: 1 },
      deviceStatus: { thermal: 0, batterySaver: false },
      ...answers,
    },
  };
  const bridge: NativeBridge = {
    call(request) {
      const { id, method, ...data } = JSON.parse(request);
      shell.requests.push({ method, data });
      const answer = shell.answers[method as NativeMethod];
      // The real shell answers from another thread, never within the call.
      if (answer !== null) setTimeout(() => window.kvNativeReply?.(id, answer ?? {}));
    },
    serverUrl: () => members.serverUrl ?? '',
    applicationInstallation: () => members.applicationInstallation ?? '',
    version: () => members.version ?? '1.0.0',
    isDevelopment: () => members.isDevelopment ?? false,
    notificationState: (flags) => void shell.told.push(['notificationState', JSON.parse(flags)]),
    voiceCapture: (active) => void shell.told.push(['voiceCapture', active]),
    serverMigrationCompleted: (origin) => migrated.has(origin),
    markServerMigrationComplete: (origin) => void migrated.add(origin),
  };
  window.androidShell = shell;
  window.KorvaneNative = bridge;
}

/** Call it before the page is opened. */
export const installAndroidShell = (page: Page, setup: AndroidShellSetup = {}) =>
  page.addInitScript(playAndroidShell, setup);
