/*
 * Keeps the voice controls within reach while the conversation is closed: in the page beside its
 * own way to the conversation, or else in a floating dock that moves into an open dialog. Both
 * places are redrawn from the shared state and taken away when not needed. A full sync handles the
 * page first and the dock second; a change of dialog redraws just the dock.
 */
import { state } from '../../core/state';
import { html, icon } from '../../kit';
import { element } from '../../kit/fill';
import { unreadBadge } from '../../table/conversation-button';
import { refill } from './refill';
import { isTextOnly, talk } from './state';
import { listeningButton, microphoneButton, resumeButton } from './voice-buttons';

const buttons = () =>
  html`${microphoneButton('icon-button')}${listeningButton('icon-button')}${resumeButton('icon-button', 'Reprendre le son')}`;

/** The control on the page that had the focus when that was drawn anew. */
let focused: string | undefined;
document.addEventListener('focusin', ({ target }) => {
  const control = target as HTMLElement;
  // Removing a focused button fires no focusin, so its name survives the redraw; focusing anything
  // outside the group clears it.
  focused = control.closest('.table-voice') ? control.dataset.social : undefined;
});

/** Where the page itself leads to the conversation: the voice's controls stand behind this element. */
const pageButton = (): Element | null =>
  state.page.route === 'game'
    ? document.querySelector('.table-top .table-title')
    : document.querySelector('.page-title [data-action="chat"]');

function showVoiceOnPage(): void {
  const before = pageButton();
  let group = document.querySelector('.table-voice');
  if (!before || !talk.code || talk.isOpen || isTextOnly()) {
    group?.remove();
    return;
  }
  if (!group) {
    group = element(html`<div class="table-voice" role="group" aria-label="Vocal du salon"></div>`);
    before.after(group);
  }
  refill(group, buttons());
  // The body is active when the redraw has swallowed the focus; if another element has it, nothing
  // is taken from it.
  if (!focused || document.activeElement !== document.body) return;
  group.querySelector<HTMLElement>(`[data-social="${focused}"]`)?.focus({ preventScroll: true });
}

const dock = element(html`<aside id="voice-dock" aria-label="Conversation du salon"></aside>`);

/** Everywhere else they float above the page, and stay within reach while a dialog is open. */
function showFloatingVoice(): void {
  const heading = document.querySelector('#modal-root .modal > header');
  // A dialog brings the dock up even if the page has its own button, but on the game page it never
  // appears.
  const isNeeded = talk.code && !talk.isOpen && state.page.route !== 'game' && (heading || !pageButton());
  document.body.classList.toggle('voice-docked', Boolean(isNeeded && !heading));
  if (!isNeeded) {
    dock.remove();
    return;
  }
  const open = html`<button type="button" data-social="open">${icon('chat')}Conversation${unreadBadge}</button>`;
  refill(dock, html`${open}${!isTextOnly() && buttons()}`);
  // Moving an element within the document would drop the focus inside it, so a dock already in
  // place stays untouched.
  if (heading ? heading.nextElementSibling === dock : dock.parentElement === document.body) return;
  if (heading) heading.after(dock);
  else document.body.append(dock);
}

export function syncVoiceDock(): void {
  showVoiceOnPage();
  showFloatingVoice();
}

const dialogs = document.getElementById('modal-root');
// Watches direct children alone, so filling the dock inside a dialog does not set it off again.
if (dialogs) new MutationObserver(showFloatingVoice).observe(dialogs, { childList: true });
