/*
 * Drives the Android application's update through the native shell and keeps its last known status
 * in `updates.apk`. Answers from the shell pass through `receiveApk`, failures through `fail`, and
 * both end in `setStatus`, which redraws only on a change. A finished download goes straight on to
 * the installation when the shell has shown that it can drive one.
 */
import { isRecord } from '../../../shared/values';
import { emit } from '../../core/events';
import { native, nativeCall } from '../../core/native';
import { canApplyApkUpdate } from './safe-moment';
import { type ApkUpdateStatus, isApkActive, learnNativeVersion, refreshUpdates, updates } from './status';

const UNDER_WAY = ['checking', 'downloading', 'installing', 'confirming'];
const NOT_READY = /pas (encore )?prête|téléchargez d’abord/i;

function setStatus(status: ApkUpdateStatus): void {
  const isNews = JSON.stringify(status) !== JSON.stringify(updates.apk);
  updates.apk = status;
  if (typeof status.supported === 'boolean') updates.apkSupported = status.supported;
  if (isNews) refreshUpdates();
}

/** Takes in what the shell says of the new application. */
export function receiveApk(status: unknown): void {
  if (!isRecord(status)) {
    fail('Le statut Android n’a pas pu être confirmé.');
    return;
  }
  learnNativeVersion(status.nativeVersion);
  // Once a status has carried a boolean `canInstall`, this stays true, even if later ones leave it
  // out.
  updates.drivesInstallation ||= typeof status.canInstall === 'boolean';
  setStatus(status);
}

/**
 * The new status replaces the old one entirely, so `progress` and `canInstall` are gone after a
 * failure unless `more` brings them.
 */
const fail = (message: string, more: ApkUpdateStatus = {}) => setStatus({ state: 'error', message, ...more });
const failWith = (error: unknown) => fail((error as Error).message);

/** `recover` fetches a file again that is there already and can't be installed. */
export async function downloadApk({ recover = false } = {}): Promise<void> {
  const { state = '' } = updates.apk;
  if (!native || UNDER_WAY.includes(state) || (isApkActive() && !recover)) return;
  setStatus({ state: 'checking', supported: updates.apkSupported });
  emit('korvane-extra-route', 'updates');
  try {
    receiveApk(await nativeCall('downloadApkUpdate'));
    if (updates.apk.state === 'ready' && updates.drivesInstallation) await installApk();
  } catch (error) {
    failWith(error);
  }
}

export async function installApk({ userInitiated = false } = {}): Promise<void> {
  if (updates.isInstalling || updates.apk.canInstall === false || !canApplyApkUpdate()) return;
  updates.isInstalling = true;
  try {
    receiveApk(await nativeCall('installApkUpdate', { userInitiated }));
  } catch (error) {
    // The pattern is written with the typographic apostrophe, so straight ones are converted
    // first; otherwise "téléchargez d'abord" wouldn't match.
    if (!NOT_READY.test((error as Error).message.replaceAll("'", '’'))) return failWith(error);
    const sentence =
      'Le fichier téléchargé doit être revérifié avant l’installation. Vérifiez-le pour reprendre.';
    fail(sentence, { recoveryRequired: true });
  } finally {
    updates.isInstalling = false;
  }
}

export async function askApkStatus(): Promise<void> {
  if (!native || updates.isAskingStatus) return;
  updates.isAskingStatus = true;
  try {
    receiveApk(await nativeCall('apkUpdateStatus'));
  } catch (error) {
    failWith(error);
  } finally {
    updates.isAskingStatus = false;
    // The status above was taken in while the flag was still set, so the check button needs
    // another redraw to become usable again.
    refreshUpdates();
  }
}
