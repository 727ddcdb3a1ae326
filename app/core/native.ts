import { uuid } from './uuid';

/** The object by which the Android shell lets the page speak to it. Every member but `call` may be missing. */
export interface NativeBridge {
  /** Takes a request as JSON text; the answer comes through `kvNativeReply`. */
  call(request: string): void;
  serverUrl?(): string;
  applicationInstallation?(): string;
  version?(): string;
  isDevelopment?(): boolean;
  /** Takes the announcement flags as JSON text. */
  notificationState?(flags: string): void;
  voiceCapture?(active: boolean): void;
  serverMigrationCompleted?(origin: string): boolean;
  markServerMigrationComplete?(origin: string): void;
}

declare global {
  interface Window {
    KorvaneNative?: NativeBridge;
    /** Set by test builds of the shell: no web updates. */
    KorvaneTestChannel?: unknown;
    /** Set by the shell when it was opened from an announcement; whoever reads it deletes it. */
    __korvanePendingAnnouncementIntent?: unknown;
    korvaneVersion?: string;

    // What the page offers the shell.
    kvNativeReply?(id: string, payload: unknown): void;
    kvPause?(): void;
    kvResume?(): void;
    kvBack?(): boolean;
    kvDismissMigrationNotice?(): boolean;
    kvServerMigrationComplete?(): boolean;
    kvDismissReleaseNotice?(): boolean;
    kvCanApplyUpdate?(): boolean;
    kvPrepareUpdate?(): boolean;
    kvPrepareNativeUpdate?(): boolean;
    kvMuteMicrophone?(): void;
  }
}

export interface StorePurchase {
  /** "purchased", or anything else for a payment that is not completed. */
  state: string;
  /** Store product ids. */
  products: string[];
  purchaseToken: string;
}

/** What the shell answers, for the requests whose answer is read. */
interface NativeAnswers {
  products: { products: { id: string; price: string }[] };
  purchase: { purchases: StorePurchase[] };
  restore: { purchases: StorePurchase[] };
  announcementStatus: { permission: string; lastShownId?: string };
  requestAnnouncementPermission: { permission: string };
  checkUpdates: unknown;
  updatesStatus: { nativeCode: number; apkUpdates?: boolean };
  apkUpdateStatus: unknown;
  downloadApkUpdate: unknown;
  installApkUpdate: unknown;
  deviceStatus: { thermal?: number; batterySaver?: boolean };
  vibrate: unknown;
  stopSpeech: unknown;
  applyUpdate: unknown;
  confirmUpdateBoot: unknown;
  keepAwake: unknown;
  clearAnnouncement: unknown;
  configureAnnouncements: unknown;
  share: unknown;
  exportLocal: unknown;
}
export type NativeMethod = keyof NativeAnswers;

export const native = 'KorvaneNative' in globalThis;

const PATIENCE = 25_000;
/** Here the shell waits for the player: a payment, or the choice of a folder. */
const LONG_PATIENCE = 180_000;
const LONG_METHODS: readonly NativeMethod[] = ['purchase', 'exportLocal'];

interface Waiting {
  resolve(answer: never): void;
  reject(error: Error): void;
  timer: ReturnType<typeof setTimeout>;
}
const waiting = new Map<string, Waiting>();

export function nativeCall<M extends NativeMethod>(
  method: M,
  data: Record<string, unknown> = {},
): Promise<NativeAnswers[M]> {
  const shell = globalThis.window?.KorvaneNative;
  if (!shell) return Promise.reject(new Error('Cette fonction nécessite l’application Android.'));
  const id = uuid();
  return new Promise((resolve, reject) => {
    const timer = setTimeout(
      () => {
        waiting.delete(id);
        reject(new Error('La fonction Android ne répond pas. Réessayez dans un instant.'));
      },
      LONG_METHODS.includes(method) ? LONG_PATIENCE : PATIENCE,
    );
    waiting.set(id, { resolve, reject, timer });
    shell.call(JSON.stringify({ id, method, ...data }));
  });
}

function reply(id: string, payload: unknown): void {
  const request = waiting.get(id);
  if (!request) return;
  waiting.delete(id);
  clearTimeout(request.timer);
  const error = (payload as { error?: unknown } | null | undefined)?.error;
  if (error) request.reject(new Error(String(error)));
  else request.resolve(payload as never);
}

export function listenToShell(): void {
  window.kvNativeReply = reply;
}

type Member = Exclude<keyof NativeBridge, 'call'>;

/** Asks one of the shell's direct members; a missing one and a failing one both answer nothing. */
export function askShell<M extends Member>(
  member: M,
  ...values: Parameters<NonNullable<NativeBridge[M]>>
): ReturnType<NonNullable<NativeBridge[M]>> | undefined {
  try {
    // The members of the Android object only work when they are called on it.
    return (globalThis.window?.KorvaneNative as Record<string, CallableFunction> | undefined)?.[member]?.(
      ...values,
    );
  } catch {
    return undefined;
  }
}
