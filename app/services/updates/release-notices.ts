/*
 * Fetches the server's releases, shows the player one that applies in a dialog and starts its
 * installation when accepted. `checkReleases` fills `feed`, and `tick` compares it with the stored
 * decisions to open or close the single `splash`. The answer goes through `accept`, `later` or
 * `followed`, which record it with `decide`; `accept` then hands over to the shell or the web
 * client by events. `releaseUpdateHeld` reads the same state to hold back an interface that nobody
 * has agreed to. No notice appears until `startReleaseNotices` has supplied the test for a
 * suitable moment.
 */
import type { NotificationAppearance } from '../../../shared/notification-appearance';
import type { Release, ReleaseFeed } from '../../../shared/protocol/releases';
import { compareReleaseVersions } from '../../../shared/release-versions';
import { INTERFACE_VERSION } from '../../../shared/version';
import { registerControls } from '../../core/actions';
import { emit, on } from '../../core/events';
import { native, nativeCall } from '../../core/native';
import { serverUrl } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { timeLimit } from '../../core/time-limit';
import { toast } from '../../core/toast';
import { html, icon, type Markup } from '../../kit';
import { fill } from '../../kit/fill';
import {
  applyNotificationAppearance,
  closeNotificationDialog,
  openNotificationDialog,
  releaseMarkup,
} from '../notices/dialog';
import { decide, decisionOn } from './release-decisions';
import { releaseApplies } from './release-notice-policy';
import type { ApkUpdateStatus } from './status';
import { installWebUpdate } from './web-client';

const DAY = 86_400_000;
const CHECK_EVERY = 60_000;
const PATIENCE = 8000;
const MOST = 4;

const feed = {
  releases: [] as Release[],
  appearance: undefined as NotificationAppearance | undefined,
  /** The version code of the Android application; 0 until the shell has told it. */
  nativeCode: 0,
  /** The shell downloads and installs new versions of the application itself. */
  isIntegrated: false,
  isChecking: false,
};

interface Splash {
  release: Release;
  dialog: HTMLDialogElement;
  /** Gets the focus back. */
  origin: Element | null;
}
/**
 * Set exactly as long as a notice is open; `close` and `releaseUpdateHeld` rely on that.
 */
let splash: Splash | undefined;

let canShow = () => false;
let apkStatus: () => ApkUpdateStatus | undefined = () => undefined;
/** Accepted packages that were never installed, and of which this page has reminded the player. */
const reminded = new Set<string>();

/**
 * Worked out anew at each call, because the installed version code may become known only after the
 * releases.
 */
const applicable = () =>
  feed.releases.filter((release) =>
    releaseApplies(release, { native, nativeCode: feed.nativeCode, version: INTERFACE_VERSION }),
  );
const isAccepted = ({ id }: Release) => decisionOn(id)?.accepted === true;
const isInterface = ({ kind }: Release) => kind !== 'apk';
const isInstalledByShell = ({ kind }: Release) => kind === 'apk' && native && feed.isIntegrated;
/**
 * The installed version code is part of the key, so a reminder can come again once another version
 * is installed.
 */
const reminderKey = ({ id }: Release) => `${state.server}|${id}|${feed.nativeCode}`;

/**
 * Accepted, yet the shell reports neither a download nor an installation: the player is reminded
 * once per page.
 */
const needsReminder = (release: Release) =>
  isInstalledByShell(release) &&
  isAccepted(release) &&
  ['idle', 'current'].includes(apkStatus()?.state ?? '') &&
  !reminded.has(reminderKey(release));

/**
 * Follows the order of the feed. Accepted releases are passed over unless a reminder is due.
 */
const currentRelease = () => applicable().find((release) => !isAccepted(release) || needsReminder(release));

/** Whoever has not agreed to a new version yet keeps the one that is there. */
export const releaseUpdateHeld = (): boolean =>
  state.settings.notifyUpdates !== false &&
  (feed.isChecking ||
    splash !== undefined ||
    applicable().some((release) => isInterface(release) && !isAccepted(release)));

async function askShellVersion(isCurrent: () => boolean): Promise<void> {
  const answer = await nativeCall('updatesStatus').catch(() => undefined);
  if (!answer || !isCurrent()) return;
  // A missing or zero code leaves the one already known in place.
  if (Number.isInteger(answer.nativeCode) && answer.nativeCode > 0) feed.nativeCode = answer.nativeCode;
  feed.isIntegrated = answer.apkUpdates === true;
}

export async function checkReleases(): Promise<void> {
  if (feed.isChecking || document.hidden) return;
  feed.isChecking = true;
  // Answers that arrive after a change of server are dropped, so one server's releases never end
  // up under another's decisions.
  const isCurrent = unchanged(() => [state.server]);
  try {
    if (native) await askShellVersion(isCurrent);
    if (!isCurrent()) return;
    // The shell has to be asked first, since its version code goes into this request.
    const query = native ? `?nativeCode=${feed.nativeCode}` : '';
    const response = await fetch(`${serverUrl()}/v1/releases/latest${query}`, {
      cache: 'no-store',
      signal: timeLimit(PATIENCE),
    });
    if (!response.ok) return;
    const { releases, notificationAppearance } = (await response.json()) as ReleaseFeed;
    if (!isCurrent()) return;
    feed.releases = Array.isArray(releases) ? releases.slice(0, MOST) : [];
    feed.appearance = notificationAppearance;
  } catch {
    // What was known still holds.
  } finally {
    // Must come before `tick`, which opens nothing during a check. The early returns above pass
    // through here too.
    feed.isChecking = false;
    if (state.page.route === 'updates') emit('korvane-refresh');
    tick();
  }
}

function tick(): void {
  if (splash) {
    const { id } = splash.release;
    // Closed without a decision, so the same release can come back as soon as the moment suits.
    if (document.hidden || !canShow() || !applicable().some((release) => release.id === id)) close();
    return;
  }
  const isWanted = state.settings.notifyUpdates !== false && !feed.isChecking && !document.hidden;
  if (!isWanted || !canShow() || document.querySelector('dialog[open]')) return;
  const release = currentRelease();
  // Only the first candidate counts: while it is deferred, the ones behind it wait as well.
  if (!release || (decisionOn(release.id)?.deferUntil ?? 0) > Date.now()) return;
  if (needsReminder(release)) reminded.add(reminderKey(release));
  show(release);
}

function show(release: Release): void {
  const dialog = document.createElement('dialog');
  dialog.id = 'release-splash';
  dialog.className = 'release-splash';
  dialog.dataset.releaseId = release.id;
  dialog.setAttribute('aria-labelledby', 'release-title');
  dialog.setAttribute('aria-describedby', 'release-description');
  const { version, description } = release;
  fill(dialog, releaseMarkup({ version, description, primary: primaryControl(release) }));
  applyNotificationAppearance(dialog, feed.appearance);
  // Escape would close the dialog without recording anything; it is taken as "later" instead.
  dialog.addEventListener('cancel', (event) => {
    event.preventDefault();
    later();
  });
  // The focused element is noted before the dialog opens and takes the focus.
  splash = { release, dialog, origin: document.activeElement };
  document.body.append(dialog);
  openNotificationDialog(dialog);
}

const packageAddress = () => `${state.server.replace(/\/$/, '')}/downloads/korvane-latest.apk`;

/** The way to the application's file, for everybody whose shell doesn't fetch it by itself. */
export const packageLink = (text: string, attrs = html`class="btn"`): Markup =>
  html`<a ${attrs} href="${packageAddress()}">${icon('download')}${text}</a>`;

function primaryControl(release: Release): Markup {
  // Without a shell that installs packages, the button is a plain link and the browser does the
  // download.
  if (release.kind === 'apk' && !isInstalledByShell(release)) {
    return packageLink(
      'Télécharger maintenant',
      html`class="btn primary" data-release-download="${release.id}"`,
    );
  }
  return html`<button type="button" class="btn primary" data-release-install="${release.id}">${
    release.kind === 'apk' && icon('download')
  }Mettre à jour maintenant</button>`;
}

function close(): void {
  if (!splash) return;
  const { dialog, origin } = splash;
  // Cleared first, so that a further call of `close` finds nothing left to do.
  splash = undefined;
  closeNotificationDialog(dialog, origin);
}

function later(): void {
  if (!splash) return;
  // Replaces the whole decision: a release that was accepted and only reminded of counts as
  // unanswered again, and returns after 24 hours at the earliest.
  decide(splash.release.id, { deferUntil: Date.now() + DAY });
  close();
}

function acceptAll(releases: Release[]): void {
  for (const { id } of releases) decide(id, { accepted: true });
}

/** Whoever installs the new interface has agreed to it, also after "later". */
export function acceptInterfaceReleases(): void {
  // Android packages stay unanswered, as a new interface doesn't install them.
  acceptAll(applicable().filter(isInterface));
}

async function accept(id: string): Promise<void> {
  // The feed may have changed since the button was drawn; an id that no longer applies does
  // nothing.
  const release = applicable().find((release) => release.id === id);
  if (!release) return;
  const { kind, version } = release;
  // A new application brings its interface along.
  const included = (other: Release) =>
    kind === 'apk' && isInterface(other) && compareReleaseVersions(other.version, version) <= 0;
  // Accepting package 2.13.0 also settles the interfaces 2.12.10 and 2.13.0, but 2.13.1 is still
  // asked about.
  acceptAll([release, ...applicable().filter(included)]);
  close();
  if (isInstalledByShell(release)) emit('korvane-download-apk');
  else if (kind !== 'apk') await installInterface();
}

/**
 * For the download link: the browser fetches the file, so only the answer is recorded, and for
 * this one release alone.
 */
function followed(id: string): void {
  decide(id, { accepted: true });
  close();
}

async function installInterface(): Promise<void> {
  if (!native) {
    installWebUpdate();
    emit('korvane-check-update');
    return;
  }
  // In the shell the answer is passed on as an event; a failure only brings a message, and the
  // acceptance stands.
  try {
    emit('korvane-update-state', await nativeCall('checkUpdates'));
  } catch {
    toast('Vérification momentanément indisponible. Réessayez dans Mises à jour.');
  }
}

/** What is new in the first release that concerns this installation; nothing when there is none. */
export function releaseNoticeSection({ controls = true } = {}): Markup | undefined {
  // Unlike the dialog, this ignores decisions, so a release that was deferred or accepted still
  // appears.
  const [release] = applicable();
  if (!release) return undefined;
  const { kind, version, description } = release;
  const isPending = kind === 'apk' && native && isAccepted(release);
  return html`<div class="${controls ? 'release-summary' : 'release-summary release-summary-passive'}"><h3>Version ${version} ${
    kind === 'apk' ? 'Android disponible' : 'disponible'
  }</h3><p class="written">${description}</p>${
    isPending &&
    html`<p>Cette version Android n’est pas encore installée. Vous pouvez reprendre sa mise à jour.</p>`
  }${controls && summaryControl(release)}</div>`;
}

function summaryControl(release: Release): Markup {
  const { id, kind } = release;
  if (kind !== 'apk') {
    return html`<button type="button" class="btn primary" data-release-install="${id}">Mettre à jour maintenant</button>`;
  }
  if (!isInstalledByShell(release)) return packageLink('Télécharger Android');
  const text = isAccepted(release) ? 'Terminer la mise à jour Android' : 'Mettre à jour Android';
  return html`<button type="button" class="btn primary" data-release-apk="${id}">${icon('download')}${text}</button>`;
}

let isStarted = false;

export function startReleaseNotices(
  isSafe: () => boolean,
  options: { apkStatus?: () => ApkUpdateStatus | undefined } = {},
): void {
  // A second start would double the listeners and timers.
  if (isStarted) return;
  isStarted = true;
  canShow = isSafe;
  apkStatus = options.apkStatus ?? apkStatus;
  // The result tells the caller whether there was a notice to dismiss.
  window.kvDismissReleaseNotice = () => {
    if (!splash) return false;
    later();
    return true;
  };
  registerControls({
    releaseInstall: accept,
    releaseApk: accept,
    releaseLater: later,
    // The link itself must still be there when the browser follows it.
    releaseDownload: (id) => void setTimeout(followed, 0, id),
  });
  on('korvane-refresh', tick);
  document.addEventListener('visibilitychange', () => {
    // Leaving the page isn't an answer: the notice closes undeferred, and the check on return can
    // open it again through `tick`.
    if (document.hidden) close();
    else void checkReleases();
  });
  // A deferral that runs out or a dialog that closes need not send an event, so the state is
  // looked at every second; the server is asked once a minute.
  setInterval(tick, 1000);
  setInterval(checkReleases, CHECK_EVERY);
  void checkReleases();
}
