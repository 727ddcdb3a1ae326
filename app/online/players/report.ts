/*
 * Lets a player report another one: the first function opens a form in a dialog, the second posts
 * its values and replaces the form with a confirmation. The reported player's id travels in a
 * hidden field, so nothing has to be remembered between the two.
 */
import { api } from '../../core/api';
import { hub } from '../../core/hub';
import { choices, field, html } from '../../kit';
import { fill } from '../../kit/fill';
import { access } from './network';

const REASONS = [
  ['other', 'Profil inapproprié ou autre problème'],
  ['photo', 'Photo inappropriée'],
  ['spam', 'Demandes répétées'],
] as const;

export function openReport(id: string, name: string): void {
  hub.modal(
    `Signaler ${name}`,
    html`<form id="player-network-report" class="stack"><input type="hidden" name="targetId" value="${id}">${field(
      'Motif',
      html`<select name="category">${choices(REASONS, 'other')}</select>`,
    )}${field(
      'Décrivez le problème',
      html`<textarea name="detail" required minlength="8" maxlength="2000" rows="4"></textarea>`,
    )}<p class="muted">Le signalement concerne le profil ; aucune conversation privée n’est jointe.</p><button class="btn primary wide">Envoyer le signalement</button><p class="notice" role="alert"></p></form>`,
  );
}

/** The dialog stays open and says that the report has arrived. */
export async function sendReport(form: HTMLFormElement, values: FormData): Promise<void> {
  // An expired or revoked session makes this throw before anything is posted. Errors aren't caught
  // here, so they reach the caller and the form keeps its text.
  const { isHere } = await access();
  const { targetId, category, detail } = Object.fromEntries(values);
  await api('/v1/reports', 'POST', { targetId, category, detail, roomCode: '', messageId: '' });
  // The report has gone out by now; if the player changed meanwhile, the confirmation is withheld.
  if (isHere()) fill(form, html`<p role="status">Votre signalement a été transmis à l’équipe.</p>`);
}
