/*
 * Connects update events, buttons and timers to the code that checks, downloads and installs.
 * startUpdates sets up the hooks and listeners for browsers and Android alike; followShell adds
 * the periodic work that only the Android shell needs. Incoming states go to the receivers, and
 * the timers read the shared updates object to choose the next step.
 */
import { registerControls } from '../../core/actions';
import { on } from '../../core/events';
import { coverApplication } from '../../core/inert';
import { native, nativeCall } from '../../core/native';
import { persist } from '../../core/persist';
import { askApkStatus, downloadApk, installApk, receiveApk } from './apk-update';
import { applyInterface, checkInterface, mayReplacePage, receiveStatus } from './interface-update';
import { acceptInterfaceReleases, startReleaseNotices } from './release-notices';
import { canApplyApkUpdate, canApplyUpdate } from './safe-moment';
import { isApkActive, updates } from './status';
import { installWebUpdate } from './web-client';

const FIRST_CHECK = 4000;
const CHECK_EVERY = 300_000;
const APPLY_EVERY = 1000;
const ASK_EVERY = 5000;
/** Android is asking the player something, and the page doesn't hear the answer. */
const WAITS_FOR_ANDROID = ['permission', 'confirming', 'installing'];

const ACTIONS = new Map<string, () => unknown>([
  ['check', checkInterface],
  ['apply', install],
  ['download-apk', () => downloadApk()],
  ['install-apk', () => installApk({ userInitiated: true })],
  ['recover-apk', () => downloadApk({ recover: true })],
  ['check-apk', askApkStatus],
]);

/**
 * In a browser the request stays pending if the moment is wrong, and web-client tries again later.
 */
function install(): unknown {
  acceptInterfaceReleases();
  return native ? applyInterface(true) : installWebUpdate();
}

function offerToShell(): void {
  // The answer true lets the shell go ahead, so the state is persisted and the page covered before
  // it is given.
  window.kvPrepareUpdate = () => {
    if (!mayReplacePage()) return false;
    persist();
    coverApplication('update', true);
    return true;
  };
  window.kvPrepareNativeUpdate = () => {
    if (!canApplyApkUpdate()) return false;
    persist();
    return true;
  };
}

function followShell(): void {
  nativeCall('confirmUpdateBoot').catch(() => {});
  void askApkStatus();
  setTimeout(checkInterface, FIRST_CHECK);
  // The timer keeps running on a hidden page, but its task is skipped.
  const whileVisible = (task: () => unknown, pause: number) =>
    setInterval(() => !document.hidden && task(), pause);
  whileVisible(checkInterface, CHECK_EVERY);
  whileVisible(() => WAITS_FOR_ANDROID.includes(updates.apk.state ?? '') && askApkStatus(), ASK_EVERY);
  // Each second takes one path, never both: an APK that is ready or waiting, with canInstall
  // exactly true, is installed if the page drives installation; otherwise the interface gets its
  // turn. This also runs while the page is hidden.
  setInterval(() => {
    const { state = '', canInstall } = updates.apk;
    const isReady = canInstall === true && ['ready', 'waiting'].includes(state);
    if (updates.drivesInstallation && isReady) void installApk();
    else void applyInterface();
  }, APPLY_EVERY);
}

let isStarted = false;

export function startUpdates(): void {
  // The updates page calls this on import, so another caller may come second; running twice would
  // double the listeners and timers.
  if (isStarted) return;
  isStarted = true;
  // Opening a test version and the browser update both treat a missing hook as a refusal.
  window.kvCanApplyUpdate = mayReplacePage;
  startReleaseNotices(() => canApplyUpdate() && !isApkActive(), {
    apkStatus: () => (updates.apkSupported ? updates.apk : undefined),
  });
  offerToShell();
  registerControls({ updateAction: (name) => ACTIONS.get(name)?.() });
  on('korvane-download-apk', () => void downloadApk());
  on('korvane-apk-update-state', receiveApk);
  on('korvane-update-state', (detail) => {
    receiveStatus(detail);
    void applyInterface();
  });
  // Recorded without applying anything: web-client, which sends this event, proceeds by itself.
  on('korvane-web-update-state', receiveStatus);
  // Makes up for the checks skipped while the page was hidden.
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) return;
    void askApkStatus();
    void checkInterface();
  });
  if (native) followShell();
}
