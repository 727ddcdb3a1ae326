import type { Room } from '../../../shared/protocol/room';
import { registerControls, registerFields, registerForms } from '../../core/actions';
import { on } from '../../core/events';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { keepFocusInside } from '../../kit/focus-cycle';
import { closeEmojis, isChoosingEmoji, openEmojis, writeEmoji } from './emojis';
import { changePolicy, hearMessages, sendMessage } from './messages';
import type { Channel } from './panel';
import { isHost, panelPart, policy, talk, writtenMessages } from './state';
import { fitConversation, showConversation } from './view';

/** Binds the conversation to the room that the player is in now; called with every drawing of the page. */
export function syncSocial(room?: Room): void {
  const code = (state.mode === 'online' && room?.code) || '';
  if (code !== talk.code) {
    talk.code = code;
    talk.known = new Set(writtenMessages().map(({ id }) => id));
    document.getElementById('social-root')?.replaceChildren();
    if (!code) talk.isOpen = false;
  }
  if (code) hearMessages();
  showConversation();
}

export const isSocialOpen = (): boolean => talk.isOpen;

export function openSocial(): void {
  if (!talk.code) {
    toast('Rejoignez un salon entre amis pour discuter.');
    return;
  }
  talk.isOpen = true;
  talk.unread = 0;
  showConversation();
  panelPart('.conversation')!.focus({ preventScroll: true });
}

export function closeSocial(): void {
  if (!talk.isOpen) return;
  closeEmojis();
  talk.isOpen = false;
  showConversation();
  document.querySelector<HTMLElement>('[data-action="chat"]')?.focus();
}

on('korvane-social', (message) => {
  const { room } = state;
  if (!talk.code || !room) return;
  if (message.type === 'conversation-policy') {
    room.hostId = message.hostId;
    room.conversation = message.conversation;
  } else if (message.type === 'chat') hearMessages();
  else return;
  showConversation();
});

function toggleOptions(control: HTMLElement): void {
  const options = panelPart('#conversation-options')!;
  options.hidden = !options.hidden;
  control.ariaExpanded = String(!options.hidden);
}

const COMMANDS: Record<string, (control: HTMLElement) => unknown> = {
  close: closeSocial,
  options: toggleOptions,
  emojis: () => (isChoosingEmoji() ? closeEmojis(true) : openEmojis()),
  'close-emojis': () => closeEmojis(true),
  'insert-emoji': ({ dataset }) => writeEmoji(dataset.emoji!),
  channel({ dataset }) {
    const channel = dataset.channel as Channel;
    if (isHost()) return changePolicy({ settings: { [channel]: !policy()[channel] } });
  },
};

registerControls({ social: (command, control) => COMMANDS[command]?.(control) });
registerForms({ '.conversation-composer': sendMessage });
registerFields({
  draft: {
    input(_, { value }) {
      talk.draft = value;
    },
  },
});

// The reaction appears at the table, behind the panel.
document.addEventListener('click', ({ target }) => {
  if (talk.isOpen && (target as Element).closest('#social-root [data-reaction]')) closeSocial();
});

// A tap on the send button leaves the focus in the field, and with it the keyboard of a phone on the screen.
document.addEventListener('pointerdown', (event) => {
  if ((event.target as Element).closest('.conversation-composer [type="submit"]')) event.preventDefault();
});

document.addEventListener(
  'keydown',
  (event) => {
    if (!talk.isOpen) return;
    if (event.key === 'Tab') keepFocusInside(panelPart('.conversation')!, event);
    if (event.key !== 'Escape') return;
    event.stopImmediatePropagation();
    event.preventDefault();
    if (isChoosingEmoji()) closeEmojis(true);
    else closeSocial();
  },
  true,
);

window.visualViewport?.addEventListener('resize', fitConversation);
window.visualViewport?.addEventListener('scroll', fitConversation);
window.addEventListener('resize', fitConversation);
