/*
 * Lets the player write to the team, and keeps the message as a draft when it can't be sent or is
 * put aside. What is typed goes into the shared `view` at once, so the form can be drawn again
 * from there at any time. `view.composeKey` names the message: sending, saving and resuming all
 * use it, so they speak of the same draft. Sending collects the diagnostic attachment first, and a
 * failure saves the text before it is reported.
 */
import { SUPPORT_CATEGORIES } from '../../../shared/protocol/support';
import { registerControls, registerFields, registerForms } from '../../core/actions';
import { hub } from '../../core/hub';
import { currentOwner, isCurrent } from '../../core/owner';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { uuid } from '../../core/uuid';
import { choices, field, html, icon, type Markup } from '../../kit';
import { disclosure, keptOpen } from '../../kit/disclosure';
import { resting } from '../../kit/resting';
import {
  clearDiagnosticAttachment,
  diagnosticAttachment,
  diagnosticSupportField,
} from '../../online/devices/diagnostic';
import { refreshService, reloadService, reply } from '../resources';
import { type DraftFields, type SupportDraft, saveDraft } from './drafts';
import { sendRequest } from './send';
import { resetCompose, view } from './view';

const SECTION = 'support-compose';

/** The server's categories, without the one for what nobody has sorted yet. */
export function categories(): Record<string, string> {
  // Without a reply from the server, or with one that offers nothing but `unclassified`, the
  // built-in list is used, so the choice isn't left empty.
  const { unclassified: _, ...offered } = reply('support')?.categories ?? {};
  return Object.keys(offered).length > 0 ? offered : SUPPORT_CATEGORIES;
}

/** The form that writes to the team. */
export function composeForm(): Markup {
  // The values come from `view` and not from the page, so a new drawing brings back what was typed
  // along with the last failure.
  const { subject, category, message } = view.fields;
  return disclosure(
    SECTION,
    'Contacter l’équipe',
    undefined,
    html`<form id="support-compose-form" class="stack">${field(
      'Sujet de la demande',
      html`<input name="subject" data-support-field="subject" value="${subject}" required minlength="3" maxlength="100" placeholder="Par exemple : le micro se coupe">`,
    )}${field(
      'Catégorie',
      html`<select name="category" data-support-field="category">${choices(Object.entries(categories()), category)}</select>`,
    )}${field(
      'Votre message',
      html`<textarea name="message" data-support-field="message" required minlength="10" maxlength="4000" rows="6" placeholder="Expliquez ce qui se passe et à quel moment.">${message}</textarea>`,
    )}${diagnosticSupportField()}<p class="notice error" role="status">${view.failure}</p>
<div class="cluster"><button class="btn primary">${icon('send')}Envoyer à l’équipe</button><button type="button" class="btn" data-support-save-draft>Garder en brouillon</button></div>
<p class="muted">L’équipe vous répondra dans Mes demandes.</p></form>`,
    keptOpen(SECTION),
  );
}

/**
 * Looked up anew at each use, since a render may have replaced the element or the player may have
 * left the page.
 */
const section = () => document.querySelector<HTMLDetailsElement>(`[data-navigation-disclosure="${SECTION}"]`);

function closeComposer(): void {
  const composer = section();
  if (composer) composer.open = false;
}

/** Opens the form where the player sees it, ready to write in. */
function openComposer(): void {
  const composer = section();
  if (!composer) return;
  // The section has to be open first, because a field inside a closed one can't take the focus.
  composer.open = true;
  composer.scrollIntoView({ behavior: state.settings.motion ? 'smooth' : 'instant' });
  // Focusing would scroll by itself and cut across the movement started above.
  composer.querySelector('input')!.focus({ preventScroll: true });
}

export function editDraft({ id, subject, category, message }: SupportDraft): void {
  // The shared object is changed in place, as other modules hold it too. Taking over the draft's
  // id means that a later save or sending goes under that id. The form is drawn from these values,
  // so the render comes before the opening.
  Object.assign(view, { fields: { subject, category, message }, composeKey: id, failure: '' });
  hub.render();
  openComposer();
}

/** The page is drawn anew around the sentence, so it is kept with what was typed. */
function fail(sentence: string): void {
  // Set before `tell`, which compares the sentence with it to choose the style.
  view.failure = sentence;
  tell(sentence);
}

function tell(sentence: string): void {
  const line = section()?.querySelector('[role="status"]');
  // Only the current failure looks like an error. `send` empties `view.failure` first, so "Envoi
  // de votre message…" appears as plain news.
  line?.classList.toggle('error', sentence === view.failure);
  if (line) line.textContent = sentence;
}

/**
 * Trims the ends for sending and saving; the field itself keeps its spaces while the player
 * writes.
 */
const typed = (): DraftFields => {
  const { subject, category, message } = view.fields;
  return { subject: subject.trim(), category, message: message.trim() };
};

async function send(form: HTMLFormElement): Promise<void> {
  // Text, owner and key are taken before the first wait. The player may type on, open another
  // draft or change account meanwhile, and this sending must keep to what it began with.
  const fields = typed();
  const owner = currentOwner();
  // An existing key is kept, so another try after a failure carries the same one.
  view.composeKey ||= uuid();
  const { composeKey: key } = view;
  view.failure = '';
  tell('Envoi de votre message…');
  try {
    // The attachment is added to the sent text alone. `fields` stays without it, and so does the
    // draft saved on failure.
    const message = fields.message + (await diagnosticAttachment(form));
    // Without a success the form stays open and the attachment is kept for another try.
    if (!(await sendRequest({ ...fields, message }, key))) return;
    clearDiagnosticAttachment();
    closeComposer();
    reloadService();
    toast('Votre demande a été envoyée à l’équipe.');
  } catch (error) {
    // If the account has changed during the wait, the text belongs to someone else: it is neither
    // saved nor reported here.
    if (!isCurrent(owner)) return;
    // Saved before the sentence below says so, under the key of this sending.
    saveDraft(fields, key, categories(), owner);
    fail(`${(error as Error).message} Votre message est conservé en brouillon.`);
    refreshService();
  }
}

export function keepDraft(): boolean {
  // A message that has no key yet gets one here, so saving it again uses the same draft.
  view.composeKey ||= uuid();
  return saveDraft(typed(), view.composeKey, categories());
}
// Whoever has gone to look something up may have left half a message here.
addEventListener('pagehide', () => state.page.route !== 'help' && keepDraft());

function keep(): void {
  // Nothing was saved, so the form stays open with its text and says what is needed.
  if (!keepDraft()) {
    fail('Écrivez un sujet ou un message pour garder un brouillon.');
    return;
  }
  resetCompose();
  closeComposer();
  toast('Brouillon conservé sur cet appareil.');
  refreshService();
}

/**
 * Each keystroke lands in `view`, which is what `typed` reads; the form's own fields are not
 * consulted.
 */
const write = (name: string, { value }: { value: string }) => {
  view.fields[name as keyof DraftFields] = value;
};
registerFields({ supportField: { input: write, change: write } });
registerForms({
  '#support-compose-form': (form) => resting(form.querySelector('.primary')!, () => send(form)),
});
registerControls({ supportCompose: openComposer, supportSaveDraft: keep });
