/*
 * Lets a player report somebody from the same online room to the team. `openReport` builds the
 * form from the room's members and shows it in a dialog; submitting it leads through the handler
 * registered at the end to `send`. That function adds the room's code and posts the report,
 * provided the player is still in that room.
 */
import { registerForms } from '../../core/actions';
import { api } from '../../core/api';
import { hub } from '../../core/hub';
import { access, currentOwner, isCurrent } from '../../core/owner';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { choices, field, html, icon } from '../../kit';
import { resting } from '../../kit/resting';

/**
 * The first of each pair travels as `category`, the second is what the player reads.
 */
const REASONS = [
  ['abuse', 'Propos ou comportement abusifs'],
  ['cheating', 'Triche présumée'],
  ['photo', 'Photo inappropriée'],
  ['spam', 'Messages indésirables'],
  ['other', 'Autre'],
] as const;

/** Tells the team of somebody in the player's room. */
export function openReport(): void {
  const { room } = state.online;
  if (!room) return;
  // Bots and the player themselves cannot be reported, so a room may leave nobody to choose.
  const others = room.members.filter(({ id, bot }) => !bot && id !== currentIdentity());
  const [first] = others;
  if (!first) {
    toast('Il n’y a pas d’autre joueur dans ce salon.');
    return;
  }
  const players = others.map(({ id, name }) => [id, name] as const);
  hub.modal(
    'Signaler un comportement',
    html`<form id="report-player-form" class="stack">${field(
      'Joueur',
      html`<select name="targetId">${choices(players, first.id)}</select>`,
    )}${field('Motif', html`<select name="category">${choices(REASONS, 'abuse')}</select>`)}${field(
      'Décrivez le problème',
      html`<textarea name="detail" required minlength="8" maxlength="2000" rows="4"></textarea>`,
    )}<p class="muted">Votre main et les conversations vocales en direct ne sont pas jointes.</p><p class="notice" role="alert"></p><button class="btn primary wide">${icon('flag')}Envoyer le signalement</button></form>`,
    'report',
  );
}

async function send(values: FormData): Promise<void> {
  const owner = currentOwner();
  // Noted before the wait, because the chosen `targetId` belongs to this room. If the player has
  // left or changed rooms by the time `access` is done, nothing is sent.
  const roomCode = state.online.room?.code;
  await access();
  if (!roomCode || state.online.room?.code !== roomCode) return;
  // `roomCode` comes after the form's values, so it wins over a field of the same name.
  await api('/v1/reports', 'POST', { ...Object.fromEntries(values), roomCode });
  if (!isCurrent(owner)) return;
  // Another dialog may have opened during the request; only a report dialog is closed.
  if (hub.dialogKind() === 'report') hub.closeModal();
  toast('Votre signalement a été transmis à l’équipe.');
}

registerForms({
  '#report-player-form': (form, values) => resting(form.querySelector('.primary')!, () => send(values)),
});
