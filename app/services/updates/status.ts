import { emit } from '../../core/events';
import { askShell, native } from '../../core/native';
import { state } from '../../core/state';

/** How far the next version of the interface has come. */
export interface UpdateStatus {
  state?: string;
  /** In percent, while it is being downloaded. */
  progress?: number;
  version?: string;
}

/** How far the next version of the Android application has come. */
export interface ApkUpdateStatus {
  state?: string;
  /** The shell can update the application by itself. */
  supported?: boolean;
  canInstall?: boolean;
  progress?: number;
  message?: string;
  /** The file must be checked again before it is installed. */
  recoveryRequired?: boolean;
}

const IDLE = ['idle', 'current'];
const ACTIVE = [
  'checking',
  'downloading',
  'ready',
  'waiting',
  'permission',
  'confirm-install',
  'confirming',
  'installing',
];

export const updates = {
  status: { state: 'current' } as UpdateStatus,
  apk: { state: 'idle' } as ApkUpdateStatus,
  /** The shell has been told to put the new interface in place of this page. */
  isApplying: false,
  apkSupported: false,
  /** The shell leaves it to the page when the application is installed. */
  drivesInstallation: false,
  isInstalling: false,
  isAskingStatus: false,
  nativeVersion: '',
};

export const isApkActive = (): boolean => ACTIVE.includes(updates.apk.state ?? '');

/** The page of updates speaks of the application, and the interface waits. */
export const showsApk = (): boolean =>
  native && updates.apkSupported && !IDLE.includes(updates.apk.state ?? 'idle');

const NATIVE_VERSION = /^\d{1,4}\.\d{1,4}\.\d{1,4}([-+][a-z\d.-]{1,30})?$/i;

export function learnNativeVersion(version: unknown = askShell('version')): void {
  if (typeof version === 'string' && NATIVE_VERSION.test(version)) updates.nativeVersion = version;
}

export function refreshUpdates(): void {
  if (state.page.route === 'updates' && !updates.isApplying) emit('korvane-refresh');
}
