import { state } from '../../core/state';
import { html, icon } from '../../kit';
import { element } from '../../kit/fill';
import { refill } from './refill';
import { isTextOnly, talk } from './state';
import { listeningButton, microphoneButton, resumeButton } from './voice-buttons';

const buttons = () =>
  html`${microphoneButton('icon-button')}${listeningButton('icon-button')}${resumeButton('icon-button', 'Reprendre le son')}`;

/** The control of the table's top line that had the focus when the page was drawn anew. */
let focused: string | undefined;
document.addEventListener('focusin', ({ target }) => {
  const control = target as HTMLElement;
  focused = control.closest('.table-voice') ? control.dataset.social : undefined;
});

/** At the table, the voice's controls stand in the top line. */
function showTableVoice(): void {
  const isWanted = talk.code && !talk.isOpen && state.page.route === 'game' && !isTextOnly();
  const line = document.querySelector('.table-top');
  let group = line?.querySelector('.table-voice');
  if (!isWanted || !line) {
    group?.remove();
    return;
  }
  if (!group) {
    group = element(html`<div class="table-voice" role="group" aria-label="Vocal du salon"></div>`);
    line.querySelector('.table-tools')!.before(group);
  }
  refill(group, buttons());
  if (!focused || document.activeElement !== document.body) return;
  group.querySelector<HTMLElement>(`[data-social="${focused}"]`)?.focus({ preventScroll: true });
}

const dock = element(html`<aside id="voice-dock" aria-label="Conversation du salon"></aside>`);

/** Everywhere else they float above the page, and stay within reach while a dialog is open. */
function showFloatingVoice(): void {
  if (!talk.code || talk.isOpen || state.page.route === 'game') {
    dock.remove();
    return;
  }
  const open = html`<button type="button" data-social="open" aria-label="Ouvrir la conversation du salon">${icon('chat')}Conversation<span class="badge" data-chat-unread hidden></span></button>`;
  refill(dock, html`${open}${!isTextOnly() && buttons()}`);
  const heading = document.querySelector('#modal-root .modal > header');
  if (heading ? heading.nextElementSibling === dock : dock.parentElement === document.body) return;
  if (heading) heading.after(dock);
  else document.body.append(dock);
}

export function syncVoiceDock(): void {
  showTableVoice();
  showFloatingVoice();
}

const dialogs = document.getElementById('modal-root');
if (dialogs) new MutationObserver(showFloatingVoice).observe(dialogs, { childList: true });
