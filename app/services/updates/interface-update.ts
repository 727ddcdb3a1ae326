import { asRecord } from '../../../shared/values';
import { emit } from '../../core/events';
import { coverApplication } from '../../core/inert';
import { native, nativeCall } from '../../core/native';
import { toast } from '../../core/toast';
import { checkReleases, releaseUpdateHeld } from './release-notices';
import { canApplyUpdate, isMessageShown } from './safe-moment';
import { isApkActive, learnNativeVersion, refreshUpdates, type UpdateStatus, updates } from './status';

/** Nothing speaks against a new interface in place of this page. */
export const mayReplacePage = (): boolean => !isApkActive() && canApplyUpdate() && !releaseUpdateHeld();

export function receiveStatus(detail: unknown): void {
  updates.status = asRecord(detail) as UpdateStatus;
  // The version that stands ready may be one that the player is asked about: until that is known, it waits.
  if (updates.status.state === 'ready') void checkReleases();
  refreshUpdates();
}

/** In the Android application the shell brings new interfaces; a browser has its worker for that. */
export async function checkInterface(): Promise<void> {
  if (!native) return emit('korvane-check-update');
  try {
    const answer = asRecord(await nativeCall('checkUpdates'));
    learnNativeVersion(answer.nativeVersion);
    receiveStatus(answer);
    await applyInterface();
  } catch {
    receiveStatus({ state: 'offline' });
  }
}

/**
 * Tells the shell to put the new interface in place of this page, if there is one and the moment is right. Whoever asks
 * for it needn't wait for the end of a message.
 */
export async function applyInterface(isAsked = false): Promise<void> {
  if (!native || updates.isApplying || updates.status.state !== 'ready') return;
  if (!mayReplacePage() || (isMessageShown() && !isAsked)) return;
  updates.isApplying = true;
  try {
    await nativeCall('applyUpdate');
  } catch (error) {
    updates.isApplying = false;
    coverApplication('update', false);
    toast((error as Error).message, 'error');
  }
}
