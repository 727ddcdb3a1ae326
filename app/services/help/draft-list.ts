/*
 * Lists the requests kept on this device and lets the player resume, send or delete each one. The
 * buttons carry the draft's id, and the handlers look the draft up again by it when pressed.
 * Resuming hands it to the form in `compose`, while sending goes straight to `sendRequest`. The
 * form and the list may hold the same draft, so sending first saves what the form has.
 */
import { registerControls } from '../../core/actions';
import { hub } from '../../core/hub';
import { toast } from '../../core/toast';
import { html, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { moment } from '../../kit/moment';
import { resting } from '../../kit/resting';
import { reloadService } from '../resources';
import { editDraft, keepDraft } from './compose';
import { type SupportDraft, visibleDrafts } from './drafts';
import { sendRequest } from './send';
import { endDraft, view } from './view';

/** The requests that wait on this device until the player sends them. */
export function draftList(): Markup | undefined {
  const drafts = visibleDrafts();
  if (drafts.length === 0) return undefined;
  return disclosure(
    'support-drafts',
    html`Mes brouillons <span class="badge">${drafts.length}</span>`,
    undefined,
    html`<p class="muted">Conservés sur cet appareil. Ils sont envoyés uniquement lorsque vous le choisissez.</p><ul class="rows">${drafts.map(entry)}</ul>`,
  );
}

const entry = ({ id, subject, createdAt, message }: SupportDraft) =>
  html`<li class="support-draft"><b>${subject}</b><small>${moment(createdAt)}</small><p class="written">${message}</p><div class="cluster">
<button type="button" class="btn link" data-ticket-edit="${id}">Reprendre</button><button type="button" class="btn link" data-ticket-send="${id}">Envoyer</button><button type="button" class="btn link" data-ticket-delete="${id}" aria-label="Supprimer le brouillon ${subject}">Supprimer</button></div></li>`;

/**
 * Gives undefined when the draft is no longer there, for instance when the list on show is out of
 * date; the handlers then do nothing.
 */
const draftOf = (key: string) => visibleDrafts().find(({ id }) => id === key);

registerControls({
  ticketEdit: (key) => {
    const draft = draftOf(key);
    if (draft) editDraft(draft);
  },
  ticketSend: (key, control) =>
    resting(control, async () => {
      // It may have been gone on with in the form.
      if (view.composeKey === key) keepDraft();
      // Read after the save above, so that the newest text is sent and not the one the list was
      // drawn with.
      const draft = draftOf(key);
      // If the sending isn't confirmed, the list is left as it is and no success is announced.
      if (!draft || !(await sendRequest(draft, key))) return;
      reloadService();
      toast('Votre demande a été envoyée.');
    }),
  ticketDelete: (key) => {
    // The draft is ended before the render, because the list is drawn from the drafts that remain.
    endDraft(key);
    hub.render();
  },
});
