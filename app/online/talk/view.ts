import type { ChatMessage } from '../../../shared/protocol/room';
import { gameView } from '../../core/game-view';
import { coverApplication } from '../../core/inert';
import { element, fill } from '../../kit/fill';
import { type Channel, conversationPanel, EMPTY_LOG, messageEntry } from './panel';
import { isHost, panelPart, policy, talk, writtenMessages } from './state';

/** Whoever reads within this distance of the end of the log follows it. */
const NEAR_END = 90;
const ABOVE_COMPOSER = 16;

/** Brings the page in line with the conversation. It changes nothing else, so it may run at any moment. */
export function showConversation(): void {
  const root = document.getElementById('social-root');
  if (!root) return;
  const { isOpen, unread } = talk;
  coverApplication('conversation', isOpen);
  root.hidden = !isOpen;
  document.body.classList.toggle('conversation-open', isOpen);
  for (const badge of document.querySelectorAll<HTMLElement>('[data-chat-unread]')) {
    badge.textContent = unread ? String(unread) : '';
    badge.hidden = !unread;
  }
  if (!isOpen) return;
  if (!root.firstElementChild) {
    fill(root, conversationPanel());
    panelPart<HTMLTextAreaElement>('textarea')!.value = talk.draft;
  }
  showMessages(panelPart('.conversation-log')!, writtenMessages());
  showOptions();
  showComposer();
  fitConversation();
}

/** Entries that stay are not touched: a screen reader then reads out only what is new. */
function showMessages(log: HTMLElement, messages: readonly ChatMessage[]): void {
  const follows = log.scrollHeight - log.scrollTop - log.clientHeight < NEAR_END;
  if (!messages.length) {
    fill(log, EMPTY_LOG);
    return;
  }
  const shown = new Set<string>();
  for (const entry of [...log.children] as HTMLElement[]) {
    const { message } = entry.dataset;
    if (messages.some(({ id }) => id === message)) shown.add(message!);
    else entry.remove();
  }
  for (const message of messages) if (!shown.has(message.id)) log.append(element(messageEntry(message)));
  if (follows) log.scrollTop = log.scrollHeight;
}

function showOptions(): void {
  const rules = policy();
  const offersReactions = rules.reactions && Boolean(gameView());
  panelPart('.conversation-reactions')!.hidden = !offersReactions;
  panelPart('.conversation-settings')!.hidden = !isHost();
  panelPart('[data-social="options"]')!.hidden = !offersReactions && !isHost();
  for (const button of document.querySelectorAll<HTMLButtonElement>('#social-root [data-channel]')) {
    const isOn = rules[button.dataset.channel as Channel];
    button.ariaPressed = String(isOn);
    button.disabled = talk.isChanging;
    button.querySelector('small')!.textContent = isOn ? 'Autorisé' : 'Désactivé';
  }
}

function showComposer(): void {
  const { text } = policy();
  panelPart('textarea')!.hidden = !text;
  panelPart<HTMLButtonElement>('[data-social="emojis"]')!.disabled = !text || talk.isSending;
  panelPart<HTMLButtonElement>('[type="submit"]')!.disabled = !text || talk.isSending;
  panelPart('form [role="status"]')!.textContent = text ? '' : 'Messages désactivés par l’hôte';
  if (!text) panelPart('#chat-emoji-picker')!.hidden = true;
}

/** The panel fills what the keyboard of a phone leaves of the window. */
export function fitConversation(): void {
  if (!talk.isOpen) return;
  const root = document.getElementById('social-root')!;
  const top = window.visualViewport?.offsetTop ?? 0;
  root.style.setProperty('--conversation-top', `${top}px`);
  root.style.setProperty('--conversation-height', `${window.visualViewport?.height ?? innerHeight}px`);
  const picker = panelPart('#chat-emoji-picker');
  if (!picker || picker.hidden) return;
  const room = panelPart('.conversation-composer')!.getBoundingClientRect().top - top - ABOVE_COMPOSER;
  picker.style.maxHeight = `${Math.max(1, room)}px`;
}
