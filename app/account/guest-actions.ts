/*
 * Lets a guest show, renew or use their recovery code, and delete their profile from the server.
 * Renewing, restoring and deleting take two actions: the first opens a dialog, and the button in
 * it names the second, which sends the request. What was typed lives in the dialog's field alone,
 * so it is read before the dialog goes. Sessions are kept by server address in the shared state;
 * restoring and deleting also replace the profile and the collection there, and then announce the
 * change.
 */
import { registerActions } from '../core/actions';
import { api } from '../core/api';
import { emit } from '../core/events';
import { hub } from '../core/hub';
import { newProfile } from '../core/initial-state';
import { change, persist } from '../core/persist';
import { currentSession, serverUrl } from '../core/server';
import { ServerError } from '../core/server-errors';
import { session } from '../core/session';
import { installSession, switchPlayers } from '../core/session-life';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { setMode } from '../core/whereabouts';
import { button, field, html } from '../kit';
import { leaveRooms } from './leave-rooms';
import { forgetBackups } from './sync/backups';

/** Registered accounts have passwords in place of recovery codes, and screens of their own. */
const forGuests = (accountMode: string, show: () => unknown) => () => {
  // Checked at the click and not at registration, so a guest who has registered since the page
  // started is sent to the account screen. The result of `show` is handed back, which lets the
  // caller wait for showCode.
  if (!currentSession()?.account) return show();
  state.account.accountMode = accountMode;
  hub.navigate('account');
};

const typed = (id: string) => document.querySelector<HTMLInputElement>(`#${id}`)?.value ?? '';

function askToRenewCode(): void {
  hub.modal(
    'Renouveler votre code ?',
    html`<p>Votre ancien code et les anciennes sessions seront invalidés. Conservez le nouveau code pour retrouver votre collection.</p>${button(
      'Renouveler le code',
      'confirm-rotate-code',
      { class: 'wide primary', icon: 'refresh' },
    )}${button('Conserver le code actuel', 'close-modal', { class: 'wide' })}`,
  );
}

async function renewCode(): Promise<void> {
  await session();
  // Taken before the request, so that the new session is filed under this server even if the
  // setting changes while the answer is on its way.
  const server = serverUrl();
  await switchPlayers(async () => installSession(server, await api('/v1/profile/rotate', 'POST', {})));
  hub.closeModal();
  hub.render();
  toast('Code renouvelé. Affichez et conservez votre nouveau code.');
}

/** Servers of earlier versions know their guests by the token alone. */
const recoveryCode = () => {
  const { recoveryToken, token = '' } = currentSession() ?? {};
  return recoveryToken || token;
};

async function showCode(): Promise<void> {
  await session();
  hub.modal(
    'Votre code de récupération',
    html`<p>Conservez ce code en lieu sûr. Il permet de retrouver votre profil et vos achats sur ce serveur ; il donne accès à votre compte.</p><code class="selectable">${recoveryCode()}</code>${button(
      'Copier mon code',
      'copy-recovery',
      { class: 'wide primary', icon: 'copy' },
    )}`,
  );
}

function askForCode(): void {
  hub.modal(
    'Retrouver votre profil',
    html`<p>Utilisez le code de récupération de votre profil sur le serveur actuellement configuré.</p>${field(
      'Code de récupération',
      html`<input id="recovery-input" type="password" autocomplete="off" spellcheck="false">`,
    )}${button('Restaurer mon profil', 'confirm-restore-profile', { class: 'wide primary', icon: 'refresh' })}`,
  );
}

async function restoreProfile(): Promise<void> {
  const recoveryToken = typed('recovery-input').trim();
  // Refused before anything is sent or changed: 19 characters are too few, 20 and 150 pass, 151
  // are too many.
  if (recoveryToken.length < 20 || recoveryToken.length > 150) throw new Error('Ce code semble incomplet.');
  const server = serverUrl();
  const before = state.auths[server];
  try {
    // The restored session goes in first because the two requests below are made in its name.
    // Until both have answered, the profile and the collection of the player before stay
    // untouched.
    installSession(server, await api('/v1/session/renew', 'POST', { recoveryToken }, true));
    const { name, entitlements = [], deckCount = 1 } = await api('/v1/me');
    // Some servers tell no more than the name.
    const profile = await api('/v1/profile').catch((error) => {
      // A 404 alone is made good with the name. Another failure, such as a 500, goes on to the
      // outer catch, which undoes the restoring.
      if (error instanceof ServerError && error.status === 404) return { name };
      throw error;
    });
    // Starting from a new profile fills what the server left out and keeps traits of the former
    // player from mixing in: with { name: 'Maud' } alone, the avatar is the default one.
    change((shared) => {
      shared.profile = { ...newProfile(), ...profile };
      shared.entitlements = entitlements;
      shared.ownedDecks = deckCount;
    });
  } catch (error) {
    // Puts back the session from before, or removes the entry if there was none, so a wrong code
    // or a lost connection doesn't cost the present guest their profile.
    change(({ auths }) => {
      if (before) auths[server] = before;
      else delete auths[server];
    });
    throw error;
  }
  // Whoever enters their own code again keeps their room. Otherwise the former session is passed
  // along, since the goodbye to the room needs its token.
  if (before && before.id !== currentSession()?.id) leaveRooms(before);
  persist();
  emit('korvane-account-changed');
  hub.closeModal();
  hub.render();
  toast('Votre profil et votre collection sont restaurés.');
}

function askToDelete(): void {
  hub.modal(
    'Supprimer votre profil serveur ?',
    html`<p>Cette action supprime votre profil, ses messages et les droits de votre collection sur ce serveur. Elle ne déclenche pas de remboursement Google Play. Si vous avez encore des cartes, un robot prendra votre place.</p>${field(
      'Écrivez SUPPRIMER',
      html`<input id="delete-confirm" autocomplete="off">`,
    )}${button('Supprimer ce profil', 'confirm-delete-profile', { class: 'wide' })}${button(
      'Conserver mon profil',
      'close-modal',
      { class: 'wide primary' },
    )}`,
  );
}

async function deleteProfile(): Promise<void> {
  const server = serverUrl();
  // The word isn't compared here. A refusal by the server throws, and nothing below is then
  // cleared on the device.
  await api('/v1/profile/delete', 'POST', { confirm: typed('delete-confirm') });
  // No player is passed: the server has just deleted this one, so no goodbye could be sent in
  // their name.
  leaveRooms();
  forgetBackups();
  // Session, profile and collection go in one change. If the profile stayed, the next guest on
  // this device would take over the deleted name and avatar.
  change((shared) => {
    delete shared.auths[server];
    Object.assign(shared, { profile: newProfile(), entitlements: [], ownedDecks: 1 });
  });
  setMode('offline');
  emit('korvane-account-changed');
  hub.navigate('profile');
  toast('Votre profil a été supprimé de ce serveur.');
}

async function checkConnection(): Promise<void> {
  await session();
  toast('Connexion au service établie.');
  hub.render();
}

// The confirming actions have no guard of their own, because the dialogs that lead to them open
// through forGuests.
registerActions({
  'rotate-code': forGuests('security', askToRenewCode),
  'confirm-rotate-code': { run: renewCode, waiting: 'Renouvellement du code…' },
  'show-recovery': { run: forGuests('login', showCode), waiting: 'Chargement de votre profil…' },
  'copy-recovery': () => hub.clipboard(recoveryCode()),
  'restore-profile': forGuests('login', askForCode),
  'confirm-restore-profile': { run: restoreProfile, waiting: 'Restauration du profil…' },
  'delete-profile': forGuests('login', askToDelete),
  'confirm-delete-profile': { run: deleteProfile, waiting: 'Suppression du profil…' },
  'check-connection': checkConnection,
});
