/*
 * Tells the player in a dialog that the server has changed, and stops once an account on the
 * present server is known. Events, visibility, storage and a timer lead to one function, which
 * compares the current state with whether the dialog is up and opens it, closes it or leaves it.
 * `dialog` is set just while the notice is in the page, and the other functions rely on that.
 */
import { accountSession } from '../../core/account-session';
import { registerControls } from '../../core/actions';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { askShell } from '../../core/native';
import { state } from '../../core/state';
import { html, icon, iconButton } from '../../kit';
import { element } from '../../kit/fill';
import { isSocialOpen } from '../../online/talk/door';
import {
  deviceStorage,
  markCompleteMigration,
  migrationNoticeEligible,
  migrationServerOrigin,
  readCompleteMigration,
  SERVER_MIGRATION_STORAGE_KEY,
} from './policy';
import './notice.css';

const ID = 'server-migration-splash';

let dialog: HTMLDialogElement | undefined;
let opener: Element | null = null;
/** The player has closed it, and isn't asked again before the next start. */
let snoozed = false;
/** Where the player has an account, as far as this page has told it already; also without room to note it down. */
const announced = new Set<string>();

/** Notes where the player has an account already, and tells the shell and the page once. */
function recordCompletion(): boolean {
  const origin = migrationServerOrigin(state.server);
  if (!origin) return false;
  if (announced.has(origin)) return true;
  // An account session or the shell's own memory is written down as a marker; failing both, a
  // marker from an earlier start will do.
  if (accountSession() || askShell('serverMigrationCompleted', origin) === true)
    markCompleteMigration(deviceStorage, origin);
  else if (!readCompleteMigration(deviceStorage, origin)) return false;
  // Added before the event goes out, so a listener that syncs again returns early and the news
  // isn't told twice.
  announced.add(origin);
  askShell('markServerMigrationComplete', origin);
  emit('korvane-migration-complete', { server: origin });
  return true;
}

const isTyping = () =>
  !!document.activeElement?.matches('input, textarea, select, [contenteditable="true"]') && !dialog;

/**
 * The notice leaves itself out by its id; otherwise it would count as a cover and be closed at the
 * next sync.
 */
const isCovered = () =>
  !!(state.screens.onboardingPending || state.screens.onboardingNewPlayer) ||
  isSocialOpen() ||
  document.querySelector(`#modal-root > *, dialog[open]:not(#${ID}), [aria-modal="true"]:not(#${ID})`) !==
    null;

const isEligible = () =>
  migrationNoticeEligible(state, { hidden: document.hidden, blocked: isCovered(), typing: isTyping() });

/** Opens the notice at a quiet moment, and takes it away when the moment is over. */
export function syncServerMigrationNotice(): void {
  // Closing from here doesn't snooze: a notice that gave way to a game may come back after it.
  if (recordCompletion()) close();
  else if (dialog) {
    if (!isEligible()) close();
  } else if (!snoozed && isEligible()) open();
}

function open(): void {
  opener = document.activeElement;
  dialog = element(
    html`<dialog id="${ID}" class="panel modal" aria-labelledby="${ID}-title" aria-describedby="${ID}-text"><header><span class="migration-emblem">${icon('refresh')}</span>${iconButton('Fermer cet avis', 'close', html`data-migration="close"`)}</header>
<p class="muted">Korvane · Nouveau serveur</p><h2 id="${ID}-title">Korvane a changé de serveur 🚀</h2>
<div id="${ID}-text" class="stack"><p>Nous avons déménagé : Korvane dispose désormais d’un nouveau serveur.</p><p><b>Créez un nouveau compte pour vous connecter à cette nouvelle version.</b> Vos anciens identifiants ne permettent pas de vous connecter au nouveau serveur.</p><p>Les anciens comptes et statistiques n’ont pas encore pu être récupérés.</p><p>Nouveau départ… les cartes vous attendent ! ♠️♥️</p></div>
<button type="button" class="btn primary big wide" data-migration="register" autofocus>Créer mon nouveau compte</button><button type="button" class="btn wide" data-migration="login">J’ai déjà créé mon nouveau compte</button></dialog>`,
  ) as HTMLDialogElement;
  // Escape would close the element while `dialog` still held it, so the browser's own way is
  // stopped and dismiss does the whole work.
  dialog.addEventListener('cancel', (event) => {
    event.preventDefault();
    dismiss();
  });
  document.body.append(dialog);
  dialog.showModal();
}

function close(restoreFocus = true): boolean {
  if (!dialog) return false;
  dialog.remove();
  dialog = undefined;
  // Removing the element doesn't give the focus back as its own close() would. A redraw may have
  // replaced the opener meanwhile.
  if (restoreFocus && opener?.isConnected) (opener as HTMLElement).focus({ preventScroll: true });
  opener = null;
  return true;
}

function dismiss(): boolean {
  if (!close()) return false;
  snoozed = true;
  return true;
}

function goToAccount(accountMode: string): void {
  close(false);
  // The moment may have passed since the last sync, for instance because a game has begun; the
  // player then stays there. The account page needs the exception, as the notice doesn't count as
  // eligible on it.
  if (state.page.route !== 'account' && !isEligible()) return;
  state.account.accountMode = accountMode;
  hub.navigate('account');
}

export function startServerMigrationNotice(): void {
  window.kvDismissMigrationNotice = dismiss;
  window.kvServerMigrationComplete = recordCompletion;
  // 'register' and 'login' from the buttons serve directly as the mode of the account screen.
  registerControls({ migration: (way) => (way === 'close' ? dismiss() : goToAccount(way)) });
  const sync = syncServerMigrationNotice;
  on('korvane-account-changed', sync);
  on('korvane-profile-persisted', sync);
  on('korvane-open-dialog', () => close());
  on('korvane-application-active', (active) => (active ? sync() : close()));
  // Browsers send this event to the other tabs, so an account noted in one takes the notice away
  // in the rest.
  addEventListener('storage', ({ key }) => key === SERVER_MIGRATION_STORAGE_KEY && sync());
  document.addEventListener('visibilitychange', () => (document.hidden ? close() : sync()));
  // Catches what sends none of these events, such as the end of typing, within about a second.
  setInterval(sync, 1000);
  sync();
}
