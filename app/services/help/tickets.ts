/*
 * Shows the player's requests as conversations and sends the replies written under them.
 * `supportThreads` draws one disclosure per ticket from the `support` reply. Each keystroke in an
 * answer goes to `view.replies`, together with a key for sending, so a redraw can put the text
 * back. `answer` posts under that key, then forgets the entry and reloads the service so that the
 * new message can appear.
 */
import type { Support, SupportReply, SupportTicket } from '../../../shared/protocol/support';
import { registerFields, registerForms } from '../../core/actions';
import { api } from '../../core/api';
import { access, currentOwner, isCurrent } from '../../core/owner';
import { toast } from '../../core/toast';
import { html, icon, type Markup, pill } from '../../kit';
import { keptOpen } from '../../kit/disclosure';
import { moment } from '../../kit/moment';
import { resting } from '../../kit/resting';
import { reloadService, reply } from '../resources';
import { replyTo, view } from './view';

/**
 * A status that is not listed here is shown as its raw text, without a tone.
 */
const STATUSES: Record<string, readonly [label: string, tone: string]> = {
  open: ['À traiter', ''],
  waiting: ['L’équipe vous a répondu', 'good'],
  closed: ['Résolue', ''],
};

/** The player's conversations with the team. */
export function supportThreads(): Markup | undefined {
  const support = reply('support');
  // Covers both a reply that is not there and one without tickets; the caller decides what to show
  // instead.
  if (!support?.tickets.length) return undefined;
  return html`<div class="rows">${support.tickets.map((ticket) => thread(ticket, support))}</div>`;
}

function thread(ticket: SupportTicket, { replies, categories }: Support): Markup {
  // The opening letter is no entry in `replies`: the ticket itself is drawn as the first message,
  // with the player as its sender. The replies follow in the order received.
  const { id, subject, category, status, updatedAt } = ticket;
  // `sendRequest` uses the same name to open a new request's conversation, so both must change
  // together.
  const key = `ticket-${id}`;
  const [label, tone] = STATUSES[status] ?? [status, ''];
  return html`<details class="disclosure ticket" data-navigation-disclosure="${key}"${
    keptOpen(key) && html` open`
  }><summary class="list-row"><span><b>${subject}</b><small>${categories[category] ?? 'Autre demande'} · ${moment(updatedAt)}</small><span>${pill(label, tone)}</span></span>${icon('chevron', 'row-end')}</summary>
<div class="stack"><small>Demande ${id.slice(0, 8).toUpperCase()}</small><ol class="conversation-thread">${[
    message({ ...ticket, sender: 'player' }),
    ...replies.filter(({ ticketId }) => ticketId === id).map(message),
  ]}</ol>${replyForm(ticket)}</div></details>`;
}

/**
 * Every sender other than `player` is drawn as the team, and an empty `author` falls back to the
 * team's name.
 */
const message = ({ sender, author, body, createdAt }: Omit<SupportReply, 'ticketId'>) =>
  html`<li${sender !== 'player' && html` class="from-team"`}><p><b>${sender === 'player' ? 'Vous' : author || 'L’équipe Korvane'}</b><small>${moment(createdAt)}</small></p><p class="${
    sender === 'player' ? 'written' : 'written bubble below'
  }">${body}</p></li>`;

/**
 * Reads `view.replies` directly rather than through `replyTo`, which would create an entry and a
 * key for each ticket merely drawn.
 */
function replyForm({ id, status }: SupportTicket): Markup {
  const isClosed = status === 'closed';
  return html`<form class="stack" data-support-reply data-ticket="${id}"><label class="field"><span>Votre réponse</span><textarea name="message" data-support-answer="${id}" required minlength="2" maxlength="4000" rows="3" placeholder="Ajoutez une précision à votre demande.">${
    view.replies.get(id)?.message
  }</textarea></label><p class="notice" role="status"></p>${
    isClosed && html`<p class="muted">Une nouvelle réponse rouvrira cette demande.</p>`
  }<div><button class="btn">${isClosed ? 'Reprendre la discussion' : 'Envoyer ma réponse'}</button></div></form>`;
}

async function answer(form: HTMLFormElement, values: FormData): Promise<void> {
  const id = form.dataset.ticket!;
  // If sending fails, the entry stays in `view.replies`, and the next attempt carries the same
  // key.
  const { key } = replyTo(id);
  const owner = currentOwner();
  await access();
  const text = String(values.get('message')).trim();
  await api('/v1/support/reply', 'POST', { id, message: text, clientKey: key });
  // After a change of player, `view` belongs to somebody else and must not be touched.
  if (!isCurrent(owner)) return;
  // The next reply is another one, and travels under a key of its own.
  view.replies.delete(id);
  // Removing the entry does not empty the field on the page. Setting the value by script fires no
  // input event, so no new entry arises until the player types.
  form.querySelector('textarea')!.value = '';
  reloadService();
  toast('Votre réponse a été envoyée.');
}

registerFields({
  supportAnswer: {
    input: (id, { value }) => {
      replyTo(id).message = value;
    },
  },
});
registerForms({
  '[data-support-reply]': (form, values) =>
    resting(form.querySelector('button')!, () => answer(form, values)),
});
