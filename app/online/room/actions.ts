/*
 * Connects the named buttons for entering, recovering and leaving a room with the functions that
 * do the work. Most of that work lies in the entry module; here the typed code is checked, the
 * exit from an unreachable table is confirmed first, and a watched room is matched against the
 * present server and player. Entries with a waiting text pair it with the function to run.
 */
import { registerActions } from '../../core/actions';
import { hub } from '../../core/hub';
import { currentSession } from '../../core/server';
import { state } from '../../core/state';
import { button, html } from '../../kit';
import { connectOnline, createRoom, leaveUnreachableTable, recoverSession, returnToSession } from './entry';

async function joinByCode(): Promise<void> {
  const field = document.querySelector<HTMLInputElement>('#invite-code');
  // A missing field reads as an empty code and ends in the same message as a mistyped one.
  const code = (field?.value ?? '').trim().toUpperCase();
  // Six hexadecimal digits: " ab12cd " has become "AB12CD" and passes, "AB12CG" does not. The
  // error rejects the action before any connection is tried.
  if (!/^[0-9A-F]{6}$/.test(code)) throw new Error('Saisissez le code de 6 caractères du salon.');
  await connectOnline(code);
}

function askToLeaveUnreachable(): void {
  // Nothing is left yet: the second button names the action that does it, while the first merely
  // closes the dialog.
  hub.modal(
    'Revenir au salon ?',
    html`<p>Votre demande sera transmise au retour de la connexion. Vous resterez membre du salon. Si la partie continue, un robot jouera la main abandonnée.</p>${button(
      'Rester et réessayer',
      'close-modal',
      { class: 'wide primary' },
    )}${button('Retourner au salon', 'confirm-recovery-exit', { class: 'wide' })}`,
  );
}

async function returnToWatchedRoom(): Promise<void> {
  const { spectatorRoom, server } = state;
  // The remembered room belongs to one player on one server. After a change of either, or with no
  // such room, the action ends silently.
  if (spectatorRoom?.server !== server || spectatorRoom.userId !== currentSession()?.id) return;
  await connectOnline(spectatorRoom.code);
}

registerActions({
  'create-room': { run: createRoom, waiting: 'Création de votre salon…' },
  'join-room': { run: joinByCode, waiting: 'Connexion au salon…' },
  'retry-active': { run: recoverSession, waiting: 'Reconnexion à la table…' },
  'return-session': { run: returnToSession, waiting: 'Reconnexion à la table…' },
  'leave-unreachable': askToLeaveUnreachable,
  'confirm-recovery-exit': leaveUnreachableTable,
  'return-spectator': { run: returnToWatchedRoom, waiting: 'Retour au salon…' },
});
