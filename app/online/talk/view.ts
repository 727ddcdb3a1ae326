import type { ChatMessage } from '../../../shared/protocol/room';
import { requestOf } from '../../core/actions';
import { coverApplication } from '../../core/inert';
import { element, fill } from '../../kit/fill';
import { canReact } from '../../table/reactions/react';
import { voice } from '../voice/state';
import { showComposer } from './composer-view';
import { syncVoiceDock } from './dock';
import { EMPTY_LOG, messageEntry } from './entries';
import { showHostSettings } from './host-settings';
import { conversationPanel } from './panel';
import { isHost, panelPart, policy, shownMessages, talk } from './state';
import { showVoice } from './voice-view';

/** Whoever reads within this distance of the end of the log follows it. */
const NEAR_END = 90;
const ABOVE_COMPOSER = 16;
/** Below it, beside a keyboard or on a phone on its side, the messages need what the voices take. */
const LEAST_HEIGHT = 560;

/** Brings the page in line with the conversation. It changes nothing else, so it may run at any moment. */
export function showConversation(): void {
  syncVoiceDock();
  const root = document.getElementById('social-root');
  if (!root) return;
  const { isOpen, unread } = talk;
  coverApplication('conversation', isOpen);
  root.hidden = !isOpen;
  document.body.classList.toggle('conversation-open', isOpen);
  for (const badge of document.querySelectorAll<HTMLElement>('[data-chat-unread]')) {
    badge.textContent = unread ? String(unread) : '';
    badge.setAttribute('aria-label', unread > 1 ? `${unread} nouveaux messages` : '1 nouveau message');
    badge.hidden = !unread;
  }
  for (const mark of document.querySelectorAll<HTMLElement>('[data-voice-active]'))
    mark.hidden = voice.isMuted;
  if (!isOpen) return;
  if (!root.firstElementChild) {
    fill(root, conversationPanel());
    panelPart<HTMLTextAreaElement>('textarea')!.value = talk.draft;
  }
  keepAtEnd((log) => {
    showVoice();
    showMessages(log, shownMessages());
    showOptions();
    showComposer();
    fillWindow();
  });
}

/** Whoever reads the latest messages still does after a change, however little room it leaves to the log. */
function keepAtEnd(change: (log: HTMLElement) => void): void {
  const log = panelPart('.conversation-log')!;
  const follows = log.scrollHeight - log.scrollTop - log.clientHeight < NEAR_END;
  change(log);
  if (follows) log.scrollTop = log.scrollHeight;
}

/** Entries that stay are not touched: a screen reader then reads out only what is new. */
function showMessages(log: HTMLElement, messages: readonly ChatMessage[]): void {
  if (!messages.length) {
    if (!log.querySelector('.muted')) fill(log, EMPTY_LOG);
    return;
  }
  const shown = new Set<string>();
  for (const entry of [...log.children] as HTMLElement[]) {
    const { message } = entry.dataset;
    if (messages.some(({ id }) => id === message)) shown.add(message!);
    else {
      entry.querySelector('audio')?.pause();
      entry.remove();
    }
  }
  for (const message of messages) if (!shown.has(message.id)) log.append(element(messageEntry(message)));
}

function showOptions(): void {
  const offersReactions = policy().reactions && canReact();
  const report = panelPart('[data-report-player]')!;
  report.hidden = !requestOf(report);
  panelPart('.conversation-reactions')!.hidden = !offersReactions;
  panelPart('[data-social="options"]')!.hidden = !offersReactions && !isHost() && report.hidden;
  showHostSettings();
}

/** The panel fills what the keyboard of a phone leaves of the window. */
export function fitConversation(): void {
  if (talk.isOpen) keepAtEnd(fillWindow);
}

function fillWindow(): void {
  const root = document.getElementById('social-root')!;
  const { offsetTop: top = 0, height = innerHeight } = window.visualViewport ?? {};
  root.style.setProperty('--conversation-top', `${top}px`);
  root.style.setProperty('--conversation-height', `${height}px`);
  root.classList.toggle('compact', height < LEAST_HEIGHT);
  const picker = panelPart('#chat-emoji-picker');
  if (!picker || picker.hidden) return;
  const room = panelPart('.conversation-composer')!.getBoundingClientRect().top - top - ABOVE_COMPOSER;
  picker.style.maxHeight = `${Math.max(1, room)}px`;
}
