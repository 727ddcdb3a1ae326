/*
 * Draws the announcement settings and carries out their buttons. Switching on asks the Android
 * shell or the browser for permission; in a browser, a granted permission is followed by a push
 * subscription made with the server's public key. The outcome goes into `systemNotices.permission`
 * and the settings before the device is registered anew and the page rendered. Errors thrown on
 * the way leave these untouched, since they end the sequence before the first write.
 */
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { changeSetting } from '../../core/change-setting';
import { hub } from '../../core/hub';
import { native, nativeCall } from '../../core/native';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { html, icon, type Markup, switchRow } from '../../kit';
import { resting } from '../../kit/resting';
import { registerAnew } from './client';
import { systemNotices } from './system-notices';

const WORKER_PATIENCE = 10_000;

/** What of the announcements may reach the player on this device. */
export function announcementControls(): Markup {
  const { announcementsPopup, announcementsSystem } = state.settings;
  const isDenied = systemNotices.permission === 'denied';
  // Both are needed: the button that switches off changes only the setting, so the permission can
  // still be 'granted' while the status reads 'désactivées'.
  const isOn = systemNotices.permission === 'granted' && announcementsSystem === true;
  const status = isOn ? 'activées' : isDenied ? 'refusées sur cet appareil' : 'désactivées';
  const offer = !isDenied ? 'Activer sur cet appareil' : native ? 'Ouvrir les réglages' : 'Comment autoriser';
  return html`<h3>Annonces et notifications</h3>${switchRow(
    'announcementsPopup',
    'Popups des annonces',
    'Sur les écrans de l’application, en dehors des parties.',
    announcementsPopup !== false,
  )}<p>Notifications système : <b>${status}</b></p><div class="cluster"><button type="button" class="btn" data-announcement-permission>${icon('bell')}${offer}</button>${
    announcementsSystem === true &&
    html`<button type="button" class="btn link" data-announcement-disable>Désactiver</button>`
  }</div>${
    isDenied &&
    !native &&
    html`<p class="muted">Autorisez les notifications dans les réglages de ce site de votre navigateur, puis revenez ici.</p>`
  }<small>L’intervalle est défini pour chaque annonce dans le panneau. Pendant une partie, les annonces restent en attente. Android peut différer les rappels en arrière-plan.</small>`;
}

/** `ready` alone would wait for ever where no worker can be installed. */
async function activeWorker(): Promise<ServiceWorkerRegistration> {
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, WORKER_PATIENCE));
  const isInstalled = (await navigator.serviceWorker.getRegistration()) !== undefined;
  // Whichever settles first wins: after 10 seconds `late` gives undefined, which leads to the
  // error below. With no registration at all the error comes at once, without the wait.
  const worker = isInstalled ? await Promise.race([navigator.serviceWorker.ready, late]) : undefined;
  if (worker) return worker;
  throw new Error('Les notifications système ne peuvent pas être activées à cette adresse.');
}

/**
 * `atob` knows only the standard alphabet, so the two URL-safe characters are put back first:
 * '-_8' becomes '+/8' and gives the bytes 251 and 255. Missing padding is accepted.
 */
const bytesOf = (base64Url: string) =>
  Uint8Array.from(atob(base64Url.replaceAll('-', '+').replaceAll('_', '/')), (byte) => byte.charCodeAt(0));

async function subscribe(): Promise<void> {
  const { webPush, publicKey } = await api('/v1/notifications/config', 'GET', undefined, true);
  if (webPush !== true) throw new Error('Le service de notifications web est en cours de configuration.');
  const { pushManager } = await activeWorker();
  const existing = await pushManager.getSubscription();
  const applicationServerKey = bytesOf(publicKey);
  const former = existing?.options.applicationServerKey;
  // Two buffers are never equal by `===`, so their bytes are compared as text, such as '4,17'.
  // With the same key the subscription is kept; without one, or with another key, the code goes on
  // to subscribe.
  if (former && String(new Uint8Array(former)) === String(applicationServerKey)) return;
  // It belongs to a server that has been set up anew since, and can't reach this browser any more.
  await existing?.unsubscribe();
  // The browser rejects a new key while a subscription with another one exists, so the removal
  // above has to be awaited first.
  await pushManager.subscribe({ userVisibleOnly: true, applicationServerKey });
}

async function askBrowser(): Promise<NotificationPermission> {
  if (!('Notification' in window) || !navigator.serviceWorker) {
    throw new Error('Ce navigateur ne prend pas en charge les notifications système.');
  }
  const permission = await Notification.requestPermission();
  // A failed subscription rejects here, and `enable` then stops although the permission was
  // granted.
  if (permission === 'granted') await subscribe();
  return permission;
}

async function enable(): Promise<void> {
  // Once refused, a browser doesn't ask again, so only a hint is left to give. The Android shell
  // is still called in that case.
  if (!native && systemNotices.permission === 'denied') {
    toast('Autorisez les notifications dans les réglages de ce site du navigateur, puis revenez ici.');
    return;
  }
  const permission = native
    ? (await nativeCall('requestAnnouncementPermission')).permission
    : await askBrowser();
  const isGranted = permission === 'granted';
  systemNotices.permission = permission as NotificationPermission;
  if (isGranted) changeSetting('notifyUpdates', true);
  // A refusal stores true as well. The setting alone shows nothing: announcementFlags also demands
  // the permission 'granted'.
  changeSetting('announcementsSystem', ['granted', 'denied', 'default'].includes(permission));
  registerAnew();
  hub.render();
  if (isGranted) toast('Notifications activées sur cet appareil.');
}

registerControls({
  announcementPermission: (_, control) => resting(control, enable),
  announcementDisable: () => {
    changeSetting('announcementsSystem', false);
    registerAnew();
    hub.render();
  },
});
